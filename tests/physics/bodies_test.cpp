/*
 * Sets up small physics worlds, lets them run for a number of steps and compares the outcome with
 * values worked out by hand. A step takes 0.02 seconds, so 50 of them make a second. The tests go
 * from single bodies and their fields to characters squeezed between things, then to what is drawn
 * between two steps, to joints, and to input that is no number. Many expectations are limits on
 * how far things may sink in or drift, because the solver works in small corrections.
 */
#include <gtest/gtest.h>

#include "tests/physics/physics_world.h"

namespace {

void expectNear(Vec3 is, Vec3 wanted, float within) {
    EXPECT_LT(distance(is, wanted), within) << text::join(is, " instead of ", wanted);
}

TEST(Bodies, MoveAsTheirFieldsSay) {
    struct Case {
        const char* name;
        void (*prepare)(Body&);
        Vec3 placeAfterASecond;
    };
    // A second of falling takes a ball about 5 down, which is why "flies" with an upward speed of
    // 5 is back at its starting height.
    const Case cases[] = {
        {"falls", [](Body&) {}, {0, -5, 0}},
        {"floats", [](Body& b) { b.useGravity = false; }, {0, 0, 0}},
        {"flies",
         [](Body& b) {
             b.setVelocity({3, 5, 0});
         },
         {3, 0, 0}},
        {"stands",
         [](Body& b) {
             b.isKinematic = true;
             // A kinematic body goes where it is moved to, so the speed must not carry it away.
             b.setVelocity({3, 0, 0});
         },
         {0, 0, 0}},
        {"frozen",
         [](Body& b) {
             b.frozen = Frozen::positionY | Frozen::positionZ;
             b.setVelocity({1, 1, 1});
         },
         {1, 0, 0}},
        {"braked",
         [](Body& b) {
             b.useGravity = false;
             // A single step at speed 9 without a brake covers 0.18, already more than the 0.15
             // allowed.
             b.drag = 50;
             b.setVelocity({9, 0, 0});
         },
         {0, 0, 0}},
        {"pushed once",
         [](Body& b) {
             b.useGravity = false;
             b.mass = 2;
             // Force 100 on mass 2 accelerates by 50. It acts for one step of 0.02 seconds, which
             // leaves speed 1 and so 1 unit after the second.
             b.addForce({100, 0, 0});
         },
         {1, 0, 0}},
    };
    PhysicsWorld world;
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        SceneObject& ball = world.ball(one.name, Vec3(0));
        one.prepare(ball.add<Body>());
        world.steps(50);
        expectNear(ball.position(), one.placeAfterASecond, 0.15f);
        // The next ball starts at the same place and would collide with this one.
        ball.destroyNow();
    }
}

TEST(Bodies, VelocityCountsAtOnceAndTurnsAreLimited) {
    PhysicsWorld world;
    Body& body = giveBody(world.box("Box", Vec3(0)));
    body.useGravity = false;
    body.setVelocity({1, 2, 3});
    // Readable right after the call, without a step in between.
    EXPECT_EQ(body.velocity(), Vec3(1, 2, 3));
    body.addTorque({0, 1000, 0});
    world.steps(1);
    // So strong a torque would spin the box far faster; 7 radians a second is the limit.
    expectNear(body.angularVelocity(), {0, 7, 0}, 0.01f);
    // A quarter turn a second, so 50 steps have to turn the box by 90 degrees.
    body.setAngularVelocity({0, glm::radians(90.0f), 0});
    const float before = heading(body.object().forward());
    world.steps(50);
    EXPECT_NEAR(angleDifference(before, heading(body.object().forward())), 90, 5);
}

