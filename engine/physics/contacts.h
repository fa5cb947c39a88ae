#pragma once
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/physics/collision.h"

// Private to engine/physics.

class btPersistentManifold;

/// Who touches whom from step to step, and the hooks that tell it: for each pair of colliders, in
/// the order in which they came into the world.
class Contacts {
public:
    /// What the objects behind a collider want to hear; looked up once a step.
    struct Listener {
        std::uint32_t step = 0;
        std::uint32_t hooks = 0;
        bool isGoing = false;  // being destroyed: no contacts any more
    };

    ~Contacts();

    void beginStep();
    /// `manifold` has the points; none for triggers.
    void add(ColliderTwin& a, ColliderTwin& b, const btPersistentManifold* manifold);
    /// What has begun, goes on or has ended since the step before. Bodies must still have the
    /// velocities from before the step.
    void findEvents();
    void runHooks();

    /// Exit hooks come one step after a collider was removed; they get a copy of it.
    void keepStandIn(const ColliderTwin& leaving);

private:
    struct Touch {
        std::uint32_t a = 0, b = 0;  // by order; a is the smaller
        bool isTrigger = false;
        bool firstWasTold = false, secondWasTold = false;  // who has been told of the beginning
        bool isTurned = false;  // the manifold names the second one first
        Ref<Collider> first, second;
        const btPersistentManifold* manifold = nullptr;  // while the step lasts

        auto key() const { return std::tuple(a, b, isTrigger); }
    };
    struct ContactEvent {
        Hook hook;
        Touch* touch;
        std::size_t firstPoint = 0, pointCount = 0;
        Vec3 relativeVelocity{0};  // of the first against the second
    };

    Listener& listen(ColliderTwin& twin) const;
    void addEvent(Touch& touch, Hook whenTrigger, Hook whenSolid);
    void raise(const ContactEvent& event);
    void raise(const ContactEvent& event, Collider& own, Collider& other);
    Collider* standInOf(std::uint32_t order) const;

    std::uint32_t step = 1;
    std::vector<Touch> before, now;
    std::vector<ContactEvent> events;
    std::vector<ContactPoint> points;  // of all events: as the first sees them, then the second
    using StandIns = std::unordered_map<std::uint32_t, SceneObject*>;  // by order
    StandIns leaving, gone;
};
