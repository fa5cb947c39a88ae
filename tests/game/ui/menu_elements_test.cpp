/*
 * Drives menus with scripted sticks, keys and mouse and checks which events reach them. A
 * listening menu writes each event down as a character, and the fixture's helper steps the world
 * and hands back what was heard since the last look, so a test compares short strings. Further
 * tests use the real prompt, the page controller and the sliding transition, and cover what
 * happens when these are opened or closed before they have finished moving.
 */
#include "engine/ui/rectangle.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_menu_controller.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/menu/ui_transition.h"
#include "tests/game/ui/menu_world.h"

namespace {

/// Writes down what it is told.
class Listener : public UIMenu {
public:
    // The events heard so far, in order and one character each. An answer from a prompt is written
    // as its id with + for yes or - for no.
    std::string heard;
    void onUpEvent() override { heard += 'u'; }
    void onDownEvent() override { heard += 'd'; }
    void onLeftEvent() override { heard += 'l'; }
    void onRightEvent() override { heard += 'r'; }
    void onMenuLeftEvent() override { heard += '<'; }
    void onClickEvent() override { heard += '!'; }
    void onBackEvent() override { heard += 'b'; }
    void Close(const std::string& id, bool yes) override { heard += id + (yes ? "+" : "-"); }
};
COMPONENT(Listener, UIMenu)

/// Opens a menu in the very step in which the press is new.
class Opener : public Component {
public:
    Ref<UIMenu> menu;
    void onStep() override {
        // Gives focus in the same step in which the press is new, so the opened menu could still
        // see that press as its own.
        if (menu && !menu->HasControl() && Buttons::Tapped("MenuOk")) menu->GainFocus(false);
    }
};
COMPONENT(Opener, Component)

class MenuElements : public testing::Test {
protected:
    MenuElements() {
        world.add<Input>();
        world.make<Buttons>("Controls");
        world.steps(1);
        menu = &world.make<Listener>("Menu");
        menu->GainFocus(true);
    }
    // Hands over what was heard and empties the record, so each check sees only what came since
    // the one before. It reads whichever menu the pointer names at the moment.
    std::string after(int steps) {
        world.steps(steps);
        return std::exchange(menu->heard, {});
    }

    MemoryStore store;
    TestWorld world;
    ScriptedInput hands;
    Listener* menu = nullptr;
};

}  // namespace

TEST_F(MenuElements, AHeldStickMovesOnce) {
    // A push of 0.7 is too weak and 0.95 is enough. When both axes are pushed, the stronger one
    // alone decides. Holding for 30 steps gives one event, and the return to the middle gives none
    // but allows the next push.
    const struct {
        Vec2 stick;
        const char* heard;
    } cases[] = {{{0, 1}, "u"},  {{0, 0.7f}, ""}, {{0, 0.95f}, "u"},   {{0, -1}, "d"},
                 {{-1, 0}, "l"}, {{1, 0}, "r"},   {{0.3f, 0.95f}, "u"}};
    for (const auto& [stick, heard] : cases) {
        hands.setStick(Stick::left, stick);
        EXPECT_EQ(after(30), heard) << stick.x << ' ' << stick.y;
        hands.setStick(Stick::left, {0, 0});
        EXPECT_EQ(after(2), "");
    }
}

TEST_F(MenuElements, WhileAStickIsHeldOnlyPagesTurn) {
    hands.setStick(Stick::left, {0, 1});
    // The result is dropped on purpose, as the push itself is heard as one move up. The stick
    // stays held for the rest of the test.
    after(5);
    hands.tap("MenuOk");
    EXPECT_EQ(after(3), "");
    hands.tap("MenuLeft");
    EXPECT_EQ(after(3), "<");
    hands.tap("MenuBack");
    EXPECT_EQ(after(3), "b");
}

TEST_F(MenuElements, TheMousePressesWhatItPointsAtAndNothingElse) {
    // The button is bound to confirm, and its press still isn't heard as a click because it
    // belongs to whatever the pointer is on. A key with the same meaning works as usual.
    Buttons::instance->actions->MenuOk.add(MouseButton::right);
    hands.tap(MouseButton::right);
    EXPECT_EQ(after(3), "");
    hands.tap(Key::space);
    EXPECT_EQ(after(3), "!");
}

TEST_F(MenuElements, WhatLeadsBackConfirmsNothing) {
    // This key already leads back. Now that it also stands for the action button, one press could
    // do both, and only the way back may be heard.
    Buttons::instance->actions->Action.add(Key::q);
    hands.tap(Key::q);
    EXPECT_EQ(after(3), "b");
}

