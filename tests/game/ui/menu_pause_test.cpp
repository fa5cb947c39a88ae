/*
 * Checks when the pause menu of a level opens, closes or stays shut, and what it stops and
 * restores: time, the player's input, the pointer and the display behind it. PauseMenu loads the
 * player's scene with the options as the page to open; the tests then send input and read the
 * controller and its pages. The time scale is 0 while paused, yet the menu goes on taking input,
 * so tap() and settle() serve in both states. A press that comes at a bad moment is either kept
 * until the menu may open or forgotten, and several tests tell the two apart.
 */
#include "engine/audio/audio.h"
#include "engine/render/screen_state.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/core/ui_control.h"
#include "game/input_camera/controller_icons.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/places/game_scene_manager.h"
#include "game/ui/hud/button_prompt.h"
#include "game/ui/hud/loc_text_mesh.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_fader.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/options/ui_menu_key_bindings.h"
#include "game/ui/options/ui_menu_options.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "tests/game/ui/menu_world.h"

namespace {

// The values are indexes into menu->menus. The tests rely on options being 3 and keys being 4, so
// these must move together with the pages.
enum Page { souls, weapons, trinkets, options, keys };

/// A hero with the pause menu, as in every level. It has last shown the options.
class PauseMenu : public MenuWorld {
protected:
    PauseMenu() { enterLevel(); }
    // Apart from the constructor so that a test can begin a level afresh. The menu is fetched
    // again because the former controller goes with its scene.
    void enterLevel() {
        start();
        world->open("_PLAYER");
        menu = UIMenuPauseController::instance.get();
        menu->menuIndex = options;
        settle();
    }
    UIMenuOptions& optionsPage() const {
        return dynamic_cast<UIMenuOptions&>(*menu->menus[options]);
    }
    // Content that is switched on under a disabled canvas does not show, so both are asked.
    bool isSeen() const { return menu->content->isOn() && menu->pauseCanvas->isEnabled(); }

    UIMenuPauseController* menu = nullptr;
};

}  // namespace

TEST_F(PauseMenu, OnePressStopsTheWorldAndTheNextLetsItGoOn) {
    EXPECT_FALSE(isSeen());
    EXPECT_FALSE(screen::isPointerShown());
    // Held through settle(), the key must open the menu once and not shut it again.
    hands->press(Key::escape);
    settle();  // held for a second
    EXPECT_TRUE(menu->paused);
    EXPECT_TRUE(isSeen());
    EXPECT_EQ(Canvas::behindMenu.alpha, 0);
    EXPECT_TRUE(screen::isPointerShown());
    EXPECT_EQ(Clock::timeScale(), 0);
    EXPECT_TRUE(PlayerGlobal::instance->InputPaused());
    hands->release(Key::escape);
    world->steps(2);

    // Erased while the menu is open, so that its return shows that closing writes it.
    store.slots.erase("CONFIG");
    tap(Key::escape);
    EXPECT_FALSE(menu->paused);
    EXPECT_EQ(Clock::timeScale(), 1);
    EXPECT_FALSE(PlayerGlobal::instance->InputPaused());
    EXPECT_TRUE(store.slots.contains("CONFIG"));  // what was set is stored
    // The paused flag and the time scale change with the press, while the picture, the pointer and
    // the display behind are checked only after the menu has had time to go.
    settle();
    EXPECT_FALSE(isSeen());
    EXPECT_EQ(Canvas::behindMenu.alpha, 1);
    EXPECT_FALSE(screen::isPointerShown());
}

TEST_F(PauseMenu, StaysShutWhileItIsDark) {
    ScreenFade::instance->FadeOutBlack(0.1f);
    settle();
    // Pressed while the screen is black. The press has to be kept, as no other follows before the
    // menu is expected open after the fade.
    tap(Key::escape);
    EXPECT_FALSE(menu->paused) << "nobody would see it";
    ScreenFade::instance->FadeIn(0.5f, true);
    settle();
    EXPECT_TRUE(menu->paused) << "the press was lost";
}