TEST(Bodies, KinematicMoveCarriesAndATeleportDoesNot) {
    for (const bool moves : {true, false}) {
        PhysicsWorld world;
        Body& lift = giveBody(world.box("Lift", {0, 0, 0}, {4, 1, 4}), true);
        SceneObject& crate = world.box("Crate", {0, 1, 0});
        // The teleported lift ends up with its edge right below the crate's centre, where a crate
        // that could turn would tip over.
        giveBody(crate).frozen = Frozen::rotation;
        world.steps(10);
        for (int i = 0; i < 100; ++i) {
            const Vec3 next = lift.object().position() + Vec3(0.02f, 0.01f, 0);
            // Over 100 steps both ways bring the lift 2 to the side and 1 up. moveTo() gives it a
            // speed that drags the crate along, while setPosition() lets it slide away beneath.
            // The crate is lifted either way.
            moves ? lift.moveTo(next) : lift.object().setPosition(next);
            world.steps(1);
        }
        EXPECT_NEAR(crate.position().y, lift.object().position().y + 1, 0.05);
        EXPECT_NEAR(crate.position().x, moves ? 2 : 0, 0.2);
    }
}

TEST(Bodies, CarryCollidersOfTheirWholeTree) {
    PhysicsWorld world;
    world.floor();
    SceneObject& table = createObject("Table");
    table.setPosition({0, 3, 0});
    Body& body = giveBody(table);
    SceneObject* legs[2];
    for (int i = 0; i < 2; ++i) {
        legs[i] = &world.box("Leg", Vec3(0), {0.2f, 1, 2});
        legs[i]->setParent(&table, false);
        legs[i]->setLocalPosition({i ? 1.0f : -1.0f, -0.5f, 0});
        // The table has no collider of its own. Those of its children belong to its body as soon
        // as they hang below it.
        EXPECT_EQ(legs[i]->get<Collider>()->body(), &body);
    }
    world.steps(100);
    // The legs reach 1 below the table's origin, so that is the height at which it stands.
    EXPECT_NEAR(table.position().y, 1, 0.03);
    EXPECT_NEAR(table.up().y, 1, 0.01);
    EXPECT_EQ(physics::ray({1, 3, 0}, {0, -1, 0})->collider, legs[1]->get<Collider>());

    // It leans to the side where a leg gets shorter.
    legs[1]->get<BoxCollider>()->size.y = 0.5f;
    world.steps(100);
    EXPECT_LT(table.right().y, -0.05);
}

TEST(Bodies, WakeWhenTheirSupportGoes) {
    void (*const ways[])(SceneObject&) = {
        [](SceneObject& floor) { floor.setOn(false); },
        [](SceneObject& floor) {
            floor.setPosition({0, -50, 0});
        },
        [](SceneObject& floor) {
            // A thinner floor keeps its centre, so its top sinks away from under the crate.
            floor.get<BoxCollider>()->size = {40, 0.2f, 40};
        },
        [](SceneObject& floor) { floor.get<Collider>()->isTrigger = true; },
    };
    for (const auto& takeAway : ways) {
        PhysicsWorld world;
        SceneObject& floor = world.floor();
        SceneObject& crate = world.box("Crate", {0, 0.5f, 0});
        giveBody(crate);
        // Four seconds are enough to come to rest. A body at rest may sleep, and then nothing but
        // the change to the floor can wake it.
        world.steps(200);
        EXPECT_NEAR(crate.position().y, 0.5, 0.01);
        takeAway(floor);
        // In 0.4 seconds a free fall covers almost 0.8, so the limit below leaves room for a late
        // start.
        world.steps(20);
        EXPECT_LT(crate.position().y, 0.2);
    }
}

TEST(Bodies, MayComeAndGoAtAnyTime) {
    PhysicsWorld world;
    world.floor();
    SceneObject& crate = world.box("Crate", {0, 5, 0});
    const auto falls = [&] {
        const float before = crate.position().y;
        // Five steps are short enough that the crate, starting at height 5, doesn't reach the
        // floor during the whole test.
        world.steps(5);
        return crate.position().y < before;
    };
    EXPECT_FALSE(falls());
    Body& body = giveBody(crate);
    EXPECT_TRUE(falls());
    body.setEnabled(false);
    EXPECT_FALSE(falls());
    body.setEnabled(true);
    EXPECT_TRUE(falls());
    body.isKinematic = true;
    EXPECT_FALSE(falls());
    body.isKinematic = false;
    EXPECT_TRUE(falls());
    body.destroy();
    // destroy() is carried out later. A frame without time gives it the occasion and runs no step
    // in which the crate could still fall.
    world.frames(1, 0);
    EXPECT_FALSE(falls());
}

