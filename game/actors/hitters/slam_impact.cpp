/*
 * Hurts what stands in a ring, step after step while maxTime lasts. onStep chooses between the
 * player alone and whatever is in reach; AoeDamageCast is a separate single strike that ignores
 * the timer and spares the player.
 */
#include "game/actors/hitters/slam_impact.h"

#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/weapons/enchants/enchant.h"

COMPONENT(SlamImpact, Component, FIELDS(maxTime, playerOnly, damageType, enchant))

namespace {
constexpr float poise = 5, reach = 0.1f;
}

float SlamImpact::radius() const {
    const auto* sphere = object().get<SphereCollider>();
    return sphere ? sphere->radius : 0;
}

void SlamImpact::onStep() {
    if (maxTime <= 0) return;
    // The field itself counts down. Until it is used up, a new hit goes out in each step, and
    // whether a repeat counts is up to the target's ReceiveDamage.
    countDown(maxTime, Clock::stepTime);
    if (playerOnly) return hurtPlayer();
    const Vec3 centre = object().position();
    for (const Strike::Target& one : Strike(centre, radius(), axis::up, reach))
        one->ReceiveDamage(
            {.poise = poise, .from = centre, .at = one->object().position(), .type = damageType});
}

void SlamImpact::hurtPlayer() {
    if (!PlayerGlobal::instance) return;
    const SceneObject& player = PlayerGlobal::instance->object();
    const Ref<Damageable> damageable = player.get<Damageable>();
    const Vec3 centre = object().position(), place = player.position();
    // Measured to his position, not to the edge of his collider.
    if (!damageable || distance(centre, place) >= radius()) return;
    // The place of the hit lies one unit behind him as seen from the centre: at 3 for a player at
    // 2.
    damageable->ReceiveDamage({.poise = poise,
                               .from = centre,
                               .at = place + unit(place - centre),
                               .type = damageType,
                               .force = 2});
    // Asked again because the hit may have ended him.
    if (!enchant || !damageable) return;
    logInfo("Enchant used");
    enchant->ActiveAbility(*damageable, 1);
}

void SlamImpact::AoeDamageCast(float damage, float poiseDamage) {
    const Vec3 centre = object().position();
    // Grows with the object: a radius of 2 at a world scale of 1.5 reaches 3.
    for (const Strike::Target& one :
         Strike(centre, radius() * object().worldScale().x, axis::up, reach))
        if (one->object().tag != "Player")
            one->ReceiveDamage({.damage = damage,
                                .poise = poiseDamage,
                                .from = centre,
                                .at = one.hit.point,
                                .type = damageType});
}
