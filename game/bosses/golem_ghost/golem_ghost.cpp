/*
 * Lets a ghost trail the player until a keyhole catches it, then carries it in along curves.
 * onStep chooses the mode: follow as long as there is no destination, then enterPlace, then leave
 * once final is set. The trigger of GolemGhostDestination starts the change by calling Collect,
 * and finish ends it by unlocking the keys on both sides. During the chase, velocity is the
 * ghost's own record of its speed, which blows and the pull toward the player change before it is
 * written to the body.
 */
#include "game/bosses/golem_ghost/golem_ghost.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"

COMPONENT(GolemGhost, DamageableCharacter,
          FIELDS(knockStrength, friction, playerInteractRadius, playerChasePower, respawnPoof,
                 collectCurve, finalCurve, alphaMesh))
COMPONENT(GolemGhostDestination, Component,
          FIELDS(keyhole, poof, animTarget, endTarget, flashColor))

// --- GolemGhost

void GolemGhost::onStart() {
    DamageableCharacter::onStart();
    need(*this, key, body, alphaMesh);
    spawnPosition = object().position();
    if (key->IsUnlocked()) object().destroy();
}

bool GolemGhost::ReceiveDamage(const Hit& hit) {
    constexpr float endless = 99;
    const bool isHit = DamageableCharacter::ReceiveDamage(hit);
    // Filled up after each blow, so damage never adds up from one to the next.
    SetHealth(endless);
    // The direction is the player's input, not the side the hit came from, and it replaces the old
    // speed instead of adding to it.
    if (PlayerGlobal::instance)
        velocity = unit(PlayerGlobal::instance->GetLastInput()) * knockStrength;
    // The pull toward the player has to build up again, which takes 2 seconds at 0.5 a second; at
    // full strength it would work against the blow at once.
    chaseInfluence = 0;
    SoundEngine::Event("GraveyardGhostHit", &object());
    return isHit;
}

void GolemGhost::onStep() {
    DamageableCharacter::onStep();
    if (!destination) return follow();
    final ? leave() : enterPlace();
}

void GolemGhost::follow() {
    constexpr float closeBy = 3, patience = 10, turning = 0.05f, growth = 0.5f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    const Vec3 here = object().position(), there = player->object().position();
    const Vec3 way = there - here;
    const bool isNear = length(way) < playerInteractRadius;
    if (!hasSeenOnce) {
        // It wakes only when the player is near and no solid layer lies between them. The line
        // starts one unit up, clear of the ground at its feet.
        hasSeenOnce = isNear && Globals::instance &&
                      !physics::lineBlocked(here + axis::up, there, Globals::instance->solidLayers);
        return;
    }
    if (isNear) respawnTimer = 0;
    if (isNear && length(way) > closeBy) {
        chaseInfluence = std::min(chaseInfluence + growth * Clock::stepTime, 1.0f);
        velocity += unit(way) * chaseInfluence * playerChasePower * Clock::stepTime;
    } else if ((respawnTimer += Clock::stepTime) >= patience) {
        return goHome();
    }
    // Applied per step, not per second: a blow of 8 is down to about 4 after 23 steps, so another
    // step length changes how far it flies.
    velocity *= friction;
    body->setVelocity(velocity);
    object().setRotation(blend(object().rotation(), lookAlong(flat(way)), turning));
}

void GolemGhost::goHome() {
    spawn(respawnPoof, object().position());
    object().setPosition(spawnPosition);
    spawn(respawnPoof, spawnPosition);
    hasSeenOnce = false;
    respawnTimer = 0;
    velocity = Vec3(0);
    // Needed here, because follow doesn't write to the body again until the ghost has seen the
    // player anew.
    body->setVelocity(velocity);
}

void GolemGhost::Collect(GolemGhostDestination* to) {
    // The first keyhole keeps the ghost; a second trigger on the way is ignored.
    if (destination || !to) return;
    SoundEngine::Event("GraveyardGhostEnterTrigger", &object());
    destination = to;
    startPose = {object().position(), object().rotation()};
    GameSave::rememberVictory(key->uniqueId);
}

/// It glides on for a second while the keyhole gets hold of it.
void GolemGhost::enterPlace() {
    constexpr float drawTime = 4;
    collectTween += Clock::stepTime / drawTime;
    collectIntroTween = std::min(collectIntroTween + Clock::stepTime, 1.0f);
    if (collectIntroTween >= 1) body->setVelocity(Vec3(0));
    const float part = collectCurve(collectTween);
    // The inner blend is the path from startPose to the keyhole, the outer one eases the ghost
    // onto it. At a collectIntroTween of 0.25 it covers a quarter of its distance to the path in
    // that step; from 1 on it is exactly on it.
    object().setPose(
        blend(object().position(),
              blend(startPose.position, destination->GetTargetPosition(), part), collectIntroTween),
        blend(object().rotation(),
              blend(startPose.rotation, destination->GetTargetRotation(), part),
              collectIntroTween));
    if (collectTween < 1) return;
    SoundEngine::Event("GraveyardGhostFinalMovement", &object());
    final = true;
}

void GolemGhost::leave() {
    static const ValueName alpha = "_Alpha";
    constexpr float leaveTime = 2, fading = 1.5f;
    // Keeps finish from running twice.
    if (finalTween >= 1) return;
    finalTween += Clock::stepTime / leaveTime;
    object().setPosition(blend(destination->GetTargetPosition(), destination->GetFinalPosition(),
                               finalCurve(finalTween)));
    // Reaches 0 at a finalTween of two thirds, about 1.3 seconds in; the ghost covers the rest of
    // the way unseen.
    const float left = clamp01(1 - fading * finalTween);
    alphaMesh->properties.set(alpha, left);
    alphaMesh->setEnabled(left > 0);
    if (finalTween >= 1) finish();
}

void GolemGhost::finish() {
    // Both keys have to be unlocked before AutoSave, or the save would lack them.
    key->Unlock();
    destination->FullyCollected();
    GameSave::GetSaveData()->AutoSave();
    object().destroy();
}

// --- GolemGhostDestination

void GolemGhostDestination::onStart() {
    if (const auto* light = object().getInChildren<Light>()) theLight = &light->object();
    need(*this, key, theLight, animTarget, endTarget, keyhole);
    unlocked = key->IsUnlocked();
    theLight->setOn(unlocked);
    keyhole->setOn(unlocked);
}

void GolemGhostDestination::onTriggerEnter(Collider& other) {
    auto* ghost = other.object().get<GolemGhost>();
    // unlocked is set as soon as a ghost touches the trigger, so a second one is turned away while
    // the first is still on its way in.
    if (unlocked || !ghost) return;
    unlocked = true;
    GameSave::rememberVictory(key->uniqueId);  // first: a ghost that is gone can fill no other
    ghost->Collect(this);
}

Vec3 GolemGhostDestination::GetTargetPosition() const { return animTarget->position(); }

Quat GolemGhostDestination::GetTargetRotation() const { return animTarget->rotation(); }

Vec3 GolemGhostDestination::GetFinalPosition() const { return endTarget->position(); }

void GolemGhostDestination::FullyCollected() {
    constexpr float flashTime = 0.2f;
    // Shown only now, some 6 seconds after the trigger: 4 for enterPlace and 2 for leave.
    keyhole->setOn(true);
    theLight->setOn(true);
    key->Unlock();
    ScreenFade::Flash(flashColor, flashTime);
    SoundEngine::Event("GraveyardGhostFlash", &object());
    if (poof) poof->setOn(true);
}
