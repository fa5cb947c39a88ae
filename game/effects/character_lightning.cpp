/*
 * Keeps a fixed set of bolts running from random bones to the ground. Each bolt has its own timer;
 * when it runs out, the bolt picks a new bone and a new end. Flash is separate and makes the whole
 * body flicker.
 */
#include "game/effects/character_lightning.h"

#include "engine/physics/physics.h"
#include "engine/render/line_renderer.h"
#include "game/actors/damageable_character.h"
#include "game/core/globals.h"

COMPONENT(CharacterLightning, Component,
          FIELDS(boneList, maxLightningBolts, lightningBoltTemplate, frequency) CALLS(Flash))

void CharacterLightning::onStart() {
    // The timers begin at 0, so each bolt strikes in its first late frame.
    for (int i = 0; i < maxLightningBolts; ++i)
        boltList.push_back({spawn(lightningBoltTemplate, Vec3(0), noTurn, &object()), nullptr, 0});
}

void CharacterLightning::onLateFrame() {
    for (Bolt& bolt : boltList) {
        if (!bolt.line) continue;
        bolt.timer -= Clock::frameTime();
        const bool strikesAnew = bolt.timer <= 0;
        if (strikesAnew && !boneList.empty())
            bolt.bone = boneList[std::size_t(chance().range(0, int(boneList.size())))];
        // The start follows the moving bone in every frame, while the end stays put until the next
        // strike.
        bolt.line->startPlace = (bolt.bone ? *bolt.bone : object()).position();
        if (!strikesAnew) continue;
        // At a frequency of 0.3 a bolt stays for 0.3 to 0.6 seconds.
        bolt.timer = chance().range(frequency, 2 * frequency);
        bolt.line->endPlace = groundNear(bolt.line->startPlace);
    }
}

Vec3 CharacterLightning::groundNear(Vec3 start) const {
    constexpr float nearest = 1, farthest = 5, depth = 30;
    // Goes on outwards from the object through the bone, 1 to 5 further, and then looks for ground
    // up to 30 below. Without ground the bolt ends in the air.
    const Vec3 place =
        start + unit(start - object().position()) * chance().range(nearest, farthest);
    if (!Globals::instance) return place;
    const auto ground = physics::ray(place, -axis::up, depth, Globals::instance->solidLayers);
    return ground ? ground->point : place;
}

/// A flash has the colours of the latest hit, which was somebody else's.
void CharacterLightning::Flash() {
    constexpr int flashes = 5;
    constexpr auto lightning = Damageable::DamageType::Lightning;
    auto* body = object().getInParents<DamageableCharacter>();
    if (!body || !body->IsAlive()) return;
    body->currentDamageType = lightning;
    body->ForceFlash(flashes, lightning);
}
