/*
 * Runs a whip from the blow to the vine's return. ReceiveDamage starts it and decides whether the
 * player comes along; while he does, his input is paused and onLateFrame keeps him at the bone.
 * EndWhip sets him free, but moving stays true until EndAnimation, so no new blow counts before
 * then. The grip feeds the button into the same ReceiveDamage.
 */
#include "game/world/objects/ladders/vine_ladder.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/world/signals/base_lock.h"

COMPONENT(VineLadder, Damageable,
          FIELDS(moveBone, offset, locked, moving, movePlayer) CALLS(EndWhip, EndAnimation))
COMPONENT(VineLadderGrip, ButtonTarget, FIELDS(prompt))

// --- Its lock

void VineLadder::onStart() {
    Damageable::onStart();
    need(*this, anim, moveBone);
    theLock = object().get<BaseLock>();
    for (CapsuleCollider* one : object().getAllInChildren<CapsuleCollider>()) one->isTrigger = true;
    locked = isHeld();
    if (!locked) return;
    anim->setBool("locked", true);
    anim->play("Locked");
}

bool VineLadder::isHeld() const { return theLock && !theLock->KeysAreUnlocked(); }

void VineLadder::followLock() {
    // The exchange stores the new state and hands back the old one, so animator and sound hear
    // only of changes. The lock may also close again.
    const bool wasLocked = std::exchange(locked, isHeld());
    if (wasLocked == locked) return;
    anim->setBool("locked", locked);
    if (locked) return;
    logInfo("Locked!: ", object().name);
    SoundEngine::Event("VineLadderActivate", &object());
}

// --- The whip

bool VineLadder::ReceiveDamage(const Hit& hit) {
    constexpr float reach = 5, bladeReach = 6;
    constexpr float invulTime = 0.1f;
    if (locked || moving || !PlayerGlobal::instance) return true;
    // Measured from where the blow came from, not from the vine: a hit that starts far from the
    // player whips the vine but leaves him standing.
    const float d = distance(PlayerGlobal::instance->object().position(), hit.from);
    movePlayer = d < (hit.type == DamageType::Standard ? bladeReach : reach);
    anim->setTrigger("trigger");
    SoundEngine::Event("VineLadderInteract", &object());
    if (movePlayer) takePlayer();
    logInfo("MovePlayer: ", movePlayer, " hitDist: ", d);
    invulTimer = invulTime;
    moving = true;
    return true;
}

void VineLadder::takePlayer() {
    grabTween = 0;
    grabStart = PlayerGlobal::instance->object().position();
    PlayerGlobal::instance->PauseInput(*this);
    if (CameraMovementControl::instance) CameraMovementControl::instance->StopCamYTracking();
}

void VineLadder::onLateFrame() {
    if (moving && movePlayer) carryPlayer();
    followLock();
}

void VineLadder::carryPlayer() {
    constexpr float grabTime = 0.14f;  // seconds until it has him, wherever he stands
    if (!PlayerGlobal::instance) return;
    // Half of the way is done after 0.07 seconds. From 1 on he stays exactly at the bone plus
    // offset, wherever the clip moves it.
    grabTween = std::min(grabTween + Clock::frameTime() / grabTime, 1.0f);
    PlayerGlobal::instance->object().setPosition(
        blend(grabStart, moveBone->position() + offset, grabTween));
    PlayerGlobal::instance->SetVelocity(Vec3(0));
}

/// True when it has held the player.
bool VineLadder::letGo() {
    constexpr float cameraTime = 1;
    // Clearing movePlayer first makes this work once per whip, so onDisable after EndWhip does not
    // resume input twice. A true result also promises that the player exists, which EndWhip relies
    // on.
    if (!std::exchange(movePlayer, false) || !PlayerGlobal::instance) return false;
    PlayerGlobal::instance->UnPauseInput(*this);
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->StartCamYTracking(cameraTime);
    return true;
}

void VineLadder::EndWhip() {
    if (!letGo()) return;
    auto* move = PlayerGlobal::instance->object().get<PlayerMovementControl>();
    if (move) move->TakeMovementInput(-object().forward(), 1);
}

void VineLadder::EndAnimation() { moving = false; }

/// Its clip ends without a word.
void VineLadder::onDisable() {
    // Switched off in mid-whip, the vine would otherwise keep the player's input paused.
    letGo();
    moving = false;
}

void VineLadder::onStep() {
    // instead of Damageable's
    countDown(invulTimer, Clock::stepTime);
}

// --- VineLadderGrip

void VineLadderGrip::onStart() { need(*this, vine, prompt); }

void VineLadderGrip::Trigger() {
    ButtonTarget::Trigger();
    // The blow comes from the player's own place, so its distance is 0 and an idle, unlocked vine
    // takes him along.
    vine->ReceiveDamage({.from = PlayerGlobal::instance->object().position()});
}

void VineLadderGrip::onFrame() {
    if (prompt->isOn() == vine->locked) prompt->setOn(!vine->locked);
    // Ready for the next press once the vine has come to rest, or at once if it never started to
    // move.
    if (triggered && !vine->moving) Reset();
}
