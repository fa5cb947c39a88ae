#pragma once
#include <map>

#include "engine/engine.h"

class InventoryItem;

/// What the hero holds: a weapon in the right hand and another one at hand, a power in the left, up to
/// four enchantments. The save record keeps it.
class PlayerEquipment : public Component {
public:
    enum class PlayerEquipSlot {
        None,
        LeftHand,
        LeftHandAlt,
        RightHand,
        RightHandAlt,
        Enchant1,
        Enchant2,
        Enchant3,
        Enchant4
    };
    static inline Ref<PlayerEquipment> instance;

    std::map<PlayerEquipSlot, Ref<InventoryItem>> equipmentList;  // of the hands

    InventoryItem* GetRightHandWeapon() const { return held(PlayerEquipSlot::RightHand); }
    InventoryItem* GetLeftHandWeapon() const { return held(PlayerEquipSlot::LeftHand); }
    /// With `save` the current save record takes over the choice.
    void SetRightHandWeapon(std::string_view weaponId, bool save);
    void SetLeftHandWeapon(std::string_view weaponId, bool secondary, bool save);
    /// The one that he had before; `SwitchWeapon` lets the two change places.
    InventoryItem* GetSecondWeapon() const { return held(PlayerEquipSlot::RightHandAlt); }
    void SetSecondWeapon(InventoryItem& item);
    void SwitchWeapon();
    /// Into the hand that the item is for.
    void SetWeapon(PlayerEquipSlot slot, InventoryItem& item);
    /// `slotId` counts from 0; none takes the old one off.
    void SetEnchant(int slotId, InventoryItem* enchantItem);
    InventoryItem* GetItemInSlot(PlayerEquipSlot slot) const;
    /// As the save record says; a new game has the sword and the bow.
    void LoadWeaponChoices();
    Colour GetArrowColor() const;

    void onCreate() override;
    void onStart() override;

private:
    InventoryItem* held(PlayerEquipSlot slot) const;
};
ENUM_NAMES(PlayerEquipment::PlayerEquipSlot, "None", "LeftHand", "LeftHandAlt", "RightHand",
           "RightHandAlt", "Enchant1", "Enchant2", "Enchant3", "Enchant4")