TEST(Bodies, FastOnesDontPassThroughThinThings) {
    struct Case {
        const char* name;
        float speed;
        int spheres;
        Vec3 way;
        float deepest;  // in the wall
    };
    // At speed 80 a body covers 1.6 in a step, far more than the wall's 0.3, so looking at its
    // place after each step isn't enough to find the hit.
    const Case cases[] = {
        {"a shot", 80, 1, {1, 0, 0}, 0.15f},
        {"a roll", 24, 1, {1, 0, 0}, 0.15f},
        {"a fast roll of two spheres", 36, 2, {1, 0, 0}, 0.15f},
        {"a dive of two spheres", 70, 2, {0, -1, 0}, 0.15f},
        {"a dive beside an edge", 70, 2, {0.05f, -1, 0.03f}, 0.15f},
    };
    for (const Case& one : cases)
        for (int start = 0; start < 20; ++start) {
            SCOPED_TRACE(text::join(one.name, ", start ", start));
            PhysicsWorld world;
            world.box("Wall", {10, 0, 0}, {0.3f, 60, 60});
            SceneObject& floor = createObject("Floor");
            floor.setPosition({0, -10, 0});
            floor.add<MeshCollider>([](MeshCollider& mesh) {
                Triangles flat;
                // Two triangles without any thickness. Their common edge runs diagonally through
                // the middle, where the straight dive lands; the slanted dive comes down beside
                // it.
                flat.points = {{-30, 0, -30}, {-30, 0, 30}, {30, 0, 30}, {30, 0, -30}};
                flat.corners = {0, 1, 2, 0, 2, 3};
                mesh.mesh = std::make_shared<const Triangles>(flat);
            });
            // Shifting the start by 0.07 each time, up to 1.33, changes where the last step before
            // the hit ends. A gap that opens just at certain distances would show.
            SceneObject& hero = world.ball("Hero", one.way * (float(start) * 0.07f), 0.4f);
            if (one.spheres == 2)
                hero.add<SphereCollider>([](SphereCollider& head) {
                    head.centre = {0, 0.6f, 0};
                    head.radius = 0.4f;
                });
            Body& body = giveBody(hero);
            body.useGravity = false;
            body.frozen = Frozen::rotation;
            int stepsInside = 0;
            for (int i = 0; i < 60; ++i) {
                // Set anew in each step, so the body keeps pressing after the hit instead of
                // bouncing off.
                body.setVelocity(one.way * one.speed);
                world.steps(1);
                // Measures how far the ball of radius 0.4 reaches beyond the surface: the wall's
                // near face at x = 9.85, or the floor at y = -10.
                const float depth = one.way.x > 0.5f ? hero.position().x + 0.4f - 9.85f
                                                     : -10 - (hero.position().y - 0.4f);
                EXPECT_LT(depth, one.deepest);
                stepsInside += depth > 0.03f;
            }
            // Sinking in for a moment is allowed, but the body has to be pushed back out soon
            // although it keeps pressing.
            EXPECT_LT(stepsInside, 10);
        }
}

TEST(Bodies, CharactersAreNotPressedThroughWalls) {
    // Three ways to press: by speed, as a kinematic body that is moved, and as an ordinary body
    // that is moved all the same.
    enum class By { somebodyHeavy, aRam, somebodyWhoIsPut };
    for (const By by : {By::somebodyHeavy, By::aRam, By::somebodyWhoIsPut})
        for (const float speed : {3.0f, 10.0f, 34.0f, 65.0f}) {
            SCOPED_TRACE(text::join("by ", int(by), ", ", speed));
            PhysicsWorld world;
            world.floor();
            world.box("Wall", {0, 1.5f, -0.1f}, {10, 3, 0.2f});
            SceneObject& hero = world.ball("Hero", {0, 0.4f, 0.5f}, 0.4f);
            hero.add<CharacterBody>();
            SceneObject& presser = world.box("Presser", {0, 1.1f, 5}, {3, 2, 2});
            Body& body = presser.add<CharacterBody>();
            body.mass = 120;
            body.isKinematic = by == By::aRam;
            for (int i = 0; i < 100; ++i) {
                const Vec3 next = presser.position() - Vec3(0, 0, speed * Clock::stepTime);
                // The moved ones go on until their centre nears z = 0.5, where the hero began. No
                // room is left then, and still it has to stay on its side of the wall.
                if (by == By::somebodyHeavy)
                    body.setVelocity({0, 0, -speed});
                else if (next.z > 0.5f)
                    body.moveTo(next);
                world.steps(1);
                // Touching the wall, the hero's centre is at 0.4, so it may be squeezed in by 0.1
                // at most.
                EXPECT_GT(hero.position().z, 0.3f);
            }
        }
}

