/*
 * Finds targets for homing by fanning rays out from the aim, and loads the settings at the start.
 * One search bends a bullet's way towards a living target, the other returns a thing that may be
 * homed on. Both work outwards from the aim to either side, so what is found first lies at the
 * smallest angle to it.
 */
#include "game/actors/game_tools.h"

#include <array>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/bullet.h"
#include "game/core/game_config.h"

COMPONENT(GameTools, Component)

namespace {

// Shared by all searches, so that a shot allocates nothing. One search runs at a time.
std::array<Damageable*, 200> potentialHomingTargets;
std::array<physics::Hit, 200> raycastHits;

Vec3 turned(Vec3 direction, float angle) { return turnAbout(axis::up, angle) * direction; }

}  // namespace

void GameTools::onCreate() { instance = this; }

// --- The start

void GameTools::onStart() {
    GameConfig::Load();
    GameConfig::ApplyConfig();
}

Vec3 GameTools::GetHomingVector(Bullet* b, Vec3 input, LayerMask layerMask, float homingAngle,
                                float maxDist, Damageable::DamageType type, float startOffset,
                                const Damageable* ignore) {
    constexpr int raysPerSide = 8;
    constexpr float fastestCrossing = 12;  // units per second across the line of sight
    if (!b) return input;
    const Vec3 from = b->object().position();

    std::size_t count = 0;
    for (int k = 1; k <= raysPerSide; ++k)
        for (const float side : {-1.0f, 1.0f}) {
            // No ray goes straight along the input: with a homingAngle of 15 the first pair lies
            // 1.9 degrees off, the last one 15.
            const Vec3 way = turned(input, float(k) / raysPerSide * homingAngle * side);
            const auto hit = physics::ray(from + way * startOffset, way, maxDist, layerMask);
            Damageable* target = hit ? hit->collider->object().get<Damageable>() : nullptr;
            if (!target || target == ignore || !target->IsAlive() || !target->homingTarget ||
                !target->CanGetHitByDamageType(type))
                continue;
            // A target without a body is taken as standing still.
            const Body* body = target->object().get<Body>();
            if (body &&
                tangentSpeed(from, target->object().position(), body->velocity()) > fastestCrossing)
                continue;
            // At most 16 entries, two for each of the 8 steps. A target met by several rays is
            // listed several times, which changes neither the first nor the nearest.
            potentialHomingTargets[count++] = target;
        }
    if (count == 0) return input;

    Damageable* nearest = nullptr;
    float nearestDistance = 99999;
    for (std::size_t i = 0; i < count; ++i) {
        const float away = glm::length(flat(potentialHomingTargets[i]->object().position() - from));
        if (away >= nearestDistance) continue;
        nearest = potentialHomingTargets[i];
        nearestDistance = away;
    }

    // The first one found lies closest to the aim; only a clearly nearer one takes its place.
    constexpr float clearlyNearer = 4;
    Damageable* chosen = potentialHomingTargets[0];
    // With the first one at 10 units, another at 7 doesn't replace it, as 7 + 4 is more than 10;
    // one at 5 does.
    if (nearest && distance(from, nearest->object().position()) + clearlyNearer <
                       distance(from, chosen->object().position()))
        chosen = nearest;
    chosen->IsBeingHomedOn(b);
    return unit(chosen->object().position() - from);
}

Damageable* GameTools::GetHomingObject(Vec3 startPos, Vec3 inputVector, LayerMask layerMask,
                                       float homingAngle, float maxDist, float startOffset,
                                       const Damageable* ignore) {
    constexpr int raysPerSide = 64;
    // Starts at 0, so the straight way comes first. The last pair stays one step short of the full
    // angle: 31.5 degrees for a homingAngle of 32.
    for (int k = 0; k < raysPerSide; ++k)
        for (const float side : {-1.0f, 1.0f}) {
            const Vec3 way = turned(inputVector, float(k) / raysPerSide * homingAngle * side);
            const std::size_t count =
                physics::rayAll(startPos + way * startOffset, way, maxDist, raycastHits, layerMask);
            // Looks past hits that aren't targets. Asks less than GetHomingVector: neither life,
            // kind of damage nor speed matters here.
            for (std::size_t i = 0; i < count; ++i) {
                auto* target = raycastHits[i].collider->object().get<Damageable>();
                if (target && target != ignore && target->homingTarget) return target;
            }
        }
    return nullptr;
}

float GameTools::tangentSpeed(Vec3 observerPos, Vec3 targetPos, Vec3 targetVelocity) {
    // On level ground, a target running at 13 straight across counts as 13 and is passed over by
    // GetHomingVector; running straight at the observer it counts as 0.
    const Vec3 across = turned(unit(observerPos - targetPos), 90);
    return std::abs(glm::dot(across, targetVelocity));
}
