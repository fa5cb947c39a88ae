/*
 * Moves an elevator between two ends. While idle, onStep waits for a call; then it closes the
 * door, travels, and on arrival flips goingUp and opens the door again. An idle elevator with
 * goingUp set therefore stands below. The call keys are written as well as read, so that they
 * agree with where it is going. The dumbell variant drives its parts from the same elevatorTween,
 * and the spawn check uses force to bring the elevator to the player's end.
 */
#include "game/world/objects/elevators/elevator.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/platforms/carry.h"

COMPONENT(Elevator, Component,
          FIELDS(startTransform, bottom, timeToMove, movementCurve, invertDownCurve, enterKey,
                 exitKey, callDownKey, callUpKey, toggleKey, door, doorUpPos, doorDownPos,
                 doorDropCurve, doorOpenCurve, doorCloseTime, doorCollider, screenShake,
                 startElevatorSound, endElevatorSound, elevatorFinishedSyncTime, startRoom, endRoom,
                 active, goingUp, elevatorTween) CALLS(ForceTop, ForceBottom, checkRoom))
COMPONENT(ElevatorDumbell, Elevator,
          FIELDS(dumbell, dumbellModifier, wheel, wheelMovementMultiplier, wheelRope, ropeLength))
COMPONENT(ElevatorSpawnCheck, Component, FIELDS(elevator, forceTop, checkFrames))

namespace {

bool isUnlocked(const Ref<BaseKey>& key) { return key && key->IsUnlocked(); }
bool isLocked(const Ref<BaseKey>& key) { return key && key->IsLocked(); }
void unlock(const Ref<BaseKey>& key) {
    if (key) key->Unlock();
}
void lock(const Ref<BaseKey>& key) {
    if (key) key->Lock();
}

}  // namespace

void Elevator::init() {
    // force may come before onStart. Reading the ends only once keeps startPos from being taken
    // after the object has moved.
    if (std::exchange(didInit, true)) return;
    startPos = startTransform ? startTransform->position() : object().position();
    endPos = bottom->position();
}

void Elevator::onStart() {
    need(*this, bottom);
    init();
    masterKey = object().get<BaseKey>();
    if (!goingUp) unlock(callUpKey);
    if (doorCollider) doorCollider->setOn(active);
    moveDoor(doorOpenCurve);
}

void Elevator::onStep() {
    if (!active) {
        if (isCalled()) enterElevator();
        rearmEnterKey();
    }
    // Asked again, because a call above may just have set active; the door then starts to close in
    // this same step.
    if (!active)
        openDoor();
    else if (doorTimer < 1)
        closeDoor();
    else
        travel();
}

// --- When it goes

bool Elevator::isCalled() const {
    return isUnlocked(enterKey) || isUnlocked(goingUp ? callUpKey : callDownKey) ||
           (goingUp ? isLocked(toggleKey) : isUnlocked(toggleKey));
}

void Elevator::enterElevator() {
    playedElevatorFinished = false;
    active = true;
    SoundEngine::Event(startElevatorSound, &object());
    if (doorCollider) doorCollider->setOn(true);
    doorTimer = doorCloseTime > 0 ? 0 : 1;
    offerEntry(false);
    tellWhereTo(goingUp);
    unlock(masterKey);
}

void Elevator::tellWhereTo(bool up) const {
    // The key locked here is the one that isCalled reads after arrival, when goingUp has flipped.
    // Left unlocked, it would start the return trip at once.
    lock(up ? callDownKey : callUpKey);
    unlock(up ? callUpKey : callDownKey);
}

/// Whoever it has carried must step out first.
void Elevator::rearmEnterKey() {
    if (!active && enterKey && !enterKey->object().isOn() && isLocked(exitKey)) offerEntry(true);
}

void Elevator::offerEntry(bool on) const {
    if (!enterKey) return;
    enterKey->Lock();
    enterKey->object().setOn(on);
}

void Elevator::elevatorFinished() {
    if (!std::exchange(active, false)) return;
    if (doorCollider) doorCollider->setOn(false);
    doorTimer = 1;
    goingUp = !goingUp;
}

void Elevator::force(float end) {
    init();
    elevatorTween = end;
    object().setPosition(place());
    elevatorFinished();
    // elevatorFinished flips goingUp only if a trip was under way, so the direction is set
    // outright here.
    goingUp = end == 1;
    tellWhereTo(!goingUp);  // else an older call would send it away again
}

