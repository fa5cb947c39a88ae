/*
 * Tests the touch controls from the stored record up to the fingers on the screen. The first tests
 * load, break and rewrite the record and measure frame times at a first launch. The next ones put
 * a button and a stick on a 2000 by 1000 canvas, play scripted touches on them and read the
 * outcome through Buttons, the controls' visibility or their offsets. The last one taps the
 * buttons of the game's own touch_controls template.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/input/scripted_input.h"
#include "engine/input/touch_controls.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "game/core/game_save.h"
#include "game/core/touch_control_config.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/input_camera/touch_control_editor.h"
#include "game/places/game_scene_manager.h"
#include "game/story/cutscenes/soul_scenes.h"
#include "game/weapons/weapon_switcher.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

using Mode = TouchControlConfig::GraphicsMode;

// Base fixture with an Input, a known resolution and a store for the record. The members are built
// before the constructor body, so the world is there when Input is added. The configuration is
// static and outlives a test, so it is reset here.
class TouchLayout : public testing::Test {
protected:
    TouchLayout() {
        world.add<Input>();
        screen::setResolution(2000, 1000, false);
        TouchControlConfig::touchConfig = {};
        TouchControlConfig::isInitialized = TouchControlConfig::doFirstLoadSetup = false;
    }

    std::filesystem::path file() const { return store.folder.path / "touchconfig.sav"; }

    TestWorld world;
    MemoryStore store;
};

// --- The stored record

TEST_F(TouchLayout, ReadsARecordOfAnotherWriter) {
    std::filesystem::copy_file("tests/data/records/touch-ordinary.bin", file());
    TouchControlConfig::LoadBinary();
    EXPECT_EQ(TouchControlConfig::GetOffset("AttackButton"), Vec2(31.5f, -22.25f));
    EXPECT_FALSE(TouchControlConfig::GetDynamicJoystick());
    EXPECT_EQ(TouchControlConfig::touchConfig.graphicsMode, Mode::PERFORMANCE);
    EXPECT_TRUE(TouchControlConfig::isInitialized);
    EXPECT_EQ(world.log.errors().size(), 0u);

    TouchControlConfig::SetDynamicJoystick(true);  // stores it
    TouchControlConfig::touchConfig = {};
    TouchControlConfig::LoadBinary();
    // This offset came from the copied record, so by now it has been through the game's own writer
    // and back.
    EXPECT_EQ(TouchControlConfig::GetOffset("LeftStick"), Vec2(-40, -25));
    EXPECT_TRUE(TouchControlConfig::GetDynamicJoystick());
}

TEST_F(TouchLayout, AnUnknownGraphicsModeCountsAsBalanced) {
    TouchControlConfig::touchConfig.graphicsMode = Mode(7);
    TouchControlConfig::SaveBinary();
    TouchControlConfig::LoadBinary();
    EXPECT_EQ(TouchControlConfig::touchConfig.graphicsMode, Mode::BALANCED);
}

TEST_F(TouchLayout, ABrokenFileKeepsTheRecordInMemory) {
    TouchControlConfig::SetOffset("Dodge", {1, 2});
    for (const std::string_view content : {"", "nonsense"}) {
        std::ofstream(file()) << content;
        // Errors of the previous pass are dropped, so that exactly one is counted for each broken
        // content.
        world.log.forget();
        TouchControlConfig::LoadBinary();
        EXPECT_EQ(world.log.errors().size(), 1u) << content;
        EXPECT_EQ(TouchControlConfig::GetOffset("Dodge"), Vec2(1, 2));
        EXPECT_TRUE(TouchControlConfig::doFirstLoadSetup) << "the game must still start";
    }
}

// --- The first launch

TEST_F(TouchLayout, SlowMachinesStartInPerformanceMode) {
    const screen::Resolution display = screen::displayResolution();
    // The limit lies between 25.5 and 26.5 frames a second; a frame time of 0 must not be taken
    // for a slow machine.
    const struct {
        double frameTime;
        bool performance;
    } cases[] = {{1 / 25.5, true}, {1 / 26.5, false}, {0, false}};
    for (const auto& [frameTime, performance] : cases) {
        // Without a file the load takes the path of a first launch. The mode starts as
        // PERFORMANCE, so BALANCED in the faster cases has to be the result of the measuring.
        std::filesystem::remove(file());
        TouchControlConfig::touchConfig = {.graphicsMode = Mode::PERFORMANCE};
        TouchControlConfig::isInitialized = false;
        screen::setResolution(2000, 1000, false);
        TouchControlConfig::LoadBinary();
        for (int frame = 0; frame < 10; ++frame) {
            TouchControlConfig::OnUpdate();
            world.frame(frameTime);
        }
        EXPECT_FALSE(TouchControlConfig::isInitialized);
        world.frame(frameTime);
        EXPECT_TRUE(TouchControlConfig::isInitialized) << frameTime;
        EXPECT_EQ(TouchControlConfig::touchConfig.graphicsMode,
                  performance ? Mode::PERFORMANCE : Mode::BALANCED);
        EXPECT_EQ(screen::drawnSize().y, performance ? 460 : float(display.height) * 0.75f);
        EXPECT_EQ(screen::width(), 2000) << "letters stay sharp";

        // The measured launch has left a record behind, so this load finishes at once.
        TouchControlConfig::isInitialized = false;
        TouchControlConfig::LoadBinary();
        EXPECT_TRUE(TouchControlConfig::isInitialized) << "the second launch doesn't measure";
    }
}

// --- On the screen

/// A button and a stick on a canvas, as the game has them.
class TouchScreen : public TouchLayout {
protected:
    // The controls object must exist before add is called without a parent. The wholeScreen button
    // hangs on the canvas itself, so switching controls off doesn't take it along.
    TouchScreen() {
        auto& canvas = world.make<Canvas>("Touch", [](Canvas& c) { c.reference = Vec2(0); });
        canvas.object().add<CanvasGroup>();
        canvas.object().add<TouchManager>();
        controls = &createObject("Controls", &canvas.object());
        controls->add<Rectangle>();
        button = &add<TouchButton>("AttackButton", {30, -20});
        button->control = PadControl::action3;
        stick = &add<TouchStick>("LeftStick", {-80, -20});
        wholeScreen = &add<TouchButton>("Anywhere", {0, 0}, &canvas.object());
        wholeScreen->setEnabled(false);

        scheme = &world.make<SwapControlScheme>("Scheme", [&](SwapControlScheme& s) {
            s.touchControlParent = controls;
            s.hideableControls = {&button->object(), &stick->object()};
            s.leftStick = stick;
            s.interactScreenWide = wholeScreen;
        });
        editor = &world.make<TouchControlEditor>("Editor", [&](TouchControlEditor& e) {
            e.moveableControls = {&button->object(), &stick->object()};
        });
        makePlayer();
        world.make<Buttons>("Buttons");
        touchOnce();
    }

    template <class Control>
    Control& add(const char* name, Vec2 offset, SceneObject* parent = nullptr) {
        SceneObject& object = createObject(name, parent ? parent : controls);
        object.add<Rectangle>([](Rectangle& r) { r.size = Vec2(100); });
        return object.add<Control>([&](Control& c) { c.offset = offset; });
    }
    /// So that the machine is known to have a touch screen.
    void touchOnce() {
        hands.touch(9, {1, 1});
        hands.lift(9);
        world.steps(2);
    }
    // Gives touch, move and release a frame each, so the editor meets them one after another.
    // Finger 1 is free again afterwards.
    void drag(Vec2 from, Vec2 to) {
        hands.touch(1, from);
        world.frame(0.01);
        hands.touch(1, to);
        world.frame(0.01);
        hands.lift(1);
        world.frame(0.01);
    }

    ScriptedInput hands;
    SceneObject* controls = nullptr;
    TouchButton *button = nullptr, *wholeScreen = nullptr;
    TouchStick* stick = nullptr;
    SwapControlScheme* scheme = nullptr;
    TouchControlEditor* editor = nullptr;
};

// Where the offsets put the two controls, counted in percent from the middle at 1000, 500. A
// button's x goes by the width and its y by the height: 1000 + 30 * 20 = 1600 and 500 - 20 * 10 =
// 300. A stick goes by the height both ways: 1000 - 80 * 10 = 200.
constexpr Vec2 buttonPlace{1600, 300}, stickPlace{200, 300};

TEST_F(TouchScreen, DrivesTheSameActionsAsAPad) {
    hands.touch(1, buttonPlace);
    hands.lift(1);
    hands.touch(2, stickPlace);
    hands.touch(2, stickPlace + Vec2(0, 300));
    world.steps(1);
    EXPECT_TRUE(Buttons::Tapped("Attack"));
    EXPECT_EQ(Buttons::Axis(false), Vec2(0, 1));
    EXPECT_EQ(Buttons::GetDeviceType(), 0);

    controls->setOn(false);
    world.steps(1);
    EXPECT_EQ(Buttons::Axis(false), Vec2(0)) << "what can't be seen isn't held";
    hands.lift(2);
}

TEST_F(TouchScreen, DoesWhatItShowsWhateverThePadsButtonsDo) {
    Buttons& buttons = *Buttons::instance;
    buttons.SwapSticks(true, false);
    // The pad now attacks with leftBumper while the touch button still carries action3; touching
    // it must attack all the same.
    buttons.FindButton("Attack")->action->replace(PadControl::action3, PadControl::leftBumper);
    hands.touch(1, buttonPlace);
    hands.touch(2, stickPlace);
    hands.touch(2, stickPlace + Vec2(0, 300));
    world.steps(1);
    EXPECT_TRUE(Buttons::Tapped("Attack"));
    EXPECT_EQ(Buttons::Axis(false), Vec2(0, 1)) << "there is no other stick to walk with";
    EXPECT_EQ(buttons.GetBindingName("Attack"), "Action3");
    hands.lift(1);
    hands.lift(2);
}

TEST_F(TouchScreen, AThumbThatStaysOnTheStickWalksOnAfterADoor) {
    stick->centreOnFirstTouch = true;
    hands.touch(1, stickPlace);
    hands.touch(1, stickPlace + Vec2(0, 300));
    world.steps(1);
    EXPECT_EQ(Buttons::Axis(false), Vec2(0, 1));
    controls->setOn(false);
    world.steps(1);
    controls->setOn(true);
    world.steps(1);
    // This first movement after the return makes the finger's present place the stick's new
    // middle, so the axis is 0 although the finger is 301 from stickPlace. The next touch lies 300
    // to the right of that middle and gives (1, 0).
    hands.touch(1, stickPlace + Vec2(0, 301));
    world.steps(1);
    EXPECT_EQ(Buttons::Axis(false), Vec2(0)) << "not back through the door by itself";
    hands.touch(1, stickPlace + Vec2(300, 301));
    world.steps(1);
    EXPECT_EQ(Buttons::Axis(false), Vec2(1, 0));
    hands.lift(1);
}

TEST_F(TouchScreen, AThumbThatCameDownTooEarlyWalksOnceTheControlsAreBack) {
    stick->centreOnFirstTouch = true;
    // Large enough to cover the whole screen; at its usual 100 by 100 the thumb on stickPlace
    // would miss it.
    wholeScreen->object().get<Rectangle>()->size = Vec2(4000);
    controls->setOn(false);
    wholeScreen->setEnabled(true);
    world.steps(1);
    hands.touch(1, stickPlace);
    world.steps(1);
    EXPECT_TRUE(Buttons::Held("Dodge"));
    controls->setOn(true);
    wholeScreen->setEnabled(false);
    world.steps(1);
    // The finger was never lifted, so a small move is what shows it to the stick; the second one
    // then pulls it to the right.
    hands.touch(1, stickPlace + Vec2(1, 0));
    hands.touch(1, stickPlace + Vec2(300, 0));
    world.steps(1);
    EXPECT_FALSE(Buttons::Held("Dodge"));
    EXPECT_EQ(Buttons::Axis(false), Vec2(1, 0));
    hands.lift(1);
}

TEST_F(TouchScreen, KeepsItsControlsWholeOnANarrowScreen) {
    screen::setResolution(1024, 768, false);
    world.steps(1);
    // Unhindered, the stick would lie at 512 - 80 * 7.68 = -102.4; it is pushed in until half its
    // width of 100 fits, which is 50. The button fits as it is: 512 + 30 * 10.24 = 819.2.
    EXPECT_FLOAT_EQ(stick->object().position().x, 50);
    EXPECT_FLOAT_EQ(button->object().position().x, 819.2f);
}

TEST_F(TouchScreen, HidesItsControlsWhileAPadIsInUse) {
    EXPECT_TRUE(controls->isOn());
    hands.press(PadControl::action1);
    world.steps(1);
    EXPECT_FALSE(controls->isOn());
    EXPECT_TRUE(wholeScreen->isEnabled()) << "a touch anywhere still interacts";
    hands.release(PadControl::action1);
    hands.tap(Key::space);
    world.steps(1);
    EXPECT_TRUE(controls->isOn());
    EXPECT_FALSE(wholeScreen->isEnabled());

    hands.press(PadControl::action1);
    world.steps(1);
    // No step follows before the check, so the controls must return at once.
    hands.pullOutPad();
    EXPECT_TRUE(controls->isOn()) << "without its pad the player needs them";

    PlayerGlobal& player = *PlayerGlobal::instance;
    player.PauseInput_Cutscene(player);
    world.steps(1);
    // A request to show the controls has to lose against the cutscene's pause.
    scheme->SetNonMenuControlsVisible(true);
    EXPECT_FALSE(controls->isOn());
    player.UnPauseInput_Cutscene();
    world.steps(1);
    EXPECT_TRUE(controls->isOn());
    world.open("TitleScreen", LoadMode::additive);
    scheme->SetNonMenuControlsVisible(false);
    EXPECT_TRUE(controls->isOn()) << "the title changes nothing";
}

TEST_F(TouchScreen, ATapOnATakenSoulLeavesTheControlsHidden) {
    wholeScreen->object().get<Rectangle>()->size = Vec2(4000);
    auto& scene = world.make<SoulAbsorbCutscene>("Taken");
    scene.StartCutscene();
    world.frames(1);
    hands.touch(1, {1000, 500});
    world.frames(1);
    hands.lift(1);
    world.frames(1);
    EXPECT_FALSE(controls->isOn());
    scene.object().setOn(false);
    EXPECT_TRUE(controls->isOn());
}

TEST_F(TouchScreen, LetsThePlayerArrangeTheControls) {
    editor->StartEditMode();
    EXPECT_EQ(Clock::timeScale(), 0);
    EXPECT_TRUE(controls->isOn());
    EXPECT_FALSE(button->isEnabled());
    // The finger starts 20 right of the middle and keeps that distance, so the button ends at
    // 1200, 400: (1200 - 1000) / 20 = 10 and (400 - 500) / 10 = -10.
    drag(buttonPlace + Vec2(20, 0), {1220, 400});
    EXPECT_EQ(button->offset, Vec2(10, -10)) << "grabbed beside its middle";
    drag(stickPlace, {1200, 500});
    EXPECT_EQ(stick->offset, Vec2(20, 0)) << "percent of the screen's height";
    // The whole move is refused; stopping at the edge would have left another y than -10.
    drag({1200, 400}, {1200, -60});
    EXPECT_EQ(button->offset, Vec2(10, -10)) << "not out of the screen";

    editor->CloseEditMode(false);
    EXPECT_EQ(button->offset, Vec2(30, -20)) << "dropped moves are undone";
    EXPECT_EQ(Clock::timeScale(), 1);
    EXPECT_TRUE(button->isEnabled());
    world.frame(0.01);

    editor->StartEditMode();
    drag(buttonPlace, {1000, 500});
    editor->CloseEditMode(true);
    TouchControlConfig::touchConfig = {};
    editor->RestoreSavedOffsets();
    // The drag ended in the middle of the screen, which is offset 0. The defaults checked next are
    // the offsets the controls were made with.
    EXPECT_EQ(button->offset, Vec2(0));
    editor->RestoreDefaultOffsets();
    EXPECT_EQ(button->offset, Vec2(30, -20));
}

// Uses the plain fixture, because the controls come from the template and not from the hand-made
// canvas. An action passes when at least one button that carries its control sets it off.
TEST_F(TouchLayout, TheGamesOwnControlsWork) {
    world.make<Buttons>("Buttons");
    GameSave::currentSave = std::make_shared<GameSave>("slot1");
    world.make<WeaponSwitcher>("Powers")._unlockAll();
    ASSERT_TRUE(spawn(Ref<SceneObject>(templates::find("touch_controls"))));
    ScriptedInput hands;
    hands.touch(1, {1, 1});
    world.steps(2);
    for (const char* id : {"Attack", "AttackHeavy", "Dodge", "Shoot", "Action", "LockMoveAim",
                           "Pause", "D_Left", "D_Right", "D_Up", "D_Down"}) {
        bool found = false;
        for (const TouchButton* button : world.all<TouchButton>()) {
            if (!Buttons::instance->FindButton(id)->action->has(button->control)) continue;
            hands.touch(2, Vec2(button->object().position()));
            hands.lift(2);
            world.steps(1);
            found = found || Buttons::Tapped(id);
            // A second step lets the tap run out, so it isn't credited to the next button.
            world.steps(1);
        }
        EXPECT_TRUE(found) << id;
    }
    EXPECT_EQ(TouchControlEditor::instance->GetDefaultOffsets().size(), 12u);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

}  // namespace