TEST(Bodies, GlideAlongAWallAgainstWhichTheyArePressed) {
    PhysicsWorld world;
    world.box("Wall", {12.5f, 1, -9.5f}, {1, 20, 1});
    for (const float way : {6.0f, -6.0f}) {
        SceneObject& climber = world.ball("Climber", {11.9f, 0, -9.5f}, 0.2f);
        Body& body = climber.add<CharacterBody>();
        for (int i = 0; i < 50; ++i) {
            // Puts the climber 0.1 deep into the wall before each step and leaves its height
            // alone. Being pushed out must cost nothing of the upward or downward speed.
            climber.setPosition({11.9f, climber.position().y, -9.5f});
            body.setVelocity({0, way, 0});
            world.steps(1);
        }
        EXPECT_NEAR(climber.position().y, way, 0.1f);
        climber.destroyNow();
    }
}

TEST(Bodies, StayOnTheLiftThatPressesThemAgainstACeiling) {
    PhysicsWorld world;
    world.floor();
    // Its underside is at 4.2, while the lift's top rises to 4. The hero is 1.6 high and can't fit
    // between them.
    world.box("Ceiling", {0, 6.2f, 0}, {6, 4, 6});
    SceneObject& lift = world.box("Lift", {0, 0.5f, 0}, {4, 1, 4});
    Body& platform = giveBody(lift, true);
    SceneObject& hero = world.ball("Hero", {0, 1.4f, 0}, 0.4f);
    hero.add<SphereCollider>(
        [](SphereCollider& head) { head.centre.y = 0.8f, head.radius = 0.4f; });
    Body& body = hero.add<CharacterBody>();
    body.rideOn(&lift);
    for (int i = 0; i < 300; ++i) {
        body.setVelocity({0, -1, 0});
        // Swings the lift's centre between 0.5 and 3.5. The 300 steps make nearly one full way up
        // and down again.
        platform.moveTo({0, 2 - 1.5f * std::cos(float(i) * 0.02f), 0});
        world.steps(1);
        // Squeezed like this, the hero may sink into the ceiling but must not get below the lift's
        // top.
        EXPECT_GT(hero.position().y, lift.position().y + 0.5f);
    }
}

TEST(Bodies, ArePushedOutOfWhatHasClosedAroundThem) {
    PhysicsWorld world;
    SceneObject& ram = world.box("Ram", {0, 0, 0}, {2, 2, 2.4f});
    // A second collider that sticks out in front, from z = 1.1 to 1.4, so leaving the first box
    // alone doesn't free the hero.
    ram.add<BoxCollider>([](BoxCollider& front) {
        front.centre.z = 1.25f;
        front.size = {0.9f, 1, 0.3f};
    });
    // So heavy that the hero has to give way and not the ram.
    ram.add<CharacterBody>().mass = 4000;
    // Starts well inside the ram, nearest to its front face.
    SceneObject& hero = world.ball("Hero", {0.2f, 0, 0.7f}, 0.4f);
    hero.add<CharacterBody>();
    world.steps(50);
    EXPECT_GT(hero.position().z, 1.5f);
}

TEST(Bodies, KeepTheirFrozenHeightAtSlantedWalls) {
    PhysicsWorld world;
    // A slanted face pushes along its normal, which has an upward or downward part. The frozen
    // axis must swallow that part.
    world.box("Slope", {0, 0, -1}, {10, 10, 1}).setRotation(turnAbout(axis::right, 30));
    SceneObject& hero = world.ball("Hero", {0, 0, 0.5f}, 0.4f);
    hero.add<CharacterBody>().frozen = Frozen::rotation | Frozen::positionY;
    SceneObject& ram = world.box("Ram", {0, 0, 5}, {3, 2, 2});
    Body& body = giveBody(ram, true);
    for (int i = 0; i < 60; ++i) {
        // Presses the hero against the slope, moving the ram 0.1 a step from z = 5 to -1.
        body.moveTo(ram.position() - Vec3(0, 0, 0.1f));
        world.steps(1);
    }
    EXPECT_NEAR(hero.position().y, 0, 0.001f);
}

