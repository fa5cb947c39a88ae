/*
 * Puts platforms, belts and lifts under the hero or beside him and checks how they carry him, drop
 * him and come back. The place helper spawns one at a fixed point high up and sets the hero just
 * above it, so heights are read against that point and not against the moving platform. Step
 * counts are chosen so that a check falls in one phase of a motion, such as shaking, fallen or
 * back in place. The mushrooms do without that helper, and one of them grows on the ground at
 * home.
 */
#include "engine/physics/body.h"
#include "game/core/base_key.h"
#include "game/world/objects/conveyors/conveyor_belt.h"
#include "game/world/objects/elevators/elevator.h"
#include "game/world/objects/platforms/dissolving_platforms.h"
#include "game/world/objects/platforms/falling_platform.h"
#include "game/world/objects/platforms/mushroom_platform.h"
#include "game/world/objects/platforms/raising_platform.h"
#include "tests/game/actors/player_level.h"

namespace {

/// High above the ground, each with the hero on it.
class Platforms : public PlayerLevel {
protected:
    SceneObject& place(const char* name) {
        const Ref<SceneObject> made = spawn(templates::find(name), high);
        player->SetPosition(high + axis::up * 0.1f, true);
        return *made;
    }
    // Measured from the place of spawning, so it goes below zero as he falls and doesn't follow
    // the platform.
    float heroAbove() const { return player->object().position().y - high.y; }
    static constexpr Vec3 high{50, 20, 50};
};

}  // namespace

TEST_F(Platforms, GiveWayAndComeBack) {
    auto* tile = place("fortress/falling_tile").get<FallingPlatform>();
    world.steps(25);
    EXPECT_GT(heroAbove(), -0.1f) << "it shakes first";
    world.steps(50);
    EXPECT_LT(heroAbove(), -1);
    EXPECT_LT(tile->object().position().y, high.y - 1);
    world.steps(180);
    EXPECT_EQ(tile->object().position(), high);
    EXPECT_TRUE(tile->isInPlace());
}

TEST_F(Platforms, DoNotCloseAroundTheHero) {
    auto* tile = place("fortress/falling_tile").get<FallingPlatform>();
    world.steps(100);
    // Kinematic, he stays where he is put instead of falling on, and 0.9 below the top he is in
    // the tile's way for all 150 steps.
    player->SetKinematic(true);
    player->SetPosition(high - axis::up * 0.9f);
    world.steps(150);
    EXPECT_LT(tile->object().position().y, high.y - 1);
    player->SetPosition(high + Vec3(1.2f, 0, 0));
    world.steps(5);
    EXPECT_EQ(tile->object().position(), high) << "beside it he is not in its way";
}

TEST_F(Platforms, OfLightDoNotCloseAroundTheHero) {
    const auto& slab = place("doors/glow_platform").get<PlatformLock>()->object();
    BaseKey& key = world.make<BaseKey>("Key");
    slab.get<PlatformLock>()->key = {&key};
    const auto isSolid = [&] { return slab.get<BoxCollider>()->isEnabled(); };
    world.steps(5);
    EXPECT_FALSE(isSolid());
    player->SetKinematic(true);
    player->SetPosition(high - axis::up * 0.9f, true);
    // The key is unlocked, but the slab must wait while he is within it. Once he is raised to its
    // top it turns solid.
    key.Unlock();
    world.steps(50);
    EXPECT_FALSE(isSolid());
    player->SetPosition(high, true);
    world.steps(5);
    EXPECT_TRUE(isSolid()) << "he stands on it";
}

TEST_F(Platforms, ComeBackBelowTheHeroWithoutAPush) {
    auto* tile = place("fortress/falling_tile").get<FallingPlatform>();
    // As high as the tile, and partly over it.
    block("Bank", high + Vec3(5.5f, -1, 0), {10, 2, 10});
    // The bank covers x from 0.5 to 10.5 beyond the middle of the tile, so at 0.8 he still has
    // ground beneath him when the tile drops.
    player->SetPosition(high + Vec3(0.8f, 0, 0), true);
    world.steps(10);
    tile->startCollapse();
    float highest = 0;
    for (int i = 0; i < 250; ++i) {
        world.steps(1);
        // A push upwards could be short, so the highest point of the whole run counts and not the
        // last.
        highest = std::max(highest, heroAbove());
    }
    EXPECT_LT(highest, 0.1f);
}

TEST_F(Platforms, AreBackAtOnceWhenTheHeroHasFallen) {
    auto* tile = place("fortress/falling_tile").get<FallingPlatform>();
    world.steps(70);
    EXPECT_FALSE(tile->isInPlace());
    // No step runs between this call and the checks, so the reset has to be finished when it
    // returns.
    tile->ForceReset();
    EXPECT_EQ(tile->object().position(), high);
    EXPECT_TRUE(tile->isInPlace());
}

TEST_F(Platforms, BeltsCarryHeroesAndThings) {
    place("fortress/belt");
    const SceneObject& crate = block("Crate", high + Vec3(-2, 0.6f, 0), {0.8f, 0.8f, 0.8f});
    crate.get<BoxCollider>()->object().add<Body>();
    // The crate's underside starts 0.2 above the spawn height, so both get time to settle before
    // their positions are noted.
    world.steps(10);
    const float hero = player->object().position().x, thing = crate.position().x;
    world.steps(20);
    EXPECT_NEAR(player->object().position().x - hero, 1, 0.1f);
    EXPECT_NEAR(crate.position().x - thing, 1, 0.1f);
}

