/*
 * Checks the display over a level: counters, health and energy bars, button prompts, a boss's bar
 * and area titles. The fixture spawns the whole display with a new save, and most tests then
 * change one value and step the world to see it settle. Many checks concern timing, such as a
 * second call that comes too soon, or one element that must give way to another. Others compare
 * what is shown with what is written to the save.
 */
#include "engine/input/input.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/actors/damageable.h"
#include "game/bosses/boss.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/ui_control.h"
#include "game/input_camera/camera/camera_rotation_control.h"
#include "game/places/area_name.h"
#include "game/ui/hud/button_prompt.h"
#include "game/ui/hud/ui_boss_health_bar.h"
#include "game/ui/hud/ui_canvas.h"
#include "game/ui/hud/ui_count.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/ui/hud/ui_energy_block.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"
#include "tests/game/ui/menu_world.h"

namespace {

/// The display as every level has it.
class Hud : public testing::Test {
protected:
    // The hidden flag and the current save are static and would carry over from an earlier test.
    // The save has to be there before the display is spawned, as the health bar keeps its maximum
    // in it.
    Hud() {
        UI_Control::uiHidden = false;
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        hud = spawn(templates::find("hud/hud"));
        world.steps(1);
    }
    UICount& counter(std::string_view name) { return *world.find(name)->get<UICount>(); }

    // Members are destroyed in reverse order, so the store outlives the world and the objects in
    // it.
    MemoryStore store;
    TestWorld world;
    Ref<SceneObject> hud;
};

}  // namespace

TEST_F(Hud, ACounterComesCountsAndGoes) {
    UICount& souls = counter("SOULS");
    // The second argument is how many seconds to show the change. With 0 the number is set at once
    // and nothing is added up beside it.
    souls.UpdateCount(10, 0);
    EXPECT_EQ(souls.counter->text, "10") << "what he has had for long isn't counted up";
    world.steps(100);
    EXPECT_EQ(souls.addText->text, "");
    souls.UpdateCount(25, 3);
    souls.UpdateCount(30, 3);
    // Two changes in quick succession are shown as one sum: from 10 to 25 and then to 30 makes
    // +20.
    EXPECT_EQ(souls.addText->text, "+20");
    world.steps(140);
    EXPECT_EQ(souls.counter->text, "30");
    // Height 0 is the counter's place on the screen, and -100 is where it waits out of sight.
    EXPECT_NEAR(souls.moveable->place().y, 0, 1);
    world.steps(200);
    EXPECT_NEAR(souls.moveable->place().y, -100, 1);
    souls.UpdateCount(5, 3);
    // The sum starts afresh once the counter has settled, so 30 to 5 gives -25 and not what is
    // left of the earlier +20.
    EXPECT_EQ(souls.addText->text, "-25");
    world.steps(200);
    EXPECT_EQ(souls.counter->text, "5");
}

TEST_F(Hud, CountersThatShowTogetherStandSideBySideAndGoTogether) {
    UICount::Show("SEEDS", 1);
    world.steps(25);
    UICount::Show("SOULS", 1);
    // The later counter moves aside for the one already there. The first had half of its second
    // left, and its timer goes back to 1 so that the two leave together.
    EXPECT_EQ(counter("SOULS").xOffset, -125);
    EXPECT_EQ(counter("SEEDS").showTimer, 1);
}

TEST_F(Hud, TheHealthBarKeepsTheGreatestHealth) {
    UIEnergyBar& bar = *UIHealthEnergyBar::instance;
    EXPECT_EQ(bar.GetChargeCount(), 3);
    EXPECT_EQ(GameSave::currentSave->GetCountKey("max_hp"), 3);
    bar.SetPermanentHP(4);
    EXPECT_EQ(GameSave::currentSave->GetCountKey("max_hp"), 4);
    // Sets the present health alone; the maximum in the save stays at 4.
    bar.SetValue(1);
    world.steps(2);
    EXPECT_EQ(bar.GetChargeCount(), 1);
    EXPECT_TRUE(bar.GetLastHP()->shouldPulse);
    bar.GainCharge();
    bar.GainCharge();  // too soon
    EXPECT_EQ(bar.GetChargeCount(), 2);
    // Losing more than there is stops at zero, and then there is no last heart to point to.
    bar.LoseCharge(9);
    EXPECT_EQ(bar.GetLastHP(), nullptr);
    EXPECT_FALSE(bar.HasCharge());
}

