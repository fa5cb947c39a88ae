#pragma once
#include "engine/engine.h"

/// One item of the game. Its definition also holds how many of it the player owns, mirrored in
/// the save record under the item's id.
class InventoryItem : public Component {
public:
    enum class Type { Collectable, Consumable, EquipRightHand, EquipLeftHand, Enchant };

    std::string id;
    Type itemType = Type::Collectable;
    int stackCount = 0;
    int maxStack = 99;
    Ref<SceneObject> uiImage;  // template of its picture in the menus
    bool unlocked = true;
    int currencyCost = 0;
    std::string specialItemRequirement;
    std::string description;
    Ref<SceneObject> prefab;

    /// Ids of the texts to show.
    std::string GetItemName() const { return id + "_name"; }
    std::string GetItemDescription() const { return id + "_desc"; }
    bool IsUnique() const { return maxStack == 1; }
    void Use() {}
};
ENUM_NAMES(InventoryItem::Type, "Collectable", "Consumable", "EquipRightHand", "EquipLeftHand",
           "Enchant")

/// All item definitions: the InventoryItem components below this one's object.
class ItemDatabase : public Component {
public:
    static inline Ref<ItemDatabase> instance;

    std::vector<Ref<InventoryItem>> data;

    InventoryItem* GetItem(std::string_view id) const;
    std::vector<InventoryItem*> GetItemsOfType(InventoryItem::Type type, bool unlocked) const;

    void onCreate() override;
};
