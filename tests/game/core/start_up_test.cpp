/*
 * Runs the program from its setup scene through logos, sign-in and the reading of saves to the
 * title or a level. begin() opens the scene, ScriptedService::report() changes who is signed in,
 * and goOn() steps until the title is open or the start-up is stuck on something. What the
 * scripted service holds, and how fast it answers, decides what happens in between. The last two
 * tests look at the conflict menu and the platform object without that sequence.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/render/screen.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "game/core/build_info.h"
#include "game/platform/cloud_save_conflict_resolution_menu.h"
#include "game/platform/platform_manager.h"
#include "game/platform/setup_logo_display.h"
#include "game/ui/title/setup_scene.h"
#include "game/ui/title/title_screen.h"
#include "tests/game/platform/scripted_service.h"

namespace {

/// From the first scene on, as the program does it.
class StartUp : public testing::Test, protected ServiceWorld {
protected:
    StartUp() {
        screen::setResolution(1920, 1080, false);
        world->add<Interface>();
    }
    // The two steps let the objects of the scene begin, so the first logo is already showing when
    // a test looks.
    void begin() {
        world->open("_Setup_scene");
        world->steps(2);
    }
    /// Up to the title, or for as long as somebody waits.
    void goOn() {
        // The limit ends the loop when the title can't come, for instance while nobody is signed
        // in or a conflict is open. Tests call this on purpose in such a state and then check what
        // is being waited for.
        for (int i = 0; i < 1000 && !scenes::isOpen("TitleScreen"); ++i) world->steps(1);
        world->steps(20);
    }
    // Needs an object of that name in the world, as the result of the search is dereferenced
    // unchecked.
    SetupLogoDisplay& logos(const char* name) {
        return *world->find(name)->get<SetupLogoDisplay>();
    }
    // The setup scene is opened again when the player changes. A second copy of any of these would
    // mean that something which outlived the change was made twice.
    void expectOneOfEach() {
        EXPECT_EQ(world->all<Halvane::SdkProvider>().size(), 1u);
        EXPECT_EQ(world->all<CloudSaveConflictResolutionMenu>().size(), 1u);
        EXPECT_EQ(world->all<PlatformManager>().size(), 1u);
        EXPECT_EQ(world->all<HalvaneCoroutineContainer>().size(), 1u);
        EXPECT_EQ(world->findAll("HalvaneGameObject").size(), 1u);
        EXPECT_EQ(world->findAll("Singletons").size(), 1u);
    }
};

}  // namespace

TEST_F(StartUp, ShowsTheLogosOnceAndWaitsForAPlayer) {
    begin();
    const Ref<SetupLogoDisplay> first = &logos("HalvaneLogo"), second = &logos("Logos");
    EXPECT_TRUE(first->logos.at(0)->object().isOn());
    EXPECT_FALSE(second->started);

    const float shown = first->timer;
    world->frame(0.2);
    EXPECT_EQ(first->timer, shown) << "a slow frame takes nothing from a logo";
    world->steps(10);
    const float after = first->timer;
    EXPECT_NE(after, shown);
    first->Play();
    EXPECT_EQ(first->timer, after) << "it plays already";

    goOn();
    EXPECT_TRUE(first->IsFinished());
    EXPECT_FALSE(first->object().isOn());
    EXPECT_FALSE(second->started) << "nobody has signed in";
    EXPECT_EQ(service->asked, std::vector<std::string>());

    // The first name is the player signed in now, the second the one before; an empty name is
    // nobody. Some calls add a language.
    ScriptedService::report("anna", "");
    world->steps(3);
    EXPECT_TRUE(second->started);
    goOn();
    EXPECT_TRUE(scenes::isOpen("TitleScreen"));
    EXPECT_FALSE(scenes::isOpen("_Setup_scene"));
    expectOneOfEach();
    EXPECT_EQ(world->log.errors(), std::vector<std::string>{});
}

TEST_F(StartUp, LeadsStraightToALevelThatSomebodyTries) {
    SetupScene::nextScene = "lvl_HallOfDoors";
    begin();
    ScriptedService::report("anna", "");
    world->steps(60);
    // Static, so it is set back before the checks and later tests start at the title again.
    SetupScene::nextScene = SetupScene::titleScreen;
    EXPECT_TRUE(scenes::isOpen("lvl_HallOfDoors"));
    EXPECT_TRUE(scenes::isOpen("_PLAYER"));
    EXPECT_EQ(world->log.errors(), std::vector<std::string>{});
}

TEST_F(StartUp, ASlowMachineGetsPastTheLogos) {
    begin();
    // In the first test a frame of this length took nothing from the logo's timer. A machine that
    // has only such frames must still get past it, so they can't all be left uncounted.
    world->frames(100, 0.2);
    EXPECT_TRUE(logos("HalvaneLogo").IsFinished());
}

TEST_F(StartUp, AnotherPlayerStartsTheWholeGameAnewWithoutLogos) {
    service->slots["SLOT1"] = storedSample("save-ordinary.bin");
    begin();
    ScriptedService::report("anna", "");
    goOn();
    ASSERT_TRUE(scenes::isOpen("_GAMEMANAGER"));
    // A loaded save and a stopped clock are what the change of player meets in the middle of a
    // game. The clock has to run again by the time the title is back.
    GameSave::currentSave = std::make_shared<GameSave>("slot1");
    Clock::setTimeScale(0);  // in a pause

    // The next player has nothing stored, so a SLOT1 that still exists would be the former
    // player's.
    service->slots.clear();
    ScriptedService::report("ben", "anna");
    world->steps(1);
    EXPECT_TRUE(GameSceneManager::IsChangingProfile);
    EXPECT_FALSE(PlatformSaveGame::Exists("SLOT1"));
    // Leaves only messages of the restart for the checks below.
    world->log.forget();
    world->steps(5);
    ASSERT_TRUE(scenes::isOpen("_Setup_scene"));
    goOn();
    EXPECT_TRUE(world->log.has("Skipping Halvane logo parade due to changing Halvane profile."));
    EXPECT_TRUE(world->log.has("Skipping usual logo parade due to changing Halvane profile."));
    EXPECT_TRUE(scenes::isOpen("TitleScreen"));
    EXPECT_FALSE(GameSceneManager::IsChangingProfile);
    EXPECT_EQ(Clock::timeScale(), 1);
    expectOneOfEach();
    EXPECT_EQ(world->log.errors(), std::vector<std::string>{});

    // Signing out without a successor must lead back to the setup scene and stay there.
    ScriptedService::report("", "ben");
    world->steps(50);
    EXPECT_TRUE(scenes::isOpen("_Setup_scene")) << "until somebody signs in";
    ScriptedService::report("anna", "");
    goOn();
    EXPECT_TRUE(scenes::isOpen("TitleScreen"));
    expectOneOfEach();
}

TEST_F(StartUp, AConflictIsAskedOnceTheLogosAreOver) {
    service->slots["SLOT1"] = {1};
    service->otherDevice["SLOT1"] = {2};
    begin();
    ScriptedService::report("anna", "", "de");
    // Uses up its whole limit, as the title may not open before the question is answered.
    goOn();
    const auto& menu = CloudSaveConflictResolutionMenu::instance;
    ASSERT_TRUE(menu->canvas->isOn());
    EXPECT_EQ(menu->saveHeaderText->text, "Zwei verschiedene Spielstände");
    EXPECT_FALSE(scenes::isOpen("TitleScreen"));
    menu->SelectRemote();
    goOn();
    EXPECT_TRUE(scenes::isOpen("TitleScreen"));
    EXPECT_EQ(PlatformSaveGame::ReadAllBytes("SLOT1"), Bytes{2});
}

TEST_F(StartUp, ADarkScreenSaysWhatItWaitsFor) {
    service->isSlow = true;
    begin();
    const auto* setUp = world->first<SetupScene>();
    // Kept as Refs because the setup scene closes before the test ends.
    const Ref<SceneObject> forService = setUp->awaitsService, forSaves = setUp->awaitsSaves;
    goOn();
    EXPECT_TRUE(forService->isOn());
    ScriptedService::report("anna", "");
    world->steps(5);
    EXPECT_FALSE(forService->isOn());
    goOn();
    EXPECT_TRUE(forSaves->isOn());
    // One answer for each of the three slots. The steps in between are needed because the next
    // read is sent only after the one before it has been answered.
    for (int i = 0; i < 3; ++i) {
        service->answer();
        world->steps(5);
    }
    goOn();
    EXPECT_TRUE(scenes::isOpen("TitleScreen"));
}

TEST_F(StartUp, TheKeysThatAnswerAConflictDoNothingElse) {
    world->add<Input>();
    ScriptedInput hands;
    begin();
    ScriptedService::report("anna", "");
    goOn();
    world->steps(60);
    ASSERT_TRUE(TitleScreen::instance->HasControl());
    const auto& menu = CloudSaveConflictResolutionMenu::instance;
    service->otherDevice["SLOT1"] = {2};
    // The service already holds a different copy, so this save opens the menu on top of a title
    // screen that is in control.
    PlatformSaveGame::Save({1}, "SLOT1");
    world->steps(5);
    ASSERT_TRUE(menu->canvas->isOn());
    hands.tap(Key::leftArrow);
    world->frames(10);
    // Held down while the menu closes, and released only afterwards. If the title screen took the
    // same press as its own, it would no longer have control at the end.
    hands.press(Key::space);
    world->frames(10);
    EXPECT_FALSE(menu->canvas->isOn());
    hands.release(Key::space);
    world->steps(60);
    EXPECT_TRUE(TitleScreen::instance->HasControl());
}

TEST_F(StartUp, TheMenuWaitsForALogoThatIsPlaying) {
    SetupLogoDisplay& logo = world->make<SetupLogoDisplay>("Logos");
    logo.logos = {&createObject("Logo", &logo.object()).add<Text>()};
    SceneObject& object = *spawn(templates::find("save_conflict_menu"));
    auto& menu = *object.get<CloudSaveConflictResolutionMenu>();
    menu.logoDisplay = &logo;
    // Asked for before the logo starts, so the menu must remember the request and still be hidden
    // after 150 steps. It has to appear by itself within the next 60, without a second call.
    menu.ShowMenu();
    logo.Play();
    world->steps(150);
    EXPECT_FALSE(menu.canvas->isOn());
    world->steps(60);
    EXPECT_TRUE(menu.canvas->isOn());
}

TEST_F(StartUp, ThePlatformIsMadeOnce) {
    PlatformManager& platform = PlatformManager::Instance();
    EXPECT_EQ(&PlatformManager::Instance(), &platform);
    EXPECT_FALSE(platform.InitializedAndReady());
    // The platform counts as ready only once it has an interface to work with; the stub is enough
    // for that.
    platform.m_platformInterface = std::make_unique<StubPlatformInterface>();
    EXPECT_TRUE(platform.InitializedAndReady());
    world->steps(2);

    SceneObject& label = createObject("Label");
    const Text& text = label.add<Text>();
    label.add<BuildTracker>();
    world->steps(1);
    EXPECT_EQ(text.text, "v" + BuildInfo::version());
}
