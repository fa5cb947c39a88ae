/*
 * Puts one seed into the inventory at each trigger, then resets itself.
 */
#include "game/examples/seed_basket.h"

#include "game/weapons/inventory.h"

COMPONENT(SeedBasket, ButtonTarget)

void SeedBasket::Trigger() {
    ButtonTarget::Trigger();
    if (Inventory::instance) Inventory::instance->AddItem("seed", 1);
    Reset();
}
