/*
 * Carries out the throne scene's clip calls: claps, the snap that opens a door, the mug and plate,
 * and the way back to the hall. Calls from the clip act at once or set timers and flags, and
 * onFrame runs these down, starts the white fade and leaves once the fade is over. A second
 * component repairs the key of the last door when its object is created.
 */
#include "game/bosses/lord_of_doors/lord_throne_room.h"

#include "engine/render/particle_system.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/places/game_scene_manager.h"
#include "game/places/shortcut_door.h"

COMPONENT(LodClap, Component,
          FIELDS(particles, suckParticles, door, mugTransform, plateTransform, mugTarget,
                 plateTarget, end, fadeTimer, canGo)
              CALLS(Clap, LastClap, StopClap, PlaySound, Anim_Snap, Anim_Putdown, FinishCutscene))
COMPONENT(HodLodDoorBackup, Component)

namespace {

constexpr const char *metKey = "c_met_lod", *hall = "lvl_HallOfDoors", *place = "hod_postlod_spawn";

}  // namespace

void LodClap::onStart() { need(*this, particles); }

void LodClap::Clap() {
    if (canGo) LastClap();
}

void LodClap::LastClap() {
    constexpr int sparks = 10;
    // Unlike Clap, this ignores canGo, so a final clap still works after StopClap.
    particles->emit(sparks);
    SoundEngine::Event("ThroneScene_Clap", &object());
}

void LodClap::PlaySound(std::string_view id) { SoundEngine::Event(id, &object()); }

void LodClap::Anim_Snap() {
    if (door) door->Trigger();
    // The door is triggered at once, the suction particles only when this has run down in onFrame.
    suckTimer = 0.5f;
}

void LodClap::Anim_Putdown() {
    logInfo("Put down mug");
    things.clear();
    for (const auto& [thing, target] :
         {std::pair{mugTransform, mugTarget}, std::pair{plateTransform, plateTarget}}) {
        if (!thing || !target) continue;
        // Detached first, so that the hand's animation no longer carries it; the pose stored next
        // is where the blend begins.
        thing->setParent(nullptr);
        things.push_back({thing, target, {thing->position(), thing->rotation()}});
    }
}

void LodClap::onFrame() {
    constexpr float fadeTime = 1.5f;
    const float time = Clock::frameTime();
    if (countDown(suckTimer, time) && suckParticles) suckParticles->play();
    ScreenFade* fader = ScreenFade::instance.get();
    if (countDown(fadeTimer, time) && fader) {
        fader->SetColor(Colour::white, false);
        fader->FadeOut(fadeTime, true);
    }
    // This comes after the fade timer's step, so a fade started in this frame is already under way
    // when it is asked about. With no fader, end and a spent timer are enough.
    if (end && fadeTimer <= 0 && !(fader && fader->IsFading())) leave();
    putDown(time);
}

void LodClap::putDown(float time) {
    constexpr float speed = 2;  // half a second
    if (things.empty() || putDownTween >= 1) return;
    // Capped at 1 so that the last step lands exactly on the target. Targets are read anew in each
    // frame, so one that moves is followed until then.
    putDownTween = std::min(putDownTween + speed * time, 1.0f);
    for (const PutDown& one : things)
        if (one.thing && one.target)
            one.thing->setPose(blend(one.from.position, one.target->position(), putDownTween),
                               blend(one.from.rotation, one.target->rotation(), putDownTween));
}

void LodClap::leave() {
    // onFrame calls this in every frame while end holds, and FinishCutscene calls it too; the
    // latch lets a single scene load through.
    if (std::exchange(isLeaving, true)) return;
    GameSave::GetSaveData()->SetKeyState(metKey, true);
    GameSceneManager::LoadScene({.scene = hall, .spawnId = place});
}

void LodClap::FinishCutscene() {
    if (isLeaving) return;
    GameSave::GetSaveData()->SetSpawnPoint(hall, place);
    // leave() sets this key as well, but it must be set before SaveGameState to be part of that
    // save.
    GameSave::GetSaveData()->SetKeyState(metKey, true);
    GameSave::SaveGameState();
    leave();
}

void HodLodDoorBackup::onCreate() {
    constexpr const char *seen = "deathfreed_cutscene_watched", *lastDoor = "sdoor_LoDfinal";
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    // Acts only if the cutscene's key is set and the door's is not, so other saves stay as they
    // are.
    if (!save->IsKeyUnlocked(seen) || save->IsKeyUnlocked(lastDoor)) return;
    save->SetKeyState(lastDoor, true, true);
    logInfo("Rare fallback unlock LOD boss door");
}