TEST(Bodies, BallsRestCalmlyOnBoxes) {
    PhysicsWorld world;
    world.floor();
    // The heights rise from 0.6 to 2.5, so the balls hit the floor at different speeds and at
    // different moments within a step.
    for (int i = 0; i < 20; ++i)
        giveBody(world.ball("Ball", {1.5f * float(i) - 15, 0.6f + 0.1f * float(i), 0}));
    world.steps(200);
    for (const Body* ball : world.all<Body>()) {
        EXPECT_NEAR(ball->object().position().y, 0.5, 0.005);
        EXPECT_LT(glm::length(ball->velocity()), 0.02);
    }
}

TEST(Bodies, CharactersHaveTheSpeedThatTheySet) {
    PhysicsWorld world;
    world.floor();
    // The wall's face is at z = 0.5, so the ball of radius 0.5 touches it from the start.
    world.box("Wall", {0, 1, 1}, {40, 4, 1});
    SceneObject& hero = world.ball("Hero", {0, 0.5f, 0});
    Body& body = hero.add<CharacterBody>();
    for (const float speed : {0.5f, 6.0f}) {
        hero.setPosition({0, 0.5f, 0});
        for (int i = 0; i < 50; ++i) {
            body.setVelocity({speed, -1, 2});  // along the wall, pressed to the ground
            world.steps(1);
        }
        // Friction at the wall or the ground would show here: the way may be 2 percent off, which
        // is 0.01 at the slow speed.
        EXPECT_NEAR(hero.position().x, speed, speed * 0.02f);
        EXPECT_NEAR(hero.position().y, 0.5, 0.05);
    }
}

/// Moves in one of the ways in which game code moves bodies.
class Mover : public Component {
public:
    // The names tell where the move is made, in the step or in the frame, and whether the body is
    // moved or the object is placed. With both, the speed and the placing add up to twice the way.
    enum class Way { velocity, stepMove, stepPlace, frameMove, frame, both, stepTurn, frameTurn };
    Way way = Way::velocity;
    static constexpr float speed = 6;

    void onStep() override {
        Body* body = object().get<Body>();
        if (way == Way::velocity || way == Way::both) body->setVelocity(axis::right * speed);
        if (way == Way::stepPlace) object().setPosition(next(object().position()));
        if (way == Way::stepMove) body->moveTo(next(body->object().position()));
        if (way == Way::stepTurn) turn();
    }
    void onFrame() override {
        if (way == Way::frameMove) object().get<Body>()->moveTo(next(object().position()));
        if (way == Way::frame || way == Way::both) object().setPosition(next(object().position()));
        if (way == Way::frameTurn) turn();
    }

private:
    // Called from steps as well as from frames. The even speed that the test expects needs
    // frameTime() to give the length of a step while a step runs.
    static Vec3 next(Vec3 place) { return place + axis::right * speed * Clock::frameTime(); }
    void turn() {
        // 60 degrees a second, in the same unit as heading().
        const float angle = heading(object().forward()) + 10 * speed * Clock::frameTime();
        object().setRotation(lookAlong(direction(angle)));
    }
};
COMPONENT(Mover, Component)

/// Reads what the picture shows, and what it was told before.
struct Eye : WorldPart {
    const SceneObject* seen = nullptr;
    Pose foretold;
    std::vector<float> places, angles;
    // Asks before the picture is made where the object will be drawn; present() then checks that
    // it really is there.
    void pose(float) override { foretold = physics::drawnPose(*seen); }
    void present() override {
        expectNear(seen->position(), foretold.position, 1e-4f);
        expectNear(seen->forward(), foretold.rotation * axis::forward, 1e-3f);
        places.push_back(seen->position().x);
        angles.push_back(heading(seen->forward()));
    }
};

