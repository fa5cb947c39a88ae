#include "game/ui/title/save_slot.h"

#include "engine/core/living.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_save.h"
#include "game/core/game_time_tracker.h"
#include "game/core/screen_fade.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/achievement_control.h"
#include "game/rooms/light_night.h"
#include "game/ui/menu/ui_flash.h"
#include "game/ui/title/credits_roll.h"
#include "game/weapons/inventory.h"
#include "game/weapons/powers/power_list.h"

RECORD(SaveSlot::PercentContributor, FIELDS(id, count, weight))
COMPONENT(SaveSlot, Component,
          FIELDS(saveId, inactiveContent, neverUsed, damaged, copyIsKept, noAnswer, activeContent,
                 gamePercent, gameTime, hpNodes, apNodes, iconArrows, iconArrowsUp, iconFire,
                 iconFireUp, iconBombs, iconBombsUp, iconHookshot, iconHookshotUp, deskRef, borders,
                 goldBorderColor, stats))
RECORD(TrinketDesk::DeskItem, FIELDS(objRef, reqKeyId))
COMPONENT(TrinketDesk, Component, FIELDS(saveId, itemList, weaponList))

namespace {

void show(const Ref<SceneObject>& object, bool on) {
    if (object) object->setOn(on);
}

void showFirst(const std::vector<Ref<SceneObject>>& nodes, int count) {
    for (int i = 0; i < int(nodes.size()); ++i) show(nodes[std::size_t(i)], i < count);
}

}  // namespace

// --- What the slot holds

void SaveSlot::onStart() {
    need(*this, gamePercent);
    readRecord();
    init();
}

void SaveSlot::readRecord() {
    saveFile = std::make_shared<GameSave>(saveId);
    saveFile->Load(false);
    show(inactiveContent, !saveFile->didLoad);
    show(activeContent, saveFile->didLoad);
    if (!saveFile->didLoad) return sayWhatIsMissing();
    populate();
    AchievementControl::CheckAchievementsInSaveFile(saveFile.get());
}

void SaveSlot::sayWhatIsMissing() {
    using Found = GameSave::Found;
    const Found found = saveFile->found;
    show(neverUsed, found == Found::nothing);
    show(damaged, found == Found::damage || found == Found::damageWithCopy);
    show(copyIsKept, found == Found::damageWithCopy);
    show(noAnswer, found == Found::noAnswer);
}

void SaveSlot::populate() {
    constexpr int fewestHearts = 3, fewestCharges = 4;
    constexpr float nearlyAll = 99.99f;  // the weights are fractions and seldom add up to 100
    showFirst(hpNodes, std::max(saveFile->GetCountKey("max_hp"), fewestHearts));
    const int extraCharges = saveFile->GetCountKey("extra_arrow_charges");
    showFirst(apNodes, std::clamp(extraCharges, 0, int(apNodes.size())) + fewestCharges);

    const auto showPower = [&](std::string_view name, const Ref<SceneObject>& plain,
                               const Ref<SceneObject>& upgraded) {
        const Power& power = *std::ranges::find(powers, name, &Power::name);
        const bool unlocked = !power.unlockKey || saveFile->IsKeyUnlocked(power.unlockKey);
        const bool isUpgraded = saveFile->IsKeyUnlocked(power.upgradeKey);
        show(plain, unlocked && !isUpgraded);
        show(upgraded, unlocked && isUpgraded);
    };
    showPower("arrows", iconArrows, iconArrowsUp);
    showPower("fire", iconFire, iconFireUp);
    showPower("bombs", iconBombs, iconBombsUp);
    showPower("hookshot", iconHookshot, iconHookshotUp);

    slotPercentageComplete = calculatePercent();
    writePercent();
    if (slotPercentageComplete >= nearlyAll) {
        logInfo("Set Gold - 100 percent complete: ", slotPercentageComplete);
        setGold();
    }
    if (gameTime) gameTime->text = saveFile->GetGameTimeString();
}

void SaveSlot::writePercent() {
    gamePercent->text = DialogueManager::Decimal(slotPercentageComplete) + "%";
}

/// The language may have changed since.
void SaveSlot::onEnable() {
    if (!IsEmpty()) writePercent();
}

float SaveSlot::calculatePercent() const {
    double percent = 0;  // many small shares: 99.6 and not 99.60002
    for (const PercentContributor& stat : stats)
        percent += checkStat(stat.id, stat.count, stat.weight);
    return float(percent);
}

