/*
 * Answers ray, sweep and overlap queries against the running Simulation, and passes the calls of
 * each step and frame on to it. A query first refreshes the simulation, then lets the broadphase
 * pick the objects whose boxes lie along the way, filters their colliders by layer and trigger,
 * tests each shape itself and sorts the hits into the caller's buffer. The queries reach the
 * simulation through Simulation::running, which is set when a Physics is made; while it is null
 * they find nothing and gravity reads as zero.
 */
#include "engine/physics/physics.h"

#include "engine/physics/simulation.h"

namespace physics {
namespace {

/// Fills the caller's buffer, nearest first; what came into the world first wins a tie.
class HitList {
public:
    explicit HitList(std::span<Hit> hits) : hits(hits) {}

    void add(const Hit& hit) {
        std::size_t place = count;
        while (place > 0 && comesBefore(hit, hits[place - 1])) --place;
        // Either the buffer is full of nearer hits or it has no room at all; both ways the new hit
        // is dropped.
        if (place == hits.size()) return;
        if (count < hits.size()) ++count;
        // Makes a gap at `place`; in a full buffer the farthest hit falls off the end. With room
        // for 3 and distances 1, 4, 6, adding 3 gives place 1: the 4 moves over the 6, and the
        // result is 1, 3, 4.
        std::move_backward(hits.begin() + std::ptrdiff_t(place),
                           hits.begin() + std::ptrdiff_t(count - 1),
                           hits.begin() + std::ptrdiff_t(count));
        hits[place] = hit;
    }
    std::size_t size() const { return count; }

private:
    static bool comesBefore(const Hit& a, const Hit& b) {
        // Comparing orders only at equal distance keeps the result the same whatever order the
        // broadphase reports objects in.
        if (a.distance != b.distance) return a.distance < b.distance;
        return Simulation::orderOf(*a.collider) < Simulation::orderOf(*b.collider);
    }
    std::span<Hit> hits;
    std::size_t count = 0;
};

// The filter of a query. It is applied to each collider rather than to the broadphase object,
// since one body can hold colliders on different layers.
struct Seen {
    LayerMask mask;
    Triggers triggers;

