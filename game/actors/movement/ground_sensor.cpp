/*
 * Rays cast downwards around the feet are averaged into one floor normal, and a single hit is
 * enough to count as standing. The player is sensed in the physics steps, everybody else in the
 * late frame, and both share the same timer and slope calculation. For the player a second stage
 * follows, which reads the floor's material and records the place as safe when it passes a wider
 * test. That stage relies on the ground state the first has just found.
 */
#include "game/actors/movement/ground_sensor.h"

#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/movement/ice_controller.h"
#include "game/actors/movement/moving_platform.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"

COMPONENT(GroundSensor, Component,
          FIELDS(raycastSpread, heightStartOffset, timeBetweenChecks, oneRay, twoRays, onGround))

void GroundSensor::onStart() { lastOnGroundPosition = object().position(); }

void GroundSensor::SetCoyoteTime(float seconds) {
    if (PlayerGlobal::instance) PlayerGlobal::instance->StopYMovement();
    coyoteTime = seconds;
}

void GroundSensor::SetSafePos(Vec3 position) {
    logInfo("Set Safe Pos External: ", position);
    lastSafePos = position;
}

// The player's sensor works in the steps, in which the movement reads it. For everybody else once
// a frame is enough.

void GroundSensor::onStep() {
    // Stands before the player check, so that it runs out for every character.
    countDown(coyoteTime, Clock::stepTime);
    if (!isPlayer()) return;
    if (checkTimer > 0) {
        checkTimer -= Clock::stepTime;
        return;
    }
    calcAverageSlope();
    checkTimer = timeBetweenChecks;
    checkSafePosition();
}

void GroundSensor::onLateFrame() {
    if (isPlayer()) return;
    if (checkTimer > 0) {
        checkTimer -= Clock::frameTime();
        return;
    }
    calcAverageSlope();
    checkTimer = timeBetweenChecks;
}

// --- How the floor is tilted

std::optional<physics::Hit> GroundSensor::floorBelow(Vec3 from, float length,
                                                     LayerMask layers) const {
    const auto hit = physics::ray(from, -axis::up, length, layers);
    if (!hit || !hit->collider || hit->collider->isTrigger) return std::nullopt;
    return hit;
}

bool GroundSensor::DoGroundCheck(LayerMask layers) const {
    return physics::ray(object().position() + offset, -axis::up, raycastDistance, layers)
        .has_value();
}

/// What lies above his knees is beside him or over him: he falls past it. And nobody stands on what is
/// as steep as the edge of a stone: held against that, he would never get off its top.
void GroundSensor::probe(Vec3 from) {
    constexpr float knees = 0.6f, steepest = 0.5f;  // 60 degrees
    // With the default values the ray starts 0.5 above the feet and ends 0.7 below them.
    const auto floor = floorBelow(from, raycastDistance, Globals::instance->floorLayers);
    if (!floor || floor->point.y > object().position().y + knees) return;
    // The normal's height is the cosine of the slope: 45 degrees gives 0.71 and counts, 70 degrees
    // gives 0.34 and doesn't.
    if (floor->normal.y < steepest) return;
    normalSum += floor->normal;
    ++normalCount;
    const SceneObject& below = floor->collider->object();
    // One ray on a platform is enough; later rays that meet plain floor don't clear it.
    if (below.tag == "MovingPlatform") currentMovingPlatform = below.get<MovingPlatform>();
}

void GroundSensor::calcAverageSlope() {
    constexpr float highest = 10;
    // Set first, so that every early return leaves a usable normal.
    surfaceNormal = axis::up;
    if (!Globals::instance) return;

    const Vec3 here = object().position();
    currentMovingPlatform = nullptr;
    normalSum = Vec3(0);
    normalCount = 0;
    offset = {0, heightStartOffset, 0};
    if (isPlayer()) {
        const auto floor = floorBelow(here + offset, highest, Globals::instance->floorLayers);
        // Measured from the start of the ray, so on level floor it is heightStartOffset, not 0.
        groundDistance = floor ? floor->distance : highest;
    }

    // oneRay wins when both are set.
    if (oneRay || twoRays) {
        probe(here + offset);
        if (!oneRay) probe(here + offset + object().forward() * raycastSpread);
    } else {
        // A cross: the centre and four places around it, along the world's axes whichever way he
        // faces.
        for (const Vec2& place : {Vec2(-1, 0), Vec2(0, -1), Vec2(0, 0), Vec2(0, 1), Vec2(1, 0)}) {
            offset.x = place.x * raycastSpread;
            offset.z = place.y * raycastSpread;
            probe(here + offset);
        }
    }
    onGround = normalCount > 0;
    // Leaves before the division below, which would have a count of 0, and keeps the last position
    // on the ground.
    if (!onGround) return;
    lastOnGroundPosition = here;
    // Half on level floor and half on a slope of 45 degrees comes out as 22.5 degrees.
    surfaceNormal = unit(normalSum / float(normalCount));
}

