#include "game/input_camera/camera/player_camera_focus.h"

#include "engine/physics/physics.h"
#include "game/actors/player_global.h"

COMPONENT(PlayerCameraFocus, Component, FIELDS(realFocus))

void PlayerCameraFocus::MoveTo(Vec3 dir, float tween, float distance) {
    locked = true;
    if (realFocus) object().setPosition(realFocus->position() + dir * distance * clamp01(tween));
}

void PlayerCameraFocus::onFrame() {
    constexpr float speed = 5;  // share of the way a second
    if (locked || !realFocus) return;
    Vec3 target = physics::drawnPose(*realFocus).position;
    // Who holds up a find faces the camera: room is needed above him, for it and his words.
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && player->IsPickingUpitem())
        target = physics::drawnPose(player->object()).position * 2.0f - target;
    object().setPosition(blend(object().position(), target, Clock::frameTime() * speed));
}
