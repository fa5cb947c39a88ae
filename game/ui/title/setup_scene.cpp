#include "game/ui/title/setup_scene.h"

#include "engine/app/application.h"
#include "engine/ui/canvas.h"
#include "game/core/build_info.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/devtools/game_console.h"
#include "game/platform/halvane_plugin_manager.h"
#include "game/platform/halvane_save_game.h"
#include "game/platform/platform_manager.h"
#include "game/platform/sdk/halvane_sdk.h"

using Halvane::HalvaneSdk;

COMPONENT(SetupLogoDisplay, Component, FIELDS(logos, fadeTime, maxAddScale, alphaCurve, fadeColor))
COMPONENT(SetupScene, Component, FIELDS(halvaneLogoDisplay, logoDisplay))

// --- Logos

void SetupLogoDisplay::Play() {
    if (std::exchange(started, true)) return;
    fadeColor.a = 0;
    for (const Ref<CanvasElement>& logo : logos) logo->colour = Colour::clear;
    if (logos.empty())
        finished = true;
    else
        logos.front()->object().setOn(true);
}

void SetupLogoDisplay::onFrame() {
    constexpr float longestFrame = 0.1f;
    constexpr int mostHitches = 10;
    if (!started || finished) return;
    // A hitch takes nothing from a logo; a machine that is always slow gets past it all the same.
    hitches = Clock::frameTime() > longestFrame ? hitches + 1 : 0;
    if (hitches > 0 && hitches <= mostHitches) return;

    CanvasElement& logo = *logos[std::size_t(index)];
    timer += Clock::frameTime() / fadeTime;
    fadeColor.a = alphaCurve(timer);
    logo.colour = fadeColor;
    logo.object().setLocalScale(Vec3(1 + maxAddScale * timer));
    if (timer >= 1) showNext();
}

void SetupLogoDisplay::showNext() {
    timer = 0;
    logos[std::size_t(index)]->object().setOn(false);
    ++index;
    if (index < int(logos.size())) return logos[std::size_t(index)]->object().setOn(true);
    finished = true;
    object().setOn(false);
}

// --- Start-up

void SetupScene::onCreate() {
    logInfo("[BRQX] Veilgate Mobile - Version: ", BuildInfo::version(), " (", BuildInfo::number(),
            ")");
}

void SetupScene::onStart() {
    if (withTools && !GameConsole::instance) spawn(templates::find("tools/tools"));
    startRoutine(startUp());
}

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
