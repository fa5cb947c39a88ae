/*
 * Moves objects after others, by copying a pose or by going a share of the way. CopyTransform does
 * its work in just one of its three callbacks, chosen by updateWhen, and all three ask source()
 * whom to follow. The other components each have a single moment, a frame or a late frame.
 */
#include "game/effects/following.h"

#include "engine/core/living.h"
#include "engine/render/camera.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(CopyTransform, Component,
          FIELDS(target, offset, updateWhen, trackCamera, trackCameraFocus, camDistance, copyPos,
                 copyRot))
COMPONENT(CopyTransformDriver, Component, FIELDS(target, target2, driverBone, low, high))
COMPONENT(CopyPositionMultiple, Component, FIELDS(copyPriority, lerpSpeed))
COMPONENT(TrackPosition, Component, FIELDS(target, offset, lerpValue, useDeltaTime))
COMPONENT(TrackRotation, Component, FIELDS(target))
COMPONENT(TrackTransform, Component, FIELDS(target))

// --- CopyTransform

const SceneObject* CopyTransform::source() const {
    // Without a player's camera the target takes its place, even when trackCamera is set.
    const Camera* camera = trackCamera ? PlayerGlobal::GetCamera() : nullptr;
    return camera ? &camera->object() : target.get();
}

void CopyTransform::onFrame() {
    if (updateWhen != UpdateType::Update) return;
    const SceneObject* from = source();
    const bool isCamera = from && from != target.get();
    const auto* rig = CameraMovementControl::instance.get();
    // Needs no target, and leaves out the offset and copyPos. A camera found by source() comes
    // first.
    if (!isCamera && trackCameraFocus && rig) return object().setPosition(rig->object().position());
    if (!from) return;
    const Vec3 ahead = isCamera ? from->forward() * camDistance : Vec3(0);
    if (copyPos) object().setPosition(from->position() + offset + ahead);
    // A camera's rotation is taken even when copyRot is off.
    if (copyRot || isCamera) object().setRotation(from->rotation());
}

void CopyTransform::onStep() {
    const SceneObject* from = updateWhen == UpdateType::Fixed ? source() : nullptr;
    if (!from) return;
    object().setPosition(from->position() + offset);
    if (copyRot || from != target.get()) object().setRotation(from->rotation());
}

void CopyTransform::onLateFrame() {
    const SceneObject* from = updateWhen == UpdateType::Late ? source() : nullptr;
    // Takes position and rotation together; copyPos and copyRot don't count here.
    if (from) object().setPose(from->position() + offset, from->rotation());
}

// --- The others

void CopyTransformDriver::onStart() { need(*this, driverBone, target, target2); }

void CopyTransformDriver::onLateFrame() {
    // Equal ends would make the division below one by zero.
    if (low == high) return;
    // A fraction, not a percentage: with low and high 2 apart, a bone 0.5 from low gives 0.25.
    // Only the distance from low counts, not its direction.
    const float percent = distance(driverBone->localPosition(), low) / distance(high, low);
    object().setPose(blend(target->position(), target2->position(), percent),
                     blend(target->rotation(), target2->rotation(), percent));
}

void CopyPositionMultiple::onFrame() {
    for (SceneObject& one : living(copyPriority)) {
        if (!one.isOnInScene()) continue;
        // At a lerpSpeed of 5, a frame of 0.02 seconds covers a tenth of the remaining way.
        const float share = lerpSpeed * Clock::frameTime();
        return object().setPosition(blend(object().position(), one.position(), share));
    }
}

void TrackPosition::onFrame() {
    // The player is stored as the target, so later frames go straight to him.
    if (!target && PlayerGlobal::instance) target = &PlayerGlobal::instance->object();
    if (!target) return;
    // Without useDeltaTime a lerpValue of 1 arrives within the frame, and smaller ones depend on
    // the frame rate.
    const float share = lerpValue * (useDeltaTime ? Clock::frameTime() : 1);
    object().setPosition(blend(object().position(), target->position() + offset, share));
}

void TrackRotation::onFrame() {
    if (target) object().setRotation(target->rotation());
}

void TrackTransform::onFrame() {
    if (target) object().setPose(target->position(), target->rotation());
}
