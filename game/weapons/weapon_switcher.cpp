/*
 * Lets the player choose a power with the d-pad and keeps the icons in line with the save record
 * and with what he holds. One index counts for `powers`, `dpadIcons` and `selected` alike, so
 * their order must agree. A choice goes from the button through choose to the equipment, under the
 * weapon id that the icon carries. In the other direction, each step with input compares the held
 * item with the last known id and moves the selection after it.
 */
#include "game/weapons/weapon_switcher.h"

#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/ui/hud/dpad_selection_icon.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/power_list.h"

COMPONENT(WeaponSwitcher, Component, FIELDS(dpadIcons))

namespace {

// Without a save record no key counts as set, which leaves him only the powers that need none.
bool isSet(const char* key) {
    return GameSave::currentSave && GameSave::currentSave->IsKeyUnlocked(key);
}

void set(const char* key) {
    if (GameSave::currentSave) GameSave::currentSave->SetKeyState(key, true, false);
}

}  // namespace

void WeaponSwitcher::onStart() {
    for (DpadSelectionIcon& icon : living(dpadIcons)) icon.ForceOff();
    updateIconVisuals(selected);
    checkUnlocks();
}

// --- What he has

bool WeaponSwitcher::Unlock(std::string_view name) {
    const auto* power = std::ranges::find(powers, name, &Power::name);
    if (power == std::end(powers)) return false;
    // A power without a key is there already; unlocking it changes nothing and still gives true.
    if (power->unlockKey) set(power->unlockKey);
    checkUnlocks();
    return true;
}

void WeaponSwitcher::_unlockAll() {
    for (const Power& power : powers) Unlock(power.name);
}

// Needs an index within `powers`: TrySwitchWeapon checks the range before it asks.
bool WeaponSwitcher::IsUnlocked(int direction) const {
    const char* key = powers[direction].unlockKey;
    return !key || isSet(key);
}

bool WeaponSwitcher::HasChoice() const {
    int count = 0;
    for (int i = 0; i < int(std::size(powers)); ++i) count += IsUnlocked(i);
    return count > 1;
}

bool WeaponSwitcher::IsUpgraded(std::string_view id) const {
    return std::any_of(std::begin(powers), std::end(powers),
                       [&](const Power& one) { return one.name == id && isSet(one.upgradeKey); });
}

void WeaponSwitcher::checkUnlocks() {
    // Either list may be the shorter one, and an empty place among the icons is passed over.
    for (int i = 0; i < int(std::min(dpadIcons.size(), std::size(powers))); ++i) {
        const Ref<DpadSelectionIcon>& icon = dpadIcons[std::size_t(i)];
        if (!icon) continue;
        if (powers[i].unlockKey) icon->SetUnlocked(IsUnlocked(i));
        if (isSet(powers[i].upgradeKey)) icon->SetUpgraded();
    }
}

void WeaponSwitcher::Upgrade(std::string_view str) {
    for (int i = 0; i < int(std::size(powers)); ++i) {
        if (powers[i].name != str) continue;
        set(powers[i].upgradeKey);
        // The key is set before the power is taken anew, and that happens even if it was the
        // selected one.
        choose(i);
    }
    checkUnlocks();
}

// --- What he holds

void WeaponSwitcher::choose(int direction) {
    selected = direction;
    if (selected < int(dpadIcons.size()) && dpadIcons[std::size_t(selected)])
        switchWeapon(dpadIcons[std::size_t(selected)]->weaponId);
    updateIconVisuals(selected);
}

void WeaponSwitcher::Refresh() {
    choose(selected);
    checkMenuWeaponSwitch();
}

void WeaponSwitcher::TrySwitchWeapon(int dpadDirection) {
    if (dpadDirection < 0 || dpadDirection >= int(std::size(powers))) return;
    if (IsUnlocked(dpadDirection) && dpadDirection != selected) choose(dpadDirection);
}

void WeaponSwitcher::onStep() {
    if (!PlayerGlobal::instance || PlayerGlobal::instance->InputPaused()) return;
    for (int i = 0; i < int(std::size(powers)); ++i) {
        // A locked power doesn't end the search, the first unlocked one does: with up and right
        // tapped in the same step the arrows win, even if they are already selected.
        if (!Buttons::Tapped(powers[i].button) || !IsUnlocked(i)) continue;
        TrySwitchWeapon(i);
        break;
    }
    checkMenuWeaponSwitch();
}

void WeaponSwitcher::switchWeapon(const std::string& id) {
    if (id.empty() || !PlayerEquipment::instance) return;
    SoundEngine::Event("MagicSwitch", &PlayerEquipment::instance->object());
    // Noted along with the change, so that checkMenuWeaponSwitch finds no difference once the
    // equipment holds this item.
    currentWeaponId = id;
    PlayerEquipment::instance->SetLeftHandWeapon(id, false, true);
}

/// A menu or a loaded record may have put another power into his hand.
void WeaponSwitcher::checkMenuWeaponSwitch() {
    const InventoryItem* held =
        PlayerEquipment::instance ? PlayerEquipment::instance->GetLeftHandWeapon() : nullptr;
    if (!held || held->id == currentWeaponId) return;
    // Noted even if no icon has this id: the icons are then searched only once, and the selection
    // stays where it was.
    currentWeaponId = held->id;
    for (std::size_t i = 0; i < dpadIcons.size(); ++i) {
        if (!dpadIcons[i] || dpadIcons[i]->weaponId != currentWeaponId) continue;
        selected = int(i);
        return updateIconVisuals(selected);
    }
}

void WeaponSwitcher::updateIconVisuals(int id) {
    logInfo("Set DPAD icon: ", id);
    for (std::size_t i = 0; i < dpadIcons.size(); ++i)
        if (dpadIcons[i]) dpadIcons[i]->SetHighlighted(int(i) == id);
}
