/*
 * Strikes, shoots at and runs through plants in a world with physics and animation, then checks
 * how they lean, fall, fire or clear the way. What lasts is kept through BaseKeys and the current
 * GameSave, so a second plant made with the same key or key id has to appear as the first was
 * left. Blows go straight to ReceiveDamage, and the steps after them let the motion play out.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/bullet.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/world/objects/plants/bush.h"
#include "game/world/objects/plants/chop_tree.h"
#include "game/world/objects/plants/shot_lilly.h"
#include "game/world/objects/plants/vine_gate.h"
#include "tests/game/core/memory_store.h"

namespace {

class Plants : public testing::Test {
protected:
    Plants() {
        world.add<Physics>();
        world.add<Animation>();
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
    }

    static bool strike(Damageable& target, float damage = 1) {
        return target.ReceiveDamage({.damage = damage});
    }
    // Each tree has its own BaseKey, but with the shared id "log", so a tree made after another
    // has fallen finds that in the record and lies down at once.
    ChopTree& addTree() {
        return world.make<ChopTree>("Tree", [](ChopTree& tree) {
            tree.maxHealth = 3;
            tree.fallLog = &createObject("Log", &tree.object());
            tree.key = &tree.object().add<BaseKey>([](BaseKey& key) { key.uniqueId = "log"; });
        });
    }

    MemoryStore store;
    TestWorld world;
};

TEST_F(Plants, ATreeLeansWithEachBlowAndFallsForGood) {
    ChopTree& tree = addTree();
    // Degrees between the log's own up axis and the world's: 0 when it stands, 90 when it lies
    // flat.
    const auto lean = [](const ChopTree& one) {
        return angleBetween(one.fallLog->rotation() * axis::up, axis::up);
    };
    world.steps(1);
    strike(tree);
    world.steps(60);
    EXPECT_NEAR(lean(tree), 2.67f, 0.01f);
    // Five is more than the health of 3, so the tree begins to fall. Its key unlocks only once it
    // is down, and a further blow on the way doesn't stop the fall.
    strike(tree, 5);
    world.steps(25);
    EXPECT_GT(lean(tree), 20);
    EXPECT_FALSE(tree.key->IsUnlocked());
    strike(tree);
    world.steps(30);
    EXPECT_NEAR(lean(tree), 90, 0.1f);
    EXPECT_TRUE(tree.key->IsUnlocked());

    ChopTree& later = addTree();
    world.steps(1);
    EXPECT_NEAR(lean(later), 90, 0.1f) << "as it was left";
}

TEST_F(Plants, ALilyShootsAlongAnArrowAndHasToGrowAgain) {
    ShotLilly& lily = world.make<ShotLilly>("Lily", [](ShotLilly& made) {
        made.projectileTemplate = templates::find("forest/lily_seed");
        made.rechargeTime = 1;
    });
    world.steps(1);
    // The arrow goes from x = -1 to 0, so the seed must fly towards positive x.
    const auto shoot = [&] {
        lily.ReceiveDamage(
            {.from = {-1, 0, 0}, .at = {0, 0, 0}, .type = Damageable::DamageType::Arrow});
    };
    shoot();
    shoot();
    const std::vector<Bullet*> shots = world.all<Bullet>();
    ASSERT_EQ(shots.size(), 1u) << "it isn't ripe yet";
    EXPECT_GT(shots.front()->shootVector.x, 0.9f);
    world.steps(60);
    shoot();
    EXPECT_EQ(world.all<Bullet>().size(), 2u);
}

TEST_F(Plants, VinesDrawBackFromTheLastToTheFirst) {
    const auto addGate = [&](BaseKey& key) -> VineGate& {
        return world.make<VineGate>("Gate", [&](VineGate& gate) {
            gate.key = {&key};
            gate.object().add<BoxCollider>();
            for (int i = 0; i < 3; ++i)
                createObject("Vine", &gate.object()).add<Animator>([](Animator& vine) {
                    vine.data = "vine";
                });
        });
    };
    // One letter for each vine in child order, o once it has drawn back, then the state of the
    // collider: "--o free" means that the last vine is gone and the way is already open.
    const auto open = [](const VineGate& gate) {
        std::string states;
        for (const Animator* vine : gate.object().getAllInChildren<Animator>())
            states += vine->getBool("gate_open") ? 'o' : '-';
        return states + (gate.object().get<BoxCollider>()->isEnabled() ? " shut" : " free");
    };
    BaseKey& key = world.make<BaseKey>("Key", [](BaseKey& made) { made.uniqueId = "vines"; });
    const VineGate& gate = addGate(key);
    world.steps(3);
    EXPECT_EQ(open(gate), "--- shut");
    key.Unlock();
    world.steps(2);
    EXPECT_EQ(open(gate), "--o free");
    world.steps(13);
    EXPECT_EQ(open(gate), "-oo free");
    world.steps(13);
    EXPECT_EQ(open(gate), "ooo free");
    // Locking closes all vines in one step. Unlocked again straight after, the gate opens them
    // together and not in turn.
    key.Lock();
    world.steps(1);
    EXPECT_EQ(open(gate), "--- shut");
    key.Unlock();
    world.steps(1);
    EXPECT_EQ(open(gate), "ooo free");

    const VineGate& later = addGate(key);
    world.steps(1);
    EXPECT_EQ(open(later), "ooo free") << "without a show";
}

TEST_F(Plants, ABushIsCutByAnyBlow) {
    Bush& bush = world.make<Bush>("Bush", [](Bush& made) {
        made.plantTop = &createObject("Top", &made.object());
        made.object().add<SphereCollider>();
    });
    world.steps(1);
    // Even a blow with no damage is accepted and cuts the bush.
    EXPECT_TRUE(strike(bush, 0));
    EXPECT_FALSE(bush.plantTop->isOn());
    EXPECT_FALSE(bush.object().get<SphereCollider>()->isEnabled());
}

TEST_F(Plants, ABushSwaysWhenSomebodyRunsThrough) {
    BushWobble& bush = world.make<BushWobble>("Bush", [](BushWobble& made) {
        made.object().add<SphereCollider>([](SphereCollider& leaves) { leaves.isTrigger = true; });
    });
    SceneObject& runner = createObject("Runner");
    runner.setPosition({-1.5f, 0, 0});
    runner.add<SphereCollider>();
    Body& body = runner.add<Body>([](Body& made) { made.useGravity = false; });
    const auto lean = [&] { return bush.object().rotation() * axis::up; };
    body.setVelocity({6, 0, 0});
    float farthest = 0;
    for (int i = 0; i < 25; ++i) {
        world.steps(1);
        // The bush swings back, so the greatest lean along x is kept and not the last one.
        farthest = std::max(farthest, lean().x);
    }
    EXPECT_GT(farthest, 0.1f) << "along his way";
    body.setVelocity({6, 0, 0});
    world.steps(100);
    // The y of the turned unit vector is the cosine of the lean, so 1 means upright.
    EXPECT_NEAR(lean().y, 1, 0.001f) << "and comes to rest";
}

}  // namespace
