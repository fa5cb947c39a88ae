/*
 * Passes the opening of a lock on to other things: it switches objects, drives an animator, sends
 * messages, triggers a target or spawns an object. This happens in doUnlock(), but DecisionLock
 * and ActivationLock can also act at the start or when disabled, and AnimationLock may go on over
 * several frames.
 */
#include "game/world/signals/relay_locks.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "game/core/button_target.h"
#include "game/core/spawn_part.h"
#include "game/rooms/game_room.h"
#include "game/world/signals/collectable_key.h"

COMPONENT(DecisionLock, BaseLock, FIELDS(objectList, turnOn, onLoadOnly))
COMPONENT(ActivationLock, DecisionLock, FIELDS(checkOnDisable, immediateKeyChecks, ignoreKeyIds))
COMPONENT(AnimationLock, BaseLock, FIELDS(unlockTrigger, transitionTime, openState))
COMPONENT(TriggerLock, BaseLock, FIELDS(receiveSignal))
COMPONENT(KeyButtonTrigger, BaseLock, FIELDS(target))
COMPONENT(MessageTrigger, BaseLock, FIELDS(target, message))
COMPONENT(SpawnOnUnlock, BaseLock, FIELDS(templateToSpawn, room, keyId))

// --- Objects on and off

void DecisionLock::onStart() {
    if (onLoadOnly && isUnlockedAtStart()) switchObjects();
}

void DecisionLock::doUnlock() {
    // The state at the start has decided then, and a later opening switches nothing.
    if (onLoadOnly) return;
    logInfo("UNLOCK ACTIVATION LOCK");
    for (SceneObject& one : living(objectList)) logInfo("TurnOn: ", one.name);
    switchObjects();
}

void DecisionLock::switchObjects() const {
    for (SceneObject& one : living(objectList)) one.setOn(turnOn);
}

bool ActivationLock::isUnlockedAtStart() const {
    return immediateKeyChecks ? KeysAreUnlockedImmediate() : KeysAreUnlocked();
}

bool ActivationLock::shouldUnlockImmediate() const {
    // With ignoreKeyIds it never opens this way, whatever the keys say.
    return !ignoreKeyIds && DecisionLock::shouldUnlockImmediate();
}

void ActivationLock::onDisable() {
    if (checkOnDisable && KeysAreUnlocked()) switchObjects();
}

// --- Animators

void AnimationLock::onStart() {
    need(*this, anim);
    if (unlocked) destroy();
}

void AnimationLock::forceOpen() {
    if (!openState.empty()) anim->play(openState);
}

void AnimationLock::doUnlock() {
    if (transitionTime > 0) {
        // unlockTrigger then names a float that onFrame raises, not a trigger. As transitionTime
        // is above 0 here, onFrame can divide by it.
        activeTween = true;
    } else {
        anim->setTrigger(unlockTrigger);
        destroy();
    }
}

void AnimationLock::onFrame() {
    BaseLock::onFrame();
    if (!activeTween) return;
    tween += Clock::frameTime() / transitionTime;
    anim->setFloat(unlockTrigger, tween);
    // Comes after setFloat, so that the animator gets a value of at least 1 before the lock goes.
    // With a transitionTime of 2 and frames of 0.02 s, that takes about 100 frames.
    if (tween >= 1) destroy();
}

// --- Messages

void TriggerLock::doUnlock() {
    for (SceneObject& one : living(receiveSignal))
        one.send("DoActivateTrigger", {}, Receiver::required);
}

void KeyButtonTrigger::doUnlock() {
    if (target) target->Trigger();
}

void MessageTrigger::doUnlock() {
    if (target) target->send(message, {}, Receiver::required);
}

// --- New objects

void SpawnOnUnlock::doUnlock() {
    // However often the lock opens, it spawns no second object.
    if (std::exchange(didUnlock, true)) return;
    SceneObject* parent = room ? room->contents.get() : GameRoom::GetCurrentContents();
    if (CollectableKey* collectable = spawnPart<CollectableKey>(
            templateToSpawn, object().position(), object().rotation(), parent))
        collectable->keyId = keyId;
}