TEST_F(Hud, AHeartThatComesWhileTheDisplayIsOffIsThereAfterwards) {
    auto& bar = *UIHealthEnergyBar::instance;
    hud->setOn(false);
    // Nothing is updated while the display is off, so the new maximum has to be kept until it is
    // on again.
    bar.SetPermanentHP(4);
    hud->setOn(true);
    world.steps(2);
    EXPECT_EQ(bar.GetMaxHealth(), 4);
}

TEST_F(Hud, AnEnchantmentsHealthIsNotTheRecords) {
    UIEnergyBar& bar = *UIHealthEnergyBar::instance;
    bar.SetPermanentHP(5);  // bought
    bar.SetHealthBonus(2);
    EXPECT_EQ(bar.GetChargeCount(), 7);
    // The bar's maximum of 7 includes the bonus of 2. Setting 8 must therefore save 8 - 2 = 6, or
    // the enchantment's hearts would become permanent.
    bar.SetPermanentHP(float(bar.maxHealth + 1));  // one more
    EXPECT_EQ(GameSave::currentSave->GetCountKey("max_hp"), 6);
    bar.SetHealthBonus(0);
    EXPECT_EQ(bar.GetChargeCount(), 6);

    // A count far too large to draw is held to 8 hearts.
    GameSave::currentSave->SetCountKey("max_hp", 2'000'000'000);  // in a damaged record
    bar.SetHealthBonus(0);
    EXPECT_EQ(bar.GetChargeCount(), 8);
}

TEST_F(Hud, ANewRowOfChargesIsAsFullAsTheOldOne) {
    UIArrowChargeBar& pool = *UIArrowChargeBar::instance;
    // Until a row has been made there is nothing to take from, so the charge stays at 4.
    pool.LoseCharge(1);
    EXPECT_EQ(pool.currentCharge, 4) << "without a row";
    pool.CreateBar(4, 1, false);
    pool.LoseCharge(2);
    // The old row held 2 of 4, so the new row of 5 starts half full at 2.5.
    pool.CreateBar(5, 3, false);
    EXPECT_EQ(pool.currentCharge, 2.5f);
    // A cost greater than what is left is refused as a whole. The health bar differs here, as it
    // goes down to zero.
    pool.LoseCharge(3);
    EXPECT_EQ(pool.currentCharge, 2.5f);
    pool.GainCharge(1);
    pool.GainCharge(1);  // too soon
    EXPECT_EQ(pool.currentCharge, 3.5f);
    world.steps(10);
    pool.SetMaxChargeDelayed();
    world.steps(5);
    EXPECT_EQ(pool.currentCharge, 5);
}

TEST_F(Hud, APromptDoesNotFlicker) {
    const Ref<SceneObject> made = spawn(templates::find("hud/button_prompt"));
    ButtonPrompt& prompt = *made->get<ButtonPrompt>();
    const Ref<SceneObject> canvas = UI_Canvas::instance->AddButtonPrompt(*made);
    prompt.SetCanvas(canvas);
    prompt.Init();
    prompt.SetVisible(true);
    world.steps(10);
    EXPECT_GT(made->localScale().y, 1);
    prompt.SetVisible(false);
    // Showing again right after hiding is ignored, so the prompt stays hidden until its closing
    // has run. After 15 steps it may come back.
    prompt.SetVisible(true);  // too soon
    EXPECT_FALSE(prompt.isVisible);
    world.steps(15);
    EXPECT_FALSE(made->child(0)->isOn());
    prompt.SetVisible(true);
    EXPECT_TRUE(prompt.isVisible);
    // The prompt owns the canvas it was given: the canvas is gone one step after the prompt is
    // destroyed.
    made->destroy();
    world.steps(1);
    EXPECT_FALSE(canvas);
}

TEST_F(Hud, APromptGoesWhileTheCameraTurns) {
    const Ref<SceneObject> made = spawn(templates::find("hud/button_prompt"));
    ButtonPrompt& prompt = *made->get<ButtonPrompt>();
    auto& camera = world.make<CameraRotationControl>();
    prompt.Init();
    prompt.SetVisible(true);
    world.steps(10);
    // The turn itself hides the prompt and its end brings it back; nobody calls SetVisible a
    // second time.
    camera.RotateLeft();
    world.steps(15);
    EXPECT_FALSE(made->child(0)->isOn());
    world.steps(50);
    EXPECT_TRUE(made->child(0)->isOn());
    EXPECT_TRUE(prompt.isVisible);
}

TEST_F(Hud, ABosssLossIsSeenForAMoment) {
    UIBossHealthBar& bar = *UIBossHealthBar::instance;
    bar.object().setOn(true);
    bar.SetPercent(0.6f);
    world.steps(20);
    // The old value stays at full for a while after the hit, so that the lost part can be seen,
    // and only then follows to 0.6.
    EXPECT_EQ(bar.oldPercent, 1);
    world.steps(100);
    EXPECT_EQ(bar.oldPercent, 0.6f);
}

TEST_F(Hud, ATitleWaitsForItsKey) {
    BaseKey& key = world.make<BaseKey>("Key");
    AreaName& title = world.make<AreaName>("Title", [&](AreaName& one) { one.key = &key; });
    world.steps(60);
    EXPECT_EQ(title.alpha, 0);
    // A title that still waits for its key must not count as the last one shown.
    EXPECT_FALSE(AreaName::lastShown);
    key.Unlock();
    world.steps(60);
    EXPECT_EQ(title.alpha, 1);
}

TEST_F(Hud, ATitleMakesWayForAPromptBeneathItAndForABoss) {
    const auto shownTitle = [&]() -> AreaName& {
        AreaName& title = world.make<AreaName>("Title", [](AreaName& made) {
            createObject("Name", &made.object()).add<Text>().text = "Mansion";
        });
        world.steps(60);
        EXPECT_EQ(title.alpha, 1);
        return title;
    };
    const Ref<SceneObject> made = spawn(templates::find("hud/button_prompt"));
    // Far to the side the prompt leaves the title alone. Moved to the middle further down, it
    // makes the title fade, so the position decides and not the mere presence of a prompt.
    made->setPosition({900, 0, 0});
    made->get<ButtonPrompt>()->SetVisible(true);
    const AreaName& first = shownTitle();
    made->setPosition({0, 40, 0});
    world.steps(20);
    EXPECT_EQ(first.alpha, 0);
    // Each obstacle is removed before the next title is made, since that title has to reach full
    // alpha first.
    made->destroy();

    const AreaName& second = shownTitle();
    const Ref<SceneObject> name = spawn(templates::find("hud/boss_name"));
    world.steps(30);
    EXPECT_EQ(second.alpha, 0);
    name->destroy();

    const AreaName& third = shownTitle();
    showBossHealth(&world.make<Damageable>());
    world.steps(30);
    EXPECT_EQ(third.alpha, 0);
}

TEST_F(Hud, AStoppedTitleFadesFromWhereItIs) {
    AreaName& title = world.make<AreaName>();
    world.steps(26);
    EXPECT_NEAR(title.alpha, 0.5f, 0.03f);
    ASSERT_EQ(AreaName::lastShown, &title);
    // Half a second is the time for a fade from full. Starting at 0.5, 10 steps or 0.2 seconds
    // take away 0.4 and leave 0.1, so there is no jump to full first and no slower fade for a
    // title that is half shown.
    title.ForceStop(0.5f);
    EXPECT_FALSE(AreaName::lastShown);
    world.steps(10);
    EXPECT_NEAR(title.alpha, 0.1f, 0.05f);
}
