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
    /// Compares with the step before. Bodies must still have the velocities from before the step.
    void settle();
    void runHooks();

    /// Who touched a collider that leaves the world hears of it in the next step, when it may be
    /// gone. Something that looks like it then stands in for it.
    void keepLikeness(const ColliderTwin& leaving);

private:
    struct Touch {
        std::uint32_t a = 0, b = 0;  // by order; a is the smaller
        bool isTrigger = false;
        bool firstKnows = false, secondKnows = false;  // who has been told of the beginning
        bool isTurned = false;                         // the manifold names the second one first
        Ref<Collider> first, second;
        const btPersistentManifold* manifold = nullptr;  // while the step lasts

        auto key() const { return std::tuple(a, b, isTrigger); }
    };
    struct News {
        Hook hook;
        Touch* touch;
        std::size_t firstPoint = 0, pointCount = 0;
        Vec3 relativeVelocity{0};  // of the first against the second
    };

    Listener& listen(ColliderTwin& twin) const;
    void addNews(Touch& touch, Hook whenTrigger, Hook whenSolid);
    void tell(const News& news);
    void tell(const News& news, Collider& own, Collider& other);
    Collider* likenessOf(std::uint32_t order) const;

    std::uint32_t step = 1;
    std::vector<Touch> before, now;
    std::vector<News> news;
    std::vector<ContactPoint> points;  // of all news: as the first sees them, then the second
    using Likenesses = std::unordered_map<std::uint32_t, SceneObject*>;  // by order
    Likenesses leaving, gone;
};
