/*
 * Takes an iron gate apart in stages, each started by a timer of the one before. Pulling the lever
 * unlocks a key after a delay; a lock that opens bursts its padlock, then drops its spikes, and
 * moves the gate only when the spikes have finished. Spikes and padlock run their own timers once
 * told to start, and the gate asks the spikes each frame whether they are done. What was opened
 * before is removed or shown as pulled at the start.
 */
#include "game/world/objects/doors/iron_gate.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/scripts/shine.h"
#include "game/core/sound_engine.h"
#include "game/places/button_prompt_area.h"
#include "game/rooms/game_room.h"
#include "game/world/signals/sound_event_trigger.h"

COMPONENT(IronSpike, Component, FIELDS(endPos, dropCurve))
COMPONENT(IronLock, Component, FIELDS(burstEffect, soundTrigger))
COMPONENT(IronGate, BaseLock, FIELDS(unlockTime, unlockCurve, endPos, spikeDropTime, mainLock))
COMPONENT(IronPullSwitch, ButtonTarget, FIELDS(unlockDelay, targetHasLock))

// --- A spike

void IronSpike::onStart() { startPos = object().localPosition(); }

void IronSpike::Drop(float seconds) {
    maxDropTime = timer = seconds;
    // The way aside takes the first half of the time, the drop all of it.
    alignTimer = seconds / 2;
    dropped = true;
}

void IronSpike::onFrame() {
    // A drop of zero seconds ends here, before the divisions by maxDropTime, and counts as
    // finished at once.
    if (!dropped || timer <= 0) return;
    countDown(timer, Clock::frameTime());
    countDown(alignTimer, Clock::frameTime());
    const float aside = 1 - alignTimer / (maxDropTime / 2);
    const float left = timer / maxDropTime;
    // The drop runs fast at first and slows down. With 1 second in all, after 0.25 seconds aside
    // is 0.5, left is 0.75, and the curve is read at 1 - 0.5625 = 0.4375.
    object().setLocalPosition(startPos + endPos * aside + axis::up * dropCurve(1 - left * left));
}

// --- The padlock

void IronLock::onStart() {
    body = object().get<Body>();
    mesh = object().get<MeshRenderer>();
}

void IronLock::PopLock() {
    constexpr float lyingTime = 2, speed = 5;
    SoundEngine::Event("IronGateLockBreak", &object());
    delayTimer = lyingTime;
    if (body) {
        body->isKinematic = false;
        body->setVelocity(object().forward() * speed);
        body->setAngularVelocity(object().right());
    }
    spawn(burstEffect, object().position(), object().rotation());
    currentRoom = GameRoom::currentRoom;
    if (soundTrigger) soundTrigger->Trigger();
}

void IronLock::onFrame() {
    if (countDown(delayTimer, Clock::frameTime())) {
        for (SceneObject& child : object().children()) child.destroy();
        // Also the length of the dissolve in seconds, so that 1 - killTimer runs from 0 to 1.
        killTimer = 1;
    } else if (killTimer > 0) {
        dissolve(Clock::frameTime());
    }
    // Once burst, it doesn't outlast the room: a change of room removes it at once, whatever its
    // timers say. Before that currentRoom is unset and nothing happens here.
    if (currentRoom && currentRoom != GameRoom::currentRoom) object().destroy();
}

void IronLock::dissolve(float time) {
    static const ValueName amount = "_DissolveAmount";
    if (countDown(killTimer, time)) object().destroy();
    if (mesh) mesh->properties.set(amount, 1 - killTimer);
}

// --- The gate

void IronGate::onStart() {
    for (IronSpike* one : object().getAllInChildren<IronSpike>()) spikes.push_back(one);
    startPos = object().position();
    if (!shouldUnlock()) return;
    if (mainLock) mainLock->object().destroy();
    object().destroy();
}

void IronGate::PopLock() {
    constexpr float soon = 0.001f;
    // Must be above zero even without a padlock, because only a countdown that runs out makes
    // onFrame call unlockGate. At zero the spikes would never be told to drop.
    popLockTimer = mainLock ? 1 : soon;
    if (mainLock) mainLock->PopLock();
}

void IronGate::onFrame() {
    BaseLock::onFrame();
    if (!unlocked) return;
    if (popLockTimer > 0) {
        if (countDown(popLockTimer, Clock::frameTime())) unlockGate();
    } else if (dropped) {
        move();
    } else if (std::ranges::all_of(
                   spikes, [](const Ref<IronSpike>& one) { return !one || one->IsFinished(); })) {
        // Spikes that are gone count as finished, and a gate with no spikes gets here straight
        // away.
        dropped = true;
        SoundEngine::Event("IronGateDrop", &object());
    }
}

void IronGate::unlockGate() {
    SoundEngine::Event("IronGateSpikeShuffle", &object());
    // Set early, but it stands still until the spikes are down, since only move counts it.
    timer = unlockTime;
    for (IronSpike& one : living(spikes)) one.Drop(spikeDropTime);
}

void IronGate::move() {
    if (timer <= 0) return;
    countDown(timer, Clock::frameTime());
    // The default curve falls from 1 to 0, so the gate starts at startPos and ends at startPos -
    // endPos.
    object().setPosition(startPos - endPos * (1 - unlockCurve(1 - timer / unlockTime)));
}

// --- The lever

void IronPullSwitch::onStart() {
    need(*this, keyComponent, lockComponent);
    anim = object().get<Animator>();
    area = object().getInChildren<ButtonPromptArea>(true);
    shineScript = object().get<Shine>();
    offer(false);
    if (keyComponent->IsLocked()) return;
    pull();
    if (area) area->object().setOn(false);
    // Keeps onStep from calling SetPrepped, which would offer the pulled lever again.
    prepped = true;
}

void IronPullSwitch::offer(bool on) const {
    if (area) area->setEnabled(on);
    if (shineScript) shineScript->setEnabled(on);
}

void IronPullSwitch::pull() const {
    if (shineScript) shineScript->Stop();
    if (anim) anim->setTrigger("pull");
}

void IronPullSwitch::SetPrepped() {
    if (anim) anim->setTrigger("prep");
    prepped = true;
    offer(true);
}

void IronPullSwitch::onStep() {
    if (!prepped && lockComponent->IsUnlocked()) SetPrepped();
    if (!countDown(delay, Clock::frameTime())) return;
    keyComponent->Unlock();
}

void IronPullSwitch::Trigger() {
    if (!prepped || triggered) return;
    ButtonTarget::Trigger();
    pull();
    delay = unlockDelay;
    // A countdown from zero has nothing to run out, so onStep wouldn't unlock the key in this
    // case.
    if (delay <= 0) keyComponent->Unlock();
    SoundEngine::Event(targetHasLock ? "IronGateLockLever" : "IronGateLever", &object());
}