TEST_F(Platforms, GoUpWithWhoStandsOnThemWhileTheirKeyIsUnlocked) {
    auto* riser = place("fortress/riser").get<RaisingPlatform>();
    BaseKey& key = world.make<BaseKey>("Key");
    riser->key = {&key};
    world.steps(20);
    EXPECT_NEAR(heroAbove(), 0, 0.1f);
    key.Unlock();
    world.steps(170);
    EXPECT_NEAR(heroAbove(), 4, 0.1f);
    key.Lock();
    world.steps(60);
    EXPECT_LT(heroAbove(), 3) << "it turns round without waiting";
}

TEST_F(Platforms, LiftsTakeTheHeroDownAndAnswerCalls) {
    SceneObject& lift = place("fortress/lift");
    auto* car = lift.child("Car")->get<Elevator>();
    world.steps(100);
    EXPECT_TRUE(car->active);
    EXPECT_TRUE(lift.child("Car/Stops")->isOn());
    world.steps(160);
    EXPECT_FALSE(car->active);
    EXPECT_NEAR(heroAbove(), -5, 0.1f);
    world.steps(100);
    EXPECT_FALSE(car->active) << "it waits until he has stepped out";
    // The car rests at the bottom as long as he is in it. Once he is away, the key "Up" brings it
    // back to tween 0, which is the top; 1 is the bottom.
    player->SetPosition(home + Vec3(20, 0, 0));
    lift.child("Up")->get<BaseKey>()->Unlock();
    world.steps(220);
    EXPECT_EQ(car->elevatorTween, 0);
}

TEST_F(Platforms, ALiftIsWhereTheHeroAppears) {
    auto* car = place("fortress/lift").child("Car")->get<Elevator>();
    car->ForceBottom();
    player->SetPosition(home + Vec3(20, 0, 0));
    world.steps(100);
    EXPECT_EQ(car->elevatorTween, 1) << "no old call sends it away";
}

TEST_F(Platforms, MushroomsChangePlacesWithEachBlow) {
    auto& one = world.make<MushroomPlatform>("One");
    // With group set it starts the other way round. A blow on either turns both over: if one is up
    // and other down, one ends down and other up.
    auto& other = world.make<MushroomPlatform>("Other", [](auto& made) { made.group = true; });
    world.steps(1);
    EXPECT_NE(one.up, other.up);
    const bool before = one.up;
    one.ReceiveDamage({.damage = 0, .poise = 0, .force = 0});
    EXPECT_NE(one.up, before);
    EXPECT_EQ(other.up, before);
}

TEST_F(Platforms, MushroomsTakeTheHeroDownButDoNotPressHimIntoTheGround) {
    const Ref<SceneObject> made = spawn(templates::find("fortress/mushroom"), home);
    auto* mushroom = made->get<MushroomPlatform>();
    const auto capAfter = [&](int steps) {
        world.steps(steps);
        return mushroom->platform->position().y;
    };
    world.steps(1);
    mushroom->GrowUp();
    EXPECT_GT(capAfter(150), 3.9f);
    // He is below the raised cap, which must stop above 1.5 until he is moved out to 3.
    player->SetPosition(home + Vec3(0.7f, 0, 0), true);
    mushroom->DropDown();
    EXPECT_GT(capAfter(150), 1.5f) << "it waits above his head";
    EXPECT_NEAR(player->object().position().y, 0, 0.05f);
    player->SetPosition(home + Vec3(3, 0, 0), true);
    EXPECT_LT(capAfter(150), 0.2f);

    // Now he stands on the cap, so it lifts him to about 4 and may go all the way down with him.
    player->SetPosition(home + Vec3(0.7f, 0.2f, 0), true);
    mushroom->GrowUp();
    EXPECT_GT(capAfter(150), 3.9f);
    EXPECT_NEAR(player->object().position().y, 4, 0.1f);
    mushroom->DropDown();
    EXPECT_LT(capAfter(150), 0.2f);
    EXPECT_NEAR(player->object().position().y, 0.12f, 0.1f);
}

TEST_F(Platforms, BeltsHandOnWhatLiesOnThem) {
    for (float x : {-2.0f, 2.0f}) {
        // The belts cover x from -4 to 0 and from 0 to 4. The crate is 0.8 wide, so with its
        // centre beyond 1 it lies wholly on the second one.
        SceneObject& belt = block("Belt", high + Vec3(x, -0.5f, 8), {4, 1, 2});
        belt.add<ConveyorBelt>([](ConveyorBelt& one) { one.speed = 0.05f; });
    }
    SceneObject& crate = createObject("Crate");
    crate.setPosition(high + Vec3(-2, 0.5f, 8));
    crate.add<BoxCollider>([](BoxCollider& box) { box.size = Vec3(0.8f); });
    crate.add<Body>();
    world.steps(80);
    EXPECT_GT(crate.position().x, high.x + 1) << "it is over the seam";
}
