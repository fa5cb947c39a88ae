/*
 * Eases the object towards the drawn position of realFocus each frame, until MoveTo or MoveToPoint
 * locks it; Reset lets it follow again.
 */
#include "game/input_camera/camera/player_camera_focus.h"

#include "engine/physics/physics.h"

COMPONENT(PlayerCameraFocus, Component, FIELDS(realFocus))

void PlayerCameraFocus::MoveTo(Vec3 dir, float tween, float distance) {
    locked = true;
    // A tween of 0 puts it on realFocus, 1 the full distance along dir.
    if (realFocus) object().setPosition(realFocus->position() + dir * distance * clamp01(tween));
}

void PlayerCameraFocus::onFrame() {
    constexpr float speed = 5;  // share of the way a second
    if (locked || !realFocus) return;
    const Vec3 target = physics::drawnPose(*realFocus).position;
    object().setPosition(blend(object().position(), target, Clock::frameTime() * speed));
}