float GroundSensor::GetKerbAhead(Vec3 way) const {
    constexpr float slowest = 1, foot = 0.4f, lowest = 0.05f, highest = 0.32f, level = 0.999f;
    // Only from level floor: on a slope the ground ahead is higher anyway and would be taken for a
    // kerb.
    if (!isPlayer() || !Globals::instance || surfaceNormal.y < level) return 0;
    if (glm::length(flat(way)) < slowest) return 0;
    const Vec3 ahead = unit(flat(way)) * foot + axis::up * heightStartOffset;
    // The ray ends at the height of the feet, so it finds only what is level with them or higher.
    const auto floor =
        floorBelow(object().position() + ahead, heightStartOffset, Globals::instance->floorLayers);
    if (!floor || floor->normal.y < level) return 0;
    // Started 0.5 up and stopped after 0.3, the ray has met a kerb of 0.2. Anything above highest
    // is left to block him like a wall.
    const float height = heightStartOffset - floor->distance;
    return height > lowest && height < highest ? height : 0;
}

bool GroundSensor::IsAtEdge(Vec3 way) const {
    constexpr float pace = 0.5f, stair = 1.2f;
    if (!onGround || !Globals::instance) return false;
    const Vec3 ahead = unit(flat(way)) * pace + axis::up * heightStartOffset;
    // Floor up to 1.2 below the feet still counts as a stair down, not as an edge.
    return !floorBelow(object().position() + ahead, heightStartOffset + stair,
                       Globals::instance->floorLayers);
}

// --- Where it is safe

void GroundSensor::readGroundMaterial() {
    groundMaterial.clear();
    if (!Globals::instance) return;
    offset.y = heightStartOffset;
    const auto floor =
        floorBelow(object().position() + offset, raycastDistance, Globals::instance->solidLayers);
    if (!floor) return;
    const SceneObject& below = floor->collider->object();
    groundMaterial = below.name;
    const auto* drawn = below.get<MeshRenderer>();
    // The name of the first material replaces the object's name, which remains for floor that
    // isn't drawn.
    if (drawn && !drawn->materials.all.empty()) groundMaterial = drawn->materials[0].name();
}

void GroundSensor::checkSafePosition() {
    constexpr float interval = 0.1f, fastFall = -10;
    // Holds only until the next call: between two full checks it is false, while lastSafePos keeps
    // the place.
    isSafe = false;
    readGroundMaterial();
    if (safeCheckTimer > 0) {
        safeCheckTimer -= Clock::stepTime;
        return;
    }
    const bool isDrowning = PlayerGlobal::instance && PlayerGlobal::instance->IsDrowning();
    const bool isIce = groundMaterial == "Ice" || IceController::IsIce(groundMaterial);
    // Returns before the timer is set, so the full check comes as soon as he stands on fit ground
    // again.
    if (isDrowning || isIce || !onGround || !Globals::instance) return;
    safeCheckTimer = interval;
    // Who comes down fast may have reached the bottom of a pit.
    const Body* body = object().get<Body>();
    isSafe = (!body || body->velocity().y > fastFall) && isSafeHere();
    if (isSafe) lastSafePos = object().position();
}

/// Safe floor four units wide on all sides, and none that moves.
bool GroundSensor::isSafeHere() {
    constexpr float spread = 2;
    // Nine rays, at -2, 0 and 2 on both axes. A single one without safe floor rejects the place,
    // so nobody is brought back to a brink.
    for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) {
            const Vec3 from =
                object().position() + Vec3(float(x) * spread, heightStartOffset, float(z) * spread);
            const auto floor =
                floorBelow(from, raycastDistance, Globals::instance->safeFloorLayers);
            if (!floor || floor->collider->object().tag == "MovingPlatform") return false;
        }
    return true;
}
