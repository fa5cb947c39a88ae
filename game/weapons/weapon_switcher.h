#pragma once
#include "engine/engine.h"

class DpadSelectionIcon;

/// The choice of the four powers on the d-pad: up the bow, right the bomb, down the hookshot, left
/// the fire. The save record says which the player has, and which of them are better ones.
class WeaponSwitcher : public Component {
public:
    static inline Ref<WeaponSwitcher> instance;

    std::vector<Ref<DpadSelectionIcon>> dpadIcons;  // in the order above; set by the scene

    std::string currentWeaponId;
    int selected = 0;

    void UnlockFire() { unlock("unlocked_fire"); }
    void UnlockBombs() { unlock("unlocked_bombs"); }
    void UnlockHooskhot() { unlock("unlocked_hookshot"); }
    void _unlockAll();
    /// "arrows", "bombs", "hookshot" or "fire": from now on the better one, in the player's hand.
    void Upgrade(std::string_view str);
    bool IsUpgraded(std::string_view id) const;
    bool IsUnlocked(int direction) const;
    /// More than one power to choose from.
    bool HasChoice() const;
    /// The chosen power anew, after something about it has changed.
    void Refresh();
    /// Nothing happens for a power that the player doesn't have.
    void TrySwitchWeapon(int dpadDirection);

    void onCreate() override { instance = this; }
    void onStart() override;
    void onStep() override;

private:
    void unlock(const char* key);
    void checkUnlocks();
    void choose(int direction);
    void switchWeapon(const std::string& id);
    void updateIconVisuals(int id);
    void checkMenuWeaponSwitch();
};
