#pragma once
#include "engine/engine.h"

class BigSplasher;
class CameraFocusObject;
class ParticleSystem;
struct MusicMoment;

/// Brings the fat frog out of the water: it boils, the picture shakes harder and harder, and on a
/// cue of the music he bursts out. Stands where he does.
class FatSpawner : public Component {
public:
    // --- Set by the scene
    Ref<SceneObject> fatFrog;               // off until then
    Ref<SceneObject> cameraTrackTransform;  // rises with him
    Ref<SceneObject> armor;                 // what is left of the king, drifts up with the bubbles
    Ref<ParticleSystem> particles;          // bubbles
    Ref<ParticleSystem> ripples;            // as long as it boils
    Ref<BigSplasher> bigSplash;             // from the beginning until he comes; may be none
    Ref<ParticleSystem> burst;              // as he comes out
    float delay = 3;                        // seconds before it boils
    float spawnTime = 4;                    // seconds until it boils over

    /// The music has come to the place where he may jump.
    void MusicTriggerFrogSpawn();
    bool DidSendSignal() const { return sentSignal; }

    void onStart() override;
    void onFrame() override;

private:
    void startBubbles();
    void buildUp();
    void callMusic();
    void comeOut();
    void stop();
    void follow();
    void waitForMusic();
    bool isOut() const;

    Ref<CameraFocusObject> camFocus;
    float timer = 0;        // of the build-up, 0 to 1
    float backupTimer = 0;  // seconds until he comes without the music
    bool canSpawnFrog = false, spawnFrog = false, stopped = false, sentSignal = false;
};

/// The music of the fight. Once it is told to, the next cue of the music lets the fat frog jump.
class FrogMusic : public Component {
public:
    Ref<FatSpawner> fatSpawn;

    void PlayFromFrog();
    void StartMusicFromCutscene();
    void SetPhase1();
    void MusicCallback(std::string_view cue);

private:
    void start(std::string_view phase);

    bool initialisedSound = false;
    bool musicCalled = false;
};
