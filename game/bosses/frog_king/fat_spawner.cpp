/*
 * Stages the boss's entrance and ties it to the music. `FatSpawner` waits out its delay, starts
 * the bubbles and builds up; halfway it signals the music and starts a backup timer. `FrogMusic`
 * listens for cues and passes the right one on to `MusicTriggerFrogSpawn`, which the backup timer
 * calls as well if no cue comes. Whichever is first turns the frog on, and once he has risen far
 * enough the spawner goes over to following him.
 */
#include "game/bosses/frog_king/fat_spawner.h"

#include "engine/audio/audio.h"
#include "engine/render/particle_system.h"
#include "game/core/sound_engine.h"
#include "game/effects/water/water_motion.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(FatSpawner, Component,
          FIELDS(fatFrog, cameraTrackTransform, armor, particles, ripples, bigSplash, burst, delay,
                 spawnTime) CALLS(MusicTriggerFrogSpawn))
COMPONENT(FrogMusic, Component,
          FIELDS(fatSpawn) CALLS(PlayFromFrog, StartMusicFromCutscene, SetPhase1))

// --- FatSpawner

void FatSpawner::onStart() {
    need(*this, fatFrog);
    camFocus = object().get<CameraFocusObject>();
    if (ripples) ripples->stop();
    if (bigSplash) bigSplash->Play();
}

void FatSpawner::onFrame() {
    if (delay > 0) {
        if (countDown(delay, Clock::frameTime())) startBubbles();
        return;
    }
    // A full timer is not enough: the build-up goes on at its strongest until the frog is out and
    // `stop` has run.
    timer < 1 || !stopped ? buildUp() : follow();
    waitForMusic();
}

void FatSpawner::startBubbles() {
    if (particles) particles->play();
    if (ripples) ripples->play();
    if (armor) armor->setOn(true);
    canSpawnFrog = true;
    SoundEngine::Event("FrogKingMegaBubbles", &object());
}

void FatSpawner::buildUp() {
    constexpr float fewest = 30, more = 70, pull = 0.8f, strongest = 5;
    timer += Clock::frameTime() / spawnTime;
    // With a `spawnTime` of 4 the signal goes out after 2 seconds of boiling. The backup timer
    // then adds 5, so he comes after about 7 at the latest.
    if (timer >= 0.5f && !sentSignal) callMusic();
    timer = std::min(timer, 1.0f);
    // The rate climbs from 30 to 100, and the shaking below from 2.5 to 5.
    if (particles) particles->rate = timer * more + fewest;
    const float shake = (timer * 0.5f + 0.5f) * strongest;
    ScreenShake::Shake(shake, 10, shake);
    if (camFocus && !spawnFrog) camFocus->strength = timer * pull;
    if (!stopped && isOut()) stop();
    if (spawnFrog) comeOut();
}

void FatSpawner::callMusic() {
    constexpr float longestWait = 5;
    backupTimer = longestWait;
    sentSignal = true;
    logInfo("FROG MUSIC - sent signal, backuptimer started");
    SoundEngine::SetState("SwampKingPhase", "ReadyToJump");
}

void FatSpawner::waitForMusic() {
    // A `backupTimer` of 0 means that no signal has been sent yet or that the time is up.
    if (spawnFrog || backupTimer <= 0) return;
    logTrace("FROG MUSIC backuptimer: ", backupTimer);
    if (!countDown(backupTimer, Clock::frameTime())) return;
    logInfo("FROG MUSIC backuptimer spawned frog");
    MusicTriggerFrogSpawn();
}

void FatSpawner::MusicTriggerFrogSpawn() {
    // Works once, and only after `startBubbles`; an earlier call is dropped, and the later of cue
    // and timer does nothing.
    if (!std::exchange(canSpawnFrog, false)) return;
    logInfo("!!!!!!!!!!!!!!!MUSIC TRIGGER");
    spawnFrog = true;
}

void FatSpawner::comeOut() {
    if (bigSplash) bigSplash->Stop();
    // The cue may come before the build-up is complete, so this skips the rest of it.
    timer = 1;
    fatFrog->setOn(true);
}

bool FatSpawner::isOut() const {
    constexpr float deep = 22;
    // With the spawner at a height of 0, he is out once the tracked point is above -22. Without
    // that point this stays false and the boiling does not end.
    return spawnFrog && cameraTrackTransform &&
           cameraTrackTransform->position().y > object().position().y - deep;
}

void FatSpawner::stop() {
    constexpr int drops = 50;
    stopped = true;
    if (particles) particles->stop();
    if (ripples) ripples->stop();
    ScreenShake::ShakeXY(8, 60, 16, 0);
    if (burst) burst->emit(drops);
}

void FatSpawner::follow() {
    constexpr float lettingGo = 0.5f;  // a second
    if (cameraTrackTransform)
        object().setPosition(
            blend(object().position(), cameraTrackTransform->position(), Clock::frameTime()));
    if (!camFocus || !camFocus->isEnabled()) return;
    // From the highest strength of 0.8 the camera is let go within 1.6 seconds.
    camFocus->strength -= lettingGo * Clock::frameTime();
    if (camFocus->strength <= 0) camFocus->setEnabled(false);
}

// --- FrogMusic

void FrogMusic::PlayFromFrog() {
    // Whichever of the two starts comes first decides the opening phase; a second would post the
    // music twice.
    if (initialisedSound) return;
    logInfo("FROG MUSIC: wait for cue");
    start("Phase1");
}

void FrogMusic::StartMusicFromCutscene() {
    if (initialisedSound) return;
    logInfo("FROG MUSIC: wait for cue (cutscene)");
    start("Intro");
}

void FrogMusic::start(std::string_view phase) {
    initialisedSound = true;
    audio::post("SwampKingBossStart", &object(), MusicSign::cue,
                [this](const MusicMoment& moment) { MusicCallback(moment.cue); });
    SoundEngine::SetState("SwampKingPhase", phase);
}

void FrogMusic::SetPhase1() { SoundEngine::SetState("SwampKingPhase", "Phase1"); }

/// Only the first cue after the signal counts.
void FrogMusic::MusicCallback(std::string_view cue) {
    if (fatSpawn)
        logInfo("FROG MUSIC - CUE CALLED: ", fatSpawn->DidSendSignal());
    else
        logInfo("FROG MUSIC - CUE CALLED: ", " NULL");
    // The order matters: cues before the signal return without touching `musicCalled`. The first
    // one after it uses up the chance even if it is not "Jump", and then the backup timer has to
    // bring him.
    if (!fatSpawn || !fatSpawn->DidSendSignal() || std::exchange(musicCalled, true)) return;
    logInfo(" - FROG MUSIC CUE CALLED!");
    if (cue == "Jump") fatSpawn->MusicTriggerFrogSpawn();
}