TEST(Bodies, AreDrawnEvenlyBetweenSteps) {
    using enum Mover::Way;
    for (const Mover::Way way :
         {velocity, stepMove, stepPlace, frameMove, frame, both, stepTurn, frameTurn})
        for (const int rate : {20, 60, 144}) {
            SCOPED_TRACE(text::join("way ", int(way), ", frames a second: ", rate));
            PhysicsWorld world;
            Eye& eye = world.add<Eye>();
            SceneObject& hero = world.ball("Hero", Vec3(0));
            // A body that is moved by its speed can't be kinematic; in the other ways it is.
            giveBody(hero, way != velocity && way != both).useGravity = false;
            hero.add<Mover>().way = way;
            SceneObject& hand = createObject("Hand", &hero);  // a body of its own, as in a ragdoll
            giveBody(hand, true);
            // The lamp hangs two bodies below the one that moves, so an error in either smoothing
            // adds up in its place.
            SceneObject& lamp = createObject("Lamp", &hand);
            eye.seen = &lamp;
            world.frames(10, 1.0 / rate);
            // The first frames, in which the motion gets going, don't count.
            eye.places.clear();
            eye.angles.clear();
            world.frames(rate, 1.0 / rate);
            const bool turns = way == stepTurn || way == frameTurn;
            // At 60 frames a second that is 0.1 for each frame, or 0.2 for both. In the turning
            // ways it stands for a tenth of the angle, so one degree.
            const float each = (way == both ? 2 : 1) * Mover::speed / float(rate);
            for (std::size_t i = 1; i < eye.places.size(); ++i) {
                EXPECT_NEAR(eye.places[i] - eye.places[i - 1], turns ? 0 : each, 0.003);
                EXPECT_NEAR(angleDifference(eye.angles[i - 1], eye.angles[i]),
                            turns ? 10 * each : 0, 0.1);
            }
        }
}

TEST(Bodies, AreShownAtOnceWhereTheyArePut) {
    PhysicsWorld world;
    Eye& eye = world.add<Eye>();
    Body& body = giveBody(world.ball("Ball", Vec3(0)));
    body.useGravity = false;
    body.setVelocity({6, 0, 0});
    eye.seen = &body.object();
    // Seven frames make about 0.117 seconds: five whole steps and a rest that lies between two
    // steps.
    world.frames(7, 1.0 / 60);
    const float place = body.object().position().x;
    world.frames(1, 0);
    // The picture trails the latest step, because it blends from the step before.
    EXPECT_LT(eye.places.back(), place);
    EXPECT_EQ(body.object().position().x, place);  // code sees the latest step
    for (const double time : {0.0, 0.02, 0.005}) {
        body.object().setPosition({100, 0, 0});
        world.frames(1, time);
        // A place that was set must not be blended with the old one, or the ball would be seen
        // flying across.
        EXPECT_GE(eye.places.back(), 100);
    }
}

TEST(Bodies, RagdollHoldsTogetherAndRests) {
    PhysicsWorld world;
    world.floor();
    SceneObject* above = nullptr;
    std::vector<SceneObject*> bones;
    // The origins lie 0.5 apart along x, and each capsule reaches from its own origin to that of
    // the next bone.
    for (int i = 0; i < 5; ++i) {  // one below the other, also as objects
        SceneObject& bone = createObject("Bone", above);
        bone.setPosition({0.5f * float(i), 3, 0});
        bone.add<CapsuleCollider>([](CapsuleCollider& c) {
            c.centre = {0.25f, 0, 0};
            c.radius = 0.1f;
            c.height = 0.5f;
            c.axis = CapsuleAxis::x;
        });
        giveBody(bone);
        // The bone is a child of the one above as well as its joint partner. Its parent's motion
        // must not move it a second time.
        if (above) {
            auto& joint = bone.add<ConeJoint>();
            joint.connectedBody = above->get<Body>();
        }
        bones.push_back(above = &bone);
    }
    bones[0]->get<Body>()->setVelocity({3, 5, 2});
    for (int step = 0; step < 300; ++step) {
        world.steps(1);
        for (std::size_t i = 1; i < bones.size(); ++i)
            EXPECT_NEAR(distance(bones[i - 1]->position(), bones[i]->position()), 0.5, 0.15);
    }
    for (const SceneObject* bone : bones) {
        // Lying flat, a capsule has its axis one radius above the floor.
        EXPECT_NEAR(bone->position().y, 0.1, 0.05);
        EXPECT_LT(glm::length(bone->get<Body>()->velocity()), 0.05);
    }
}

