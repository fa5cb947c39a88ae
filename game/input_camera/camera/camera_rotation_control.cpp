/*
 * Writes the local rotation of the camera's pivot from three sources: timed turns of the heading,
 * a free turn to any Euler angles, and overrides handed in frame by frame. An override leaves its
 * value and a flag in static members; `onFrame` uses them up and prepares a turn back to heading
 * 0, which runs as soon as no new override comes. The two kinds of rotation point only ask for
 * timed turns, one when the player leaves its box, the other when he enters its trigger.
 */
#include "game/input_camera/camera/camera_rotation_control.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(CameraRotationControl, Component, FIELDS(tweenCurve, rotationTime))
COMPONENT(CameraRotationPoint, Component, FIELDS(rightWall, leftWall))
COMPONENT(CameraRotationPointSimple, Component, FIELDS(rotationTarget, soundTrigger, speed))

void CameraRotationControl::onStart() {
    storedRotation = object().localRotation();
    // Who has died on a rail comes back without it.
    angleOverride = 0;
    // Both are static, so a new component would otherwise begin with what the last one left.
    heightOverride = usualHeight;
}

// --- Turns

void CameraRotationControl::turnTo(float heading) {
    // Starts from the present heading and height, so a turn that interrupts another goes on
    // without a jump.
    startAngle = angle;
    endAngle = heading;
    startHeight = heightOverride;
    tween = 0;
}

void CameraRotationControl::RotateLeft() {
    logInfo("CamLeft");
    turnTo(90);
}

void CameraRotationControl::RotateRight() {
    logInfo("CamRight");
    turnTo(0);
}

bool CameraRotationControl::Rotate(float a, float speed) {
    constexpr float same = 0.1f;
    // Compares with where the camera is, not where it is going: asked for 90 again at 45, it
    // starts a new turn from there. 0 and 360 count as different.
    if (std::abs(angle - a) <= same) return false;
    rotationSpeedMultiplier = speed;
    turnTo(a);
    return true;
}

void CameraRotationControl::RotateTo(Vec3 euler, float t) {
    eulerStart = object().localRotation();
    eulerTarget = fromEuler(euler);
    eulerTime = t;
    eulerTween = 0;
}

void CameraRotationControl::Reset(float t) { RotateTo(toEuler(storedRotation), t); }

void CameraRotationControl::OverrideRotation(float r, float lerpSpeed) {
    lockRotationControl = true;
    angleOverride = blendAngle(angleOverride, r, Clock::frameTime() * lerpSpeed);
}

void CameraRotationControl::OverrideHeight(float r, float lerpSpeed) {
    // Sets no flag, so alone it doesn't reach the pivot; a heading override has to come with it.
    heightOverride = blend(heightOverride, r, Clock::frameTime() * lerpSpeed);
}

// --- Every frame

void CameraRotationControl::onFrame() {
    // Before the free turn, which therefore wins when both write the rotation in one frame.
    updateHeading();
    if (eulerTween < 1) {
        eulerTween =
            eulerTime > 0 ? std::min(eulerTween + Clock::frameTime() / eulerTime, 1.0f) : 1;
        object().setLocalRotation(blend(eulerStart, eulerTarget, tweenCurve(eulerTween)));
    }
    // Taking the flag back here makes each override count for one `onFrame` only.
    isOverridden = std::exchange(lockRotationControl, false);
    if (!isOverridden) return;
    angle = angleOverride;  // from here it goes back as soon as nobody overrides it
    // Repeated in every overridden frame, so the turn home stays at its start and begins from the
    // last override.
    turnTo(0);
}

void CameraRotationControl::updateHeading() {
    if (lockRotationControl)
        return object().setLocalRotation(fromEuler({heightOverride, angleOverride, 0}));
    if (tween >= 1) return;
    // With a `rotationTime` of 1 and a speed of 2, a frame of 0.02 seconds adds 0.04, so the turn
    // takes half a second.
    tween += rotationTime > 0 ? Clock::frameTime() / rotationTime * rotationSpeedMultiplier : 1;
    if (tween >= 1) {
        tween = 1;
        storedRotation = object().localRotation();
    }
    const float share = tweenCurve(tween);
    // A plain blend of numbers, not the shorter way round: from 270 to 0 it passes 135 halfway.
    // `angleOverride` goes along so that a rail takes over from the heading in view.
    angleOverride = angle = startAngle + (endAngle - startAngle) * share;
    heightOverride = startHeight + (usualHeight - startHeight) * share;
    object().setLocalRotation(fromEuler({heightOverride, angle, 0}));
}

// --- CameraRotationPoint

void CameraRotationPoint::onStart() { box = object().get<BoxCollider>(); }

void CameraRotationPoint::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !box) return;
    const Vec3 place = player->object().position();
    // Only the step from inside to outside counts; a player who starts outside triggers nothing.
    const bool wasInside = std::exchange(inside, box->bounds().contains(place));
    if (wasInside && !inside) leave(place);
}

void CameraRotationPoint::leave(Vec3 place) const {
    // Measured along the world's axes from the object's position. x is tested first, so who leaves
    // a box of 10 by 10 at (6, 0, 7) from its middle goes East, not North.
    const Vec3 way = place - object().position(), half = box->size * 0.5f;
    ExitWall wall;
    if (way.x > half.x)
        wall = ExitWall::East;
    else if (way.x < -half.x)
        wall = ExitWall::West;
    else if (way.z > half.z)
        wall = ExitWall::North;
    else if (way.z < -half.z)
        wall = ExitWall::South;
    else
        return;  // through the floor or the ceiling
    logInfo("Exit: ", enumName(wall));
    const Ref<CameraRotationControl>& camera = CameraRotationControl::instance;
    if (!camera) return;
    if (wall == rightWall)
        camera->RotateRight();
    else if (wall == leftWall)
        camera->RotateLeft();
}

// --- CameraRotationPointSimple

void CameraRotationPointSimple::onTriggerEnter(Collider& other) {
    constexpr float same = 0.1f;
    const Ref<CameraRotationControl>& camera = CameraRotationControl::instance;
    if (other.object().tag != "Player" || lastUsed == this || !camera) return;
    // A point that had nothing to turn doesn't become `lastUsed`, so the one used before stays
    // blocked.
    if (!camera->Rotate(rotationTarget, speed)) return;
    lastUsed = this;
    // Turns to the usual heading return before the exchange and don't use up the one time the
    // sound is played.
    if (soundTrigger.empty() || std::abs(rotationTarget) <= same) return;
    if (!std::exchange(playedJingle, true) && PlayerGlobal::instance)
        SoundEngine::Event(soundTrigger, &PlayerGlobal::instance->object());
}
