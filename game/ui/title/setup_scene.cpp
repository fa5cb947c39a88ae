#include "game/ui/title/setup_scene.h"

#include "engine/app/application.h"
#include "game/core/build_info.h"
#include "game/core/dialogue_manager.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/cloud_save_conflict_resolution_menu.h"
#include "game/platform/halvane_plugin_manager.h"
#include "game/platform/halvane_save_game.h"
#include "game/platform/platform_manager.h"
#include "game/platform/sdk/halvane_sdk.h"
#include "game/platform/setup_logo_display.h"

using Halvane::HalvaneSdk;

COMPONENT(SetupScene, Component,
          FIELDS(halvaneLogoDisplay, logoDisplay, awaitsService, awaitsSaves))

void SetupScene::onCreate() {
    logInfo("[BRQX] Veilgate Mobile - Version: ", BuildInfo::version(), " (", BuildInfo::number(),
            ")");
}

void SetupScene::onStart() { startRoutine(startUp()); }

Routine SetupScene::startUp() {
    // What is left of a run before this one.
    for (SceneObject* old : world().findAll("Singletons")) old->destroy();

    co_await showLogos(
        halvaneLogoDisplay,
        "[BRQX] [Halvane] Skipping Halvane logo parade due to changing Halvane profile.");

    co_await wait([] { return HalvaneSdk::IsInitialized(); }, awaitsService);
    PlatformManager::Instance();
    HalvanePluginManager::Init();
    co_await nextFrame();

    co_await wait(HalvanePluginManager::InitializedAndReady, awaitsService);
    logInfo("[BRQX] [Halvane] Plugin manager init completed.");
    // The settings are still to come, and a choice between two copies may stand before them.
    DialogueManager::SetLanguage(HalvanePluginManager::profileLanguage);
    try {
        HalvaneSdk::ShowHalvaneAccessButton();
    } catch (const std::exception& failure) {
        logError("The game starts without the service's button: ", failure.what());
    }

    co_await showLogos(
        logoDisplay,
        "[BRQX] [Halvane] Skipping usual logo parade due to changing Halvane profile.");

    HalvaneSaveGame::Init();
    co_await wait([] { return HalvaneSaveGame::IsInitialized; }, awaitsSaves);
    logInfo("[BRQX] Save setup complete. Loading title screen.");
    const SceneTask next = scenes::load(nextScene, LoadMode::single);
    // All this goes as soon as the next scene is there.
    co_await until([&] { return next.hasFailed(); });
    Application::quit(1);
}

/// The service may take its time, or never answer.
Routine SetupScene::wait(bool (*isOver)(), Ref<SceneObject> words) {
    constexpr float patience = 4;
    for (float waited = 0; !isOver(); waited += Clock::unscaledFrameTime()) {
        const bool isAsked = CloudSaveConflictResolutionMenu::IsOpen();  // then the player answers
        if (isAsked) waited = 0;
        if (words) words->setOn(waited > patience);
        co_await nextFrame();
    }
    if (words) words->setOn(false);
}

Routine SetupScene::showLogos(Ref<SetupLogoDisplay> display, std::string whenSkipped) {
    if (GameSceneManager::IsChangingProfile) {
        logInfo(whenSkipped);
        co_return;
    }
    if (!display || nextScene != titleScreen) co_return;
    display->Play();
    co_await until([&] { return !display || display->IsFinished(); });
}
