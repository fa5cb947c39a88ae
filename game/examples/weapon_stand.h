#pragma once
#include "game/world/objects/button_target.h"

/// Holds a weapon or an enchantment that the player can take in exchange for his own.
class WeaponStand : public ButtonTarget {
public:
    std::string weaponId;  // of the item

    void Trigger() override;
};

/// Holds one of the ranged powers, also one that the player hasn't found yet.
class PowerStand : public ButtonTarget {
public:
    std::string powerId;  // of the item

    void Trigger() override;
};
