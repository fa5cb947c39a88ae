/*
 * Tests what the wind does to vanes, flags, reeds, streaks and a hanging cage. In most tests a
 * WindControl is turned so that it blows along x, and the other objects are read after some steps,
 * without being told of it directly. The cage needs no WindControl and swings by its own times. As
 * elsewhere, 50 steps are one second.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/render/camera.h"
#include "game/effects/wind/hanging_props.h"
#include "game/effects/wind/wind_control.h"
#include "game/effects/wind/wind_objects.h"
#include "game/effects/wind/wind_trails.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

TEST(Wind, TurnsWhatStandsInIt) {
    TestWorld world;
    SceneObject& vane = createObject("Vane");
    vane.setRotation(fromEuler({20, 0, 0}));
    vane.add<WindObject>([](WindObject& made) { made.offsetAngle = 10; });
    world.frames(1);
    // Without any wind in the world the vane keeps its direction.
    EXPECT_NEAR(vane.eulerAngles().y, 0, 0.01f);
    world.make<WindControl>("Wind").object().setRotation(fromEuler({0, 100, 0}));
    world.frames(1);
    EXPECT_NEAR(vane.eulerAngles().x, 20, 0.01f);
    // The wind's 100 degrees and the offset of 10; the tilt of 20 about the other axis is left
    // alone.
    EXPECT_NEAR(vane.eulerAngles().y, 110, 0.01f);
}

TEST(Wind, FlagsFlyWithItAndHangWithoutIt) {
    TestWorld world;
    world.add<Animation>();
    auto& wind = world.make<WindControl>("Wind");
    wind.object().setRotation(fromEuler({0, 90, 0}));
    const Ref<SceneObject> flag = spawn(templates::find("flag"));
    const SceneObject& cloth = *flag->child("Cloth");
    const SceneObject& tip = *cloth.child("C1/C2/C3/C4/C5/C6");
    for (const bool blows : {true, false, true}) {
        wind.windStrength = blows ? 1 : 0;
        for (int i = 0; i < 100; ++i) {
            world.steps(1);
            const float reach = tip.position().x - cloth.position().x;
            // Checked after each step, so the flag must fly or hang from the first step after the
            // switch and stay so.
            EXPECT_EQ(reach > 1, blows) << reach;
        }
    }
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST(Wind, ReedsLeanAwayFromItHoweverTheyStand) {
    TestWorld world;
    world.add<Animation>();
    world.make<Camera>("Camera");
    world.make<WindControl>("Wind").object().setRotation(fromEuler({0, 90, 0}));
    std::vector<Ref<SceneObject>> reeds;
    for (const float yaw : {0.0f, 90.0f, 200.0f})
        reeds.push_back(spawn(templates::find("swamp/reeds"), Vec3(0), turnAbout(axis::up, yaw)));
    const Ref<SceneObject> far = spawn(templates::find("swamp/reeds"), Vec3(500, 0, 0));
    // The direction is that of the world, so reeds that stand turned by 0, 90 or 200 degrees must
    // all give the same lean along x.
    const auto lean = [](const SceneObject& one) { return one.child("NorthSouth/EastWest")->up(); };
    world.steps(100);
    for (const auto& one : reeds) {
        EXPECT_GT(lean(*one).x, 0.05f) << one->eulerAngles().y;
        EXPECT_NEAR(lean(*one).z, 0, 0.05f) << one->eulerAngles().y;
    }
    // The camera is at the origin, 500 units away, so these reeds aren't moved.
    EXPECT_LT(lean(*far).x, 0.01f) << "nobody sees it";
}

TEST(Wind, CarriesAStreakThroughALoopAndAway) {
    TestWorld world;
    world.make<WindControl>("Wind").object().setRotation(fromEuler({0, 90, 0}));
    // The reference turns empty when the streak is destroyed, which the last check relies on.
    const Ref<SceneObject> streak =
        &world.make<WindEffect>("Streak", [](WindEffect& made) { made.speed = 10; }).object();
    world.steps(75);
    // 75 steps are 1.5 seconds, at a speed of 10 that is 15 units.
    EXPECT_NEAR(streak->position().x, 15, 0.5f);
    float top = 0;
    for (int i = 0; i < 50; ++i) {
        world.steps(1);
        top = std::max(top, std::abs(streak->position().y));
    }
    // The loop lasts 50 steps, so its way is 10 units long, and 10 divided by pi is about 3.2. The
    // height is taken without its sign, so the loop may turn either way.
    EXPECT_NEAR(top, 3.2f, 0.3f) << "the loop's diameter";
    EXPECT_NEAR(streak->position().x, 15, 1) << "it ends where it began";
    EXPECT_NEAR(streak->position().y, 0, 0.5f);
    world.steps(55);
    EXPECT_FALSE(streak);
}

TEST(Wind, SendsStreaksOverTheFloorThatThePlayerSees) {
    PhysicsWorld world;
    makePlayer();
    Camera& camera = world.make<Camera>("Camera");
    // 30 above the floor and looking straight down, so the ground fills the view.
    camera.object().setPose({0, 30, 0}, fromEuler({90, 0, 0}));
    SceneObject& ground = world.floor();
    SceneObject& streak = createObject("Streak");
    auto& spawner = world.make<WindEffectSpawner>("Streaks", [&](WindEffectSpawner& made) {
        made.windPrefab = &streak;
        made.frequency = 0.5f;
        made.randomFrequency = 0;
        made.floorOnly = true;
    });
    const auto sent = [&] { return int(world.findAll("Streak").size()) - 1; };
    world.steps(100);
    EXPECT_EQ(sent(), 0) << "it waits until somebody enables it";
    spawner.setEnabled(true);
    world.steps(100);
    // Two seconds with one streak every 0.5 seconds and no random part make 4.
    EXPECT_NEAR(sent(), 4, 1);
    EXPECT_NEAR(world.findAll("Streak").back()->position().y, 1, 0.01f);
    const int before = sent();
    ground.setRotation(fromEuler({50, 0, 0}));
    // The ground is still in view but tilted by 50 degrees, which no longer counts as a floor for
    // floorOnly.
    world.steps(100);
    EXPECT_EQ(sent(), before) << "too steep";
}

TEST(Wind, SwingsACageInGusts) {
    TestWorld world;
    SceneObject& chain = createObject("Chain");
    SceneObject& cage = createObject("Cage", &chain);
    chain.add<HangPost>([&](HangPost& made) {
        made.bones = {&chain, &cage};
        made.swingDistance = {20};
        made.timePerSwing = 1;
        made.timeBetweenWindBursts = 30;
        made.randomRangeOnWindBurstTimer = 0;
        made.swingDecay = 0.5f;
    });
    // Watches one whole swing of a second, so the widest angle is met wherever the swing begins.
    // Each call moves the world on by 50 steps.
    const auto widest = [&](const SceneObject& bone) {
        float most = 0;
        for (int i = 0; i < 50; ++i) {
            world.steps(1);
            most = std::max(most, angleBetween(bone.localRotation(), noTurn));
        }
        return most;
    };
    world.steps(50);
    EXPECT_GT(widest(chain), 5);
    // By the end of the test 16 seconds have passed, fewer than the 30 between gusts, so no second
    // one disturbs the calm.
    world.steps(600);
    EXPECT_NEAR(widest(chain), 2, 0.3f) << "calm again";
    EXPECT_NEAR(widest(cage), 1, 0.05f) << "whatever the gust";
}
