/*
 * Runs the arena from its first wave to the way out, and a separate ending. WaveSpawner creates
 * waves by a timer and disables itself when all are finished; being disabled is what IsWon
 * reports, and AvariceRoom asks for it in its frames to open. The room loads its scene only after
 * its white fade is over, while AvariceEnding asks for the next scene first and brightens a light
 * meanwhile.
 */
#include "game/bosses/avarice/avarice_arena.h"

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "game/actors/player_global.h"
#include "game/battles/enemy_wave.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/core/spawn_part.h"
#include "game/places/game_scene_manager.h"
#include "game/ui/pause/ui_menu_pause_controller.h"

COMPONENT(WaveSpawner, Component, FIELDS(waves, spawnTemplate, timeBetweenWaves) CALLS(StartWaves))
COMPONENT(AvariceRoom, Component, FIELDS(fromScene) CALLS(FadeOut))
COMPONENT(AvariceEnding, BaseLock,
          FIELDS(nextScene, theLight, fadeTime, maxIntensity, curve, forceSpawnedAtDoor) CALLS(End))

namespace {

void fadeToWhite(float seconds) {
    // Without a fade AvariceRoom still gets away: it then takes the fading for finished and loads
    // in its next frame.
    if (!ScreenFade::instance) return;
    ScreenFade::instance->SetColor(Colour::white, false);
    ScreenFade::instance->FadeOut(seconds, true);
}

}  // namespace

// --- WaveSpawner

void WaveSpawner::onFrame() {
    constexpr float afterVictory = 0.5f;  // seconds until the next wave
    const bool beaten = allFinished();
    logTrace("Dead?: ", beaten ? "True" : "False", " timer: ", timer, " index: ", waveIndex);
    if (timer > 0) {
        timer -= Clock::frameTime();
        // With 12 seconds left and everyone beaten the timer drops to 0.5. The check of waveIndex
        // keeps the first wave's own delay, because an empty list counts as beaten, too.
        if (timer <= 0)
            startNextWave();
        else if (timer > afterVictory && waveIndex > 0 && beaten)
            timer = afterVictory;
    }
    // Asked anew, since a wave may just have been added. With a single template, beaten is still
    // true from the empty list while waveIndex is already 1.
    if (waveIndex == waves.size() && allFinished()) endWaves();
}

bool WaveSpawner::allFinished() const {
    return std::all_of(spawnedWaves.begin(), spawnedWaves.end(), [](const Ref<EnemyWave>& wave) {
        return !wave || !wave->isEnabled() || wave->HasFinished();
    });
}

void WaveSpawner::startNextWave() {
    if (waveIndex == 0) SoundEngine::Event("AvariceStart", &object());
    // After the last wave the timer runs out once more. Leaving before it is refilled keeps it at
    // or below 0, so this is not called again.
    if (waveIndex >= waves.size()) return;
    // Added, not set, so that an overshoot carries over: -0.01 and 20 make 19.99.
    timer += timeBetweenWaves;
    auto* wave = spawnPart<EnemyWave>(waves[waveIndex++], object().position(), noTurn, &object());
    if (!wave) return;
    spawnedWaves.push_back(wave);
    wave->SpawnWave(spawnTemplate);
}

void WaveSpawner::endWaves() {
    logInfo("END WAVES");
    setEnabled(false);
    SoundEngine::Event("AvariceEnd", &object());
}

// --- AvariceRoom

void AvariceRoom::onStart() { need(*this, anim); }

void AvariceRoom::onFrame() {
    if (!waves) {
        // Looked for in every frame until it is found, then asked from the next frame on.
        waves = object().getInChildren<WaveSpawner>();
    } else if (waves->IsWon() && !std::exchange(transitionBack, true)) {
        anim->setTrigger("open");
    }
    if (!fadingOut || (ScreenFade::instance && ScreenFade::instance->IsFading())) return;
    logInfo("Go to previous scene");
    // Cleared so that the scene is requested only once.
    fadingOut = false;
    GameSceneManager::LoadScene({.scene = fromScene, .spawnId = "AVARICE1"});
}

void AvariceRoom::FadeOut() {
    fadingOut = true;
    fadeToWhite(1);
}

// --- AvariceEnding

void AvariceEnding::End() {
    constexpr float fadeBackIn = 1;
    PlayerGlobal* player = PlayerGlobal::instance.get();
    // A dead player does not set ended, so a later call can still succeed.
    if (ended || !player || !player->IsAlive()) return;
    ended = true;
    player->SetGodMode(true);
    GameSceneManager::LoadSceneFadeOut(
        {.scene = nextScene, .fadeIn = fadeBackIn, .skipSavedDoor = forceSpawnedAtDoor});
    fadeToWhite(fadeTime);
    if (UIMenuPauseController::instance) UIMenuPauseController::instance->canPause = false;
    if (auto* done = object().get<BaseKey>()) done->Unlock();
    SoundEngine::Event("AvariceLastKill");
}

void AvariceEnding::onFrame() {
    constexpr float dimmest = 0.8f;
    BaseLock::onFrame();
    if (!ended) return;
    timer += Clock::frameTime() / fadeTime;
    // Halfway up the curve with a maxIntensity of 2 the light has 1.4. At 0.8 it does not change
    // at all.
    if (theLight) theLight->intensity = blend(dimmest, maxIntensity, curve(timer));
}

void AvariceEnding::onDestroy() {
    // The pause controller is a shared instance, so the ban must not outlast this scene.
    if (UIMenuPauseController::instance) UIMenuPauseController::instance->canPause = true;
}
