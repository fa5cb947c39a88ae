/*
 * Plays the options menu and its key binding lists from the title screen with simulated input, and
 * checks both the live state and what was written to the store. OptionsMenu starts the game and
 * walks to the options; KeyBindingsMenu goes on to the keyboard's list, so its tests begin on the
 * first row of the first column. Another start() stands for a restart, after which settings must
 * still hold. Many of the key binding tests turn on the wait for a new key, during which a press
 * may bind or cancel but do nothing else.
 */
#include "engine/data/preferences.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/text_layout.h"
#include "game/core/dialogue_manager.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/options/ui_item_keybind.h"
#include "game/ui/options/ui_menu_key_bindings.h"
#include "game/ui/options/ui_menu_options.h"
#include "game/ui/options/ui_option_widgets.h"
#include "tests/game/ui/menu_world.h"

namespace {

class OptionsMenu : public MenuWorld {
protected:
    OptionsMenu() { openOptions(); }

    void openOptions() {
        // Runs in the constructor and again when a test restarts the game; menu is looked up anew
        // at the end so that it does not stay with the earlier screen.
        start();
        tap(Key::downArrow);
        tap(Key::space);
        settle();
        menu = &at<UIMenuOptions>("Options/Panel/Settings");
    }
    /// Rows of the main page: 3 is the picture's, 4 accessibility.
    void openPage(int row) {
        while (menu->index != row) tap(Key::downArrow);
        // Reached only once the cursor stands on the wanted row. A number that is no row of the
        // main page would keep the loop above going for ever.
        tap(Key::space);
    }
    // Decodes the bytes last written, not the settings in memory, so a test sees whether a change
    // was really saved.
    GameConfig::Config stored() { return GameConfig::Config::FromBytes(store.slots["CONFIG"]); }

    UIMenuOptions* menu = nullptr;
};

class KeyBindingsMenu : public OptionsMenu {
protected:
    // The base constructor has already run, so these presses start from the open options page.
    KeyBindingsMenu() {
        tap(Key::x);      // the next tab
        tap(Key::space);  // the keyboard
        keys = &at<UIMenu_KeybindSubMenu>("Options/Panel/Keys/Keyboard");
    }
    UIItemKeybind& row(const char* name) {
        return at<UIItemKeybind>(text::join("Options/Panel/Keys/Keyboard/", name));
    }
    UIMenu_KeybindSubMenu* keys = nullptr;
};

}  // namespace

TEST_F(OptionsMenu, WhatIsSetIsStoredAndHoldsAfterARestart) {
    tap(Key::leftArrow);  // the music
    tap(Key::downArrow);
    tap(Key::downArrow);
    tap(Key::leftArrow);  // from English round to the last language
    openPage(4);
    tap(Key::downArrow);
    tap(Key::space);  // no flashing figures
    EXPECT_EQ(stored().musicVolume, 4);
    // Taken from the widget's own list, so the test holds when languages are added.
    const Language last =
        at<UILanguageSelect>("Options/Panel/Settings/Main/Language").languages.back();
    EXPECT_EQ(stored().language, factsOf(last).name);
    EXPECT_TRUE(stored().languageChoiceMade);
    EXPECT_FALSE(stored().flashing);

    openOptions();
    EXPECT_EQ(DialogueManager::GetCurrentLanguage(), last);
    EXPECT_EQ(at<UIVolumeSlider>("Options/Panel/Settings/Main/Music").value, 4);
    openPage(4);
    const UIToggle& flashing = at<UIToggle>("Options/Panel/Settings/Access/Flashing");
    EXPECT_FALSE(flashing.toggle->isOn());
}

TEST_F(OptionsMenu, ANervousFingerSwitchesOnce) {
    openPage(4);
    UIToggle& blood = at<UIToggle>("Options/Panel/Settings/Access/Blood");
    // The three calls come with no step between them and leave the setting off. After 14 steps a
    // further click is taken and turns it on again.
    for (int i = 0; i < 3; ++i) blood.Clicked();
    EXPECT_FALSE(stored().blood);
    world->steps(14);
    blood.Clicked();
    EXPECT_TRUE(stored().blood);
}

