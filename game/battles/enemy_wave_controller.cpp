/*
 * Runs a list of waves strictly one after another and then stages the victory. Unlocking turns on
 * spawn; from then on onStep waits out the start delay, starts the wave at currentIndex and moves
 * on when that wave is finished. After the last one completeBattle swaps spawn for won. onFrame
 * follows the same two flags: it raises the camera focus during the fight, then lowers it beside
 * the slow motion. init has to run before completeKey or waveList is used, so onStart and doUnlock
 * both begin with it.
 */
#include "game/battles/enemy_wave_controller.h"

#include "game/actors/corpses/ragdoll_control.h"
#include "game/actors/player_global.h"
#include "game/battles/enemy_wave.h"
#include "game/core/game_time.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(EnemyWaveController, BaseLock,
          FIELDS(spawnTemplate, startDelayTime, repeatBattle, dissolveCorpses,
                 initialRespawnLocation, waveBattleTriggerSoundId, lastKillSoundId, timeSlowdown,
                 zoomCurve, endZoomPower, currentIndex))

namespace {

constexpr float endTime = 2;  // seconds, also for the camera to come and to leave

}  // namespace

void EnemyWaveController::onCreate() {
    camFocus = object().get<CameraFocusObject>();
    // The scene's strength is kept aside and the focus has no pull until the fight, when camTween
    // brings it back by degrees.
    if (camFocus) camStr = std::exchange(camFocus->strength, 0.0f);
}

void EnemyWaveController::onStart() { init(); }

void EnemyWaveController::init() {
    // Start and unlock may come in either order; a second pass would list every wave twice.
    if (std::exchange(didInit, true)) return;
    for (EnemyWave* wave : object().getAllInChildren<EnemyWave>()) waveList.push_back(wave);
    need(*this, completeKey);
    if (!repeatBattle && completeKey->IsUnlocked(true)) object().setOn(false);
    logInfo("BATTLETEST: Initialise EnemyWaveController: ", object().name,
            " repeatBattle: ", repeatBattle, " completeKey",
            text::join(": ", completeKey->IsUnlocked()));
    if (waveList.empty()) logError(object().path(), " has no waves");
}

// --- The start

/// Instead of BaseLock's: with keys that are unlocked already the battle begins at once.
void EnemyWaveController::doLoadCheck() {
    logInfo("BATTLETEST: load check");
    if (shouldUnlock()) Unlock(false);
    forceOpen();
    doneLoadCheck = true;
}

void EnemyWaveController::doUnlock() {
    init();
    logInfo("BATTLETEST: doUnlock - spawn: ", spawn);
    // Only the unlock that turns spawn on moves the safe position; one during the fight leaves it
    // where it is.
    if (!std::exchange(spawn, true) && initialRespawnLocation && PlayerGlobal::instance)
        PlayerGlobal::instance->SetSafePos(initialRespawnLocation->position());
    if (!waveBattleTriggerSoundId.empty()) SoundEngine::Event(waveBattleTriggerSoundId);
    // The flag is static, shared by all ragdolls. It is not raised for a battle that is already
    // won, since completeBattle will not come again to lower it.
    if (dissolveCorpses && !won && !IsBattleComplete()) RagdollControl::dissolveCorpses = true;
}

// --- Its course

void EnemyWaveController::onStep() {
    // The cast also stops a negative index: it becomes a huge number, beyond the end of the list.
    if (!spawn || std::size_t(currentIndex) >= waveList.size()) return;
    if (delayTimer < startDelayTime) {
        delayTimer += Clock::stepTime;
        return;
    }
    const Ref<EnemyWave>& wave = waveList[std::size_t(currentIndex)];
    if (wave && !wave->HasStartedSpawning()) wave->SpawnWave(spawnTemplate);
    // A wave whose object is gone counts as finished, so it cannot block the battle.
    if (wave && !wave->HasFinished()) return;
    // With three waves the last one raises the index from 2 to 3, which equals the size and ends
    // the battle.
    if (std::size_t(++currentIndex) == waveList.size()) completeBattle();
}

bool EnemyWaveController::IsBattleComplete() const { return completeKey->IsUnlocked(); }

void EnemyWaveController::completeBattle() {
    logInfo("BATTLETEST: Complete");
    spawn = false;
    won = true;
    SoundEngine::Event(lastKillSoundId, &object());
    // In a repeated battle the key may be unlocked from an earlier victory.
    if (completeKey->IsLocked()) completeKey->Unlock();
    if (FovZoom::instance) FovZoom::instance->Zoom(endZoomPower, endTime, zoomCurve);
    if (dissolveCorpses) RagdollControl::dissolveCorpses = false;
}

void EnemyWaveController::onFrame() {
    BaseLock::onFrame();
    if (won) return showEnd();
    if (!spawn || !camFocus) return;
    camTween = std::min(1.0f, camTween + Clock::frameTime() / endTime);
    camFocus->strength = camTween * camStr;
}

/// In real time. A pause stops the game all the same, and another scene lets go of it.
void EnemyWaveController::showEnd() {
    // Scaled time would let the slow motion stretch its own length.
    const float passed = Clock::unscaledFrameTime() / endTime;
    if (endTimer < 1) {
        endTimer += passed;
        // The last call passes 1 instead of the curve's end, so the slowdown ends at full speed
        // whatever the curve says there.
        GameTime::Slow(*this, endTimer < 1 ? timeSlowdown(endTimer) : 1);
        ScreenShake::StopShake();
    }
    if (camTween <= 0 || !camFocus) return;
    // It sinks from wherever it had got to: a fight won at 0.5 lets go of the camera after one
    // second, not two.
    camTween = std::max(0.0f, camTween - passed);
    camFocus->strength = camTween * camStr;
}

void EnemyWaveController::onDestroy() {
    logInfo("BATTLETEST:Destroy: ", object().name);
    // When the scene is left in mid-fight completeBattle never runs, and the static flag would
    // outlive this battle.
    if (dissolveCorpses) RagdollControl::dissolveCorpses = false;
}
