/*
 * Builds a row of blocks from a template and keeps their charges, which fill from the left and are
 * lost from the right. SetPermanentHP makes the row anew and is virtual: the health bar extends it
 * to write the save record and the player's maximum. Between rebuilds the charge methods change
 * single blocks, and onStep derives the last block and the common colour from them. The arrow bar
 * doesn't keep charges by itself but copies them from UIArrowChargeBar each step.
 */
#include "game/ui/hud/ui_energy_bar.h"

#include "engine/ui/rectangle.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/ui/hud/ui_energy_block.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"

COMPONENT(UIEnergyBar, Component,
          FIELDS(color, medHpColor, oneHpColor, block, sizePerBlock, baseMaxHealth))
COMPONENT(UIHealthEnergyBar, UIEnergyBar)
COMPONENT(UIArrowEnergyBar, UIEnergyBar)

namespace {
constexpr float margin = 20;  // at both ends of the bar
}

// --- Building

void UIEnergyBar::onStart() {
    need(*this, block);
    SetPermanentHP(float(ownHealth() + healthBonus));
}

// Goes through the virtual SetPermanentHP, so the row is built anew and a health bar passes the
// new maximum on to the player.
void UIEnergyBar::SetHealthBonus(int bonus) {
    healthBonus = bonus;
    SetPermanentHP(float(ownHealth() + healthBonus));
}

void UIEnergyBar::SetPermanentHP(float count) {
    maxHealth = int(count);
    // The old blocks have to be gone at once, as the search below collects whatever blocks are
    // children now.
    createBlocks(maxHealth);
    blocks.clear();
    for (UIEnergyBlock* one : object().getAllInChildren<UIEnergyBlock>(true)) blocks.push_back(one);
    // Three blocks of 40 with a margin of 20 at both ends make a width of 160.
    if (Rectangle* rectangle = object().get<Rectangle>())
        rectangle->size = {sizePerBlock.x * float(blocks.size()) + 2 * margin, sizePerBlock.y};
    currentColor = color;
    colourBlocks();
}

// Empties the object of all its children first, whether they are blocks or not.
void UIEnergyBar::createBlocks(int count) {
    while (SceneObject* last = object().child(object().children().size() - 1)) last->destroyNow();
    logInfo("ChildCount: ", object().children().size());
    UIEnergyBlock* previous = nullptr;
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> made = spawn(block, &object());
        UIEnergyBlock* next = made ? made->get<UIEnergyBlock>() : nullptr;
        if (!next) return logError("An energy bar's template has no UIEnergyBlock: ", path());
        // Half a block is added to reach its middle: with blocks of 40 the places are 40, 80 and
        // 120.
        if (Rectangle* rectangle = made->get<Rectangle>())
            rectangle->setPlace({margin + sizePerBlock.x * (float(i) + 0.5f), 0});
        // Links each block to its left neighbour, which fill() in the block waits for; the first
        // one gets none.
        next->SetPreviousBlock(std::exchange(previous, next));
    }
    logInfo("New ChildCount: ", object().children().size());
}

// --- Points

void UIEnergyBar::SetValue(int points) {
    constexpr float flashTime = 0.15f;
    for (int i = 0; i < int(blocks.size()); ++i) {
        UIEnergyBlock& one = *blocks[std::size_t(i)];
        if (i < points) {
            one.GainCharge();
        } else {
            one.UseCharge();
            one.SetFullGlow(1, flashTime);
        }
    }
}

void UIEnergyBar::GainCharge() {
    constexpr float cooldown = 0.1f;
    if (hitTimer > 0) return;
    // The pause of 0.1 s starts even if the row is full; onStep counts it down.
    hitTimer = cooldown;
    for (const Ref<UIEnergyBlock>& one : blocks)
        if (!one->HasCharge()) return one->GainCharge();
}

// Takes the rightmost charge each time. A count beyond what is left does nothing more.
void UIEnergyBar::LoseCharge(int count) {
    for (; count > 0; --count)
        if (UIEnergyBlock* last = GetLastHP()) last->UseCharge();
}

