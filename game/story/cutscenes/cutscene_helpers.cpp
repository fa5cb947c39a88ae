/*
 * Small components that scenes and their timelines use to reach things outside themselves or to
 * move something simple. Each works alone and shares no state with the others. Some act once when
 * a signal or lock calls them, perhaps after a delay that they count down per frame; others renew
 * a position, rotation or weight every frame. Targets that are set by the scene may be missing,
 * and then nothing happens.
 */
#include "game/story/cutscenes/cutscene_helpers.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "engine/animation/timeline.h"
#include "engine/core/living.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/places/shortcut_door.h"

COMPONENT(CameraRigInitialiser, Component,
          CALLS(FixCameraRigBindings, SetCamTrackActive, UnbindPlayerAnim, UnbindAnimator,
                BindPlayerAnimator))
COMPONENT(DelayedTrigger, BaseLock, FIELDS(delayTime, target))
COMPONENT(DelayedAnimation, Component, FIELDS(delay, player, animator) CALLS(Trigger))
COMPONENT(CutsceneEvent, Component, FIELDS(target, eventName))
COMPONENT(DofAnimator, Component, FIELDS(distance, focalLength, active))
COMPONENT(ForcePlayerLocation, Component, FIELDS(newPos, forceRotation) CALLS(ForcePos))
COMPONENT(RemoteActivator, Component, FIELDS(target) CALLS(TurnOn, TurnOff))
COMPONENT(RebellionCutscene, Component, FIELDS(allDoors) CALLS(CloseAll))
COMPONENT(LookAtObject, Component, FIELDS(lookAtObject))
COMPONENT(IKCutscene, Component, FIELDS(target, lerpSpeed) CALLS(SetTarget, SetWeight))
COMPONENT(BusPart, Component, FIELDS(shake, rotSpeed))

// --- CameraRigInitialiser

namespace {
constexpr std::string_view cameraTrack = "Camera";
}

/// The game's camera may come later than the level.
void CameraRigInitialiser::onFrame() {
    // Tries again each frame until the camera is found, and then leaves the bindings alone.
    if (!brain) FixCameraRigBindings();
}

void CameraRigInitialiser::FixCameraRigBindings() {
    dir = object().get<Timeline>();
    if (const Ref<CameraMovementControl>& rig = CameraMovementControl::instance)
        brain = rig->object().getInChildren<CameraBrain>(true);
    SetCamTrackActive(true);
}

// Switching off both mutes the track and unbinds it. Switching on before the camera is found
// unmutes the track but leaves it without an object.
void CameraRigInitialiser::SetCamTrackActive(bool value) {
    TimelineTrack* track = dir ? dir->track(cameraTrack) : nullptr;
    if (!track) return;
    track->muted = !value;
    track->object = value && brain ? &brain->object() : nullptr;
}

// Goes by part of the object's name, and case counts: "crow_2" is unbound, "Crow" is not.
void CameraRigInitialiser::UnbindPlayerAnim() {
    if (!dir) return;
    for (TimelineTrack& track : dir->tracks()) {
        if (!track.object) continue;
        logInfo(track.object->name);
        if (track.object->name.find("crow") != std::string::npos) track.object = nullptr;
    }
}

// Here the whole name must match, and tracks other than animation ones are left alone.
void CameraRigInitialiser::UnbindAnimator(std::string_view nameId) {
    if (!dir) return;
    for (TimelineTrack& track : dir->tracks()) {
        if (track.kind != TrackKind::animation || !track.object) continue;
        logInfo(track.object->name);
        if (track.object->name == nameId) track.object = nullptr;
    }
}

// Fills every track that has no object, whatever its kind. To replace another animator, unbind it
// first, since bound tracks are skipped.
void CameraRigInitialiser::BindPlayerAnimator() {
    Animator* animator = PlayerGlobal::instance ? PlayerGlobal::instance->GetAnimator() : nullptr;
    if (!dir || !animator) return;
    for (TimelineTrack& track : dir->tracks())
        if (!track.object) track.object = &animator->object();
}

// --- Later

