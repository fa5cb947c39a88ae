/*
 * Sells levels and one-time improvements for souls. checkItem() reads the item again and stores
 * what the cells show, such as the level, the lock and whether the souls suffice; it has to run
 * after a change, since onFrame() works with the stored values. The base's Purchase() adds the
 * item, takes the price and ends in the virtual checkItem(), so that the subclasses see the new
 * state when it returns.
 */
#include "game/ui/shops/ui_offers.h"

#include <numbers>

#include "engine/core/living.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/platform/achievement_control.h"
#include "game/weapons/inventory.h"

COMPONENT(UIOffer, UICollectableCell, FIELDS(mainIcon, darkColor, lightColor, purchaseCurve))
COMPONENT(UI_StatUpgrade, UIOffer, FIELDS(barNodes, lockedColor, sineColor))
COMPONENT(UI_UpgradeCell, UIOffer,
          FIELDS(requiredKey, givenKey, currencyCost, iconUp, iconTick, lockedIcon, scaleVariation))

namespace {
constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
}

// --- UIOffer

/// Whether or not the player has any of it: he wants to know what he pays for.
void UIOffer::checkItem() {
    itemData = ItemDatabase::instance ? ItemDatabase::instance->GetItem(itemId) : nullptr;
    setIconVisible(bool(itemData));
    updateText();
    canAfford = CanAfford();
}

bool UIOffer::CanAfford() const {
    return Inventory::instance && Inventory::instance->GetSoulCount() >= GetCost();
}

void UIOffer::Purchase() {
    if (!Inventory::instance) return;
    constexpr float flashTime = 0.25f;
    const int cost = GetCost();
    Inventory::instance->AddItem(itemId, 1);
    Inventory::instance->ConsumeItem("currency", cost, false);  // stores both
    ScreenFade::Flash({1, 1, 1, 0.4f}, flashTime);
    purchaseTween = 1;
    checkItem();
}

void UIOffer::Highlight() {
    UICollectableCell::Highlight();
    canAfford = CanAfford();
    tint(lightColor);
}

void UIOffer::DeHighlight() {
    UICollectableCell::DeHighlight();
    tint(darkColor);
}

void UIOffer::tint(Colour colour) {
    if (mainIcon) mainIcon->colour = colour;
}

SceneObject* UIOffer::popping() const { return mainIcon ? &mainIcon->object() : nullptr; }

void UIOffer::onFrame() {
    UICollectableCell::onFrame();
    if (purchaseTween <= 0) return;
    countDown(purchaseTween, Clock::frameTime());
    // purchaseTween runs down while the curve runs forward: with 0.75 left it is read at 0.25, and
    // a value of 0.2 there gives a scale of 1.2. The value at its end is the size that stays.
    if (SceneObject* icon = popping())
        icon->setLocalScale(Vec3(1 + purchaseCurve(1 - purchaseTween)));
}

// --- UI_StatUpgrade

int UI_StatUpgrade::GetCost() const { return Inventory::GetCostPerLevel(statValue); }

void UI_StatUpgrade::checkItem() {
    UIOffer::checkItem();
    // The base has worked out canAfford with the old level, because GetCost() reads statValue; so
    // it is worked out again once the level is known.
    statValue = itemData ? itemData->stackCount : 0;
    canAfford = CanAfford();  // the next level
    updateBar();
}

void UI_StatUpgrade::updateBar() {
    for (std::size_t i = 0; i < barNodes.size(); ++i)
        if (barNodes[i]) barNodes[i]->colour = int(i) < statValue ? Colour::white : lockedColor;
}

void UI_StatUpgrade::onFrame() {
    constexpr float pulsesPerSecond = 3 / fullTurn, brightest = 0.25f;
    UIOffer::onFrame();
    // Painting the whole bar again removes the pulse colour once the cell is no longer highlighted
    // or the souls don't suffice.
    updateBar();
    if (IsMax() || !isHighlighted() || !canAfford) return;
    sine = std::fmod(sine + pulsesPerSecond * fullTurn * Clock::frameTime(), fullTurn);
    // IsMax() was ruled out above, so statValue is a valid index: with 2 levels bought, node 2 is
    // the next one. Its alpha swings between 0 and 0.25, with 0.125 where the sine is 0.
    if (const Ref<Image>& next = barNodes[std::size_t(statValue)])
        next->colour = sineColor.withAlpha((std::sin(sine) + 1) / 2 * brightest);
}

void UI_StatUpgrade::Purchase() {
    constexpr int specialist = 5, allLevels = 12;
    if (IsMax()) return logInfo("Can't upgrade further");
    UIOffer::Purchase();
    if (statValue >= specialist) AchievementControl::UnlockAchievement("ach_specialist");
    const auto save = GameSave::GetSaveData();
    save->AddToCountKey("total_player_level", 1);
    const int total = save->GetCountKey("total_player_level");
    AchievementControl::SetStatValue("stat_spend", total, allLevels);
    if (total >= allLevels) AchievementControl::UnlockAchievement("ach_spend");
    GameSave::SaveGameState();
}

// --- UI_UpgradeCell

void UI_UpgradeCell::checkItem() {
    const auto save = GameSave::GetSaveData();
    // Set before the base's checkItem(), which calls the virtual updateText(), and that reads
    // isLocked.
    isLocked = !save->IsKeyUnlocked(requiredKey);
    UIOffer::checkItem();
    const bool isGiven = !givenKey.empty() && save->IsKeyUnlocked(givenKey);
    isPurchased = isGiven || (itemData && itemData->stackCount > 0);
    showState();
    updateText();
}

void UI_UpgradeCell::showState() {
    const auto show = [](const Ref<Image>& icon, bool on) {
        if (icon) icon->object().setOn(on);
    };
    show(mainIcon, !isLocked);
    show(lockedIcon, isLocked);
    show(iconUp, IsForSale());
    show(iconTick, !isLocked && isPurchased);
}

void UI_UpgradeCell::updateText() {
    if (!isLocked) return UIOffer::updateText();
    // A locked cell that isn't highlighted leaves the text as it is.
    if (!isHighlighted()) return;
    clearText();
    const std::vector<std::string>* word = DialogueManager::GetLines("ui_shop_locked");
    if (itemNameTextArea && word && !word->empty()) itemNameTextArea->text = word->front();
}

void UI_UpgradeCell::tint(Colour colour) {
    // Hidden icons are coloured too, so one that showState() switches on later has the right tint.
    for (Image& icon : living({mainIcon, lockedIcon, iconTick, iconUp})) icon.colour = colour;
}

void UI_UpgradeCell::onFrame() {
    constexpr float speed = 5;  // radians a second
    UIOffer::onFrame();
    if (!iconUp || !canAfford) return;
    sineValue = std::fmod(sineValue + speed * Clock::frameTime(), fullTurn);
    // With a scaleVariation of 0.1 the icon swings between the scales 0.9 and 1.1.
    iconUp->object().setLocalScale(Vec3(1 + std::sin(sineValue) * scaleVariation));
}

void UI_UpgradeCell::Purchase() {
    if (IsForSale()) UIOffer::Purchase();
}
