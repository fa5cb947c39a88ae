/*
 * Gathers the item definitions below the database's object once, when it is created, and answers
 * each lookup by walking that list from the front. An item put into the scene later isn't found.
 */
#include "game/weapons/inventory_item.h"

#include "engine/core/living.h"

COMPONENT(InventoryItem, Component,
          FIELDS(id, itemType, stackCount, maxStack, uiImage, unlocked, currencyCost,
                 specialItemRequirement, description, prefab))

COMPONENT(ItemDatabase, Component)

void ItemDatabase::onCreate() {
    instance = this;
    for (InventoryItem* item : object().getAllInChildren<InventoryItem>(true)) data.push_back(item);
    logInfo("Inventory database populated, contains: ", data.size());
}

InventoryItem* ItemDatabase::GetItem(std::string_view id) const {
    // Of two items with the same id the one gathered first wins.
    for (InventoryItem& item : living(data))
        if (item.id == id) return &item;
    return nullptr;
}

std::vector<InventoryItem*> ItemDatabase::GetItemsOfType(InventoryItem::Type type,
                                                         bool unlocked) const {
    std::vector<InventoryItem*> found;
    // The flag must match exactly: false asks for the locked items, not for all.
    for (InventoryItem& item : living(data))
        if (item.itemType == type && item.unlocked == unlocked) found.push_back(&item);
    return found;
}
