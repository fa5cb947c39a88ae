#include "game/ui/title/setup_scene.h"

#include "engine/app/application.h"
#include "game/core/build_info.h"
#include "game/core/dialogue_manager.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/halvane_plugin_manager.h"
#include "game/platform/halvane_save_game.h"
#include "game/platform/platform_manager.h"
#include "game/platform/sdk/halvane_sdk.h"
#include "game/platform/setup_logo_display.h"

using Halvane::HalvaneSdk;

COMPONENT(SetupScene, Component, FIELDS(halvaneLogoDisplay, logoDisplay))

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

    co_await until([] { return HalvaneSdk::IsInitialized(); });
    PlatformManager::Instance();
    HalvanePluginManager::Init();
    co_await nextFrame();

    co_await until([] { return HalvanePluginManager::InitializedAndReady(); });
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
    co_await until([] { return HalvaneSaveGame::IsInitialized; });
    logInfo("[BRQX] Save setup complete. Loading title screen.");
    const SceneTask next = scenes::load(nextScene, LoadMode::single);
    // All this goes as soon as the next scene is there.
    co_await until([&] { return next.hasFailed(); });
    Application::quit(1);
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
