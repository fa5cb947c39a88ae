/*
 * Three doors that follow the state of their lock each frame, each in its own way: two leaves
 * slide apart, a surface dissolves, a wall travels along two stretches. The base class has to run
 * first in the frame step, as the code after it reads unlocked. The first two also go back when
 * the lock closes, while the wall just stops. Doors found open at the start skip their sound.
 */
#include "game/world/objects/doors/sliding_doors.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/sound_engine.h"

COMPONENT(SlidingDoor, BaseLock,
          FIELDS(leftDoor, rightDoor, openCurve, closeCurve, openTime, maxOpenDistance))
COMPONENT(DissolveDoor, BaseLock, FIELDS(startKey, endKey, unlockDelay))
COMPONENT(SecretWallDoor, BaseLock, FIELDS(node1, node2, maxTime1, maxTime2, curve1, curve2))

// --- Two leaves

void SlidingDoor::onStart() {
    if (!shouldUnlock()) return;
    playedOpenSound = true;
    openTween = 1;
    place(1);
}

void SlidingDoor::place(float share) const {
    // Each leaf goes the whole distance, so the gap is twice that. With share 0.5 and a distance
    // of 2 they stand at -1 and 1.
    const Vec3 apart = axis::right * share * maxOpenDistance;
    if (leftDoor) leftDoor->setLocalPosition(-apart);
    if (rightDoor) rightDoor->setLocalPosition(apart);
}

void SlidingDoor::onFrame() {
    BaseLock::onFrame();
    if (unlocked && !std::exchange(playedOpenSound, true))
        SoundEngine::Event("PotDoorOpen", &object());
    const float target = unlocked ? 1.0f : 0.0f;
    if (openTween == target) return;
    openTween = moveTowards(openTween, target, Clock::frameTime() / openTime);
    // Closing reads its curve backwards, from 1 down to 0, as openTween falls.
    place(unlocked ? openCurve(openTween) : closeCurve(openTween));
}

// --- One that dissolves

void DissolveDoor::onStart() {
    need(*this, collide);
    mesh = object().get<MeshRenderer>();
    // A locked door isn't seen at first either; it takes shape over the first second.
    show(0);
    collide->setEnabled(!shouldUnlock());
}

void DissolveDoor::show(float share) {
    static const ValueName dissolve = "_DissolveAmount";
    timer = share;
    if (mesh) mesh->properties.set(dissolve, 1 - timer);
}

void DissolveDoor::onFrame() {
    BaseLock::onFrame();
    // From here on endKey alone decides about the lock. The swap happens once, even if startKey
    // stays unlocked.
    if (startKey && startKey->IsUnlocked() && !std::exchange(started, true)) key = {endKey};
    const float time = Clock::frameTime();
    if (!unlocked) {
        if (timer >= 1) return;
        show(std::min(timer + time, 1.0f));
        // It blocks as soon as it begins to appear, but lets through only when it has dissolved
        // completely.
        collide->setEnabled(true);
    } else if (unlockDelay > 0) {
        countDown(unlockDelay, time);
    } else if (timer > 0) {
        show(std::max(timer - time, 0.0f));
        if (timer <= 0) collide->setEnabled(false);
    }
}

// --- A wall

void SecretWallDoor::onStart() {
    need(*this, boxCollider);
    startPos = object().position();
    // A missing node takes the position before it, which makes its stretch one without movement.
    // The positions are read once, so the path stays the same if the nodes move later.
    node1Pos = node1 ? node1->position() : startPos;
    node2Pos = node2 ? node2->position() : node1Pos;
    if (shouldUnlock()) fullyUnlock();
}

void SecretWallDoor::fullyUnlock() {
    didPlaySound = true;
    // Leaves onFrame nothing to move.
    tween1 = tween2 = 1;
    object().setPosition(blend(node1Pos, node2Pos, curve2(1)));
    boxCollider->setEnabled(false);
}

void SecretWallDoor::onFrame() {
    BaseLock::onFrame();
    if (!unlocked) return;
    if (!std::exchange(didPlaySound, true)) SoundEngine::Event("MansionSecretOpen", &object());
    if (tween1 < 1) {
        tween1 += Clock::frameTime() / maxTime1;
        object().setPosition(blend(startPos, node1Pos, curve1(tween1)));
    } else if (tween2 < 1) {
        tween2 += Clock::frameTime() / maxTime2;
        object().setPosition(blend(node1Pos, node2Pos, curve2(tween2)));
        // The wall is solid on the first stretch and can be passed from the start of the second,
        // while it still moves.
        boxCollider->setEnabled(false);
    }
}