TEST_F(PauseMenu, StopsTheWorldWithoutACanvasToo) {
    menu->pauseCanvas = nullptr;
    tap(Key::escape);
    settle();
    EXPECT_TRUE(menu->paused);
    // Comparing with an empty list, and not just asking for its size, prints the messages if there
    // are any.
    EXPECT_EQ(world->log.errors(), std::vector<std::string>{});
}

TEST_F(PauseMenu, OpensWhileThePlayerIsInAnotherWindow) {
    screenState().hasFocus = false;
    // No frame runs between the loss of focus and this call, so the menu has no chance to open
    // before the cutscene.
    PlayerGlobal::instance->PauseInput_Cutscene(*menu);
    settle();
    EXPECT_FALSE(menu->paused) << "a cutscene goes on";
    PlayerGlobal::instance->UnPauseInput_Cutscene(*menu);
    // No key is pressed here: with the cutscene over, the missing focus alone opens the menu.
    world->frames(2);
    EXPECT_TRUE(menu->paused);
    screenState().hasFocus = true;
    // One Escape has to shut it, so the return of the focus must leave it open. Had it shut by
    // itself, this press would open it again.
    tap(Key::escape);
    settle();
    EXPECT_FALSE(menu->paused);
}

TEST_F(PauseMenu, TheSilenceOfAnotherWindowEndsWithTheLevel) {
    std::string last;
    SceneObject& listener = createObject("Listener");
    // Has to outlive the level, because "Resume" is expected while the title replaces it.
    listener.keepAcrossLoads();
    audio::posted.join(&listener, [&](std::string_view name, SceneObject*) {
        if (name == "Pause" || name == "Resume") last = name;
    });
    world->runHook(Hook::focus, false);
    EXPECT_EQ(last, "Pause");
    world->open("TitleScreen", LoadMode::single);
    EXPECT_EQ(last, "Resume") << "the title would be silent for good";
}

TEST_F(PauseMenu, EnterOpensItAndChoosesInItButDoesNotCloseIt) {
    tap(Key::enter);
    ASSERT_TRUE(menu->paused);
    // Up wraps from row 0 to the last row, so three presses reach the third from the end.
    for (int i = 0; i < 3; ++i) tap(Key::upArrow);  // gamepad and touch
    tap(Key::enter);
    EXPECT_TRUE(menu->paused);
    const UIMenuOptions& page = optionsPage();
    EXPECT_EQ(page.currentSubWindow, page.controllerSubMenu);
}

TEST_F(PauseMenu, WhoPausesWhileWalkingFindsTheFirstEntry) {
    const UIMenuOptions& page = optionsPage();
    // W also moves the cursor up. Held since before the menu opened, it must not count, or the
    // cursor would have left row 0.
    hands->press(Key::w);
    settle();
    tap(Key::escape);
    settle();
    ASSERT_TRUE(menu->paused);
    EXPECT_EQ(page.index, 0);
    hands->release(Key::w);
    world->steps(2);
    tap(Key::s);
    EXPECT_EQ(page.index, 1);
}

TEST_F(PauseMenu, OpensAgainOnThePageThatWasShown) {
    tap(Key::escape);
    tap(Key::x);  // the key bindings
    // The first Escape shuts the menu and the second opens it again.
    for (int i = 0; i < 2; ++i) {
        tap(Key::escape);
        settle();
    }
    EXPECT_TRUE(menu->paused);
    EXPECT_TRUE(menu->menus[keys]->object().isOnInScene());
    EXPECT_FALSE(menu->menus[options]->object().isOnInScene());
}

TEST_F(PauseMenu, APageHasItsLabelsInTheFirstPicture) {
    // Begins one page before the options, so that X turns to them.
    menu->menuIndex = options - 1;
    tap(Key::escape);
    const UIMenuOptions& page = optionsPage();
    hands->tap(Key::x);
    // Goes on one frame at a time, five at most, and stops at the first one in which the page is
    // on. Labels filled a frame later would still be empty here.
    for (int frame = 0; frame < 5 && !page.object().isOnInScene(); ++frame) world->frames(1);
    ASSERT_TRUE(page.object().isOnInScene());
    for (const auto& entry : page.grid)
        EXPECT_NE(entry->object().getInChildren<Text>()->text, "") << entry->object().name;
}

