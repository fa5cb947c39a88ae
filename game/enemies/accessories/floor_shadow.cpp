/*
 * Keeps a shadow on the floor under its owner. It leaves his hierarchy at the start, looks for the
 * floor in each step, and follows his drawn position in each late frame.
 */
#include "game/enemies/accessories/floor_shadow.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/drawable.h"
#include "game/core/solids.h"
#include "game/rooms/game_room.h"

COMPONENT(FloorShadow, Component)

void FloorShadow::onStart() {
    // Has to be read before setParent() replaces it.
    owner = object().parent();
    height = object().position().y;
    object().setParent(GameRoom::GetCurrentContents());
    object().setRotation(noTurn);
}

void FloorShadow::onStep() {
    constexpr float deepest = 50, aboveFloor = 0.1f;
    if (!owner || !owner->get<Body>()) return object().destroy();  // a spent shot has none
    // With no floor in reach the last height stays.
    if (const auto floor = findSolid(owner->position(), -axis::up, deepest))
        height = floor->point.y + aboveFloor;
}

void FloorShadow::onLateFrame() {
    if (!owner) return;
    const Vec3 above = physics::drawnPose(*owner).position;
    object().setPosition({above.x, height, above.z});
    if (auto* drawable = object().get<Drawable>()) drawable->setEnabled(owner->isOnInScene());
}
