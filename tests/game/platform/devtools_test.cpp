/*
 * Drives the developer tools by keys, typed text and direct console lines, and looks at what they
 * do to the game. The fixture starts the menu world, adds the player and the tools, and makes a
 * Hearer, a component whose methods record each call for the console tests. Lines reach the
 * console either through GameConsole::EnterText, which skips the keyboard, or as typed characters
 * followed by Enter. The second way needs steps or frames in between, so that the input is taken
 * up.
 */
#include "engine/input/raw_input.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/platform/devtools/debug_displays.h"
#include "game/platform/devtools/game_console.h"
#include "game/platform/devtools/text_field.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/weapons/inventory.h"
#include "tests/game/ui/menu_world.h"

namespace {

/// Writes down how it is called.
class Hearer : public Component {
public:
    // The kind is written before the value, so a test sees both which method ran and how the
    // argument was read.
    std::string heard;
    int steps = 0;
    void onStep() override { ++steps; }
    void Whole(int value) { heard = text::join("int ", value); }
    void Number(float value) { heard = text::join("float ", value); }
    void Flag(bool value) { heard = text::join("bool ", value); }
    void Words(const std::string& value) { heard = "text " + value; }
    void Nothing() { heard = "called"; }
};
COMPONENT(Hearer, Component, CALLS(Whole, Number, Flag, Words, Nothing))

class DevTools : public MenuWorld {
protected:
    DevTools() {
        start();
        world->open("_PLAYER");
        spawn(templates::find("tools/tools"));
        world->steps(2);
        hearer = &world->make<Hearer>("Hearer");
    }
    // The record is cleared first, so an empty answer means that the line called nothing. The call
    // has to happen within EnterText, as no step is made before the answer is read.
    std::string enter(const std::string& line) {
        hearer->heard.clear();
        GameConsole::EnterText(line);
        return hearer->heard;
    }
    static std::string lastLine() { return GameConsoleLog::GetInput(0, true); }
    static int souls() { return Inventory::instance->GetSoulCount(); }

    Hearer* hearer = nullptr;
};

}  // namespace

TEST_F(DevTools, ALineCallsAnOperationWithOneValueOfItsKind) {
    // A flag is read in any case, a text ends at the comma, and a value for a method that takes
    // none is ignored. Without brackets there is no call, and Words(12) fails because 12 is a
    // number and not a text.
    const struct {
        const char *line, *heard;
    } cases[] = {{"Hearer.Whole(12)", "int 12"},     {"Hearer.Number(1.5)", "float 1.5"},
                 {"Hearer.Flag(TRUE)", "bool True"}, {"Hearer.Words(Old Key)", "text Old Key"},
                 {"Hearer.Words(a,b)", "text a"},    {"Hearer.Nothing()", "called"},
                 {"Hearer.Nothing(3)", "called"},    {"Hearer.Nothing", ""},
                 {"Hearer.Missing()", ""},           {"Hearer.Words(12)", ""}};
    tap(Key::f1);
    for (const auto& [line, heard] : cases) EXPECT_EQ(enter(line), heard) << line;
    enter("Nobody.Nothing()");
    EXPECT_EQ(lastLine(), "Object [Nobody] doesn't exist!");
}

TEST_F(DevTools, TheTextTableAnswers) {
    // The doubled backslash puts a typed \n into the line, not a line break. The console splits
    // there, and "two" is the last line it logs.
    const struct {
        const char *line, *answer;
    } cases[] = {{"Print(hint_roll)", "BUTTON:ROLL Roll"},
                 {"Print(no_such_text)", "There is no text no_such_text"},
                 {"parseSpeechLines(one\\ntwo)", "two"},
                 {"doUniqueCharacterChecks(3)", "0 characters: "},
                 {"Translate(Old Key)", "Old Key"}};
    tap(Key::f1);
    for (const auto& [line, answer] : cases) {
        enter(line);
        EXPECT_EQ(lastLine(), answer) << line;
    }
    enter("doUniqueCharacterChecks(13)");
    EXPECT_NE(lastLine().find("ł"), std::string::npos) << "Polish";
    enter("debugOutputDictionaryData()");
    EXPECT_TRUE(world->log.has("ID: hint_roll"));
}

TEST_F(DevTools, ASecondConsoleGoesAtOnce) {
    tap(Key::f1);
    const Ref<GameConsole> first = GameConsole::instance;
    // Held by a Ref, which turns false once its object is destroyed; that is how the test sees the
    // second console go.
    const Ref<SceneObject> second = spawn(templates::find("tools/tools"));
    world->steps(2);
    EXPECT_FALSE(second);
    EXPECT_EQ(GameConsole::instance, first);
    GameConsole::EnterText("still here");
    EXPECT_EQ(lastLine(), "still here");
}

TEST_F(DevTools, WhatIsTypedReachesTheGameAndNotTheHero) {
    // The steps let the field take in the characters before Enter sends them.
    const auto typed = [&](const char* line) {
        input::type(line);
        world->steps(2);
        tap(Key::enter);
    };
    tap(Key::f1);
    EXPECT_TRUE(PlayerGlobal::instance->InputPaused());
    typed("AddSouls(100)");
    EXPECT_EQ(souls(), 100);
    // AddSouls takes a whole number, so this line must change nothing.
    typed("AddSouls(1.5)");
    EXPECT_EQ(souls(), 100);
    tap(Key::upArrow);  // what was said to it
    tap(Key::upArrow);
    tap(Key::enter);
    tap(Key::f1);
    EXPECT_FALSE(PlayerGlobal::instance->InputPaused());
    input::type("AddSouls(100)");
    tap(Key::enter);
    EXPECT_EQ(souls(), 100) << "a closed console is deaf";
}

