#include "game/places/button_prompt_area.h"

#include <gtest/gtest.h>

#include "engine/input/scripted_input.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/core/base_key.h"
#include "game/core/button_target.h"
#include "game/core/game_save.h"
#include "game/input_camera/buttons.h"
#include "game/places/area_name.h"
#include "game/story/cutscenes/cutscene.h"
#include "game/ui/hud/button_prompt.h"
#include "game/weapons/inventory.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

/// A player beside a lever with a prompt.
class PromptArea : public testing::Test {
protected:
    PromptArea() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world.add<Physics>();
        world.add<Input>();
        world.make<Buttons>();
        spawn(templates::find("hud/hud"));
        player.object().tag = "Player";
        player.object().setPosition(outside);
        player.object().add<SphereCollider>();
        Body& body = *player.object().get<Body>();
        // There is no ground in this world. With gravity he would fall out of the area while the
        // steps run.
        body.useGravity = false;
        body.setEnabled(true);
    }

    // The lever is set before the caller's preparation runs, so a test can already use the target
    // there, for example to make it busy from the start.
    template <class Prepare>
    ButtonPromptArea& addArea(Prepare prepare) {
        lever = &world.make<ButtonTarget>("Lever");
        SceneObject& object = createObject("Area");
        object.add<BoxCollider>([](BoxCollider& box) { box.isTrigger = true; });
        area = &object.add<ButtonPromptArea>([&](ButtonPromptArea& made) {
            made.buttonPromptTemplate = templates::find("hud/button_prompt");
            made.target = lever;
            prepare(made);
        });
        world.steps(10);  // the prompt has its size
        return *area;
    }
    // He is moved in one go, then 15 steps of 0.02 s, 0.3 s in all, give the prompt time to come
    // or go.
    void walk(Vec3 to) {
        player.object().setPosition(to);
        world.steps(15);
    }
    // Only one step passes, so the press is taken but its confirmation is still running when this
    // returns.
    void press() {
        hands.tap("Action");
        world.steps(1);
    }
    bool isPromptSeen() const { return area->button->isVisible; }

    static constexpr Vec3 inside{0}, outside{5, 0, 0};
    MemoryStore store;
    TestWorld world;
    ScriptedInput hands;
    PlayerGlobal& player = makePlayer();
    Ref<ButtonTarget> lever;
    Ref<ButtonPromptArea> area;
};

TEST_F(PromptArea, ThePlacesNameGoesWithTheArea) {
    ButtonPromptArea& made = addArea([](ButtonPromptArea& area) {
        const auto addName = [&](const char* name) {
            SceneObject& object = createObject(name, &area.object());
            object.add<Rectangle>();
            return Ref<Text>(&object.add<Text>());
        };
        addName("Place");
        area.uiText = addName("OnScreen");
    });
    // The text is read after the area has been made, so it is the one the area really uses.
    const Ref<Text> name = made.uiText;
    AreaName& title = world.make<AreaName>("Title");
    walk(inside);
    world.frames(60);
    EXPECT_EQ(name->colour.a, 0) << "the area's own name is there";
    // The place's big title comes first. Only when it is stopped may the area's own name fade in.
    title.ForceStop(0);
    world.frames(60);
    ASSERT_GT(name->colour.a, 0.9f);
    made.object().setOn(false);  // its door has been unlocked
    // No frame passes in between: switching the area off has to blank the name at once, since an
    // area that is off can't fade it out over time.
    EXPECT_EQ(name->colour.a, 0);
}

}  // namespace

