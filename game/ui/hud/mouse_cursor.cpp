/*
 * While the mouse is in use, a mark lies where the pointer's ray lands, and a pointer near the
 * picture's edge shifts the camera's look. onLateFrame drives it all: isInHand keeps the rest
 * timer, pointedAt finds the place and lookAhead hands an offset to CamRightStickMove. The way
 * from the player to that place stays in playerDiff, from which GetAimVector makes a direction.
 */
#include "game/ui/hud/mouse_cursor.h"

#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "game/actors/player_global.h"
#include "game/core/solids.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(MouseCursor, Component, FIELDS(mark, isLookingAhead))

void MouseCursor::onStart() { need(*this, mark); }

bool MouseCursor::IsMouseControlled() {
    return Buttons::SameDevice(Buttons::GetDeviceClass(), int(DeviceClass::mouse));
}

// Needs one call a frame: a second one would compare the pointer with the place just stored and
// count the timer down twice.
bool MouseCursor::isInHand() {
    constexpr float patience = 6;
    const bool isUsed = input::pointer() != std::exchange(lastPlace, input::pointer()) ||
                        input::isPressed(MouseButton::left) || input::isPressed(MouseButton::right);
    if (isUsed) restTimer = patience;
    countDown(restTimer, Clock::frameTime());
    return restTimer > 0 && IsMouseControlled();
}

void MouseCursor::onLateFrame() {
    constexpr float aboveGround = 0.06f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const Camera* camera = PlayerGlobal::GetCamera();
    const bool isAiming =
        isInHand() && player && camera && player->IsAlive() && !player->InputPaused();
    isLookingAhead = false;
    mark->setOn(isAiming);
    if (!isAiming) return;
    const Vec3 place = pointedAt(*camera, player->object().position().y);
    // Taken before the mark is raised, so that its lift of 0.06 doesn't tilt the aim.
    playerDiff = place - player->object().position();
    mark->setPosition(place + axis::up * aboveGround);
    lookAhead();
}

/// Beyond the ground, what lies as high as the player.
Vec3 MouseCursor::pointedAt(const Camera& camera, float height) {
    const Camera::Ray view = camera.rayThrough(input::pointer());
    if (const auto ground = findSolid(view.start, view.direction, physics::endless))
        return ground->point;
    // From 10 above that height with a direction.y of -0.5, the way is -10 / -0.5 = 20. The limit
    // of -0.01 keeps a level view from dividing by zero and a rising one from turning the way
    // negative.
    const float way = (height - view.start.y) / std::min(view.direction.y, -0.01f);
    return view.start + view.direction * way;
}

void MouseCursor::lookAhead() {
    // Shares of half the picture's height and width, and of the farthest look ahead
    constexpr float calm = 0.7f, farthest = 0.6f;
    CamRightStickMove* look = CamRightStickMove::instance.get();
    const Vec2 half = Vec2(screen::size()) * 0.5f;
    if (!look || half.x <= 0 || half.y <= 0) return;
    const Vec2 place = glm::clamp((input::pointer() - half) / half, Vec2(-1), Vec2(1));
    // A pointer at 0.85 of the half width gives (0.85 - 0.7) / 0.3 = 0.5; sign puts back the side
    // that abs took away.
    const Vec2 beyond = glm::max(glm::abs(place) - calm, Vec2(0)) / (1 - calm) * glm::sign(place);
    isLookingAhead = beyond != Vec2(0);
    if (!isLookingAhead) return;
    const Camera* camera = PlayerGlobal::GetCamera();
    // Takes just the camera's turn about the vertical, so the offset stays level however steeply
    // the camera looks down.
    const Quat heading = turnAbout(axis::up, camera->object().eulerAngles().y);
    look->OverrideAxis(heading * Vec3(beyond.x, 0, beyond.y) * farthest);
}