TEST_F(PauseMenu, StaysOpenForWhoHoldsAShot) {
    hands->press("Shoot");  // the same button as the way back
    world->steps(10);
    // Opens the menu while Shoot is still down. That older press must not be taken for the way
    // back; only a new one after the release may close the menu.
    tap(PadControl::start);
    EXPECT_TRUE(menu->paused);
    hands->release("Shoot");
    world->steps(2);
    tap(PadControl::action2);
    EXPECT_FALSE(menu->paused);
}

TEST_F(PauseMenu, WaitsWhileSomethingElseHasThePlayer) {
    PlayerGlobal& player = *PlayerGlobal::instance;
    // Runs the same check for both kinds of pause through pointers to member functions; one call
    // ends either of them.
    for (const auto pause : {&PlayerGlobal::PauseInput_Cutscene, &PlayerGlobal::PauseInput_Talk}) {
        (player.*pause)(player);
        tap(Key::escape);
        EXPECT_FALSE(menu->paused);
        player.UnPauseInput_Cutscene();
    }
    menu->SetCanPause(false);
    tap(Key::escape);
    EXPECT_FALSE(menu->paused);

    menu->SetCanPause(true);
    tap(Key::escape);
    EXPECT_TRUE(menu->paused);
    menu->SetCanPause(false);  // no trap: an open menu still closes
    tap(Key::escape);
    EXPECT_FALSE(menu->paused);
}

TEST_F(PauseMenu, WhoPressesWhileHeLiesOnTheGroundHasItOnceHeIsUp) {
    PlayerGlobal& player = *PlayerGlobal::instance;
    player.PauseInput(player);
    // Two presses while he is down ask for one opening, not for an opening and a closing.
    for (int i = 0; i < 2; ++i) tap(Key::escape);
    EXPECT_FALSE(menu->paused);
    player.UnPauseInput(player);
    world->steps(2);
    EXPECT_TRUE(menu->paused);
    // Nothing may be left over from the earlier presses to open the menu again, hence the settle()
    // before the check.
    tap(Key::escape);
    settle();
    EXPECT_FALSE(menu->paused);
}

TEST_F(PauseMenu, APressInTheLastMomentOfACutsceneCounts) {
    PlayerGlobal& player = *PlayerGlobal::instance;
    for (const bool isLast : {false, true}) {
        player.PauseInput_Cutscene(player);
        tap(Key::escape);
        EXPECT_FALSE(menu->paused);
        // In the first round about a second lies between the press and the end of the cutscene,
        // and the press is forgotten. In the second the cutscene ends at once, and the press opens
        // the menu.
        if (!isLast) settle();
        player.UnPauseInput_Cutscene(player);
        world->steps(2);
        EXPECT_EQ(menu->paused, isLast);
    }
}

TEST_F(PauseMenu, ADisplayThatWasHiddenStaysHidden) {
    for (const bool wasHidden : {true, false}) {
        // The display is hidden in both rounds while the menu is open, so closing has to bring
        // back the earlier state and not simply show it.
        wasHidden ? UI_Control::HideUI() : UI_Control::ShowUI();
        tap(Key::escape);
        EXPECT_TRUE(UI_Control::IsHidden());
        tap(Key::escape);
        EXPECT_EQ(UI_Control::IsHidden(), wasHidden);
    }
}

TEST_F(PauseMenu, StaysClosedOnTheWayToAnotherLevel) {
    ScreenFade::instance->FadeOutBlack(0.3f);
    GameSceneManager::LoadSceneFadeOut("lvl_HallOfDoors", 1, true);
    while (!scenes::isOpen("lvl_HallOfDoors")) {
        hands->tap(Key::escape);
        world->steps(2);
        // ASSERT leaves the test at the first opening. With EXPECT the loop would go on in a world
        // whose time may stand still and might never reach the new level.
        ASSERT_FALSE(menu->paused);
    }
}

