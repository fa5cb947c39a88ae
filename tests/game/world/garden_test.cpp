/*
 * Checks the garden's healing plants, hearts and rising water. The plant test makes two plants
 * with one id, the second standing for a later visit, and lets the save connect them. The heart
 * test brings visitors with different tags to one heart, and the water test unlocks keys one by
 * one and follows the height. Each works on a fresh save and a world that is stepped by hand.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/game_save.h"
#include "game/weapons/inventory.h"
#include "game/world/objects/healing/heal_box.h"
#include "game/world/objects/healing/heal_plant.h"
#include "game/world/objects/water/water_locks.h"
#include "tests/game/core/memory_store.h"

namespace {

class Garden : public testing::Test {
protected:
    Garden() { GameSave::currentSave = std::make_shared<GameSave>("slot1"); }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(Garden, APlantIsCountedOnceAndComesBackRipe) {
    const auto addPlant = [&]() -> HealPlant& {
        return world.make<HealPlant>("Plant", [&](HealPlant& made) {
            made.id = "rose";
            made.object().add<Animator>().data = "heal_plant";
            made.fruitBone = &createObject("Fruit", &made.object());
            made.forestSpirits = {&createObject("Guest", &made.object())};
        });
    };
    HealPlant& plant = addPlant();
    world.steps(1);
    EXPECT_FALSE(plant.fruitBone->isOn());
    plant.Trigger();
    plant.Trigger();
    // The second Trigger must not count again, as the plant is already growing.
    EXPECT_EQ(GameSave::currentSave->GetCountKey("plant_count"), 1);
    EXPECT_TRUE(plant.fruitBone->isOn());
    EXPECT_FALSE(plant.IsFullyGrown());
    EXPECT_FALSE(plant.forestSpirits[0]->isOn());
    // Called directly, so the test needn't wait for the animation. The guests appear at this point
    // and not when the growth begins.
    plant.Anim_FullyGrown();
    EXPECT_TRUE(plant.forestSpirits[0]->isOn());
    plant.Consume();
    EXPECT_FALSE(plant.IsFullyGrown());

    HealPlant& later = addPlant();
    world.steps(1);
    // It is ripe at once although the first plant was eaten: the save keeps that the plant was
    // grown, not whether its fruit is left. Triggering it adds nothing to the count.
    EXPECT_TRUE(later.IsFullyGrown());
    later.Trigger();
    EXPECT_EQ(GameSave::currentSave->GetCountKey("plant_count"), 1);
}

TEST_F(Garden, HeartsAreForThePlayerAlone) {
    world.add<Physics>();
    SceneObject& heart = createObject("Heart");
    heart.add<SphereCollider>([](SphereCollider& ball) { ball.isTrigger = true; });
    heart.add<HealBox>();
    const Ref<SceneObject> isThere = &heart;
    SceneObject& visitor = createObject("Visitor");
    visitor.add<SphereCollider>();
    visitor.add<Body>([](Body& body) { body.isKinematic = true; });
    // The enemy has to come first, since the player uses the heart up. Nobody is given a place, so
    // visitor and heart overlap from the start.
    for (const char* tag : {"Enemy", "Player"}) {
        visitor.tag = tag;
        world.steps(3);
        EXPECT_EQ(bool(isThere), visitor.tag == "Enemy");
    }
}

TEST_F(Garden, WaterRisesWithEachKey) {
    // The empty entry must not count. maxHeight 2 shared by the two real keys gives 1 for each, so
    // the water goes from -3 to -2 and then to -1; shared by three it would stop at about -2.33.
    std::vector<Ref<BaseKey>> keys{nullptr};
    for (int i = 0; i < 2; ++i) keys.push_back(&world.make<BaseKey>("Key"));
    const auto& water = world.make<WaterLevel>("Water", [&](WaterLevel& made) {
        made.object().setPosition({0, -3, 0});
        made.key = keys;
        made.maxHeight = 2;
    });
    // Water without keys has nothing to share its height among and has to stay at 0.
    world.make<WaterLevel>("No keys");
    const auto height = [&] { return water.object().position().y; };
    keys[1]->Unlock();
    world.steps(25);
    // Halfway to -2: the water rises gradually, while a key that locks again drops it within one
    // step.
    EXPECT_NEAR(height(), -2.5f, 0.05f);
    world.steps(100);
    EXPECT_FLOAT_EQ(height(), -2);
    keys[2]->Unlock();
    world.steps(100);
    EXPECT_FLOAT_EQ(height(), -1);
    keys[1]->Lock();
    world.steps(1);
    EXPECT_FLOAT_EQ(height(), -2) << "it falls at once";
    EXPECT_FLOAT_EQ(world.find("No keys")->position().y, 0);
}
