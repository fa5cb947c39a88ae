/*
 * Leaves an item and a soul where a character died. OnDeath rolls for the item at once and starts
 * the timer with which onFrame releases the soul.
 */
#include "game/actors/corpses/enemy_drop.h"

#include "game/rooms/game_room.h"
#include "game/weapons/inventory_item.h"

RECORD(EnemyDrop::ItemDrop, FIELDS(itemId, percentChance))
COMPONENT(EnemyDrop, Component, FIELDS(drops, soulDropPrefab) CALLS(OnDeath, DropSoul))

void EnemyDrop::OnDeath() {
    constexpr float untilSoul = 0.5f;
    // Set before the roll, so that the soul comes even without an item.
    dropTimer = untilSoul;
    const ItemDrop* drop = roll();
    if (!drop) return;
    logInfo("DROP ITEM: ", drop->itemId);
    const InventoryItem* item =
        ItemDatabase::instance ? ItemDatabase::instance->GetItem(drop->itemId) : nullptr;
    if (item && item->prefab)
        spawn(item->prefab, object().position());
    else
        logError(object().path(), " drops \"", drop->itemId, "\", which is no item with a prefab");
}

const EnemyDrop::ItemDrop* EnemyDrop::roll() const {
    float total = 0;
    for (const ItemDrop& drop : drops) total += drop.percentChance;
    // The first draw decides whether, the second which. Chances of 0.2 and 0.1 leave nothing in
    // 70% of cases; a second draw of 0.25 passes the first item and takes the second. An empty
    // list has total 0 and always ends here.
    if (chance().value() >= total) return nullptr;
    float left = chance().range(0.0f, total);
    for (const ItemDrop& drop : drops) {
        left -= drop.percentChance;
        if (left <= 0) return &drop;
    }
    return &drops.back();  // what rounding left over
}

void EnemyDrop::onFrame() {
    if (countDown(dropTimer, Clock::frameTime())) DropSoul();
}

void EnemyDrop::DropSoul() {
    logInfo("Make Soul");
    spawn(soulDropPrefab, object().position() + object().up(), noTurn,
          GameRoom::GetCurrentContents());
}
