/*
 * Checks items that can be picked up: they are taken once, remembered in the save, and may hold
 * the player while a description is read. An item is triggered directly, the world is stepped
 * until its show is over, and then the tests look at whether the item still exists, whether the
 * player's input is paused and where the camera rig is. Seeds are also kept in a static list while
 * they wait, which the trowel's glow at night depends on.
 */
#include "game/world/objects/drop_item.h"

#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/game_save.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/camera/camera_rotation_control.h"
#include "game/rooms/light_night.h"
#include "game/world/objects/trowel_glow.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"
#include "tests/support/test_world.h"

namespace {

/// Says what it is, until somebody has read it.
class Description : public ButtonTarget {
public:
    bool isRead = false;
    bool IsCompleted() const override { return isRead; }
};
COMPONENT(Description, ButtonTarget)

class Pickups : public testing::Test {
protected:
    Pickups() { GameSave::currentSave = std::make_shared<GameSave>("slot1"); }
    DropItem& seed(const char* id) {
        return world.make<DropItem>("Seed", [&](DropItem& item) {
            item.itemId = "seed";
            item.uniqueId = id;
        });
    }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(Pickups, AreTakenOnce) {
    const Ref<DropItem> first = &seed("yard"), second = &seed("well");
    world.steps(1);
    EXPECT_EQ(DropItem::activeSeedList.size(), 2u);
    first->Trigger();
    // The item is still there during its show, so a second trigger must not raise the count to 2.
    first->Trigger();
    EXPECT_EQ(GameSave::currentSave->GetCountKey("seed_total_collected"), 1);
    // The seed leaves the list as soon as it is taken, before any step has run.
    EXPECT_EQ(DropItem::activeSeedList.size(), 1u);
    world.steps(80);
    EXPECT_FALSE(first);
    const Ref<DropItem> again = &seed("yard");
    world.steps(2);
    EXPECT_FALSE(again);
    // Seeds share one count but are remembered by their unique ids, so "well" is not affected by
    // "yard" being taken.
    EXPECT_TRUE(second);
}

TEST_F(Pickups, WhatWasTakenIsNotThereInTheNextVisit) {
    const auto lay = [&]() -> DropItem& {
        return world.make<DropItem>("Heart", [](DropItem& item) {
            item.itemId = "heart";
            item.uniqueId = "cellar_heart";
        });
    };
    // Triggered before the world has run a step, which must be enough for the id to be saved.
    lay().Trigger();
    const Ref<DropItem> again = &lay();
    world.steps(2);
    EXPECT_FALSE(again);
}

TEST_F(Pickups, WhatIsExplainedHoldsThePlayerUntilHeHasReadIt) {
    PlayerGlobal& player = makePlayer();
    const Ref<DropItem> dagger =
        &world.make<DropItem>("Dagger", [](DropItem& item) { item.itemId = "daggers"; });
    Description& text = createObject("Text", &dagger->object()).add<Description>();
    dagger->speech = &text;
    world.steps(2);
    dagger->Trigger();
    world.steps(150);
    // Has to stop the test here: the text is a child of the dagger, so writing to it below needs
    // the dagger to exist.
    ASSERT_TRUE(dagger);
    EXPECT_TRUE(player.IsInputPausedCutscene());
    text.isRead = true;
    world.steps(100);
    EXPECT_FALSE(dagger);
    EXPECT_FALSE(player.InputPaused());
}

TEST_F(Pickups, ThePictureLeavesRoomForWhatIsSaidAboveThem) {
    PlayerGlobal& player = makePlayer();
    auto& rig = world.make<CameraMovementControl>(
        "Rig", [&](CameraMovementControl& r) { r.trackTransform = &player.object(); });
    createObject("Pivot", &rig.object()).add<CameraRotationControl>();
    SceneObject& view = createObject("View", &rig.object());
    // As far up as back, with a pitch of 45 degrees, so the view is centred on the rig from about
    // 107 units away.
    view.setLocalPosition({0, 76, -76});
    view.setLocalRotation(fromEuler({45, 0, 0}));
    view.add<Camera>().fieldOfView = 3.5f;
    DropItem& charm = world.make<DropItem>("Charm", [](DropItem& item) {
        item.itemId = "charm";
        item.zoomCurve = Curve::line(0, 0, 1, 1);
    });
    Description& text = createObject("Text", &charm.object()).add<Description>();
    charm.speech = &text;
    world.steps(2);
    // Measured relative to the player, whom the rig follows, so only the shift made for the text
    // counts.
    const auto height = [&] { return rig.object().position().y - player.object().position().y; };
    const float usual = height();
    charm.Trigger();
    world.steps(250);
    EXPECT_GT(height(), usual + 0.5f);
    text.isRead = true;
    world.steps(250);
    EXPECT_NEAR(height(), usual, 0.1f);
}

TEST_F(Pickups, ATrowelGlowsAtNightWhileSeedsWait) {
    MeshRenderer& trowel = world.make<MeshRenderer>("Trowel");
    // The material is set before the glow is added, and glow() reads the value back from it.
    trowel.materials = Material::make("standard");
    trowel.object().add<TrowelGlow>();
    const auto glow = [&] { return trowel.materials[0].number("_RimTween"); };
    const Ref<DropItem> one = &seed("yard");
    world.steps(3);
    // A seed is waiting, but by day that isn't enough.
    EXPECT_EQ(glow(), 0);
    LightNight::nightTime = true;
    world.steps(3);
    EXPECT_GT(glow(), 0.5f);
    // Destroyed, not collected: a seed that merely ceases to exist must stop the glow too.
    one->object().destroy();
    world.steps(2);
    EXPECT_EQ(glow(), 0);
}
