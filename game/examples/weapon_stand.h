#pragma once
#include "game/core/button_target.h"

/// Holds a weapon that the player can take in exchange for his own.
class WeaponStand : public ButtonTarget {
public:
    std::string weaponId;    // of the item
    bool onlyFound = false;  // empty until the player has found the weapon

    void Trigger() override;

    void onStart() override;
};

/// Holds one of the ranged powers, also one that the player hasn't found yet.
class PowerStand : public ButtonTarget {
public:
    std::string powerId;  // of the item

    void Trigger() override;
};