TEST(Bodies, DoorHangsOnItsHinge) {
    PhysicsWorld world;
    SceneObject& door = world.box("Door", {0, 0, 0}, {2, 3, 0.1f});
    Body& body = giveBody(door);
    door.add<HingeJoint>([](HingeJoint& hinge) {
        // Sits on the door's left edge, since the door is 2 wide.
        hinge.anchor = {-1, 0, 0};
        hinge.limited = true;
        hinge.maxAngle = 60;
    });
    // About 172 degrees a second, which would carry the door far beyond 60 degrees in two seconds
    // if the limit didn't stop it.
    body.setAngularVelocity({0, 3, 0});
    world.steps(100);
    // The door has gravity too, so the hinge also has to bear its weight.
    expectNear(door.pointToWorld({-1, 0, 0}), {-1, 0, 0}, 0.03f);
    EXPECT_NEAR(angleDifference(0, heading(door.forward())), 60, 5);
}

TEST(Bodies, WhatIsNoNumberMovesNothing) {
    PhysicsWorld world;
    world.floor();
    SceneObject& box = world.box("Box", {0, 0.5f, 0});
    SceneObject& above = world.box("Above", {0, 1.5f, 0});
    Body& body = giveBody(box);
    giveBody(above);
    // Zero divided by zero gives NaN in each component. It spreads through whatever is computed
    // with it, so a single one could spoil all bodies in touch.
    const Vec3 none = Vec3(0) / 0.0f;
    body.setVelocity(none);
    body.addForce(none);
    box.setPosition(none);
    box.setRotation(Quat(none.x, none));
    world.steps(20);
    expectNear(box.position(), {0, 0.5f, 0}, 0.05f);
    expectNear(above.position(), {0, 1.5f, 0}, 0.05f);
    // One message for each of the four refused calls, and none from the steps that follow.
    EXPECT_EQ(world.log.errors().size(), 4u);
    EXPECT_EQ(world.log.count("can't be moved by"), 2);

    // What is wrong in a field takes nobody along, either.
    body.mass = none.x;
    world.steps(20);
    body.mass = 1;
    above.get<Body>()->setVelocity({0, 5, 0});
    world.steps(10);
    expectNear(box.position(), {0, 0.5f, 0}, 0.05f);
    // The upper box still moves as usual: 5 upwards for 0.2 seconds, less about 0.2 for gravity,
    // takes it from 1.5 to nearly 2.3.
    EXPECT_GT(above.position().y, 2);
}

TEST(Bodies, SameWorldStepsTheSameWay) {
    const auto run = [] {
        PhysicsWorld world;
        world.floor();
        std::vector<SceneObject*> all;
        for (int i = 0; i < 100; ++i) {
            // The comparison rests on both runs drawing the same numbers, so chance() has to start
            // again in the same state with a new world.
            const float x = chance().range(-2.0f, 2.0f), z = chance().range(-2.0f, 2.0f);
            // At 0.4 apart in height many overlap from the start, which gives the solver plenty of
            // contacts whose order matters.
            const Vec3 place(x, 1 + 0.4f * float(i), z);
            all.push_back(i % 2 ? &world.box("Box", place) : &world.ball("Ball", place));
            giveBody(*all.back());
        }
        world.steps(300);
        std::vector<Vec3> places;
        places.reserve(all.size());
        for (const SceneObject* object : all) places.push_back(object->position());
        return places;
    };
    const auto first = run();
    const std::vector<std::string> clutter(1000, std::string(100, ' '));  // shifts all addresses
    // Compared exactly, without a tolerance. Anything ordered by address would take the contacts
    // in another order in the second run and end in slightly different places.
    EXPECT_EQ(first, run());
}

}  // namespace