void DelayedTrigger::onStart() {
    // Keys that are open at the start were unlocked earlier, so the countdown never begins for
    // them.
    if (KeysAreUnlocked()) setEnabled(false);
}

void DelayedTrigger::onStep() {
    // The delay doesn't run before the lock opens. delayTime itself is counted down, so its set
    // value is gone afterwards.
    if (unlocked && countDown(delayTime, Clock::frameTime()) && target) target->send("Trigger");
}

// A second call before the time is up replaces the first. With a delay of 2 seconds and calls at 0
// and 1.5, only the second name fires, at 3.5. The name is stored because the view may not outlive
// the call.
void DelayedAnimation::Trigger(std::string_view name) {
    if (player && PlayerGlobal::instance) animator = PlayerGlobal::instance->GetAnimator();
    animName = std::string(name);
    timer = delay;
}

void DelayedAnimation::onFrame() {
    // Unscaled time keeps this running while the game is slowed or stopped.
    if (countDown(timer, Clock::unscaledFrameTime()) && animator) animator->setTrigger(animName);
}

void CutsceneEvent::onEnable() {
    if (target) target->send(eventName);
}

// --- Places

void DofAnimator::onLateFrame() {
    // Late in the frame, so that values a timeline has written during it are already used.
    if (active && PostprocessingControl::instance)
        PostprocessingControl::instance->OverrideDofValues(distance, focalLength);
}

void ForcePlayerLocation::ForcePos() {
    if (!newPos || !PlayerGlobal::instance) return;
    logInfo("FORCE PLAYER LOCATION: ", newPos->name);
    SceneObject& player = PlayerGlobal::instance->object();
    player.setPosition(newPos->position());
    if (forceRotation) player.setRotation(newPos->rotation());
}

void RemoteActivator::TurnOn() {
    if (target) target->setOn(true);
}

void RemoteActivator::TurnOff() {
    if (target) target->setOn(false);
}

void RebellionCutscene::CloseAll() {
    for (ShortcutDoor& door : living(allDoors)) door.CancelEmerge();
}

void LookAtObject::onFrame() {
    if (!lookAtObject) return;
    const Vec3 way = lookAtObject->position() - object().position();
    // At the very same place there is no direction to look along, so the old rotation stays.
    if (way != Vec3(0)) object().setRotation(lookAlong(way));
}

// --- IKCutscene

void IKCutscene::onStart() {
    // Must come before SetTarget, which uses lookIk without a check.
    need(*this, lookIk);
    SetTarget(target.get());
}

void IKCutscene::SetTarget(SceneObject* t) {
    target = t;
    lookIk->target = t;
}

void IKCutscene::onFrame() {
    const float share = Clock::frameTime() * lerpSpeed;
    weight = blend(weight, targetWeight, share);
    // Falling takes a fixed step on top of the blend. From 0.5 with a share of 0.1, rising to 1
    // gives 0.55, but falling to 0 gives 0.45 and then 0.35. The maximum stops it exactly at the
    // target instead of below it.
    if (weight > targetWeight) weight = std::max(weight - share, targetWeight);  // away is faster
    lookIk->weight = weight;
}

// --- BusPart

void BusPart::onStart() {
    // The local place is the centre of the rattling; the world place is needed to measure how far
    // the bus has driven.
    initialPos = object().localPosition();
    oldPos = object().position();
}

void BusPart::onFrame() {
    if (shake) {
        const auto some = [this] { return chance().range(-rotSpeed, rotSpeed); };
        // Offsets are added to the initial place and not to the current one, so the part never
        // drifts away.
        return object().setLocalPosition(initialPos + Vec3(some(), some(), some()));
    }
    const Vec3 place = object().position();
    // Distance has no sign, so driving backwards rolls the part the same way. With 90 degrees a
    // unit, half a unit adds 45: from 340 that makes 385, wrapped to 25.
    angle = repeat(angle + distance(place, std::exchange(oldPos, place)) * rotSpeed, 360);
    object().setLocalRotation(fromEuler({0, 0, -angle}));
}
