/*
 * Acts on whatever is in its trigger, for as long as it stays there. The player goes to
 * drownPlayer; another Damageable that can drown takes a hit of 999, and the check for life keeps
 * a dead one from being hit again at each step.
 */
#include "game/world/objects/water/water_area.h"

#include "engine/physics/collider.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"

COMPONENT(WaterArea, Component, FIELDS(forceUseKillPlane))

void WaterArea::onTriggerStay(Collider& other) {
    constexpr float deadly = 999;
    constexpr auto drown = Damageable::DamageType::Drown;
    if (other.object().tag == "Player") return drownPlayer(other);
    Damageable* victim = Damageable::of(&other);
    if (!victim || !victim->IsAlive() || !victim->CanGetHitByDamageType(drown)) return;
    logInfo("WATER AREA: ", other.object().name);
    const Vec3 place = other.object().position();
    victim->ReceiveDamage({.damage = deadly, .poise = 0, .from = place, .type = drown});
}

void WaterArea::drownPlayer(Collider& player) {
    if (!PlayerGlobal::instance) return;
    const Vec3 place = player.object().position();
    Damageable* dmg = Damageable::of(&player);
    // Asked before StartDrowning, so that the hit comes with the first contact and isn't repeated
    // while he drowns.
    if (dmg && !PlayerGlobal::instance->IsDrowning())
        dmg->ReceiveDamage({.poise = 0, .from = place, .type = Damageable::DamageType::Drown});
    PlayerGlobal::instance->StartDrowning();
}
