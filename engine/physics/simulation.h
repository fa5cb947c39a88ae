#pragma once
#include <btBulletDynamicsCommon.h>

#include <memory>
#include <optional>
#include <vector>

#include "engine/physics/body.h"
#include "engine/physics/collider_shape.h"
#include "engine/physics/contacts.h"
#include "engine/physics/joint.h"
#include "engine/scene/layers.h"

// Private to engine/physics.

struct BodyTwin;

/// What the simulation keeps of a collider in the world.
struct ColliderTwin {
    ColliderTwin(Collider& collider, std::uint32_t order) : collider(collider), order(order) {}

    Collider& collider;
    const std::uint32_t order;  // of coming into the world
    std::size_t index = 0;      // among all
    bool isIn = false;

    /// All that decides how it takes part.
    struct Settings {
        BodyTwin* owner = nullptr;
        int layer = 0;
        bool isTrigger = false;
        float friction = 0, bounce = 0;
        Vec3 scale{1};
        ColliderShape shape;
        bool operator==(const Settings&) const = default;
    } settings;

    std::shared_ptr<SolidMesh> mesh;  // that the shape refers to
    std::unique_ptr<btCollisionShape> shape;
    Vec3 shapeCentre{0};  // along the object's axes
    btTransform place;    // of the shape, seen from the owner's rigid body

    /// Triggers and colliders without a body stand in the broadphase by themselves; solid ones of
    /// a body are part of its shape.
    std::unique_ptr<btCollisionObject> staticObject;

    Contacts::Listener listener;

    bool isSolidPart() const { return settings.owner && !settings.isTrigger; }
    btTransform worldPlace() const;
    void makeShape();
};

/// What the simulation keeps of a body in the world.
struct BodyTwin {
    explicit BodyTwin(Body& body);

    Body& body;
    std::size_t index = 0;  // among all
    std::vector<ColliderTwin*> colliders;
    btRigidBody rigid;
    std::unique_ptr<btCompoundShape> compound;  // of several solid colliders
    btTransform centreOfMass;                   // seen from the object
    float friction = 0;                         // of its colliders
    bool isBuilt = false;
    bool wasLost = false;  // and told so

    struct Settings {
        float mass = 1;
        bool useGravity = true, isKinematic = false, frictionless = false;
        Frozen frozen = Frozen::none;
        bool operator==(const Settings&) const = default;
    } settings;
    bool canTurn() const { return (settings.frozen & Frozen::rotation) != Frozen::rotation; }
    Vec3 speed{0}, turnSpeed{0};  // what both sides had when they last agreed
    Vec3 rideSpeed{0};            // of its carrier during this step

    // Of the object, as seen from its parent: so that a body below another one moves with it.
    Pose beforeStep, afterStep;     // around the latest step
    std::optional<Pose> simulated;  // while the picture shows another one
};

struct JointTwin {
    explicit JointTwin(Joint& joint) : joint(joint) {}

    Joint& joint;
    std::size_t index = 0;
    BodyTwin* own = nullptr;
    BodyTwin* other = nullptr;   // none: the world
    btTransform inOwn, inOther;  // the place of the joint, seen from the objects of both
    std::unique_ptr<btTypedConstraint> constraint;
};

/// The world of Bullet behind the world of objects. It looks at what has changed there before each
/// query and step, and writes back what a step has moved.
class Simulation {
public:
    static inline Simulation* running = nullptr;

    Simulation();
    ~Simulation();

    void add(Collider& collider);
    void remove(Collider& collider);
    void add(Body& body);
    void remove(Body& body);
    void add(Joint& joint);
    void remove(Joint& joint);

    /// Takes over what has changed since the last time.
    void refresh();
    void beginStep();
    void step(float stepTime);

    // simulation_drawing.cpp
    /// Puts each body that moves where the picture shows it, until `endShow`.
    void showBetweenSteps();
    void endShow();
    /// As seen from its parent.
    static Pose drawnPose(const SceneObject& object);

    static std::uint32_t orderOf(const Collider& collider) { return collider.twin->order; }

    Vec3 gravity() const { return pull; }
    void setGravity(Vec3 gravity);

    btDbvtBroadphase broadphase;

    /// The colliders that an object of the broadphase stands for.
    template <class Run>
    static void forEachCollider(const btCollisionObject& object, Run run) {
        if (object.getUserIndex() == isCollider)
            return run(*static_cast<ColliderTwin*>(object.getUserPointer()));
        for (ColliderTwin* twin : static_cast<BodyTwin*>(object.getUserPointer())->colliders)
            if (twin->isSolidPart()) run(*twin);
    }

private:
    enum UserIndex { isCollider, isBody };
    class Dynamics;
    struct PairFilter;

    // simulation_colliders.cpp
    ColliderTwin::Settings settingsOf(const Collider& collider) const;
    void update(ColliderTwin& twin);
    void putIn(ColliderTwin& twin);
    void takeOut(ColliderTwin& twin);
    void followObject(ColliderTwin& twin);
    void updateBox(btCollisionObject& object);
    void wakeAround(const btCollisionObject& object);

    // simulation_bodies.cpp
    void removeFromWorld(BodyTwin& twin);
    void build(BodyTwin& twin);
    void applySettings(BodyTwin& twin);
    void followObject(BodyTwin& twin);
    void checkSettings(BodyTwin& twin);
    void carry(BodyTwin& twin, float stepTime);
    void moveRigid(BodyTwin& twin, Vec3 way);
    void prepare(BodyTwin& twin, float stepTime);
    void resetBody(BodyTwin& twin);
    void finish(BodyTwin& twin, float stepTime);
    void writeBack(BodyTwin& twin);
    void updateChildrenOfBodies();
    void update(JointTwin& twin);
    void disconnect(JointTwin& twin);

    void noticeJump(BodyTwin& twin);
    static Pose drawnPose(const BodyTwin& twin);

    void findContacts();
    static void meet(btBroadphasePair& pair, btCollisionDispatcher& dispatcher,
                     const btDispatcherInfo& info);

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher;
    btSequentialImpulseConstraintSolver solver;
    std::unique_ptr<PairFilter> filter;
    std::unique_ptr<btDiscreteDynamicsWorld> dynamics;
    Vec3 pull{0, -9.81f, 0};

    // In the order of coming, but for the last one taking the place of one that leaves.
    std::vector<std::unique_ptr<ColliderTwin>> colliders;
    std::vector<std::unique_ptr<BodyTwin>> bodies;
    std::vector<std::unique_ptr<JointTwin>> joints;
    std::vector<Ref<Collider>> changedColliders;  // colliders that are new or have lost their body
    std::vector<BodyTwin*> unbuilt;
    std::uint32_t nextOrder = 1;
    Contacts contacts;
};

/// Contacts with meshes and with shapes of many parts need a second look.
inline int contactFlag(const btCollisionShape& shape) {
    return shape.isConvex() ? 0 : btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
}

/// As seen from its parent.
inline Pose localPose(const SceneObject& object) {
    return {object.localPosition(), object.localRotation()};
}

inline btTransform poseOf(const SceneObject& object) {
    return btTransform(toBullet(object.rotation()), toBullet(object.position()));
}
