#pragma once
#include "engine/audio/sound_name.h"
#include "game/world/signals/base_lock.h"

class CameraFocusObject;
class EnemyWave;

/// A battle in an arena: once its keys are unlocked, the waves below it come one after the other.
/// The key on its own object remembers the victory, which has a moment of slow motion.
class EnemyWaveController : public BaseLock {
public:
    Ref<SceneObject> spawnTemplate;           // the sign where an enemy is about to appear
    float startDelayTime = 0;                 // seconds until the first wave
    bool repeatBattle = false;                // also when it was won in an earlier visit
    bool dissolveCorpses = false;             // the dead vanish while it runs
    Ref<SceneObject> initialRespawnLocation;  // a fall leads back here
    SoundName waveBattleTriggerSoundId = "WaveBattleTrigger";
    SoundName lastKillSoundId = "WaveBattleLastKill";

    // The end
    Curve timeSlowdown;         // how fast the game runs, from 0 to 1
    Curve zoomCurve;            // from the narrow view, 0, back to the usual one, 1
    float endZoomPower = 0.3f;  // narrows the view by this share

    int currentIndex = 0;  // of the wave that runs

    bool IsBattleComplete() const;

    void doLoadCheck() override;
    void doUnlock() override;
    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void init();
    void completeBattle();
    void showEnd();

    std::vector<Ref<EnemyWave>> waveList;
    Ref<BaseKey> completeKey;
    Ref<CameraFocusObject> camFocus;
    float camStr = 0;    // of the focus, as the scene has it
    float camTween = 0;  // how much of that it has now
    bool didInit = false;
    bool spawn = false;    // it runs
    bool won = false;      // in this visit
    float delayTimer = 0;  // seconds since its start
    float endTimer = 0;    // of the slow motion, 0 to 1
};