TEST_F(OptionsMenu, ASliderEndsAtItsEndsButATapGoesRound) {
    UIVolumeSlider& music = at<UIVolumeSlider>("Options/Panel/Settings/Main/Music");
    // Counting the writes shows that a push past the end is not saved.
    const int before = store.saves;
    music.onRightEvent();
    EXPECT_EQ(music.value, 5);
    EXPECT_EQ(store.saves, before) << "nothing has changed";
    click(music.object());
    EXPECT_EQ(music.value, 5) << "only chosen";
    touch(*music.object().child("Tap"));
    EXPECT_EQ(music.value, 0);
    // Blocks count from 0, so blocks[2] gives 3. Three steps left then lead to 0, and a fourth has
    // to stay there.
    click(music.blocks[2]->object());
    EXPECT_EQ(music.value, 3) << "the mouse sets the block it clicks";
    for (int i = 0; i < 3; ++i) music.onLeftEvent();
    music.onLeftEvent();
    EXPECT_EQ(music.value, 0);
}

TEST_F(OptionsMenu, AResolutionStaysOnlyWhenSomebodySeesIt) {
    const screen::Resolution before = screen::resolution();
    // Applies another resolution, which takes effect at once and leaves a question open. The test
    // ends that question in three ways: no answer, back, and yes.
    const auto tryAnother = [&] {
        tap(Key::leftArrow);
        tap(Key::space);
        EXPECT_NE(screen::resolution(), before);
        EXPECT_TRUE(menu->currentPrompt);
    };
    openPage(3);
    tryAnother();
    // Unanswered, the question has to lapse between these 500 steps and the 60 that follow.
    world->steps(500);
    EXPECT_NE(screen::resolution(), before) << "there is still time to answer";
    world->steps(60);
    EXPECT_EQ(screen::resolution(), before);
    EXPECT_EQ(stored().resolution, before);

    tryAnother();
    tap(Key::q);
    EXPECT_EQ(screen::resolution(), before);
    EXPECT_TRUE(at("Options/Panel/Settings/Graphics").isOn()) << "back does one thing at a time";

    tryAnother();
    // The cursor begins on No, so left is needed to reach Yes.
    tap(Key::leftArrow);
    tap(Key::space);
    const screen::Resolution chosen = screen::resolution();
    EXPECT_NE(chosen, before);
    // The options are not opened after this start, so the game itself has to restore the
    // resolution.
    start();
    EXPECT_EQ(screen::resolution(), chosen) << "also at the next start";
}

TEST_F(OptionsMenu, UpFromTheFirstRowGoesToTheLast) {
    tap(Key::upArrow);
    EXPECT_EQ(menu->index, int(menu->grid.size()) - 1);
    tap(Key::downArrow);
    EXPECT_EQ(menu->index, 0);
}

// --- Keys

TEST_F(KeyBindingsMenu, TakesANewKey) {
    // Right leads to the second column, where Attack is the first row.
    tap(Key::rightArrow);
    UIItemKeybind& attack = row("Second/Attack");
    EXPECT_EQ(attack.text->text, "V");
    tap(Key::space);
    EXPECT_TRUE(attack.pressKeyText->object().isOn());
    tap(Key::k);
    EXPECT_EQ(attack.text->text, "K");
    EXPECT_FALSE(attack.pressKeyText->object().isOn());

    // Escape keeps the key, and doesn't lead out of the list.
    tap(Key::space);
    tap(Key::escape);
    EXPECT_FALSE(Buttons::IsListeningForBind());
    EXPECT_EQ(attack.text->text, "K");
    EXPECT_TRUE(keys->HasControl());
    tap(Key::space);
    hands->tap(Key::escape);
    world->frames(2, 0.3);
    EXPECT_FALSE(Buttons::IsListeningForBind()) << "also between two slow frames";

    start();
    // The 2 asks for the key of the second column, the one changed above.
    EXPECT_EQ(Buttons::GetKey("Attack", 2), Binding(Key::k)) << "also at the next start";
}

