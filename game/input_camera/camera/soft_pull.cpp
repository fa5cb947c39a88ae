#include "game/input_camera/camera/soft_pull.h"

#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(SoftPull, VirtualCameraExtension, FIELDS(easeTime))

void SoftPull::afterAim(CameraState& state) {
    constexpr float sudden = 25, cut = 60;  // units a second: nothing that is followed is so fast
    constexpr float longest = 0.02f;        // seconds: a slow frame doesn't make a jump a move
    const CameraMovementControl* rig = CameraMovementControl::instance.get();
    const float time = Clock::frameTime();
    if (!rig || time <= 0) return;

    const Vec3 moved = rig->GetMainFocusPoint() - std::exchange(player, rig->GetMainFocusPoint());
    const Vec3 change = rig->object().position() - player - pull;  // soft walls hold it back
    pull += change;
    const Vec3 before = std::exchange(pulled, change);
    const auto left = [&] { return behind * (1 - glm::smoothstep(0.0f, 1.0f, progress)); };
    if (glm::length(moved) > cut * time || rig->HasJustJumped()) {
        progress = 1;
    } else if (glm::length(change) > sudden * std::min(time, longest) &&
               distance(change, before) > glm::length(before)) {
        behind = left() - change;
        progress = 0;
    }
    progress = std::min(1.0f, progress + time / easeTime);
    state.position += left();
    if (state.lookAt) *state.lookAt += left();
}
