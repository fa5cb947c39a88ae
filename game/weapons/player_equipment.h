#pragma once
#include "engine/engine.h"

class InventoryItem;
class WeaponControl;
class WeaponOffhandControl;

/// What the hero holds: a weapon in the right hand, a power in the left. The save record keeps both
/// choices.
class PlayerEquipment : public Component {
public:
    static inline Ref<PlayerEquipment> instance;

    InventoryItem* GetRightHandWeapon() const { return rightHandItem.get(); }
    InventoryItem* GetLeftHandWeapon() const { return leftHandItem.get(); }
    /// With `save` the current save record takes over the choice.
    void SetRightHandWeapon(std::string_view weaponId, bool save);
    void SetLeftHandWeapon(std::string_view weaponId, bool secondary, bool save);
    /// As the save record says; a new game has the sword and the bow.
    void LoadWeaponChoices();
    Colour GetArrowColor() const;

    void onCreate() override;
    void onStart() override;

private:
    Ref<InventoryItem> rightHandItem, leftHandItem;
};
