#include "game/ui/hud/mouse_cursor.h"

#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "game/actors/player_global.h"
#include "game/core/solids.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(MouseCursor, Component, FIELDS(mark))

bool MouseCursor::IsMouseControlled() {
    const int device = Buttons::GetDeviceClass();
    return device == int(DeviceClass::mouse) && !input::hasTouchScreen();
}

void MouseCursor::onLateFrame() {
    constexpr float aboveGround = 0.06f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const Camera* camera = PlayerGlobal::GetCamera();
    const bool isAiming =
        IsMouseControlled() && player && camera && player->IsAlive() && !player->InputPaused();
    std::optional<physics::Hit> ground;
    if (isAiming) {
        const Camera::Ray view = camera->rayThrough(input::pointer());
        ground = findSolid(view.start, view.direction, physics::endless);
    }
    if (mark) mark->setOn(bool(ground));
    if (!ground) return;
    playerDiff = ground->point - player->object().position();
    if (mark) mark->setPosition(ground->point + axis::up * aboveGround);
    lookAhead();
}

void MouseCursor::lookAhead() {
    // Shares of half the picture's height and width, and of the farthest look ahead
    constexpr float calm = 0.7f, farthest = 0.6f;
    CamRightStickMove* look = CamRightStickMove::instance.get();
    const Vec2 half = Vec2(screen::size()) * 0.5f;
    if (!look || half.x <= 0 || half.y <= 0) return;
    const Vec2 place = glm::clamp((input::pointer() - half) / half, Vec2(-1), Vec2(1));
    const Vec2 beyond = glm::max(glm::abs(place) - calm, Vec2(0)) / (1 - calm) * glm::sign(place);
    if (beyond == Vec2(0)) return;
    const Camera* camera = PlayerGlobal::GetCamera();
    const Quat heading = turnAbout(axis::up, camera->object().eulerAngles().y);
    look->OverrideAxis(heading * Vec3(beyond.x, 0, beyond.y) * farthest);
}