    template <class Test>
    void forEach(const btBroadphaseProxy* proxy, Test test) const {
        const auto& object = *static_cast<btCollisionObject*>(proxy->m_clientObject);
        Simulation::forEachCollider(object, [&](ColliderTwin& twin) {
            const Collider& collider = twin.collider;
            if (mask.has(collider.object().layer()) &&
                (triggers == Triggers::hit || !collider.isTrigger))
                test(twin);
        });
    }
};

/// Runs the test on all colliders that a box of this half size may meet on its way.
template <class Test>
void forEachAlong(Simulation& world, Vec3 from, Vec3 way, float length, Vec3 half, Seen seen,
                  Test test) {
    // Serves both searches below, because Bullet's ray callback is also a box callback. Returning
    // true keeps the search going.
    struct Along final : btBroadphaseRayCallback {
        Seen seen;
        Test& test;
        Along(Seen seen, Test& test) : seen(seen), test(test) {}
        bool process(const btBroadphaseProxy* proxy) override {
            seen.forEach(proxy, test);
            return true;
        }
    } along(seen, test);
    // Without a length there is no ray to follow, so one box around the start is tested instead.
    if (length == 0) {
        world.broadphase.aabbTest(toBullet(from - half), toBullet(from + half), along);
        return;
    }
    for (int i = 0; i < 3; ++i) {
        // Bullet's box test multiplies by the inverse direction; the large number stands in for a
        // division by zero on an axis along which the ray doesn't move.
        along.m_rayDirectionInverse[i] = way[i] == 0 ? BT_LARGE_FLOAT : 1 / way[i];
        along.m_signs[i] = along.m_rayDirectionInverse[i] < 0;
    }
    // This limit counts in lengths of `way`, so it equals the distance only because `way` is a
    // unit vector.
    along.m_lambda_max = length;
    world.broadphase.rayTest(toBullet(from), toBullet(from + way * length), along, toBullet(-half),
                             toBullet(half));
}

/// An endless way ends behind the last thing there is.
float cut(Simulation& world, Vec3 from, float length) {
    // An infinite length times a zero component of the direction would be NaN, so the way is cut
    // to the distance of the farthest corner of the broadphase's bounds, plus 1. From the middle
    // of bounds reaching 10 to each side that is about 18.3.
    btVector3 min, max;
    world.broadphase.getBroadphaseAabb(min, max);
    const Vec3 farthest =
        glm::max(glm::abs(fromBullet(min) - from), glm::abs(fromBullet(max) - from));
    return std::min(length, glm::length(farthest) + 1);
}

btTransform at(Vec3 place, Quat rotation = noTurn) {
    return btTransform(toBullet(rotation), toBullet(place));
}

std::size_t sweep(const btConvexShape& shape, Vec3 from, Quat rotation, Vec3 direction,
                  float length, std::span<Hit> buffer, Seen seen) {
    Simulation* world = Simulation::running;
    if (!world || buffer.empty()) return 0;
    // Must come before `cut`, which reads the bounds that moved and new colliders may have
    // changed.
    world->refresh();
    const Vec3 way = unit(direction);
    // No direction, or a negative length, turns the sweep into a plain overlap test at the start.
    length = way == Vec3(0) ? 0 : cut(*world, from, std::max(length, 0.0f));
    const btTransform start = at(from, rotation), end = at(from + way * length, rotation);
    btVector3 min, max;
    // Taken around the origin, the box of a sphere or box shape is symmetric, so its upper corner
    // is its half size. A cube of size 2 turned by 45 degrees about y reaches about 1.4 along x
    // and z.
    shape.getAabb(at(Vec3(0), rotation), min, max);

    HitList hits(buffer);
    forEachAlong(*world, from, way, length, fromBullet(max), seen, [&](ColliderTwin& twin) {
        const btTransform place = twin.worldPlace();
        // What is touched at the start is settled here with distance 0 and isn't swept. Among such
        // hits the order of coming into the world decides.
        if (overlap(shape, start, *twin.shape, place)) {
            const Vec3 point = twin.collider.closestPoint(from);
            const Vec3 normal = way == Vec3(0) ? unit(from - point) : -way;
            return hits.add({&twin.collider, point, normal, 0});
        }
        if (length == 0) return;
        // One collider can report several hits, as a mesh does for its triangles. Returning the
        // fraction narrows the search, so the last hit taken is the nearest.
        struct Nearest final : btCollisionWorld::ConvexResultCallback {
            Vec3 point{0}, normal{0};
            btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool) override {
                point = fromBullet(result.m_hitPointLocal);
                normal = fromBullet(result.m_hitNormalLocal);
                return m_closestHitFraction = result.m_hitFraction;
            }
        } nearest;
        // The wrapper carries no collision object, only shape and place; the collider of a hit is
        // known from `twin`.
        const btCollisionObjectWrapper other(nullptr, twin.shape.get(), nullptr, place, -1, -1);
        btCollisionWorld::objectQuerySingleInternal(&shape, start, end, &other, nearest, 0);
        // The fraction is a share of the cut length: a quarter of a way of 8 gives distance 2.
        if (nearest.hasHit())
            hits.add({&twin.collider, nearest.point, nearest.normal,
                      length * nearest.m_closestHitFraction});
    });
    return hits.size();
}

}  // namespace

std::size_t rayAll(Vec3 from, Vec3 direction, float length, std::span<Hit> buffer, LayerMask mask,
                   Triggers triggers) {
    Simulation* world = Simulation::running;
    const Vec3 way = unit(direction);
    // Written as a negation so that a NaN length is turned away too.
    if (!world || buffer.empty() || way == Vec3(0) || !(length > 0)) return 0;
    world->refresh();
    length = cut(*world, from, length);
    const btTransform start = at(from), end = at(from + way * length);

    HitList hits(buffer);
    forEachAlong(*world, from, way, length, Vec3(0), {mask, triggers}, [&](ColliderTwin& twin) {
        struct Nearest final : btCollisionWorld::RayResultCallback {
            Vec3 normal{0};
            btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool) override {
                normal = fromBullet(result.m_hitNormalLocal);
                return m_closestHitFraction = result.m_hitFraction;
            }
        } nearest;
        // The place must live as long as the wrapper, which only refers to it.
        const btTransform place = twin.worldPlace();
        const btCollisionObjectWrapper other(nullptr, twin.shape.get(), nullptr, place, -1, -1);
        btCollisionWorld::rayTestSingleInternal(start, end, &other, nearest);
        // The fraction starts at 1 and only a hit lowers it, so 1 means a miss.
        if (nearest.m_closestHitFraction >= 1) return;
        const float distance = length * nearest.m_closestHitFraction;
        hits.add({&twin.collider, from + way * distance, nearest.normal, distance});
    });
    return hits.size();
}

