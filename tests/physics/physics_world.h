/*
 * Gives the physics tests a world that already has Physics, with short makers for boxes, balls and
 * a floor. The makers add a collider but no body, so things stay put until giveBody() is called on
 * them.
 */
#pragma once
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics.h"
#include "tests/support/test_world.h"

/// A test world in which things fall and touch.
class PhysicsWorld : public TestWorld {
public:
    PhysicsWorld() { add<Physics>(); }

    // The size is the full edge length: a height of 1 centred at -0.5 puts the floor's top at 0.
    SceneObject& box(std::string name, Vec3 place, Vec3 size = Vec3(1)) {
        SceneObject& object = createObject(std::move(name));
        object.setPosition(place);
        object.add<BoxCollider>([&](BoxCollider& box) { box.size = size; });
        return object;
    }
    SceneObject& ball(std::string name, Vec3 place, float radius = 0.5f) {
        SceneObject& object = createObject(std::move(name));
        object.setPosition(place);
        object.add<SphereCollider>([&](SphereCollider& ball) { ball.radius = radius; });
        return object;
    }
    /// A floor whose top lies at height 0.
    SceneObject& floor() { return box("Floor", {0, -0.5f, 0}, {40, 1, 40}); }
};

// A dynamic body falls and is pushed; a kinematic one ignores gravity.
inline Body& giveBody(SceneObject& object, bool isKinematic = false) {
    return object.add<Body>([&](Body& body) { body.isKinematic = isKinematic; });
}