TEST_F(KeyBindingsMenu, TellsWhenTwoActionsHaveOneKey) {
    const UIItemKeybind &up = row("First/Up"), &down = row("First/Down");
    const Text& help = at<Text>("Options/Panel/Help/Text");
    // Colour and help text are copied, because up and help refer to live objects that change
    // below.
    const Colour alone = up.text->colour;
    const std::string usualHelp = help.text;
    tap(Key::space);
    // Down already has S, so both rows must change colour, not only the one just edited.
    tap(Key::s);
    EXPECT_NE(up.text->colour, alone);
    EXPECT_EQ(down.text->colour, up.text->colour);
    EXPECT_EQ(help.text, DialogueManager::GetLines("ctxt_control_shared")->front());
    // The cursor is still on Up. Giving it W ends the clash, and Down must get its colour back too
    // without being touched.
    tap(Key::space);
    tap(Key::w);
    EXPECT_EQ(up.text->colour, alone);
    EXPECT_EQ(down.text->colour, alone);
    EXPECT_EQ(help.text, usualHelp);
}

TEST_F(KeyBindingsMenu, AtTheKeyboardTooThePadHasItsPictures) {
    // Escape returns to the choice of a device, where the gamepad comes after the keyboard.
    tap(Key::escape);
    tap(Key::downArrow);
    tap(Key::space);
    EXPECT_EQ(at<UIItemKeybind>("Options/Panel/Keys/Gamepad/First/Attack").text->text,
              "<sprite=2>");
}

TEST_F(KeyBindingsMenu, AKeysNameHasTheLettersOfTheLanguage) {
    const int space = GlyphSheet::find("desktop").numberOf("Space");
    // Lays out a single sprite tag in the given language and returns the face of its glyph. The
    // language stays changed afterwards, and at(0) throws if the layout holds no glyph.
    const auto cap = [&](Language language) {
        DialogueManager::SetLanguage(language, false);
        TextLayout laid;
        layOut(text::join("<sprite=", space, ">"),
               {.glyphs = GlyphSheet::find("desktop"), .size = 20}, laid);
        return laid.glyphs.at(0).face;
    };
    // C++ leaves open which argument is evaluated first, so either language may be current
    // afterwards. That is why the last check asks for the current font and not for a named one.
    EXPECT_NE(cap(Language::Chinese_Simplified), cap(Language::Chinese));
    keys->Refresh();
    EXPECT_EQ(row("First/Dodge").text->font, DialogueManager::GetCurrentFont());
}

TEST_F(KeyBindingsMenu, ThePressThatBecomesABindingDoesNothingElse) {
    for (int i = 0; i < 5; ++i) tap(Key::downArrow);
    UIItemKeybind& interact = row("First/Action");
    ASSERT_EQ(keys->selected.get(), &interact);
    // Handled twice, K would confirm the row it was just bound on and begin a new wait, and X
    // would turn to the next tab and take control from the list.
    for (const Key key : {Key::k, Key::x}) {  // confirms from now on; turns the page
        tap(Key::space);
        tap(key);
        EXPECT_FALSE(Buttons::IsListeningForBind());
        EXPECT_EQ(interact.actualBind, Binding(key));
        EXPECT_TRUE(keys->HasControl());
    }
    tap(Key::space);
    tap(Key::upArrow);  // is refused
    EXPECT_EQ(keys->selected.get(), &interact);
}

TEST_F(KeyBindingsMenu, AMouseButtonThatIsLetGoOverItsRowAsksForNoOther) {
    const UIItemKeybind& shoot = row("First/MouseShoot");
    click(shoot.object());
    ASSERT_TRUE(Buttons::IsListeningForBind());
    // The press becomes the binding. Its release over the same row must not count as a click,
    // which would begin another wait.
    hands->press(MouseButton::left);
    world->steps(6);
    hands->release(MouseButton::left);
    world->steps(6);
    EXPECT_FALSE(Buttons::IsListeningForBind());
    EXPECT_EQ(shoot.actualBind, Binding(MouseButton::left));
}