TEST_F(PauseMenu, BackLeadsOutOfAPageAndThenOutOfTheMenu) {
    tap(Key::escape);
    for (int i = 0; i < 3; ++i) tap(Key::upArrow);  // gamepad and touch
    tap(Key::space);
    const UIMenuOptions& page = optionsPage();
    EXPECT_EQ(page.currentSubWindow, page.controllerSubMenu);
    EXPECT_EQ(page.gridController.size(), 2u);  // nothing to arrange without a touch screen
    tap(Key::q);
    EXPECT_EQ(page.currentSubWindow, page.mainOptionsSubMenu);
    EXPECT_TRUE(menu->paused);
    tap(Key::q);
    EXPECT_FALSE(menu->paused);
}

TEST_F(PauseMenu, TheChosenEntryIsStillLitAfterLeavingFromASubPage) {
    tap(Key::escape);
    tap(Key::upArrow);
    tap(Key::upArrow);
    tap(Key::space);
    // Shuts the menu with an entry still open and brings it back; the row at page.index must then
    // have its highlighter on.
    for (int i = 0; i < 2; ++i) {
        tap(Key::escape);
        settle();
    }
    const UIMenuOptions& page = optionsPage();
    EXPECT_TRUE(page.grid[std::size_t(page.index)]->highlighter->isOn());
}

TEST_F(PauseMenu, OnlyTheOptionsHaveLevelsToGoBack) {
    tap(Key::escape);
    menu->menus[options]->object().send("AccessOptions");
    // On the options page this call must leave the menu open, as there may be a sub page to leave
    // first. On the key bindings, further down, the same call shuts it.
    menu->UnPauseIfNotOnOptionsMenu();
    world->steps(1);
    EXPECT_TRUE(menu->paused);
    tap(Key::x);  // the key bindings
    menu->UnPauseIfNotOnOptionsMenu();
    EXPECT_FALSE(menu->paused);
}

TEST_F(PauseMenu, NamesTheControlsOfTheDeviceInHand) {
    tap(Key::escape);
    const auto hints = [&] {
        // The words are looked up and copied at each call, so forKeys keeps the earlier ones.
        return menu->content->child("Panel/Settings/Hints")->getInChildren<Text>()->text;
    };
    const std::string forKeys = hints();
    tap(PadControl::dPadDown);
    EXPECT_NE(hints(), forKeys);
    tap(Key::downArrow);
    EXPECT_EQ(hints(), forKeys);
}

TEST_F(PauseMenu, TheLevelNamesAKeyThatWasChangedHere) {
    SceneObject& ground = createObject("Hint");
    const Text& hint = ground.add<Text>();
    // Added after the Text on the same object, because it is that Text whose words it fills in.
    ground.add<LocTextMesh>([](LocTextMesh& words) { words.locId = "hint_attack"; });
    const Ref<ButtonPrompt> door =
        ButtonPrompt::Make(templates::find("hud/button_prompt"), &ground, "prompt_open");
    menu->menuIndex = keys;
    tap(Key::escape);
    // Copied before the keys change, since both texts are rewritten in place.
    const std::string oldHint = hint.text, oldPrompt = door->textPrompt->text;
    tap(Key::space);  // the keyboard's list
    for (int i = 0; i < 5; ++i) tap(Key::downArrow);
    const auto give = [&](Key key) {
        tap(Key::space);
        tap(key);
    };
    give(Key::f);  // to open doors
    // Back on the first row, right leads to Attack in the second column.
    for (int i = 0; i < 5; ++i) tap(Key::upArrow);
    tap(Key::rightArrow);
    give(Key::k);  // to strike
    tap(Key::escape);
    settle();
    const auto sign = [](const char* key) {
        // Asks the sheet for the picture's number, so the expected text does not depend on the
        // order of the pictures.
        return text::join("<sprite=", ControllerIcons::GetSpriteAsset().numberOf(key), ">");
    };
    EXPECT_EQ(oldPrompt, sign("E") + " Open");
    EXPECT_EQ(door->textPrompt->text, sign("F") + " Open");
    EXPECT_EQ(oldHint, sign("V") + " Strike");
    EXPECT_EQ(hint.text, sign("K") + " Strike");
}

