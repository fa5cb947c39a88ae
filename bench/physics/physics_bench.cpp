/*
 * Times one physics step of the same scene twice: with Bullet called directly, and through World
 * with its Physics. Places and pushes are worked out from an index and a step number alone, so
 * both benchmarks get the same ones. Each builds its scene, runs 200 steps that aren't measured,
 * and then times the same step again and again.
 */
#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

#include "engine/engine.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"

// The promise, as a ratio within one run:
//   StepOfTheWorld   at most 1.3 times   StepOfBulletAlone

namespace {

constexpr int sideOfBodies = 10, sideOfFloor = 100;
constexpr int bodyCount = sideOfBodies * sideOfBodies * sideOfBodies;

/// 10,000 still boxes as an uneven floor, 1,000 boxes and balls that are thrown about on it.
Vec3 tilePlace(int i) {
    // Tile 205 has x = 5 and z = 2 and lands at -45, -48. The boxes are one unit wide, so
    // neighbours meet without a gap and differ only in height.
    const int x = i % sideOfFloor, z = i / sideOfFloor;
    return {float(x - sideOfFloor / 2), 0.2f * std::sin(float(x * 7 + z * 3)),
            float(z - sideOfFloor / 2)};
}
Vec3 bodyPlace(int i) {
    // Body 123 gets 3, 1 + 2, 1, which times 1.5 is (4.5, 4.5, 1.5). Things one unit in size thus
    // start half a unit apart, and the lowest layer starts above the highest tile.
    return Vec3(i % sideOfBodies, 1 + i / sideOfBodies % sideOfBodies,
                i / sideOfBodies / sideOfBodies) *
           1.5f;
}
/// Now and then each one gets a push, so that none ever rests.
bool isPushed(int i, int step) { return (i + step) % 50 == 0; }
Vec3 push(int i, int step) { return direction(float(i * 37 + step * 11)) * 3.0f + axis::up * 4.0f; }

void StepOfBulletAlone(benchmark::State& state) {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world(&dispatcher, &broadphase, &solver, &configuration);
    // By default Bullet renews the bounds of all bodies in each step, which would charge it for
    // 10,000 tiles that never move.
    world.setGravity({0, -9.81f, 0});
    world.setForceUpdateAllAabbs(false);

    btBoxShape box({0.5f, 0.5f, 0.5f});
    btSphereShape ball(0.5f);
    std::vector<std::unique_ptr<btRigidBody>> still, moving;
    const auto add = [&](auto& list, btCollisionShape& shape, float mass, Vec3 place) {
        // Mass 0 makes a body static in Bullet, and its inertia has to stay zero.
        btVector3 inertia(0, 0, 0);
        if (mass > 0) shape.calculateLocalInertia(mass, inertia);
        btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, &shape, inertia);
        info.m_startWorldTransform.setOrigin({place.x, place.y, place.z});
        info.m_friction = 0.77f;  // two of them make 0.6
        list.push_back(std::make_unique<btRigidBody>(info));
        world.addRigidBody(list.back().get());
    };
    for (int i = 0; i < sideOfFloor * sideOfFloor; ++i) add(still, box, 0, tilePlace(i));
    for (int i = 0; i < bodyCount; ++i)
        add(moving, i % 2 ? static_cast<btCollisionShape&>(box) : ball, 1, bodyPlace(i));

    int step = 0;
    const auto run = [&] {
        ++step;
        for (int i = 0; i < bodyCount; ++i)
            if (isPushed(i, step)) {
                // Bullet doesn't wake a sleeping body when its velocity is set.
                moving[std::size_t(i)]->activate();
                const Vec3 speed = push(i, step);
                moving[std::size_t(i)]->setLinearVelocity({speed.x, speed.y, speed.z});
            }
        // With 0 substeps Bullet makes one step of exactly 0.02 s instead of cutting the time into
        // its own fixed steps.
        world.stepSimulation(0.02f, 0);
    };
    for (int i = 0; i < 200; ++i) run();
    for (auto _ : state) run();
    // The bodies are declared after the world and so end before it: it must let go of them first.
    for (auto& body : moving) world.removeRigidBody(body.get());
    for (auto& body : still) world.removeRigidBody(body.get());
}

void StepOfTheWorld(benchmark::State& state) {
    World world;
    world.add<Physics>();
    std::vector<Body*> bodies;
    for (int i = 0; i < sideOfFloor * sideOfFloor; ++i) {
        SceneObject& tile = createObject("Tile");
        tile.setPosition(tilePlace(i));
        tile.add<BoxCollider>();
    }
    for (int i = 0; i < bodyCount; ++i) {
        SceneObject& object = createObject("Body");
        object.setPosition(bodyPlace(i));
        if (i % 2)
            object.add<BoxCollider>();
        else
            object.add<SphereCollider>();
        bodies.push_back(&object.add<Body>());
    }
    int step = 0;
    const auto run = [&] {
        ++step;
        for (int i = 0; i < bodyCount; ++i)
            if (isPushed(i, step)) bodies[std::size_t(i)]->setVelocity(push(i, step));
        world.frame(0.02);
    };
    for (int i = 0; i < 200; ++i) run();
    for (auto _ : state) run();
}

// The fixed count makes both measure steps 201 to 700, with the same pushes. Left to itself the
// library would choose a count by speed.
BENCHMARK(StepOfBulletAlone)->Unit(benchmark::kMicrosecond)->Iterations(500)->Repetitions(3);
BENCHMARK(StepOfTheWorld)->Unit(benchmark::kMicrosecond)->Iterations(500)->Repetitions(3);

}  // namespace
