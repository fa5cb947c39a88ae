/*
 * Adds the quantity of each listed item to the inventory, then resets itself for the next time.
 */
#include "game/examples/item_basket.h"

#include "game/weapons/inventory.h"

COMPONENT(ItemBasket, ButtonTarget, FIELDS(items, quantity))

void ItemBasket::Trigger() {
    ButtonTarget::Trigger();
    if (Inventory::instance)
        for (const std::string& item : items) Inventory::instance->AddItem(item, quantity);
    Reset();
}