void Elevator::checkRoom() {
    const GameRoom* room = GameRoom::currentRoom.get();
    const bool reachesEnd = !isLocked(masterKey);
    const bool isSeen =
        active || (room && (room == startRoom.get() || (room == endRoom.get() && reachesEnd)));
    for (MeshRenderer* mesh : object().getAllInChildren<MeshRenderer>()) mesh->setEnabled(isSeen);
    if (!room || !reachesEnd) return;
    if (room == startRoom.get() && goingUp) ForceTop();
    if (room == endRoom.get() && !goingUp) ForceBottom();
}

// --- The door

void Elevator::closeDoor() {
    // Clamped to exactly 1, which the test below relies on. With doorCloseTime 0.25 and steps of
    // 0.02 s each step adds 0.08, so closing takes 13 steps.
    doorTimer = std::min(1.0f, doorTimer + Clock::stepTime / doorCloseTime);
    if (doorTimer == 1) shake();
    moveDoor(doorDropCurve);
}

void Elevator::openDoor() {
    constexpr float speed = 2;
    if (doorTimer == 0) return;
    countDown(doorTimer, speed * Clock::stepTime);
    moveDoor(doorOpenCurve);
}

void Elevator::moveDoor(const Curve& curve) {
    if (door) door->setLocalPosition(doorUpPos + (doorDownPos - doorUpPos) * curve(doorTimer));
}

// --- On the way

void Elevator::travel() {
    const float end = goingUp ? 0 : 1;
    elevatorTween = moveTowards(elevatorTween, end, Clock::stepTime / timeToMove);
    // With timeToMove 3, going down at 0.85 leaves 0.45 s. That is within the default 0.5, so the
    // sound plays now, and the flag keeps it to once a trip.
    const float timeLeft = timeToMove * std::abs(end - elevatorTween);
    if (timeLeft <= elevatorFinishedSyncTime && !std::exchange(playedElevatorFinished, true))
        SoundEngine::Event(endElevatorSound, &object());
    carryTo(object(), place());
    if (elevatorTween != end) return;
    shake();
    elevatorFinished();
}

Vec3 Elevator::place() const {
    // Mirroring makes the way down start as the way up does. Take a curve of t * t: after a
    // quarter of the time the way up has covered 1 - 0.5625 = 0.4375, but the plain way down only
    // 0.0625. Mirrored, the way down gives 1 - 0.75 * 0.75 = 0.4375 too.
    const bool isMirrored = invertDownCurve && !goingUp;
    return blend(startPos, endPos,
                 isMirrored ? 1 - movementCurve(1 - elevatorTween) : movementCurve(elevatorTween));
}

void Elevator::shake() const {
    constexpr float sideways = 2, upright = 5;
    constexpr int steps = 6;
    if (screenShake) ScreenShake::ShakeXY(sideways, upright, steps, 0, &object());
}

// --- ElevatorDumbell

void ElevatorDumbell::onStart() {
    Elevator::onStart();
    need(*this, dumbell, wheel);
    dumbellStartPos = dumbell->position();
}

void ElevatorDumbell::onStep() {
    Elevator::onStep();
    const float turned = movementCurve(elevatorTween);
    const float below = movementCurve(1 - elevatorTween);
    wheel->setLocalRotation(
        turnAbout(axis::forward, repeat(wheelMovementMultiplier * 360 * turned, 360)));
    // The weight runs against the elevator, and its place in the scene belongs to an elevator that
    // is below. With ends 10 apart, a modifier of 0.5 and a curve from 0 to 1, it hangs 5 lower
    // while the elevator is above.
    carryTo(*dumbell, dumbellStartPos + (endPos - startPos) * below * dumbellModifier);
    if (!wheelRope) return;
    const Vec3 scale = wheelRope->localScale();
    wheelRope->setLocalScale({scale.x, 1 + below * ropeLength, scale.z});
}

// --- ElevatorSpawnCheck

void ElevatorSpawnCheck::onStep() {
    // The count waits for a player to exist, so time spent without one does not use it up. At 0
    // the volume no longer moves the elevator.
    if (checkFrames > 0 && PlayerGlobal::instance) --checkFrames;
}

void ElevatorSpawnCheck::onTriggerStay(Collider& other) {
    if (checkFrames <= 0 || !elevator || other.object().tag != "Player") return;
    forceTop ? elevator->ForceTop() : elevator->ForceBottom();
}
