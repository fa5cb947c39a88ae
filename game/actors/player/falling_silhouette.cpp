/*
 * Switches the player's silhouette off while he is in the air more than one unit below his last
 * ground, and on again afterwards.
 */
#include "game/actors/player/falling_silhouette.h"

#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player_global.h"

COMPONENT(FallingSilhouette, Component)

void FallingSilhouette::onStart() { need(*this, player, ground); }

void FallingSilhouette::onFrame() {
    constexpr float deeperThanAStep = 1;
    const float depth = ground->GetLastOnGroundPosition().y - object().position().y;
    const bool falls = !ground->IsOnGround() && depth > deeperThanAStep;
    // Tells the player just about changes.
    if (std::exchange(isFalling, falls) != falls) player->UseSilhouette(!falls);
}
