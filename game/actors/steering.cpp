/*
 * Chooses between the stick and the player's last input: the stick counts when pushed beyond 0.05
 * while strikes don't go by mouse, or when there is no player.
 */
#include "game/actors/steering.h"

#include "game/actors/player_global.h"
#include "game/input_camera/buttons.h"

Vec3 steeredWay() {
    constexpr float deadZone = 0.05f;
    const Vec3 stick = Buttons::LocalAxis3();
    const auto& player = PlayerGlobal::instance;
    if (!player) return stick;
    const bool byMouse = Buttons::instance && Buttons::instance->strikesWithMouse;
    return length(stick) > deadZone && !byMouse ? stick : player->GetLastInput();
}
