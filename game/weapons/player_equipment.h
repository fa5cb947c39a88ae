#pragma once
#include "engine/engine.h"
#include "game/weapons/inventory_item.h"

/// What the hero holds: a weapon in the right hand, a power in the left.
class PlayerEquipment : public Component {
public:
    static inline Ref<PlayerEquipment> instance;

    InventoryItem* GetRightHandWeapon() const { return rightHandItem.get(); }
    InventoryItem* GetLeftHandWeapon() const { return leftHandItem.get(); }
    /// With `save` the current save record takes over the choice.
    void SetRightHandWeapon(std::string_view weaponId, bool save);
    void SetLeftHandWeapon(std::string_view weaponId, bool secondary, bool save);

    void onCreate() override;

private:
    Ref<InventoryItem> rightHandItem, leftHandItem;
};
