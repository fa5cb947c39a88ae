/*
 * The barrier and the sight of it run apart. onStep reads the keys and switches the collider at
 * once through seal, while onFrame moves lockTween towards isLocked and places the spikes to
 * match. Once completed is set, the lock key is read no more.
 */
#include "game/world/objects/doors/spike_door.h"

#include "engine/physics/collider.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"

COMPONENT(SpikeDoor, Component,
          FIELDS(lockTrigger, unlockTrigger, spikes, unlockedPoints, lockTime, lockCurve,
                 unlockTime))

void SpikeDoor::onStart() {
    need(*this, boxCollider);
    // Read before placeSpikes moves anything, since the scene holds the spikes raised. A missing
    // one still takes a slot, so that the indices keep matching unlockedPoints.
    for (const Ref<SceneObject>& spike : spikes)
        lockedPoints.push_back(spike ? spike->localPosition() : Vec3(0));
    completed = unlockTrigger && unlockTrigger->IsUnlocked(true);
    seal(false);
    if (!completed && (!lockTrigger || lockTrigger->IsUnlocked())) {
        lockDown(true);
        if (!lockTrigger) lockTween = 1;
    }
    placeSpikes();
}

void SpikeDoor::seal(bool on) {
    isLocked = on;
    boxCollider->setEnabled(on);
}

void SpikeDoor::lockDown(bool silent) {
    seal(true);
    if (!silent) SoundEngine::Event("SpikeDoorRaise", &object());
}

void SpikeDoor::endLockDown() {
    seal(false);
    completed = true;
    SoundEngine::Event("SpikeDoorDrop", &object());
}

void SpikeDoor::onStep() {
    if (isLocked) {
        // Locking the key again only pauses unlockTimer: 2 s now and 1 s later make up an
        // unlockTime of 3.
        if (!unlockTrigger || unlockTrigger->IsLocked()) return;
        if (unlockTimer < unlockTime)
            unlockTimer += Clock::frameTime();
        else
            endLockDown();
    } else if (!completed && (!lockTrigger || lockTrigger->IsUnlocked())) {
        lockDown(false);
    }
}

void SpikeDoor::onFrame() {
    const float target = isLocked ? 1.0f : 0.0f;
    if (lockTween == target) return;
    lockTween =
        lockTime > 0 ? moveTowards(lockTween, target, Clock::frameTime() / lockTime) : target;
    placeSpikes();
}

void SpikeDoor::placeSpikes() const {
    for (std::size_t i = 0; i < spikes.size() && i < unlockedPoints.size(); ++i)
        if (spikes[i])
            spikes[i]->setLocalPosition(
                blend(unlockedPoints[i], lockedPoints[i], lockCurve(lockTween)));
}