float SaveSlot::checkStat(const std::string& id, int count, float weight) const {
    if (count == 1) return saveFile->IsKeyUnlocked(id) ? weight : 0;
    return weight * float(saveFile->GetCountKey(id));
}

// --- Into the game

void SaveSlot::LoadSave() {
    useSaveFile();
    ScreenFade::storedFadeColor = Colour::white;
    if (const Ref<ScreenFade>& fader = ScreenFade::instance) {
        fader->SetColor(Colour::white, false);
        fader->FadeOut(1, true);
        fader->LockFade();
    }
    GameSceneManager::LoadSceneFadeOut({.scene = sceneToLoad(),
                                        .door = saveFile->GetSpawnID(),
                                        .dontSave = true,
                                        .rereadSave = true});
}

/// Whoever has won and closed the game before the end of the credits sees them now.
std::string SaveSlot::sceneToLoad() const {
    const bool missedCredits =
        saveFile->IsKeyUnlocked("c_loddead") && !saveFile->IsKeyUnlocked(CreditsRoll::seenKey);
    return missedCredits ? "credits" : saveFile->GetSpawnScene();
}

void SaveSlot::useSaveFile() {
    GameSave::currentSave = saveFile;
    if (!saveFile->didLoad && Inventory::instance) Inventory::instance->LoadDefaultValues();
    LightNight::SetNightState(saveFile->GetNightState());
    if (GameTimeTracker::instance) GameTimeTracker::instance->SetTime(saveFile->GetGameTime());
}

bool SaveSlot::IsEmpty() const { return !saveFile || !saveFile->didLoad; }

void SaveSlot::EraseSave() {
    saveFile->Erase();
    readRecord();
    if (deskRef) deskRef->Load();
    setWhite();
}

// --- Colours

void SaveSlot::init() {
    if (std::exchange(didInit, true)) return;
    // Those that are off count, too: an erased slot shows its other panel.
    for (CanvasElement* element : object().getAllInChildren<CanvasElement>(true))
        colours.push_back({element, element->colour, element->colour});
}

SaveSlot::Stored* SaveSlot::stored(const CanvasElement& element) {
    const auto found = std::find_if(colours.begin(), colours.end(),
                                    [&](const Stored& one) { return one.element == &element; });
    return found == colours.end() ? nullptr : &*found;
}

void SaveSlot::tint(CanvasElement& element) {
    element.colour = element.colour * goldBorderColor;
    if (Stored* known = stored(element)) known->selection = goldBorderColor;
}

void SaveSlot::setGold() {
    init();
    for (Image& border : living(borders)) tint(border);
    tint(*gamePercent);
    AchievementControl::UnlockAchievement("ach_chore");
}

void SaveSlot::setWhite() {
    init();
    for (Stored& one : colours) {
        one.selection = one.first;
        if (one.element) one.element->colour = one.first;
    }
    for (Image& border : living(borders)) border.colour = Colour::white;
    gamePercent->colour = Colour::white;
}

void SaveSlot::SetSelection(bool selected) {
    constexpr float dimmed = 0.5f;
    init();
    for (const Stored& one : colours)
        if (one.element) one.element->colour = one.selection * (selected ? 1 : dimmed);
}

void SaveSlot::SetCanFlash(bool value) {
    if (UIFlash* flash = object().getInChildren<UIFlash>()) flash->SetCanFlash(value);
}

// --- The desk

void TrinketDesk::loadSave() {
    saveFile = saveId.empty() ? GameSave::currentSave : std::make_shared<GameSave>(saveId);
    if (!saveId.empty()) saveFile->Load(false);
    if (!saveFile || !saveFile->didLoad) {
        logInfo("Trinket desk no save at: ", saveId);
        return loadDefaults();
    }
    logInfo("Trinket desk Loaded: ", saveId);
    initTrinkets();
    initWeapons();
}

void TrinketDesk::initTrinkets() {
    for (const DeskItem& item : itemList)
        show(item.objRef, saveFile->GetCountKey(item.reqKeyId) > 0);
}

void TrinketDesk::initWeapons() {
    bool found = false;
    for (const DeskItem& weapon : weaponList) {
        const bool held = saveFile->GetWeaponId() == weapon.reqKeyId;
        show(weapon.objRef, held);
        found = found || held;
    }
    if (!found) showOnlyFirstWeapon();
}

void TrinketDesk::showOnlyFirstWeapon() {
    for (const DeskItem& weapon : weaponList) show(weapon.objRef, &weapon == &weaponList.front());
}

void TrinketDesk::loadDefaults() {
    showOnlyFirstWeapon();
    for (const DeskItem& item : itemList) show(item.objRef, false);
}