std::optional<Hit> ray(Vec3 from, Vec3 direction, float length, LayerMask mask, Triggers triggers) {
    // A buffer of one keeps just the nearest hit, so no separate search is needed.
    Hit nearest;
    if (rayAll(from, direction, length, std::span(&nearest, 1), mask, triggers) == 0) return {};
    return nearest;
}

bool lineBlocked(Vec3 from, Vec3 to, LayerMask mask, Triggers triggers) {
    // Two equal points give no direction, and so count as not blocked.
    return ray(from, to - from, distance(from, to), mask, triggers).has_value();
}

std::size_t sphereSweep(Vec3 from, float radius, Vec3 direction, float length, std::span<Hit> hits,
                        LayerMask mask, Triggers triggers) {
    return sweep(btSphereShape(radius), from, noTurn, direction, length, hits, {mask, triggers});
}

std::size_t boxSweep(Vec3 centre, Vec3 size, Quat rotation, Vec3 direction, float length,
                     std::span<Hit> hits, LayerMask mask, Triggers triggers) {
    // Bullet wants half extents: a size of 2 becomes 1.
    return sweep(btBoxShape(toBullet(size * 0.5f)), centre, rotation, direction, length, hits,
                 {mask, triggers});
}

std::size_t sphereOverlap(Vec3 centre, float radius, std::span<Hit> buffer, LayerMask mask,
                          Triggers triggers) {
    Simulation* world = Simulation::running;
    if (!world) return 0;
    world->refresh();
    const btSphereShape sphere(radius);
    HitList hits(buffer);
    forEachAlong(
        *world, centre, Vec3(0), 0, Vec3(radius), {mask, triggers}, [&](ColliderTwin& twin) {
            if (!overlap(sphere, at(centre), *twin.shape, twin.worldPlace())) return;
            const Vec3 point = twin.collider.closestPoint(centre);
            // Unlike in a sweep, the distance is measured from the centre, and so decides which
            // hits a small buffer keeps.
            hits.add({&twin.collider, point, unit(centre - point), distance(centre, point)});
        });
    return hits.size();
}

Pose drawnPose(const SceneObject& object) {
    Pose pose = Simulation::drawnPose(object);
    // Climbs to the root, using the drawn pose of each parent. The parent's scale acts before its
    // rotation: a child at (1, 0, 0) under an unturned parent at (10, 0, 0) with scale 2 is drawn
    // at (12, 0, 0).
    for (const SceneObject* at = object.parent(); at; at = at->parent()) {
        const Pose above = Simulation::drawnPose(*at);
        pose.position = above.position + above.rotation * (at->localScale() * pose.position);
        pose.rotation = above.rotation * pose.rotation;
    }
    return pose;
}

Vec3 gravity() { return Simulation::running ? Simulation::running->gravity() : Vec3(0); }

void setGravity(Vec3 gravity) {
    // Also wakes the bodies, so that resting ones feel the change. Without a simulation the value
    // is dropped.
    if (Simulation::running) Simulation::running->setGravity(gravity);
}

}  // namespace physics

Physics::Physics() : simulation(std::make_unique<Simulation>()) {}
// Defined here because the header only declares Simulation, and unique_ptr needs the full type to
// delete it.
Physics::~Physics() = default;
void Physics::beginStep() { simulation->beginStep(); }
void Physics::simulate(float stepTime) { simulation->step(stepTime); }
// Bodies stay at their drawn places until `finishFrame`, so the two calls belong together.
void Physics::present() { simulation->showBetweenSteps(); }
void Physics::finishFrame() { simulation->endShow(); }
