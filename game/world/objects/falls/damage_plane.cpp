/*
 * Anything damageable that falls in takes one deadly hit, while the player goes through a routine:
 * collision off, input paused, fade to black, a hit of its own kind, the move to his safe
 * position, and the picture again. Platforms and spawners are reset while the screen is still
 * dark. The kill plane has no way back: it hits whoever enters, switches the camera control off
 * and makes a player who is still alive die.
 */
#include "game/world/objects/falls/damage_plane.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/actors/damageable_character.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/world/objects/platforms/falling_platform.h"

COMPONENT(DamagePlane, Component,
          FIELDS(fadeOutTime, pauseTime, fadeInTime, fallingPlatformList, bullSpawnerList,
                 enemyDamageType))
COMPONENT(KillPlane, Component)

// --- Who falls in

void DamagePlane::onTriggerStay(Collider& other) {
    constexpr float deadly = 1000;
    const SceneObject& fallen = other.object();
    if (fallen.tag == "Player") {
        // This branch returns whether or not he is caught, so the deadly hit further down never
        // reaches the player.
        if (canCatchPlayer()) fall = startRoutine(catchPlayer());
        return;
    }
    Damageable* victim = Damageable::of(&other);
    if (!victim || fallen.tag == "MovingPlatform") return;
    victim->ReceiveDamage(
        {.damage = deadly, .poise = 0, .from = fallen.position(), .type = enemyDamageType});
}

/// Another plane may have caught him: then his ground sensor is off.
bool DamagePlane::canCatchPlayer() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // The trigger calls again for as long as he is inside, so a fall that is still being answered
    // must keep a second one from starting.
    return player && !player->IsOnMovingPlatform() && player->CanCollide() && fall.isFinished();
}

/// The player goes on to the next level: without this he would find no ground there.
void DamagePlane::onDestroy() {
    // The flag is set only from the fall to the end of the fade-out. A plane destroyed at another
    // time leaves his collision alone.
    if (holdsPlayer && PlayerGlobal::instance) PlayerGlobal::instance->SetCanCollide(true);
}

// --- The player's way back. A routine, since the room may be switched off behind him.

Routine DamagePlane::catchPlayer() {
    constexpr float lockTime = 1;
    PlayerGlobal::instance->SetCanCollide(false);
    holdsPlayer = true;
    PlayerGlobal::instance->PauseInput(lockTime);
    if (ScreenFade::instance) ScreenFade::instance->FadeOutBlack(fadeOutTime);
    co_await wait(fadeOutTime);
    // From here onDestroy() no longer touches his collision. No wait lies between this and
    // damage(), so the hand-over cannot be interrupted halfway.
    holdsPlayer = false;
    damage();
    co_await wait(pauseTime);
    if (!ScreenFade::instance) co_return;
    ScreenFade::instance->SetColor(Colour::black, false);
    ScreenFade::instance->FadeIn(fadeInTime, true);
}

/// At least until the next frame.
Routine DamagePlane::wait(float seconds) {
    do {
        co_await nextFrame();
        // With 0.4 seconds and frames of 0.15 the rest goes 0.25, 0.1, -0.05, so it resumes after
        // the third frame, a little late.
        seconds -= Clock::frameTime();
    } while (seconds > 0);
}

void DamagePlane::damage() {
    if (PlayerGlobal* player = PlayerGlobal::instance.get()) {
        // Read before the move, so that the hit comes from where he fell and not from the safe
        // place.
        const Vec3 here = player->object().position();
        if (auto* dmg = player->object().get<Damageable>())
            dmg->ReceiveDamage({.poise = 0, .from = here, .type = Damageable::DamageType::Hole});
        player->ResetToSafePosition();
    }
    resetPlatforms();
}

/// Without a list, those above it.
void DamagePlane::resetPlatforms() const {
    if (const Collider* volume = object().get<Collider>(); volume && fallingPlatformList.empty()) {
        const Bounds below = volume->bounds();
        for (FallingPlatform* one : world().all<FallingPlatform>()) {
            const Vec3 place = one->object().position();
            // The platform's height is replaced by that of the volume's centre, so only x and z
            // decide: one at (3, 40, 5) counts if the volume covers x 3 and z 5.
            if (below.contains({place.x, below.centre().y, place.z})) one->ForceReset();
        }
    }
    for (SceneObject& one : living(fallingPlatformList))
        one.send("ForceReset", {}, Receiver::required);
    for (SceneObject& one : living(bullSpawnerList))
        one.send("DeathPlaneTriggered", {}, Receiver::required);
}

// --- KillPlane

void KillPlane::onTriggerEnter(Collider& other) {
    constexpr float deadly = 99999, poiseDamage = 999;
    constexpr float above = 0.1f;
    const Vec3 place = other.object().position();
    if (Damageable* victim = Damageable::of(&other))
        victim->ReceiveDamage({.damage = deadly,
                               .poise = poiseDamage,
                               .from = place,
                               .at = place + axis::up * above});
    if (!other.object().get<PlayerMovementControl>()) return;
    // This comes before the test for life, so the camera also stays behind when the hit above has
    // already killed him.
    if (CameraMovementControl::instance) CameraMovementControl::instance->setEnabled(false);
    auto* player = other.object().get<DamageableCharacter>();
    if (!player || !player->IsAlive()) return;
    player->applyHealthChange(-player->maxHealth);  // a hit costs him one health, or none
    player->DieWithRagDoll();
}