void UIEnergyBar::RestoreAll() {
    for (const Ref<UIEnergyBlock>& one : blocks)
        if (!one->HasCharge()) one->GainCharge();
}

// The first block is enough to look at, because charges fill from the left and are lost from the
// right.
bool UIEnergyBar::HasCharge() const { return !blocks.empty() && blocks.front()->HasCharge(); }

bool UIEnergyBar::HasMaxCharge() const {
    // With a maxHealth of 0 this wraps to a huge number, and the comparison below answers false.
    const auto last = std::size_t(maxHealth - 1);
    return last < blocks.size() && blocks[last]->HasCharge();
}

// Answers the place of the rightmost charged block, which equals the number of charges as long as
// there is no gap between them.
int UIEnergyBar::GetChargeCount() const {
    for (int i = int(blocks.size()); i > 0; --i)
        if (blocks[std::size_t(i - 1)]->HasCharge()) return i;
    return 0;
}

UIEnergyBlock* UIEnergyBar::GetLastHP() const {
    const int count = GetChargeCount();
    return count > 0 ? blocks[std::size_t(count - 1)].get() : nullptr;
}

// --- Colour

void UIEnergyBar::onStep() {
    constexpr float easing = 5, medium = 0.7f;
    countDown(hitTimer, Clock::stepTime);
    const int hp = GetChargeCount();
    const UIEnergyBlock* last = GetLastHP();
    for (const Ref<UIEnergyBlock>& one : blocks) one->SetIsLast(one == last, one == last && hp < 2);

    // Of 3 blocks the limit is 2.1, so 2 charges count as medium; of 8 it is 5.6, so 5 do and 6
    // don't. Below 2 the colour for one point wins, also at 0.
    const bool isMedium = float(hp) < medium * float(maxHealth);
    const Colour target = hp < 2 ? oneHpColor : isMedium ? medHpColor : color;
    currentColor = blend(currentColor, target, easing * Clock::stepTime);
    colourBlocks();
}

void UIEnergyBar::colourBlocks() {
    for (const Ref<UIEnergyBlock>& one : blocks) one->SetColor(currentColor);
}

// --- The player's health

void UIHealthEnergyBar::onStart() {
    logInfo("LOAD HP: ", ownHealth());
    UIEnergyBar::onStart();
}

int UIHealthEnergyBar::ownHealth() const {
    constexpr int most = 8;  // as the title shows them; a damaged record may hold any number
    const int saved = GameSave::currentSave ? GameSave::currentSave->GetCountKey("max_hp") : 0;
    // A record of 0 or 1 counts as none and gives baseMaxHealth.
    return saved > 1 ? std::min(saved, most) : baseMaxHealth;
}

// Expects a count that includes the bonus.
void UIHealthEnergyBar::SetPermanentHP(float count) {
    logInfo("Set hp: ", count);
    UIEnergyBar::SetPermanentHP(count);
    if (GameSave::currentSave)
        GameSave::currentSave->SetCountKey("max_hp", maxHealth - healthBonus);
    if (PlayerGlobal::instance) PlayerGlobal::instance->SetMaxHP(maxHealth);
}

// --- Charges of the powers

void UIArrowEnergyBar::onStep() {
    if (const UIArrowChargeBar* pool = UIArrowChargeBar::instance.get();
        pool && !pool->nodeList.empty()) {
        // Parts of a charge are cut off: 2.7 shows as 2.
        const int most = int(pool->nodeList.size()), charges = int(pool->currentCharge);
        // Comes before the charges, because a rebuilt row starts afresh and has to be compared
        // with the pool after that.
        if (most != maxHealth) SetPermanentHP(float(most));
        if (charges != GetChargeCount()) SetValue(charges);
    }
    // Runs last, so that the colour and the last block follow the charges set just now.
    UIEnergyBar::onStep();
}
