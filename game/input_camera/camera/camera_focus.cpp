/*
 * Hands points in the world to the camera rig, which draws the picture towards them. The rig
 * empties its list after each frame it works through, so a focus has to hand its point in again
 * every frame for as long as it pulls. The areas turn trigger callbacks into a tween between 0 and
 * 1, and the point variant scales its strength by that. The limited variant first brings its point
 * near the player, and the tweener changes the strength of a focus on the same object over time.
 */
#include "game/input_camera/camera/camera_focus.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"

COMPONENT(CameraFocusObject, Component, FIELDS(strength) CALLS(Kill))
COMPONENT(CameraFocusArea, CameraFocusObject, FIELDS(tweenCurve, transitionTime, zoomMultiplier))
COMPONENT(CameraFocusAreaPoint, CameraFocusArea, FIELDS(trackTransform))
COMPONENT(CameraFocusObjectLimited, CameraFocusObject, FIELDS(maxRange, falloffRange, falloffCurve))
COMPONENT(CameraFocusTweener, Component, FIELDS(curve) CALLS(FocusOn))

namespace {
constexpr float leastZoom = 0.01f;  // below it an area doesn't touch the lens

/// The share of a time that this frame takes.
float frameShare(float time) { return time > 0 ? Clock::frameTime() / time : 1; }
}  // namespace

// --- CameraFocusObject

void CameraFocusObject::track(Vec3 point, float str) {
    if (str <= 0) return;
    // The rig keeps the address of fPoint, not a copy, so this also updates an entry that is
    // already in its list.
    fPoint = {point, str};
    if (CameraMovementControl::instance) CameraMovementControl::instance->AddFocusPoint(fPoint);
}

void CameraFocusObject::onEnable() { track(object().position(), strength); }

// The rig would otherwise keep a pointer to this component's point, for it doesn't empty its list
// while it stands still.
void CameraFocusObject::onDisable() {
    if (CameraMovementControl::instance) CameraMovementControl::instance->ClearFocusPoint(fPoint);
}

void CameraFocusObject::onFrame() {
    track(object().position(), strength);
    updateKill();
}

void CameraFocusObject::updateKill() {
    if (killTime <= 0) return;
    // With killTime 2 a strength of 1 falls by 0.5 a second and is gone after 2 seconds.
    strength -= frameShare(killTime);
    if (strength <= 0) setEnabled(false);
}

// --- CameraFocusArea

void CameraFocusArea::onStart() {
    const Collider* area = object().get<Collider>();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!area || !player || !area->bounds().contains(player->object().position())) return;
    // Whoever starts inside gets the full pull at once instead of a glide from outside.
    tween = 1;
    playerInside = true;
}

void CameraFocusArea::onEnable() {  // instead of CameraFocusObject's: doesn't pull yet
    tween = 0;
}

void CameraFocusArea::onDisable() {
    CameraFocusObject::onDisable();
    tween = 0;
    playerInside = false;
}

void CameraFocusArea::onTriggerStay(Collider& other) {
    // Set on every stay and not just on entering, so that an area switched on around the player
    // finds him too.
    if (other.object().tag == "Player") playerInside = true;
}

void CameraFocusArea::onTriggerExit(Collider& other) {
    if (other.object().tag == "Player") playerInside = false;
}

void CameraFocusArea::onFrame() {  // instead of CameraFocusObject's: others pull
    // Before the zoom, which shall see this frame's tween.
    updateTween();
    updateZoom();
}

/// Lets go of who dies: the lens closes in on him, and he may lie at the arena's edge.
void CameraFocusArea::updateTween() {
    constexpr float untilDead = 0.5f;  // seconds
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const bool isDying = player && !player->IsAlive();
    const CameraMovementControl* rig = CameraMovementControl::instance.get();
    // After a jump of the camera the tween goes all the way in one frame. Otherwise, with frames
    // of 0.02 seconds and a transitionTime of 2, it moves by 0.01, and by 0.04 while he dies.
    const float share =
        rig && rig->HasJustJumped() ? 1 : frameShare(isDying ? untilDead : transitionTime);
    if (playerInside && !isDying) {
        // Stays set while the tween runs back and falls only at 0, so the area can still return
        // the lens after the player has left.
        canUpdateZoom = canUpdateZoom || std::abs(zoomMultiplier) >= leastZoom;
        tween = std::min(tween + share, 1.0f);
    } else if (tween > 0) {
        tween = std::max(tween - share, 0.0f);
        if (tween == 0) canUpdateZoom = false;
    }
}

void CameraFocusAreaPoint::onFrame() {
    CameraFocusArea::onFrame();
    // A product of 0 or less is dropped by track(), so an area whose curve starts at 0 adds no
    // point while the player is away.
    if (trackTransform) track(trackTransform->position(), strength * tweenCurve(tween));
}

// --- CameraFocusObjectLimited

void CameraFocusObjectLimited::onFrame() {  // instead of CameraFocusObject's: stays near the player
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    Vec3 point = object().position();
    const Vec3 from = player->object().position(), way = point - from;
    // With maxRange 10 and falloffRange 5, an object 12 away has a share of 0.4 and pulls from 10
    // + 5 * falloffCurve(0.4). From 15 on the share stays 1, so the point gets no farther away.
    if (const float beyond = glm::length(way) - maxRange; beyond > 0) {
        const float share = falloffRange > 0 ? std::min(beyond / falloffRange, 1.0f) : 1;
        point = from + unit(way) * (maxRange + falloffRange * falloffCurve(share));
    }
    track(point, strength);
    updateKill();
}

// --- CameraFocusTweener

void CameraFocusTweener::ChangeStrength(float str, float t) {
    maxTime = t;
    timer = 0;
    newStrength = str;
    // Taken from the present strength, so a change that interrupts another goes on from where that
    // one was.
    oldStrength = focusObject ? focusObject->strength : 0;
}

void CameraFocusTweener::onFrame() {
    // The timer starts at 1, so the strength isn't touched before the first ChangeStrength.
    if (!focusObject || timer >= 1) return;
    timer += frameShare(maxTime);
    focusObject->strength = curve(blend(oldStrength, newStrength, timer));
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->SetMainFocusStrength(timer);
}
