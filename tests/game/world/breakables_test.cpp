/*
 * Checks how breakable objects answer to blows. Each test builds its object in the fixture's
 * TestWorld, sets its fields in a setup lambda and runs a first step before the first blow. Blows
 * mostly go through strike(), which hands back ReceiveDamage's own answer, and the effects are
 * then read from fields, transforms, renderers or a Ref that turns false once its object is gone.
 * The step counts between blows matter, since they decide which phase of shrinking, falling or
 * regrowing a check sees.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/world/objects/breakables/breakable_sign.h"
#include "game/world/objects/breakables/crate.h"
#include "game/world/objects/breakables/drop_bridge.h"
#include "game/world/objects/breakables/ice_crystal.h"
#include "game/world/objects/plants/mushroom.h"
#include "game/world/objects/platforms/mending_floor.h"
#include "tests/support/test_world.h"

namespace {

using Damage = Damageable::DamageType;

class Breakables : public testing::Test {
protected:
    Breakables() { world.add<Physics>(); }

    // The blow comes from one unit along axis::forward, the side that the bridge takes for its
    // front. The result does not say whether health was lost: the crate answers true to fire and
    // keeps all its health.
    static bool strike(Damageable& target, float damage = 1, Damage type = Damage::Standard) {
        const Vec3 place = target.object().position();
        return target.ReceiveDamage(
            {.damage = damage, .from = place + axis::forward, .at = place, .type = type});
    }
    // Each isEnabled() adds 0 or 1, so the sum is the number of stages in sight.
    int shown(const SceneObject& of) {
        int count = 0;
        for (const MeshRenderer* one : of.getAllInChildren<MeshRenderer>())
            count += one->isEnabled();
        return count;
    }

    TestWorld world;
};

}  // namespace

TEST_F(Breakables, AMushroomShrinksAndGrowsAgain) {
    Mushroom& mushroom = world.make<Mushroom>("Mushroom", [](Mushroom& made) {
        made.growCurve = Curve::line(0, 0, 1, 1);
        made.timeBeforeRespawn = 1;
    });
    world.steps(1);
    EXPECT_TRUE(strike(mushroom, 50));
    world.steps(2);
    EXPECT_TRUE(strike(mushroom, 50)) << "still at its full size";
    // Two steps after the first blow the mushroom still took another; these 20 bring it below a
    // tenth of its size, where it refuses one.
    world.steps(20);
    EXPECT_FALSE(strike(mushroom)) << "it is gone";
    EXPECT_LT(mushroom.object().localScale().x, 0.1f);
    world.steps(90);
    EXPECT_FLOAT_EQ(mushroom.scale, 1);
    EXPECT_TRUE(strike(mushroom));
}

TEST_F(Breakables, ACrateTakesThreeBlowsHoweverHard) {
    // A Ref, since the last blow destroys the crate and the test still has to ask for it
    // afterwards.
    const Ref<Crate> crate = &world.make<Crate>("Crate", [](Crate& made) {
        made.maxHealth = 3;
        made.maxInvulTime = 0;
        made.ignoreDamage = {Damage::Fire};
        made.deactivateObjectOnDeath = true;
    });
    world.steps(1);
    EXPECT_TRUE(strike(*crate, 1, Damage::Fire));
    EXPECT_FLOAT_EQ(crate->currentHealth, 3);
    // A blow costs one point whatever its damage: 3 - 1 - 1 leaves 1 after two blows of 99, and
    // the blow of 0.1 takes that last one.
    for (int i = 0; i < 2; ++i) strike(*crate, 99);
    EXPECT_TRUE(crate->IsAlive());
    strike(*crate, 0.1f);
    world.steps(1);
    EXPECT_FALSE(crate);
}

TEST_F(Breakables, AStagedCrateShowsOneStageAfterTheOther) {
    SceneObject& object = createObject("Crate");
    for (int i = 0; i < 3; ++i) createObject("Stage", &object).add<MeshRenderer>();
    auto& crate = object.add<DamageableCrate>([](auto& made) { made.maxInvulTime = 0; });
    world.steps(1);
    EXPECT_EQ(shown(object), 1);
    EXPECT_TRUE(strike(crate));
    EXPECT_EQ(shown(object), 1);
    // This blow is still accepted but finishes the crate, so three stages last for two blows and
    // the third is refused.
    EXPECT_TRUE(strike(crate));
    EXPECT_FALSE(strike(crate));
    EXPECT_EQ(shown(object), 0);
}

TEST_F(Breakables, AStagedCrateIsSeenAsLongAsItStandsThere) {
    SceneObject& object = createObject("Crate");
    for (int i = 0; i < 3; ++i) createObject("Stage", &object).add<MeshRenderer>();
    auto& crate = object.add<DamageableCrate>();
    world.steps(1);
    // The loop below still needs two blows, as many as an untouched crate with three stages, so
    // the arrows have cost it no stage.
    for (int i = 0; i < 3; ++i) strike(crate, 2, Damage::Arrow);  // all at once
    EXPECT_TRUE(crate.IsAlive());
    EXPECT_EQ(shown(object), 1);
    for (int blows = 1; crate.IsAlive(); ++blows) {
        EXPECT_EQ(shown(object), 1);
        // maxInvulTime keeps its default here, so the steps give it time to run out before the
        // next blow.
        world.steps(20);
        strike(crate, 4);
        EXPECT_EQ(crate.IsAlive(), blows < 2) << "one stage a blow, however hard";
        // Ends the test if the crate never dies; an EXPECT would record the failure and let the
        // loop go on.
        ASSERT_LT(blows, 9);
    }
    EXPECT_EQ(shown(object), 0);
}

TEST_F(Breakables, OnlyABladeSplitsASign) {
    BreakableSign& sign = world.make<BreakableSign>("Sign", [](BreakableSign& made) {
        made.bottomHalf = &createObject("Bottom", &made.object());
        made.mainNpc = &createObject("Voice", &made.object());
        // Starts switched off, so that the last check proves that the blow switched it on.
        made.bottomHalf->setOn(false);
    });
    world.steps(1);
    EXPECT_FALSE(strike(sign, 1, Damage::Explosion));
    EXPECT_TRUE(sign.mainNpc->isOn());
    EXPECT_TRUE(strike(sign));
    EXPECT_FALSE(strike(sign));
    EXPECT_FALSE(sign.mainNpc->isOn());
    EXPECT_TRUE(sign.bottomHalf->isOn());
}

TEST_F(Breakables, ACrystalShattersAtTheSecondBlowAndWaitsForWhoStandsInIt) {
    SceneObject& object = createObject("Crystal");
    const auto& box = object.add<BoxCollider>();
    auto& crystal = object.add<IceCrystal>([](IceCrystal& made) {
        made.growCurve = Curve::line(0, 0, 1, 1);
        made.growWaitTime = 1;
        made.maxInvulTime = 0;
    });
    world.steps(1);
    EXPECT_TRUE(strike(crystal));
    EXPECT_FALSE(box.isTrigger) << "only cracked";
    EXPECT_TRUE(strike(crystal));
    EXPECT_TRUE(box.isTrigger);
    EXPECT_FALSE(strike(crystal));

    Collider& somebody = world.make<SphereCollider>("Somebody");
    // Far away from the crystal, so that the physics steps report no contact of their own and the
    // enter and exit calls made by hand decide who stands in it.
    somebody.object().setPosition({20, 0, 0});
    crystal.onTriggerEnter(somebody);
    // Longer than growWaitTime, so what holds the crystal back is the visitor and no longer the
    // wait.
    world.steps(100);
    EXPECT_TRUE(box.isTrigger) << "somebody stands there";
    crystal.onTriggerExit(somebody);
    world.steps(60);
    EXPECT_FALSE(box.isTrigger);
    world.steps(80);
    EXPECT_FLOAT_EQ(crystal.tween, 1);
}

TEST_F(Breakables, ABridgeFallsOnlyWhenItIsStruckFromItsFront) {
    SceneObject& object = createObject("Bridge");
    auto& bridge = object.add<DropBridge>([&](DropBridge& made) {
        made.root = &createObject("Root", &object);
        made.curve = Curve::line(0, 0, 1, 1);
        made.fallTime = 1;
    });
    world.steps(1);
    // The mirror image of strike(): the blow comes from behind, and the bridge must refuse it.
    EXPECT_FALSE(bridge.ReceiveDamage({.from = -axis::forward, .at = Vec3(0)}));
    EXPECT_TRUE(strike(bridge));
    world.steps(60);
    // The root tips from upright to 10 degrees past level, and 60 steps are enough for a fallTime
    // of 1.
    EXPECT_NEAR(angleBetween(bridge.root->up(), axis::up), 100, 0.1f);
}

TEST_F(Breakables, AFloorMendsWhereItsBlocksAreGone) {
    // Without gravity, the new block's way down cannot be a physical fall.
    physics::setGravity(Vec3(0));
    SceneObject& object = createObject("Floor");
    std::vector<Ref<SceneObject>> blocks;
    for (int i = 0; i < 3; ++i) {
        blocks.push_back(&createObject("Block", &object));
        blocks.back()->setPosition({float(i) * 4, 0, 0});
        blocks.back()->add<Damageable>();
    }
    auto& floor = object.add<MendingFloor>(
        [](MendingFloor& made) { made.floorTileTemplate = templates::find("urn"); });
    world.steps(1);
    // The middle block, at x = 4, which is where the new one has to end up.
    blocks[1]->destroy();
    world.steps(1);
    floor.replaceAll();
    ASSERT_EQ(object.getAllInChildren<Damageable>().size(), 3u);
    // Two old blocks and the one Damageable of the new urn make three, with the newest last in the
    // list.
    const SceneObject& next = object.getAllInChildren<Damageable>().back()->object();
    EXPECT_GT(next.position().y, 90);
    world.steps(100);
    EXPECT_EQ(next.position(), Vec3(4, 0, 0));
    EXPECT_EQ(blocks[0]->position(), Vec3(0)) << "what is there stays";
}
