/*
 * Follows one trip through the sewers, in at one grate and out at another. The two grates know of
 * each other without being linked by the test, and they share the key under which the save
 * remembers that the passages were seen.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/game_save.h"
#include "game/rooms/sewer_control.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

TEST(Sewers, OneGrateLeadsToAllOthers) {
    // Declared before the world and the save, so it outlives the world and is there when the save
    // is made.
    MemoryStore store;
    TestWorld world;
    GameSave::currentSave = std::make_shared<GameSave>("slot1");
    PlayerGlobal& player = makePlayer();
    const auto addGrate = [&](Vec3 place) -> SewerControl& {
        MeshRenderer& passage = world.make<MeshRenderer>("Passage");
        return world.make<SewerControl>("Grate", [&](SewerControl& made) {
            made.object().setPosition(place);
            made.object().add<BoxCollider>();
            made.sewerRoot = &passage.object();
            made.spanId = "sewer_seen";
        });
    };
    SewerControl &near = addGrate({}), &far = addGrate({20, 0, 0});
    // A passage shows only if its renderer is on and its radius has grown above zero.
    const auto isSeen = [](const SewerControl& one) {
        const auto* passage = one.sewerRoot->get<MeshRenderer>();
        return passage->isEnabled() && passage->properties.number("_Radius") > 0;
    };
    // An open grate is a mere trigger, which lets the player through.
    const auto isOpen = [](const SewerControl& one) {
        return one.object().get<BoxCollider>()->isTrigger;
    };
    world.steps(1);
    EXPECT_FALSE(isSeen(near));

    near.EnterSewer();
    world.steps(20);
    EXPECT_TRUE(isOpen(near));
    EXPECT_TRUE(isSeen(near) && isSeen(far));
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("sewer_seen"));

    player.object().setPosition({20, -5, 0});
    // The safe position is put underground as well, so that leaving has to correct both.
    player.SetSafePos({20, -5, 0});
    far.Trigger();
    EXPECT_FALSE(far.IsTriggered()) << "its prompt is ready again";
    // It was the far grate that was used, yet the near one closes in the same call.
    EXPECT_FALSE(isOpen(near));
    world.steps(20);
    EXPECT_TRUE(player.InputPaused());
    world.steps(10);
    EXPECT_FALSE(player.InputPaused());
    EXPECT_NEAR(player.object().position().y, 0.1f, 0.01f);
    EXPECT_NEAR(player.GetSafePos().y, 0.1f, 0.01f) << "not below the ground again";
    // The passages take their time to disappear, long after the player has his controls back.
    world.steps(200);
    EXPECT_FALSE(isSeen(near) || isSeen(far));
}
