/*
 * Slides a bridge away and back as its key, or without one StartMovement, tells it. A change
 * restarts timer, onStep runs it up to 1 and place turns it into a position. The picture shakes on
 * arrival.
 */
#include "game/world/objects/platforms/slide_bridge.h"

#include "game/core/base_key.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/platforms/carry.h"

COMPONENT(SlideBridge, Component,
          FIELDS(key, bridgeMesh, retracted, length, tween, timeToMove) CALLS(StartMovement))

void SlideBridge::onStart() {
    if (!bridgeMesh) return;
    pos = bridgeMesh->localPosition();
    if (key) retracted = key->IsUnlocked();
    place();
}

void SlideBridge::StartMovement(bool r) {
    // At rest timer goes from 1 to 0. Turned round at 0.3 it goes on from 0.7, so the way back
    // takes only the time already spent; with a curve symmetric about its middle the bridge
    // doesn't jump.
    if (std::exchange(retracted, r) != r) timer = 1 - timer;
}

void SlideBridge::onStep() {
    constexpr float shake = 5;
    constexpr int shakeSteps = 6;
    if (key) StartMovement(key->IsUnlocked());
    if (timer >= 1) return;
    timer = std::min(1.0f, timer + Clock::stepTime / timeToMove);
    place();
    if (timer == 1) ScreenShake::ShakeXY(shake, shake, shakeSteps, 0, &object());
}

void SlideBridge::place() {
    if (!bridgeMesh) return;
    const float away = length * (retracted ? tween(timer) : 1 - tween(timer));
    const Vec3 local = pos + axis::right * away;
    const SceneObject* parent = bridgeMesh->parent();
    carryTo(*bridgeMesh, parent ? parent->pointToWorld(local) : local);
}
