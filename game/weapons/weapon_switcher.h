#pragma once
#include "engine/engine.h"

class DpadSelectionIcon;

/// The choice of the `powers` on the d-pad: up the bow, right the bomb, down the hookshot, left
/// the fire. The save record says which the player has, and which of them are better ones.
class WeaponSwitcher : public Component {
public:
    static inline Ref<WeaponSwitcher> instance;

    std::vector<Ref<DpadSelectionIcon>> dpadIcons;  // in the order above; set by the scene

    std::string currentWeaponId;
    int selected = 0;

    /// One of `powers`, by its name. False when there is none of that name.
    bool Unlock(std::string_view name);
    void UnlockFire() { Unlock("fire"); }
    void UnlockBombs() { Unlock("bombs"); }
    void UnlockHooskhot() { Unlock("hookshot"); }
    void _unlockAll();
    /// From now on the better one, in the player's hand.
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
    void checkUnlocks();
    void choose(int direction);
    void switchWeapon(const std::string& id);
    void updateIconVisuals(int id);
    void checkMenuWeaponSwitch();
};