TEST_F(MenuElements, WorkWhileTimeStandsStill) {
    // The time scale is shared by the whole program, so it is set back at the end for the tests
    // that follow.
    Clock::setTimeScale(0);
    hands.tap(PadControl::dPadDown);
    EXPECT_EQ(after(5), "d");
    Clock::setTimeScale(1);
}

TEST_F(MenuElements, ThePressThatOpensAMenuChoosesNothingInIt) {
    // The first menu gives up its focus, so that the press can't be heard there.
    menu->LoseFocus(false);
    auto& opener = world.make<Opener>("Opener");
    menu = &world.make<Listener>("Opened");  // its step comes after the opener's
    opener.menu = menu;
    hands.press(Key::space);
    EXPECT_EQ(after(5), "");
    EXPECT_TRUE(menu->HasControl());
    // The key has to be let go and pressed anew before the opened menu takes it as a choice.
    hands.release(Key::space);
    world.steps(1);
    hands.tap(Key::space);
    EXPECT_EQ(after(3), "!");
}

// --- Prompts

TEST_F(MenuElements, APromptIsDeafUntilItHasAppeared) {
    const Ref<SceneObject> copy = spawn(templates::find("menu_prompt"));
    UIPrompt& prompt = *copy->get<UIPrompt>();
    // The prompt reports its answer to this menu through Close, together with the id set here.
    prompt.master = menu;
    prompt.id = "erase";
    menu->LoseFocus(false);
    prompt.GainFocus(true);
    world.steps(2);
    // Two steps after the prompt gained focus it is still appearing, and the press is lost. The
    // same press some steps later is taken, with yes as the choice.
    hands.tap(Key::space);
    EXPECT_EQ(after(3), "");
    world.steps(5);
    hands.tap(Key::space);
    EXPECT_EQ(after(3), "erase+");

    prompt.ForceClosed();
    EXPECT_FALSE(copy->isOn());
    prompt.ForceSelectNo();
    // A stick held since before the question neither moves the choice away from no nor blocks the
    // confirming press.
    hands.setStick(Stick::left, {0, 1});  // asked as he walks
    prompt.GainFocus(true);
    world.steps(8);
    hands.tap(Key::space);
    EXPECT_EQ(after(3), "erase-");
    hands.setStick(Stick::left, {0, 0});

    prompt.LoseFocus(true);
    world.steps(2);
    // The closing has begun and would switch the object off at its end. Gaining focus has to call
    // that off, or the prompt would vanish while it is in use.
    prompt.GainFocus(true);  // before it has closed
    world.steps(8);
    EXPECT_TRUE(copy->isOn());
}

// --- Pages and transitions

TEST_F(MenuElements, PagesTurnRound) {
    auto& book = world.make<UIMenuController>("Book");
    for (int i = 0; i < 4; ++i) book.menus.push_back(&world.make<Listener>("Page"));
    world.steps(1);
    const auto open = [&] {
        std::string pages;
        for (const auto& page : book.menus) pages += page->object().isOn() ? '1' : '0';
        return pages;
    };
    EXPECT_EQ(open(), "1000");
    // Left from the first of four pages goes round to the last, and right from there returns to
    // the first. In each case one page alone is on.
    book.onMenuLeftEvent();
    EXPECT_EQ(open(), "0001");
    book.onMenuRightEvent();
    EXPECT_EQ(open(), "1000");
}

TEST_F(MenuElements, WhatSlidesAwayComesBackToItsPlace) {
    SceneObject& panel = createObject("Panel", &menu->object());
    Rectangle &moved = panel.add<Rectangle>(), &away = createObject("Away").add<Rectangle>();
    moved.setPlace({100, 0});
    away.setPlace({-900, 0});
    auto& slide = menu->object().add<UITransition_Mover>([&](UITransition_Mover& s) {
        s.objectToMove = {&moved};
        s.offScreenPos = {&away};
        // A slide takes 0.2 seconds, which is 10 steps.
        s.openTime = s.closeTime = 0.2f;
    });
    menu->LoseFocus(true);
    world.steps(5);
    EXPECT_LT(moved.place().x, 0);
    // Closing a second time starts the 10 steps anew: 8 steps later the menu is still on although
    // 13 have passed since the first call, and after 5 more it is off.
    slide.Close(menu);  // starts again
    world.steps(8);
    EXPECT_TRUE(menu->object().isOn());
    world.steps(5);
    EXPECT_FALSE(menu->object().isOn());
    EXPECT_EQ(moved.place(), Vec2(-900, 0));
    menu->GainFocus(true);
    world.steps(15);
    // It returns to its first place at 100, not to the point halfway out where the second closing
    // began.
    EXPECT_EQ(moved.place(), Vec2(100, 0));
}
