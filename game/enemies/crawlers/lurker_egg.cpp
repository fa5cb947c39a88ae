/*
 * Death, half a second of the player's touch and a call from outside all end in `Explode`, which
 * throws the young one away from a given point and destroys the egg. The callers here differ in
 * that point and in the force they pass.
 */
#include "game/enemies/crawlers/lurker_egg.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "game/core/sound_engine.h"
#include "game/core/spawn_part.h"
#include "game/enemies/crawlers/ai_lurker.h"
#include "game/rooms/game_room.h"

COMPONENT(LurkerEgg, DamageableCharacter, FIELDS(contentsTemplate, explodeTemplate))

namespace {

bool isPlayer(const Collision& collision) {
    return collision.otherBody && collision.otherBody->object().tag == "Player";
}

}  // namespace

void LurkerEgg::Explode(Vec3 source, float modifier) {
    constexpr float stray = 0.1f;
    // Set before anything else, so that a second cause can't make it burst twice.
    if (std::exchange(didExplode, true)) return;
    const Vec3 place = object().position();
    const Vec3 way = unit(place - source) +
                     Vec3(chance().range(-stray, stray), 0, chance().range(-stray, stray));
    if (AI_Lurker* brain =
            spawnPart<AI_Lurker>(contentsTemplate, place, turnAbout(axis::up, heading(way)),
                                 GameRoom::GetCurrentContents()))
        brain->SpawnFromEgg(way, modifier);
    spawn(explodeTemplate, place);
    object().destroy();
}

void LurkerEgg::onDeathActions() {
    constexpr float depth = 2, stray = 0.5f, power = 0.6f;
    DamageableCharacter::onDeathActions();
    // The point lies 2 below and at most 0.5 aside on each axis, so the young one flies almost
    // straight up.
    Explode(object().position() +
                Vec3(chance().range(-stray, stray), -depth, chance().range(-stray, stray)),
            power);
}

void LurkerEgg::onCollisionEnter(const Collision& collision) {
    // A new touch starts from zero; short ones don't add up.
    if (isPlayer(collision)) collideTimer = 0;
}

void LurkerEgg::onCollisionStay(const Collision& collision) {
    constexpr float patience = 0.5f, power = 0.5f;
    if (didExplode || !isPlayer(collision)) return;
    collideTimer += Clock::stepTime;
    if (collideTimer < patience) return;
    SoundEngine::Event("LurkerDodge", &object());
    Explode(collision.otherBody->object().position(), power);
}
