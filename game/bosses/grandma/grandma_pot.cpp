/*
 * Keeps the bodies of smashed pots in one list and shoves them about by adding to their
 * velocities. The component makes itself the shared instance and joins two signals: a broken pot
 * adds its bodies, a landed hurl pot sends out a pulse. Both kinds of push walk the list through
 * the same helper, which first drops dead and far-off bodies; the sideways push moves the player
 * as well.
 */
#include "game/bosses/grandma/grandma_pot.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/player_global.h"
#include "game/world/objects/pots/hurl_pot.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(GrandmaPot, Component, FIELDS(gravity, pushPower))

namespace {

constexpr float reach = 100;
constexpr float fullStrength = 1;  // units away; less from there on

/// The side on which the point lies.
Vec3 sideOf(Vec3 point, Vec3 source, Vec3 side) {
    // Only x and z are flipped, so a vertical part of the side is the same for both. With side (1,
    // 0, 0), a point at x = -3 from the source gets (-1, 0, 0).
    return glm::dot(side, unit(point - source)) > 0 ? side : Vec3(-side.x, side.y, -side.z);
}

}  // namespace

void GrandmaPot::onCreate() {
    constexpr float pulse = 15;
    instance = this;
    Pot::broke.join(this, &GrandmaPot::AddPot);
    HurlPot::landed.join(this, [](Vec3 place) { Pulse(place, pulse); });
}

void GrandmaPot::AddPot(SceneObject& smashedPot) {
    if (!instance) return;
    for (Body* one : smashedPot.getAllInChildren<Body>()) instance->bodies.push_back(one);
}

/// Those that are too far away go.
template <class Run>
void GrandmaPot::forEachNear(Vec3 source, Run run) {
    // Prunes before the pushes, so that the loop below can use each reference unchecked.
    std::erase_if(bodies, [&](const Ref<Body>& one) {
        if (!one) return true;
        if (distance(one->object().position(), source) < reach) return false;
        one->object().destroy();
        return true;
    });
    for (const Ref<Body>& one : bodies) {
        const Vec3 place = one->object().position();
        // Measured flat, unlike the reach above. The lower bound of 1 keeps the callers' division
        // by it from growing without limit near the source.
        const float away = glm::length(flat(place - source));
        run(*one, place, std::max(away, fullStrength));
    }
}

void GrandmaPot::Pulse(Vec3 source, float power) {
    if (!instance) return;
    instance->forEachNear(source, [&](Body& one, Vec3 place, float away) {
        // With pushPower 1 and power 15, a shard 5 units away gains 3 units a second.
        one.setVelocity(one.velocity() +
                        unit(flat(place - source)) * instance->pushPower * power / away);
    });
}

void GrandmaPot::Push(Vec3 source, Vec3 dir, float power) {
    if (!instance) return;
    // A quarter turn about the vertical: dir (0, 0, 1) gives (1, 0, 0).
    const Vec3 side(dir.z, dir.y, -dir.x);
    const float strength = instance->pushPower * power;
    instance->forEachNear(source, [&](Body& one, Vec3 place, float away) {
        one.setVelocity(one.velocity() + sideOf(place, source, side) * strength / away -
                        axis::up * instance->gravity);
    });
    pushPlayer(source, side, strength);
}

/// As far as the next wall: so hard a push would carry him through it.
void GrandmaPot::pushPlayer(Vec3 source, Vec3 side, float strength) {
    constexpr float share = 0.2f, beforeWall = 0.5f;
    if (!PlayerGlobal::instance) return;
    SceneObject& player = PlayerGlobal::instance->object();
    if (distance(player.position(), source) >= reach) return;
    const float away = std::max(glm::length(flat(player.position() - source)), fullStrength);
    const Vec3 way = sideOf(player.position(), source, side);
    // Falls with the square of the distance, where the shards' push falls in plain proportion.
    // With a side of length 1, strength 100 at 2 units moves him 100 * 0.2 / 4 = 5 units.
    float length = glm::length(way) * strength * share / (away * away);
    // Looks half a unit beyond the move, so that he also keeps clear of a wall just past its end.
    // A wall at 3 leaves him 2.5 units, one at 0.3 none.
    const auto wall = physics::ray(player.position() + axis::up, way, length + beforeWall,
                                   LayerMask::of({"World"}), physics::Triggers::ignore);
    if (wall) length = std::max(wall->distance - beforeWall, 0.0f);
    player.setPosition(player.position() + unit(way) * length);
}

void GrandmaPot::DestroyAll() {
    if (!instance) return;
    for (Body& one : living(instance->bodies)) one.object().destroy();
    instance->bodies.clear();
}
