/*
 * Turns the followed object's place into a point on the line between two ends and hands it to
 * `track`, with a strength eased by `tween`. A frame has a fixed order: spawn test, tween, zoom,
 * then the new `trackPosition`, so the zoom goes by the point of the frame before. The rotating
 * and the spiral rail run this base frame first and then derive a heading from the `trackPosition`
 * it leaves behind. Heading and zoom are requests to `CameraRotationControl` and `FovZoom` that
 * must be repeated every frame to hold.
 */
#include "game/input_camera/camera/camera_rail.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_rotation_control.h"
#include "game/input_camera/camera/fov_zoom.h"

COMPONENT(CameraRail, CameraFocusArea,
          FIELDS(lockToRail, point1, point2, lockEnd1, lockEnd2, falloffTween, maxFalloff,
                 cameraOffset))
COMPONENT(CameraRailRotation, CameraRail,
          FIELDS(rotationCurve, endDegrees, heightCurve, heightRotation))
COMPONENT(CameraRailSpiral, CameraRail)

// --- CameraRail

void CameraRail::onStart() {  // instead of CameraFocusArea's: what the camera follows counts
    need(*this, point1, point2);
    // Measured once, while `onFrame` reads the places of both ends anew; a rail that turns or
    // stretches later keeps this direction and length.
    const Vec3 rail = point1->position() - point2->position();
    direction = unit(rail);
    railLength = glm::length(rail);
}

void CameraRail::onDisable() {  // instead of CameraFocusArea's: stays inside
    CameraFocusObject::onDisable();
    tween = 0;
}

void CameraRail::checkSpawn() {
    const CameraMovementControl* rig = CameraMovementControl::instance.get();
    // The exchange comes first, so the test is made in the first frame only. A player found inside
    // starts with the full pull instead of easing in.
    if (std::exchange(checkedSpawn, true) || !rig || !rig->trackTransform) return;
    const BoxCollider* box = object().get<BoxCollider>();
    if (!box || !box->bounds().contains(rig->trackTransform->position())) return;
    tween = 1;
    logInfo("START INSIDE");
}

void CameraRail::onFrame() {  // instead of CameraFocusArea's: the point first, then the zoom
    checkSpawn();
    updateTween();
    updateZoom();
    const CameraMovementControl* rig = CameraMovementControl::instance.get();
    if (!rig || !rig->trackTransform) return;
    const Vec3 start = point1->position();
    trackPosition = rig->trackTransform->position();
    // Drops the part of the place that lies across the rail. With `point1` at x 0 and `point2` at
    // x 10, `direction` is (-1, 0, 0); a target at (4, 0, 3) gives a dot product of 4 and the
    // point (4, 0, 0).
    if (lockToRail) trackPosition = start - direction * glm::dot(start - trackPosition, direction);
    if (lockEnd1) stopSoftly(start, direction);
    if (lockEnd2) stopSoftly(point2->position(), -direction);
    if (tween <= 0) return;
    const float share = tweenCurve(tween);
    track(trackPosition + cameraOffset * share * getDistanceAlongRail(), share * strength);
}

void CameraRail::stopSoftly(Vec3 end, Vec3 outwards) {
    const Vec3 beyond = trackPosition - end;
    // A point on the near side of the end stays as it is, and so does every point when
    // `maxFalloff` is 0.
    if (glm::dot(beyond, outwards) <= 0 || maxFalloff <= 0) return;
    // With a `maxFalloff` of 3, a point 1.5 behind the end is put at `falloffTween(0.5)` * 3, and
    // from 3 on it stays at `falloffTween(1)` * 3.
    const float share = falloffTween(std::min(glm::length(beyond) / maxFalloff, 1.0f));
    trackPosition = end + unit(beyond) * share * maxFalloff;
}

float CameraRail::getDistanceAlongRail() const {
    if (railLength <= 0) return 0;
    // `direction` points to `point1`, hence the minus: 4 units from `point1` on a rail of 10 give
    // 0.4.
    return clamp01(glm::dot(trackPosition - point1->position(), -direction) / railLength);
}

void CameraRail::updateZoom() {
    if (canUpdateZoom && FovZoom::instance)
        FovZoom::instance->Zoom(zoomMultiplier * tweenCurve(getDistanceAlongRail() * tween), 1);
}

// --- CameraRailRotation

void CameraRailRotation::onFrame() {
    constexpr float usualHeight = 45, time = 2;
    CameraRail::onFrame();
    // While the rail pulls, the two seconds are refilled. Once `tween` is 0 they run out, and the
    // overrides go on meanwhile with a share that leads the heading back.
    if (tween > 0) {
        doTween = true;
        gracePeriod = time;
    } else if (!doTween) {
        return;
    }
    const float share = tweenCurve(tween);
    float dist = getDistanceAlongRail();
    // After 0.6 in the last frame, 0.8 counts as 0.6 but 0.5 as 0.5, so walking on outside can't
    // turn the camera further.
    if (!playerInside) dist = std::min(dist, oldDist);  // what he has left only fades
    logTrace("Rail- dist: ", dist, " eTween: ", share, " zoom: ", lerpZoom);
    CameraRotationControl::OverrideRotation(endDegrees * rotationCurve(share * dist), 1);
    // The default of -1 leaves the height alone. With 20 and a curve value of 1 the camera goes
    // towards 45 - 20 = 25 degrees.
    if (heightRotation > -0.1f)
        CameraRotationControl::OverrideHeight(
            usualHeight - heightRotation * heightCurve(share * dist), 1);
    oldDist = dist;
    if (tween <= 0 && countDown(gracePeriod, Clock::frameTime())) doTween = false;
}

void CameraRailRotation::updateZoom() {  // instead of CameraRail's: eases and outlasts it
    if (!canUpdateZoom && !doTween) return;
    const float wanted = zoomMultiplier * tweenCurve(getDistanceAlongRail() * tween);
    // Trails the wanted zoom by a share of the way a second, so neither entering nor leaving makes
    // the lens jump.
    lerpZoom = blend(lerpZoom, wanted, Clock::frameTime());
    if (FovZoom::instance) FovZoom::instance->Zoom(lerpZoom, 1);
}

// --- CameraRailSpiral

void CameraRailSpiral::onFrame() {
    constexpr float offset = 45;
    // Without the override below, the rotation control eases the heading back by itself.
    if (!playerInside) return;
    CameraRail::onFrame();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    const Vec3 way = trackPosition - player->object().position();
    CameraRotationControl::OverrideRotation(heading(flat(way)) + offset, 1);
}
