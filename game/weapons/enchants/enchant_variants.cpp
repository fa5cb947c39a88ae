/*
 * Registers the kinds of enchantment and holds the effects of those that act on a hit. The others
 * only answer questions with a factor or a yes or no.
 */
#include "game/weapons/enchants/enchant_variants.h"

#include "game/actors/burn_debuff.h"
#include "game/actors/player_global.h"

COMPONENT(Enchant_Fury, _Enchant, FIELDS(damageMultiplier))
COMPONENT(Enchant_Demolition, _Enchant, FIELDS(bombDamageMultiplier))
COMPONENT(Enchant_Swiftness, _Enchant, FIELDS(speedModifier))
COMPONENT(Enchant_Shadow, _Enchant, FIELDS(enemyVisionDistMultiplier))
COMPONENT(Enchant_Immunity, _Enchant, FIELDS(immuneTo, knockdown))
COMPONENT(Enchant_Might, _Enchant)
COMPONENT(Enchant_Lightfoot, _Enchant)
COMPONENT(Enchant_Greenthumb, _Enchant)
COMPONENT(Enchant_Blood, _Enchant, FIELDS(requiredCount))
COMPONENT(Enchant_Beast, _Enchant, FIELDS(damagePerStack, maxStacks, maxTime))
COMPONENT(FireEnchant, _Enchant, FIELDS(burnPrefab))

void Enchant_Blood::ActiveAbility(Damageable& target, float) {
    // Hits on the living don't count. With a requiredCount of 5, the fifth kill heals one unit and
    // the count starts again at 0.
    if (!target.IsAlive()) ++internalCount;
    if (internalCount < requiredCount) return;
    logInfo("HEAL VIA VAMPIRE");
    internalCount = 0;
    auto* player =
        PlayerGlobal::instance ? PlayerGlobal::instance->object().get<Damageable>() : nullptr;
    if (player) player->AddHealth(1);
}

void Enchant_Beast::ActiveAbility(Damageable&, float) {
    logInfo("Add stack: ", stacks, " power: ", power());
    // Each hit restarts the full time, even at maxStacks, and when it runs out all stacks go
    // together. Five stacks of 0.1 make a factor of 1.5.
    timer = maxTime;
    stacks = std::min(maxStacks, stacks + 1);
}

void Enchant_Beast::onFrame() {
    if (!countDown(timer, Clock::frameTime())) return;
    stacks = 0;
    logInfo("Clear Stacks");
}

void FireEnchant::ActiveAbility(Damageable& target, float) {
    if (target.IsAlive()) BurnDebuff::SetOnFire(target, burnPrefab.get());
}