TEST_F(PauseMenu, ABackPressWhileItClosesIsForgotten) {
    tap(Key::escape);
    tap(Key::escape);
    // Comes while the menu is closing. If it were kept, it would shut the menu that the next
    // Escape opens.
    menu->ForceMenuBack();
    tap(Key::escape);
    EXPECT_TRUE(menu->paused);
}

TEST_F(PauseMenu, NothingLeadsBackFromTheWayToTheTitle) {
    // In an open menu Escape would shut it, X would turn the page and the mouse button would click
    // the tab under the pointer. After the yes, none of them may act.
    for (const Binding press :
         {Binding(Key::escape), Binding(Key::x), Binding(MouseButton::left)}) {
        // Each round needs a new level, because the one before has left for the title.
        enterLevel();
        tap(Key::escape);
        optionsPage().ExitSession();
        world->steps(12);
        tap(Key::space);  // yes
        hands->movePointer(Vec2(menu->tabs[keys]->object().position()));
        tap(press);
        settle();
        EXPECT_FALSE(UIMenuPauseController::instance) << "still in the level, behind a black fade";
        // The open menu had hidden the display, so leaving through it has to undo that as well.
        EXPECT_FALSE(UI_Control::IsHidden()) << "the next level has no display";
    }
}

TEST_F(PauseMenu, AYesToTheTitleAsTheMenuClosesLeavesThePlayerInTheLevel) {
    tap(Key::escape);
    menu->menus[options]->object().send("ExitSession");
    world->steps(12);
    // The yes follows only three steps after Escape, when the menu is already on its way out. It
    // must not be taken any more: no fade begins and the level goes on.
    hands->tap(Key::escape);
    world->steps(3);
    hands->tap(Key::space);
    settle();
    EXPECT_FALSE(menu->paused);
    EXPECT_FALSE(UIFader::instance->IsFaded());
}

TEST_F(PauseMenu, TheControlsOnTheScreenGoAndComeBack) {
    GameSceneManager::currentScene = "lvl_HallOfDoors";
    const SceneObject& controls = *SwapControlScheme::instance->touchControlParent;
    touch(controls);  // tells that there is a screen to touch
    touch(*controls.child("Pause"));
    EXPECT_TRUE(menu->paused);
    EXPECT_FALSE(controls.isOn());
    // The controls on the screen are off while the menu is open, so the way back by touch is an
    // area in the menu's own content.
    touch(*menu->content->child("Back"));
    EXPECT_FALSE(menu->paused);
    EXPECT_TRUE(controls.isOn());
}

TEST_F(PauseMenu, AQuestionGoesWithItsPage) {
    menu->menuIndex = keys;
    tap(Key::escape);
    settle();
    tap(Key::enter);  // the keyboard's list
    settle();
    tap(Key::upArrow);
    tap(Key::enter);  // back to the defaults?
    settle();
    const auto& page = dynamic_cast<UIMenuKeyBindings&>(*menu->menus[keys]);
    const SceneObject& question = page.keyboardSubMenu->resetPrompt->object();
    ASSERT_TRUE(question.isOnInScene());
    // X turns to another page, and the question must leave the screen with the list it asks about.
    tap(Key::x);
    EXPECT_FALSE(question.isOnInScene());
}

TEST_F(PauseMenu, AQuestionThatClosesWithTheMenuDoesNotComeBackWithIt) {
    tap(Key::escape);
    settle();
    for (int i = 0; i < 2; ++i) tap(Key::upArrow);  // back to the title?
    tap(Key::enter);
    settle();
    const SceneObject& question = optionsPage().promptExitToMenu->object();
    ASSERT_TRUE(question.isOnInScene());
    // Space falls on the question two steps after the menu began to close. The question must be
    // gone when the menu is next opened.
    hands->tap(Key::escape);
    world->steps(2);
    hands->tap(Key::space);
    settle();
    tap(Key::escape);
    settle();
    ASSERT_TRUE(menu->paused);
    EXPECT_FALSE(question.isOnInScene());
}