TEST_F(PromptArea, LeavesTheHeadFreeOfWhoStandsBehind) {
    auto& camera = world.make<Camera>("Camera");
    camera.object().setPosition({0, 20, -20});
    // The camera looks down at the origin at 45 degrees from negative z. A player at z = 0.4
    // therefore stands behind the prompt's place as seen from it, and one at z = -0.4 stands
    // before it.
    camera.object().setLocalRotation(fromEuler({45, 0, 0}));
    SceneObject& above = createObject("Above");
    above.setPosition({0, 2.5f, 0});
    addArea([&](ButtonPromptArea& made) { made.buttonPos = &above; });
    const auto heightFrom = [&](Vec3 place) {
        walk(place);
        return area->button->object().position().y;
    };
    EXPECT_NEAR(heightFrom({0, 0, -0.4f}), camera.worldToScreen(above.position()).y, 0.1f);
    // For the head, height 2 above his feet is taken, and the prompt has to be higher on the
    // screen than that.
    EXPECT_GT(heightFrom({0, 0, 0.4f}), camera.worldToScreen({0, 2, 0.4f}).y);
}

TEST_F(PromptArea, APressWorksTheTargetAndThePromptWaitsForItsReset) {
    addArea([](ButtonPromptArea& made) { made.unlocksKey = "pulled"; });
    press();
    EXPECT_FALSE(area->IsTriggered());
    walk(inside);
    EXPECT_TRUE(isPromptSeen());
    press();
    // With the step in press this makes 13 steps, or 0.26 s, which is too early. Five more make
    // 0.36 s, by which time the lever must have moved.
    world.steps(12);
    EXPECT_FALSE(lever->IsTriggered()) << "the press is still being confirmed";
    world.steps(5);
    EXPECT_TRUE(lever->IsTriggered());
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("pulled"));
    // Time alone doesn't bring the prompt back while the lever is still pulled. It takes the reset
    // below.
    world.steps(50);
    EXPECT_FALSE(isPromptSeen());

    lever->Reset();
    walk(outside);
    walk(inside);  // 0.6 s, in which he was outside when the prompt became ready
    EXPECT_TRUE(isPromptSeen());
    walk(outside);
    EXPECT_FALSE(isPromptSeen());
}

TEST_F(PromptArea, OfSeveralOnlyTheNearestAnswers) {
    const auto at = [](float x) {
        // x is copied into the returned function, because that one is called after this one has
        // ended.
        return [x](ButtonPromptArea& made) { made.object().setPosition({x, 0, 0}); };
    };
    // Seen from the player at 0 the distances are 0.4, 0.2 and 0.5. The nearest is made second, so
    // neither the first nor the last one made can win by its order.
    const ButtonPromptArea &far = addArea(at(-0.4f)), &near = addArea(at(0.2f)),
                           &behind = addArea(at(0.5f));
    walk(inside);
    press();
    world.steps(1);
    // A second press during the confirmation must not slip through to the areas further away.
    press();
    world.steps(40);
    EXPECT_TRUE(near.IsTriggered());
    EXPECT_FALSE(far.IsTriggered());
    EXPECT_FALSE(behind.IsTriggered());
    // With the nearest out of play the next one by distance answers, at 0.4 before 0.5. The area
    // counts as triggered right after the press.
    press();  // the lever in front stays pulled
    EXPECT_TRUE(far.IsTriggered());
}

TEST_F(PromptArea, OneThatIsSwitchedOffLeavesThePressToTheNext) {
    const ButtonPromptArea& far = addArea([](ButtonPromptArea& made) {
        made.object().setPosition({-0.4f, 0, 0});
    });
    ButtonPromptArea& near = addArea([](ButtonPromptArea&) {});
    walk(inside);
    // It is switched off while he stands in it and it is the nearest, so it must give up its claim
    // without his leaving.
    near.object().setOn(false);
    press();
    world.steps(20);
    EXPECT_TRUE(far.IsTriggered());
}

