/*
 * Places objects and components in a TestWorld, lets it run for a number of steps and compares the
 * resulting poses or enabled states with figures worked out by hand. Components are configured
 * before their first step, either through the returned reference or in the function given to
 * make(). The night flag and the time scale are static, so they act on the whole world rather than
 * on one component.
 */
#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "game/core/scripts/switching.h"
#include "game/effects/following.h"
#include "game/effects/movers.h"
#include "game/rooms/light_night.h"
#include "game/rooms/ranged_activation_check.h"
#include "tests/game/actors/stand_in.h"
#include "tests/support/test_world.h"

namespace {

SceneObject& at(Vec3 place) {
    SceneObject& made = createObject("Thing");
    made.setPosition(place);
    return made;
}

}  // namespace

TEST(Following, GoesAfterItsTarget) {
    TestWorld world;
    SceneObject& near = at({10, 0, 0});
    SceneObject& far = at({20, 0, 0});
    far.setRotation(turnAbout(axis::up, 90));

    auto& copy = world.make<CopyTransform>("Copy");
    copy.target = &far;
    copy.offset = axis::up;
    copy.copyRot = false;
    auto& first = world.make<CopyPositionMultiple>("First");
    first.copyPriority = {&near, &far};
    first.lerpSpeed = 100;
    // Half of the way from the origin to near at x 10 makes the expected 5.
    auto& half = world.make<TrackPosition>("Half");
    half.target = &near;
    half.lerpValue = 0.5f;
    auto& player = world.make<TrackPosition>("ThePlayer's");
    makePlayer().object().setPosition({5, 0, 0});
    SceneObject& bone = at({0, 3, 0});
    auto& driven = world.make<CopyTransformDriver>("Driven");
    // The bone at 3 of high's 4 gives a share of 3/4, hence x = 10 + 0.75 * 10 = 17.5 and a
    // heading of 0.75 * 90 = 67.5.
    driven.driverBone = &bone;
    driven.target = &near;
    driven.target2 = &far;
    driven.high = {0, 4, 0};

    world.steps(1);
    EXPECT_EQ(copy.object().position(), Vec3(20, 1, 0));
    EXPECT_EQ(copy.object().rotation(), noTurn);
    EXPECT_EQ(first.object().position().x, 10);
    EXPECT_EQ(half.object().position().x, 5);
    EXPECT_EQ(player.object().position().x, 5);
    EXPECT_EQ(driven.object().position().x, 17.5f);
    EXPECT_NEAR(heading(driven.object().forward()), 67.5f, 0.1f);

    // With near switched off, first has to move on to the next entry of copyPriority, at x 20.
    near.setOn(false);
    copy.updateWhen = CopyTransform::UpdateType::Late;
    world.steps(1);
    EXPECT_EQ(first.object().position().x, 20);
    EXPECT_EQ(copy.object().rotation(), far.rotation())
        << "late it copies both, whatever it is told";
}

TEST(Turning, StandsStillWithTheGameButForTheSwing) {
    TestWorld world;
    auto& swing =
        world.make<SineRotator>("Swing", [](SineRotator& s) { s.maxAngle = 30, s.speed = 2; });
    // The night halves the speed, so one second adds 100 * 0.5 = 50 degrees to the 40 set below
    // and makes 90.
    auto& wheel = world.make<Rotator>("Wheel", [](Rotator& r) {
        r.speed = 100;
        r.axis = axis::forward;
        r.nightAffected = true;
        r.nightModifier = 0.5f;
        r.takeZStart = true;
    });
    wheel.object().setRotation(fromEuler({0, 0, 40}));
    auto& boat =
        world.make<SineFloat>("Boat", [](SineFloat& f) { f.sineSpeed = 3, f.sineMax = 2; });
    auto& lung = world.make<SineScale>("Lung", [](SineScale& s) { s.maxTime = 2; });
    const auto poses = [&] {
        return std::tuple(wheel.object().rotation(), boat.object().position(),
                          lung.object().localScale());
    };
    LightNight::nightTime = true;
    world.steps(51);
    // Put back at once, since a static flag would outlast this test.
    LightNight::nightTime = false;
    EXPECT_NEAR(wheel.object().eulerAngles().z, 90, 0.1f);
    EXPECT_LE(std::abs(boat.object().position().y), 2);

    Clock::setTimeScale(0);
    world.steps(1);
    // Taken one step after the scale drops to 0, so that only steps at a standstill are compared.
    // The swing is left out because it must go on.
    const auto before = poses();
    const Quat swungBefore = swing.object().rotation();
    world.steps(5);
    EXPECT_EQ(poses(), before);
    EXPECT_NE(swing.object().rotation(), swungBefore);
}

TEST(Switching, SomeActOnlyNearThePlayer) {
    TestWorld world;
    auto& player = makePlayer();
    auto& group = world.make<ScriptGroup>("Group");
    auto& renderer = group.object().add<MeshRenderer>();
    auto& wheel = createObject("Wheel", &group.object()).add<RotateObject>();
    player.object().setPosition({10, 0, 0});  // exactly at its radius
    // A distance of 10 has to count as outside and 9 as inside.
    world.steps(60);
    EXPECT_FALSE(wheel.isEnabled());
    EXPECT_TRUE(renderer.isEnabled());
    player.object().setPosition({9, 0, 0});
    world.steps(30);
    EXPECT_TRUE(wheel.isEnabled());

    const Ref<TimedDelete> brief =
        &world.make<TimedDelete>("Brief", [](TimedDelete& t) { t.timer = 1; });
    // A timer of 1 must outlast 45 steps but not 55, after which the Ref turns false.
    world.steps(45);
    EXPECT_TRUE(brief);
    world.steps(10);
    EXPECT_FALSE(brief);
}
