/*
 * Places the camera rig once per late frame, so that the picture follows the tracked object, leans
 * towards focus points, respects the walls and still shows the player. `position` is the smoothed
 * place of what is followed, and currentFocusPoint is the blend of all points, kept for the next
 * frame. Walls, right stick and the player's margin are applied on top of it and never flow back
 * into either. Focus points and walls have to enter themselves before the late frame, which ends
 * by emptying both lists and putting the followed point first again.
 */
#include "game/input_camera/camera/camera_movement_control.h"

#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "game/actors/player_global.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_limits.h"
#include "game/input_camera/camera/camera_rotation_control.h"

COMPONENT(CameraMovementControl, Component, FIELDS(trackTransform, trackLerpSpeed))
COMPONENT(CamRightStickMove, Component, FIELDS(maxDistance, speed))

void CameraMovementControl::onStart() {
    need(*this, rotationControl);
    // Both begin where the rig stands, so the first frames don't glide in from the origin.
    currentFocusPoint = position = object().position();
    cam = object().getInChildren<Camera>(true);
    rightStick = object().get<CamRightStickMove>();
}

// --- Every frame

void CameraMovementControl::onLateFrame() {
    countDown(jumpTimer, Clock::frameTime());
    // The pull of what is followed grows back by 1 a second, so the picture returns to it gently.
    if (canTrackFocus) mainPoint.str = std::min(mainPoint.str + Clock::frameTime(), 1.0f);
    // The walls go on entering themselves during a cutscene, so their list is emptied here as
    // well.
    if (cutSceneMode) return camLimitList.clear();
    follow();
    currentFocusPoint = blendFocusPoints();
    const Vec3 shown =
        applyLimitations(currentFocusPoint) + (rightStick ? rightStick->GetVector() : Vec3(0));
    // Last, so that the player's margin wins over points, walls and stick. `away` counts for one
    // frame only: its strength is set to 0 as it is read, and whoever wants more must set it
    // again.
    object().setPosition(blend(keepPlayerInside(shown), away.pos, std::exchange(away.str, 0.0f)));
    startNextFrame();
}

void CameraMovementControl::follow() {
    if (!trackTransform) return;
    Vec3 target = physics::drawnPose(*trackTransform).position;
    // A running height change goes before the held height, so it goes on even in mid-air. From 2
    // to 6, a value of 0.5 gives a height of 4.
    if (yLerpTime > 0 && yLerpValue < 1) {
        yLerpValue += Clock::frameTime() / yLerpTime;
        target.y = blend(startLerpY, target.y, yLerpValue);
    } else if (holdsHeight()) {
        target.y = position.y;
    }
    position = blend(position, target, Clock::frameTime() * trackLerpSpeed);
}

/// A jump or a fall doesn't lift the picture.
bool CameraMovementControl::holdsHeight() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player && !player->IsOnGround() && !player->IsOnLadder();
}

/// Points that don't pull with their whole strength leave the rest to where it is.
Vec3 CameraMovementControl::blendFocusPoints() {
    Vec3 result = currentFocusPoint;
    // Each point pulls from where the ones before it have left the result, so order matters. With
    // the followed point at 0 and strength 1, then points at 10 and 20 with 0.5 each, the result
    // goes to 0, 5 and 12.5.
    for (const CamFocusPoint* point : focusPoints) result += (point->pos - result) * point->str;
    // Works as an offset from the first point, hence the check for an empty list, and fades by 1 a
    // second.
    if (addFocusPoint.str > 0 && !focusPoints.empty()) {
        result += (addFocusPoint.pos - focusPoints.front()->pos) * addFocusPoint.str;
        addFocusPoint.str -= Clock::frameTime();
    }
    return result;
}

/// What is followed stays where it is: else the walls would hold it back from themselves.
Vec3 CameraMovementControl::applyLimitations(Vec3 point) {
    Vec3 result = point;
    for (std::size_t i = 0; i < camLimitList.size(); ++i) {
        // A wall may have gone since it entered itself.
        if (!camLimitList[i]) continue;
        // Every wall is asked about the same unmoved point, so their order doesn't change the sum.
        const Vec3 back = camLimitList[i]->HoldBack(point, HasJustJumped());
        logTrace("Cam limit diff[", i, "]: ", length(back));
        result += back;
    }
    camLimitList.clear();
    return result;
}

/// Who may act sees himself, whatever else draws the picture away. Who holds up a find is near its
/// middle, with room above him for his words.
Vec3 CameraMovementControl::keepPlayerInside(Vec3 middle) {
    constexpr float turnsToFind = 2;  // share of the way a second
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!cam || !player || !player->object().isOn()) return middle;
    const float change = turnsToFind * Clock::frameTime();
    // Goes from 0 to 1 in half a second and back as fast, so waist and margin glide between their
    // two values.
    find = clamp01(find + (player->IsPickingUpitem() ? change : -change));
    const float waist = blend(0.8f, 2.2f, find), margin = blend(1.3f, 3.0f, find);  // units
    const SceneObject& view = cam->object();
    const Vec3 feet = physics::drawnPose(player->object()).position;
    const Vec3 way = Vec3(feet.x, position.y + waist, feet.z) - middle;  // a jump doesn't lift it
    // How far in front of the lens he is: the rig's distance plus how much farther than the middle
    // he stands along the view.
    const float depth = distance(view.position(), object().position()) + dot(way, view.forward());
    // Half of what the lens sees at that depth: at 10 units and a field of view of 60 degrees,
    // about 5.8.
    const float height = depth * std::tan(glm::radians(cam->fieldOfView) / 2);
    const Vec2 size = cam->pictureSize();
    const auto beyond = [&](Vec3 axis, float edge) {
        const float most = std::max(edge - margin, 0.0f), along = dot(way, axis);
        // Only what lies beyond the margin moves the picture. With an edge of 5 and a margin of
        // 1.3 he may be 3.7 from the middle, so at 5 it shifts by 1.3. If the margin is wider than
        // the edge, he is centred on that axis.
        return axis * (along - std::clamp(along, -most, most));
    };
    // While his input is paused the picture may leave him, except as far as he is holding up a
    // find.
    const float share = player->InputPaused() ? find : 1;
    return middle +
           (beyond(view.right(), height * size.x / size.y) + beyond(view.up(), height)) * share;
}

