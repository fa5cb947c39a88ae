/*
 * Follows the player with its head in each step and starts a bite when he is seen within reach.
 * From there the clip leads: StartDamage opens the time in which the jaws hurt, BiteDamage closes
 * it, and EndBite allows the next attack.
 */
#include "game/enemies/plants/ai_plant.h"

#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/core/sound_engine.h"

COMPONENT(AI_Plant, RootedPlant,
          FIELDS(attackDist) CALLS(OnDeath, StartDamage, BiteDamage, EndBite))

void AI_Plant::onStart() {
    RootedPlant::onStart();
    need(*this, ikLook, weaponHitbox);
}

void AI_Plant::onStep() {
    if (!PlayerGlobal::instance) return;
    if (!alive) return crumble();
    const Vec3 player = playerPosition();
    ikLook->LookAt(player, 1);
    if (!attacking && CanSeePlayer(false) && DistanceToPoint(player) < attackDist) {
        sound("BitePlantCharge");
        rotate = true;
        beginAttack("bite");
    }
    if (damaging) bite();
    if (rotate) turnToPlayer();
}

// --- Its jaws

void AI_Plant::StartDamage() {
    // Its heading is fixed from here to EndBite, so he can dodge sideways.
    rotate = false;
    damaging = true;
    sound("BitePlantBite");
}

void AI_Plant::BiteDamage() {
    endAim = true;
    // One last bite, so that the jaws strike at least once even if no step fell between the two
    // calls.
    bite();
    damaging = false;
}

void AI_Plant::EndBite() {
    attacking = false;
    rotate = true;
}

void AI_Plant::bite() const {
    constexpr float radius = 1.5f, length = 0.2f;
    const Vec3 jaws = weaponHitbox->position();
    for (const Strike::Target& one : Strike(jaws, radius, object().forward(), length))
        if (one->object().tag == "Player")
            one->ReceiveDamage(
                {.poise = 0.5f, .from = object().position(), .at = jaws, .force = 2});
}

void AI_Plant::OnDeath() {
    // A second report of its death changes nothing.
    if (!std::exchange(alive, false)) return;
    SoundEngine::Event("BitePlantDie");
    wither();
}