TEST_F(DevTools, ATapShorterThanAFrameIsHeardOnce) {
    int expected = 0;
    // A long frame can hold several steps and a short one none, so a key looked at in the wrong
    // place would be heard twice or missed.
    for (const double frame : {1.0 / 20, 1.0 / 60, 1.0 / 144}) {
        const auto tapQuickly = [&](Key key) {
            hands->tap(key);
            world->frames(10, frame);
        };
        tapQuickly(Key::f1);
        EXPECT_TRUE(GameConsole::instance->show) << frame;
        input::type("AddSouls(100)");
        world->frames(1, frame);
        tapQuickly(Key::enter);
        // The macro evaluates its arguments once, so the expected sum grows by 100 a round: 100,
        // 200, 300. A doubled Enter would show as 200 in the first.
        EXPECT_EQ(souls(), expected += 100) << frame;
        tapQuickly(Key::f1);
        EXPECT_FALSE(GameConsole::instance->show) << frame;
    }
}

TEST_F(DevTools, TheConsoleLeavesThePauseToThoseWhoForbidIt) {
    UIMenuPauseController& menu = *UIMenuPauseController::instance;
    // All four pairs are tried, because a console that restored the permission it found on opening
    // would go unnoticed whenever both values are equal.
    for (const bool allowedBefore : {false, true})
        for (const bool allowedAfter : {false, true}) {
            menu.SetCanPause(allowedBefore);
            tap(Key::f1);
            tap(Key::enter);
            menu.SetCanPause(allowedAfter);  // a cutscene goes on meanwhile
            tap(Key::enter);
            tap(Key::f1);
            settle();
            EXPECT_FALSE(menu.paused) << "for the Enter of a line";
            tap(Key::escape);
            EXPECT_EQ(menu.paused, allowedAfter);
            // Closes the menu again, so that the next round starts unpaused.
            if (menu.paused) tap(Key::escape);
        }
}

TEST_F(DevTools, AFieldIsWrittenCharacterByCharacter) {
    TextField& field = world->make<TextField>("Field");
    field.Activate();
    input::type("schön");
    world->steps(2);
    // The cursor now stands before the n, so backspace has to remove the ö, which is two bytes in
    // UTF-8. Removing just one would leave broken text.
    tap(Key::leftArrow);
    tap(Key::backspace);
    EXPECT_EQ(field.text, "schn");
    input::type("ö");
    world->steps(2);
    EXPECT_EQ(field.text, "schön");
}

TEST_F(DevTools, TheLogShowsItsLastLines) {
    tap(Key::f1);
    for (int i = 1; i <= 25; ++i) GameConsole::Log(text::join("line ", i, '.'));
    const std::string shown = GameConsoleLog::instance->object().getInChildren<Text>(true)->text;
    EXPECT_EQ(shown.find("line 5."), shown.npos);
    EXPECT_LT(shown.find("line 6."), shown.find("line 25."));
    EXPECT_NE(shown.find("line 25."), shown.npos);
    // Nine are printed and the oldest left is 2, so eight are kept.
    for (int i = 1; i <= 9; ++i) DebugText::Print(std::to_string(i));
    EXPECT_EQ(DebugText::instance->strings.front(), "2\n");
}

TEST_F(DevTools, TheCameraFliesWhileTimeStandsAndOneStepPassesAtATime) {
    tap(Key::f3);
    EXPECT_EQ(Clock::timeScale(), 0);
    for (const double frame : {1.0 / 20, 1.0 / 50, 1.0 / 144}) {
        hearer->steps = 0;
        // The key is held for 20 frames but may let only about one frame's worth of time pass.
        // With frames of 1/20 s the bound is 0.05 + 0.01 = 0.06 s; with 1/144 s it is 0.02 + 0.01
        // = 0.03 s.
        hands->press(Key::digit0);
        world->frames(20, frame);
        EXPECT_GE(hearer->steps, 1) << frame;
        EXPECT_LE(hearer->steps * Clock::stepTime, std::max(frame, 0.02) + 0.01) << frame;
        // Let go for two frames, so that the next round counts as a new press.
        hands->release(Key::digit0);
        world->frames(2, frame);
    }
    tap(Key::f3);
    EXPECT_EQ(Clock::timeScale(), 1);
}

TEST_F(DevTools, AStripShowsWhatThePlayerHas) {
    Inventory::instance->AddItem("stat_haste", 3);
    world->steps(2);
    int bright = 0;
    for (const Image* image :
         world->find("Tools")->child("Levels/Haste")->getAllInChildren<Image>())
        bright += image->colour == Colour::white;
    EXPECT_EQ(bright, 3);
    // Four more on top of three would make seven, but the level stops at five.
    for (int i = 0; i < 4; ++i) enter("StatUp(stat_haste)");
    EXPECT_EQ(Inventory::instance->GetItemCount("stat_haste"), 5) << "there are no more levels";
}
