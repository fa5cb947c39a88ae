/*
 * Passes through three stages that onFrame tells apart by destroyTimer and isMoving: waiting for
 * the player, flying to him, and shrinking on him. onStart decides once how nearness is measured.
 * The soul is credited when the flight ends, before it has shrunk away.
 */
#include "game/world/objects/drop_soul.h"

#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/footing.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/weapons/inventory.h"

COMPONENT(DropSoul, Component, FIELDS(soulValue, movementTween, timeToMove, minRange))

namespace {

bool isOverWater(Vec3 place) {
    constexpr float above = 2, below = 2;
    static const LayerMask among = LayerMask::of({"World", "Water"});
    const auto hit = physics::ray(place + axis::up * above, -axis::up, above + below, among);
    return hit && hit->collider->object().layer() == layers::find("Water");
}

}  // namespace

void DropSoul::onStart() {
    constexpr float acrossWater = 12;
    const Vec3 here = object().position();
    isOutOfReach = !isFooting(here - axis::up) || isOverWater(here);
    if (isOutOfReach) minRange = std::max(minRange, acrossWater);
}

/// From the edge of a pit it counts as near, however deep it lies.
bool DropSoul::isNear(const PlayerGlobal& player) const {
    // A soul 12 below and 5 across is 13 away in space but 5 on the flat, so a minRange of 12
    // reaches it.
    const Vec3 way = player.object().position() - object().position();
    return length(isOutOfReach ? flat(way) : way) < minRange;
}

void DropSoul::onFrame() {
    constexpr float shrinkTime = 0.4f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // Without a player the goal is the soul's own place, so shrinking can still finish; a flight
    // merely halts.
    const Vec3 goal = player ? player->object().position() + axis::up : object().position();
    if (destroyTimer > 0) {
        const bool isOver = countDown(destroyTimer, Clock::frameTime() / shrinkTime);
        object().setPosition(goal);
        object().setLocalScale(Vec3(destroyTimer));
        if (isOver) object().destroy();
    } else if (!player) {
        return;
    } else if (isMoving) {
        tween += Clock::frameTime() / timeToMove;
        // startPos stays fixed while goal is read anew each frame, so the path bends after a
        // moving player.
        object().setPosition(blend(startPos, goal, movementTween(tween)));
        if (tween >= 1) collect();
    } else if (isNear(*player)) {
        startPos = object().position();
        isMoving = true;
        SoundEngine::Event("SoulPull", &object());
    }
}

void DropSoul::collect() {
    SoundEngine::Event("SoulCollect", &object());
    for (ParticleSystem* particles : object().getAllInChildren<ParticleSystem>()) particles->stop();
    // Sends onFrame into its first branch from the next frame on, so the soul is not collected
    // twice although isMoving stays true.
    destroyTimer = 1;
    Inventory::GainSoul(soulValue);
}