TEST_F(PromptArea, AsksForKeysSeedsAndSouls) {
    SceneObject& items = createObject("Items");
    for (const char* id : {"seed", "currency"})
        createObject(id, &items).add<InventoryItem>().id = id;
    items.add<ItemDatabase>();
    Inventory& inventory = world.make<Inventory>();
    addArea([](ButtonPromptArea& made) {
        made.requiredKey = "invited";
        made.soulRequirement = 10;
    });
    walk(inside);
    GameSave::currentSave->SetKeyState("invited", true);
    world.steps(5);
    EXPECT_FALSE(isPromptSeen()) << "he has to come again";
    walk(outside);
    walk(inside);
    EXPECT_TRUE(isPromptSeen());

    // Nine souls are one too few for the ten asked. A refused press must not take any of them
    // either.
    inventory.AddItem("currency", 9);
    press();
    EXPECT_FALSE(area->IsTriggered());
    EXPECT_EQ(inventory.GetSoulCount(), 9);
    inventory.AddItem("currency", 3);
    // There are 12 souls now, enough by themselves, but a seed requirement takes the place of the
    // one for souls, and he has no seed.
    area->seedRequirement = 1;  // the souls don't count then
    press();
    EXPECT_FALSE(area->IsTriggered());
    area->seedRequirement = 0;
    press();
    EXPECT_TRUE(area->IsTriggered());
    // The press that is accepted pays the price: 12 - 10 = 2.
    EXPECT_EQ(inventory.GetSoulCount(), 2);
}

TEST_F(PromptArea, StaysSilentWhileItsTargetIsBusyOrThePlayerIsPaused) {
    addArea([&](ButtonPromptArea& made) { made.target->Trigger(); });
    walk(inside);
    EXPECT_FALSE(isPromptSeen());
    lever->Reset();
    world.steps(5);
    EXPECT_TRUE(isPromptSeen());

    // The field is static and would silence the areas of later tests too, so it is cleared again
    // below.
    ButtonPromptArea::cutscene = lever;
    press();
    EXPECT_FALSE(area->IsTriggered());
    ButtonPromptArea::cutscene = nullptr;

    player.PauseInput_Talk(player);
    press();
    EXPECT_FALSE(isPromptSeen());
    EXPECT_FALSE(area->IsTriggered());
}

TEST_F(PromptArea, TheTargetHoldsAndFreesThePlayer) {
    addArea([](ButtonPromptArea& made) { made.lockInput = made.onlyOnce = true; });
    walk(inside);
    press();
    EXPECT_TRUE(player.InputPaused());
    world.steps(20);
    // The pause was made in the lever's name, so releasing it for the lever is what frees him. The
    // area doesn't take hold of him again after the reset.
    player.UnPauseInput(*lever);
    lever->Reset();
    world.steps(50);
    EXPECT_FALSE(player.InputPaused());
    // With onlyOnce set, a reset lever doesn't bring the prompt back, and the area stays
    // triggered.
    EXPECT_FALSE(isPromptSeen());
    EXPECT_TRUE(area->IsTriggered());
}

TEST_F(PromptArea, WhomADoorTakesBeforeThePressIsConfirmedHasWorkedNothing) {
    addArea([](ButtonPromptArea&) {});
    walk(inside);
    press();
    world.steps(5);
    auto& door = world.make<ButtonTarget>("Door");
    // Six steps after the press the confirmation is still running. The pause has to drop the press
    // for good, not merely delay it until he is free again.
    player.PauseInput(door);
    world.steps(30);
    EXPECT_FALSE(lever->IsTriggered());
    player.UnPauseInput(door);
    world.steps(15);
    EXPECT_TRUE(isPromptSeen());
    press();
    auto& health = *player.object().get<DamageablePlayer>();
    health.SetHealth(0);
    world.steps(30);
    EXPECT_FALSE(lever->IsTriggered()) << "nor has who dies";
    health.SetHealth(1);
    world.steps(15);
    press();
    world.steps(20);
    // Two dropped presses must not have used up the area: an ordinary one still works.
    EXPECT_TRUE(lever->IsTriggered());
}

TEST_F(PromptArea, GoesWithItsPrompt) {
    addArea([](ButtonPromptArea&) {});
    walk(inside);
    EXPECT_TRUE(isPromptSeen());
    area->HideTrigger();
    walk(outside);
    walk(inside);
    EXPECT_FALSE(isPromptSeen()) << "never again";
    // The prompt is held by a Ref of its own, as it can't be reached through the area once that is
    // destroyed. The Ref turns empty when the prompt goes too.
    const Ref<ButtonPrompt> prompt = area->button;
    area->object().destroy();
    world.steps(2);
    EXPECT_FALSE(prompt);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}