void CameraMovementControl::startNextFrame() {
    focusPoints.clear();
    mainPoint.pos = position;
    // First in the list, because blendFocusPoints measures the added point from the front and lets
    // later points pull away from this one.
    if (trackTransform) focusPoints.push_back(&mainPoint);
}

// --- Points

namespace {

/// While the rig stands still nobody empties the lists.
template <class One>
void addOnce(std::vector<One>& list, const One& one) {
    if (std::find(list.begin(), list.end(), one) == list.end()) list.push_back(one);
}

}  // namespace

// Stores the caller's address, so the point must live until it is cleared or the frame ends.
void CameraMovementControl::AddFocusPoint(const CamFocusPoint& fp) { addOnce(focusPoints, &fp); }

void CameraMovementControl::Limit(CameraPlane& wall) { addOnce(camLimitList, Ref(&wall)); }

void CameraMovementControl::ClearFocusPoint(const CamFocusPoint& fp) {
    std::erase(focusPoints, &fp);
}

void CameraMovementControl::ClearAllFocusPoints(bool forceUpdate) {
    focusPoints.clear();
    if (!forceUpdate) return;
    logInfo("Force update cam");
    // Runs a whole extra late frame, so timers and smoothing move on by one frame's time too.
    onLateFrame();
}

void CameraMovementControl::StartCamYTracking(float lerpTime) {
    yLerpTime = lerpTime;
    startLerpY = position.y;
}

// A time of 0 switches the height change off in follow(), and a value of 0 lets the next one start
// from its beginning.
void CameraMovementControl::StopCamYTracking() { yLerpValue = yLerpTime = 0; }

// --- Elsewhere at once

void CameraMovementControl::CutTo(Vec3 place) {
    jumpTimer = 0.1f;  // until the areas have noticed that the player is elsewhere
    // Moves only the object. Callers set `position` themselves, or the next frame would draw the
    // picture back to the old place.
    object().setPosition(place);
}

void CameraMovementControl::SetPosition(Vec3 pos, bool clearFocus) {
    CutTo(pos);
    // What is followed moves along, otherwise follow() would pull the rig away again.
    if (trackTransform) trackTransform->setPosition(pos);
    position = currentFocusPoint = pos;
    canTrackFocus = true;
    mainPoint = {pos, 1};
    if (clearFocus) focusPoints = {&mainPoint};
    logInfo("SET POSITION CAM: ", pos);
}

void CameraMovementControl::snap() {
    logInfo("Snap camera");
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !trackTransform) return;
    const float height = position.y;
    position = trackTransform->position();
    // Keeps the old height if he is in the air or falls injured, just as follow() would.
    if (holdsHeight() || player->IsFallingInjured()) position.y = height;
    CutTo(position);
    // Drops points that were handed in for the place he has left.
    startNextFrame();
}

// --- Who has the picture

void CameraMovementControl::SetCutsceneMode(bool on) {
    cutSceneMode = on;
    rotationControl->setEnabled(!on);
}

void CameraMovementControl::BecomeActive() {
    if (cam) cam->setEnabled(true);
}

void CameraMovementControl::DisableMainCamera() {
    if (cam) cam->object().setOn(false);
}

void CameraMovementControl::EnableMainCamera(bool snapPlayer) {
    // Before the camera goes on, so that its first picture is already at the player.
    if (snapPlayer) snap();
    if (cam) cam->object().setOn(true);
}

Vec3 CameraMovementControl::GetScreenPointInWorldSpace(Vec2 p) const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!cam || !player) return Vec3(0);
    // The depth is the player's distance from the camera, so the point lies about as far away as
    // he is.
    return cam->screenToWorld(
        Vec3(p, distance(cam->object().position(), player->object().position())));
}

// --- CamRightStickMove

void CamRightStickMove::OverrideAxis(Vec3 direction) {
    constexpr float holdTime = 0.1f;
    axisOverride = direction;
    // Runs out after 0.1 seconds, so whoever wants to keep the direction has to call again before
    // that.
    overrideTimer = holdTime;
}

void CamRightStickMove::onFrame() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // Read before the countdown, so an override counts for at least one frame even if that frame
    // is longer than the hold time.
    const bool isOverridden = overrideTimer > 0;
    countDown(overrideTimer, Clock::frameTime());
    // Stays zero for a dead player or a cutscene, and the offset then glides back to the middle.
    Vec3 wanted(0);
    if (player && player->IsAlive() && !player->IsInputPausedCutscene())
        wanted = isOverridden ? axisOverride : Buttons::LocalRightAxis3();
    axis = blend(axis, wanted, Clock::frameTime() * speed);
}