TEST_F(KeyBindingsMenu, ThePointerChoosesARowButTakesNoneFromAWait) {
    const auto pointAt = [&](const SceneObject& entry) {
        hands->movePointer(Vec2(entry.position()));
        world->steps(2);
    };
    pointAt(row("Second/Shoot").object());
    EXPECT_EQ(keys->selected.get(), &row("Second/Shoot"));
    tap(Key::space);
    ASSERT_TRUE(Buttons::IsListeningForBind());
    // The key to come is meant for Second/Shoot, so the pointer must not move the selection while
    // the wait lasts.
    pointAt(row("First/Down").object());
    EXPECT_EQ(keys->selected.get(), &row("Second/Shoot"));
    tap(Key::escape);
    pointAt(keys->resetButton->object());
    EXPECT_TRUE(keys->resetHighlighted);
}

TEST_F(KeyBindingsMenu, AFingerAndAPadCanCallTheWaitOff) {
    // Either way back may end only the wait; HasControl() shows that it did not leave the list as
    // well.
    for (const bool byPad : {false, true}) {
        tap(Key::space);
        ASSERT_TRUE(Buttons::IsListeningForBind());
        if (byPad)
            hands->tap(PadControl::action2);
        else
            TitleScreen::instance->ForceMenuBack();
        world->steps(12);
        EXPECT_FALSE(Buttons::IsListeningForBind());
        EXPECT_TRUE(keys->HasControl());
    }
}

TEST_F(KeyBindingsMenu, ARowClickedAsThePanelSlidesAwayTakesNoKeyFromTheTitle) {
    // Takes a single step and does not settle, so that both clicks land while the panel is still
    // sliding away.
    const auto clickAtOnce = [&](const SceneObject& entry) {
        hands->movePointer(Vec2(entry.position()));
        hands->tap(MouseButton::left);
        world->steps(1);
    };
    tap(Key::escape);  // to the choice of a device
    hands->tap(Key::escape);
    world->steps(2);
    clickAtOnce(at("Options/Panel/Keys/Choice/Keyboard"));
    clickAtOnce(row("First/Down").object());
    settle();
    // The first click would open the list and the second begin a wait, which would then swallow a
    // key meant for the title.
    EXPECT_TRUE(at<TitleScreen>("Title").HasControl());
    EXPECT_FALSE(Buttons::IsListeningForBind());
}

TEST_F(KeyBindingsMenu, GoesBackToTheDefaults) {
    // The swap is set both in the running game and in the preferences, since the reset has to undo
    // both.
    Buttons::instance->SwapSticks(true, true);
    preferences::set("SwapSticks", 1);
    tap(Key::upArrow);  // from the first row to the one below the last
    EXPECT_TRUE(keys->resetHighlighted);
    tap(Key::space);
    ASSERT_TRUE(keys->currentPrompt);
    tap(Key::space);  // No comes first
    EXPECT_FALSE(keys->currentPrompt);
    EXPECT_EQ(preferences::getInt("SwapSticks"), 1);
    tap(Key::space);
    tap(Key::leftArrow);
    tap(Key::space);
    EXPECT_EQ(preferences::getInt("SwapSticks"), 0);
    EXPECT_FALSE(Buttons::instance->IsSticksSwapped());
}

TEST_F(KeyBindingsMenu, AQuestionThatIsLeftTakesNoBindingsAway) {
    preferences::set("SwapSticks", 1);
    tap(Key::upArrow);
    tap(Key::space);
    // Kept in a local because the question is answered after the list is switched off, whatever
    // currentPrompt says by then.
    const Ref<UIPrompt> question = keys->currentPrompt;
    ASSERT_TRUE(question);
    keys->object().setOn(false);
    EXPECT_FALSE(question->object().isOn());
    question->GotClicked(*question->buttonYes);
    EXPECT_EQ(preferences::getInt("SwapSticks"), 1);
}

TEST_F(KeyBindingsMenu, AGapIsNotEntered) {
    // With two entries left, the second column has nothing beside row 2, so right must leave x at
    // 0. One row up, at y 1, it works.
    keys->column2.resize(2);
    tap(Key::downArrow);
    tap(Key::downArrow);
    tap(Key::rightArrow);
    EXPECT_EQ(keys->x, 0);
    EXPECT_EQ(keys->y, 2);
    tap(Key::upArrow);
    tap(Key::rightArrow);
    EXPECT_EQ(keys->x, 1);
}
