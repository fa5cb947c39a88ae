/*
 * Takes the player through a doorway, either into another level or to a linked door in the same
 * one. TakeThrough pauses his input and sets `triggered`; then either GameSceneManager gets an
 * Arrival, or onStep waits for the fade to end and goThrough hands him to the other door's
 * arriveFromNeighbour. After a change of level, claim and takeIn are the receiving end. Both kinds
 * of arrival start `spawnTimer`, and whatever ends it switches the fader's override off.
 */
#include "game/places/door_trigger.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/places/game_scene_manager.h"
#include "game/places/shortcut_door.h"
#include "game/places/spawning.h"
#include "game/rooms/game_room.h"

COMPONENT(DoorTrigger, Component,
          FIELDS(doorId, defaultDoor, sceneToLoad, targetDoor, linkedLocalDoor, destroyKey,
                 fadeColor, fadeOutTime, fadeInTime, walkSpeed, soundEvent, soundLevelArea,
                 soundProgressionState, soundLevelProgress, callSceneExitSoundEvent)
              CALLS(Open, Close))

namespace {

// Above zero, so the timer counts as running, yet shorter than a frame: at 60 frames a second
// about 0.017 s pass.
constexpr float untilNextFrame = 0.001f;

/// Once the first of the three great bosses is dead, every shortcut door leads to the silent
/// servants, until the hero has met the lord of doors.
bool servantsAreWaiting() {
    const auto hasOne = [save = GameSave::GetSaveData()](auto... keys) {
        return (save->IsKeyUnlocked(keys) || ...);
    };
    // One key of each group is enough. With only "c_frogdead" set this is true; add
    // "door_open_cutscene" and it is false again.
    return hasOne("c_grandead", "c_frogdead", "c_yetidead") &&
           !hasOne("c_met_lod", "c_oldcrowdead", "door_open_cutscene");
}

}  // namespace

// --- Arriving with a level

void DoorTrigger::onCreate() {
    spawnPoint = object().child(0);
    walkToPoint = object().child(1);
    parentDoor = object().getInParents<ShortcutDoor>();
    // An empty key skips the look into the save. Without a parent the object itself goes.
    if (!destroyKey.empty() && GameSave::GetSaveData()->IsKeyUnlocked(destroyKey))
        (object().parent() ? *object().parent() : object()).destroy();
}

ArrivalPlace::Claim DoorTrigger::claim(const Arrival& arrival) const {
    // The test for an empty id keeps a nameless door from matching an arrival that names no door.
    // An exact match is tried first, so a default door that is also named reports the stronger
    // reason.
    if (spawnPoint && !doorId.empty() && doorId == arrival.door) return Claim::door;
    if (spawnPoint && defaultDoor && arrival.door == Arrival::anyDoor) return Claim::defaultDoor;
    return Claim::none;
}

// Relies on claim having returned something other than none: `spawnPoint` is dereferenced without
// a test.
void DoorTrigger::takeIn(const Arrival&) {
    spawnTimer = untilNextFrame;
    spawnedAtDoor = true;
    spawning::putPlayerAt(*spawnPoint);
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    player->SetSafePos(spawnPoint->position());
    logInfo("SPAWNING from : ", doorId, " ppos: ", player->object().position());
    player->UnPauseInput_Cutscene();
    player->CheckLadderSpawn();
    // The vector runs from the spawn point back to the door: with the door at x = 0 and the spawn
    // point at x = 2 it is -2 along x.
    player->KeepFrom(object().position() - spawnPoint->position());
}

// --- Going in

void DoorTrigger::onTriggerEnter(Collider& other) {
    logInfo("TRIGGERDOOR: ", object().name, " time: ", spawnTimer, " triggered: ", triggered);
    if (other.object().get<PlayerGlobal>()) TakeThrough();
}

void DoorTrigger::TakeThrough() {
    // `triggered` lets a second contact pass without effect. Only goThrough resets it, so after a
    // change of level has been asked for, this door stays used.
    if (triggered || !PlayerGlobal::instance || !PlayerGlobal::instance->IsAlive()) return;
    PlayerGlobal::instance->PauseInput(*this);
    logInfo("Hit door trigger - ID: ", doorId, " Move to Scene: ", sceneToLoad);
    triggered = true;
    // A linked door wins over a scene name if both are set.
    if (linkedLocalDoor || sceneToLoad.empty()) return moveWithinLevel();
    loadNextScene();
    if (callSceneExitSoundEvent) SoundEngine::Event("SceneExit", &object());
}

void DoorTrigger::loadNextScene() {
    // A fresh Arrival replaces whatever was noted for the next one before; fields not named here
    // keep their defaults.
    Arrival there{.scene = sceneToLoad, .door = targetDoor, .fadeIn = fadeInTime};
    if (parentDoor && servantsAreWaiting()) {
        logInfo("THRONE ROOM OVERRIDE");
        there.scene = "lvl_SilentServants";
        there.door = "sdoor_throne1";
    }
    // Request and fade-out start in the same call, so the manager's next onFrame finds a fader at
    // work and waits for it.
    GameSceneManager::LoadSceneFadeOut(there, callSceneExitSoundEvent);
    if (ScreenFade* fader = ScreenFade::instance.get()) {
        fader->UnLockFade();
        fader->SetColor(fadeColor, false);
        fader->FadeOut(fadeOutTime, true);
        fader->LockFade();
    }
    setSound();
}

void DoorTrigger::moveWithinLevel() {
    logInfo("SITE TO SITE TRANSPORT");
    siteToSiteActive = true;
    if (ScreenFade* fader = ScreenFade::instance.get()) {
        fader->SetColor(fadeColor, false);
        fader->FadeOut(fadeOutTime, true);
    }
    setSound();
}

// The states are set before the event is posted, so that the event starts under the new ones.
void DoorTrigger::setSound() const {
    if (!soundLevelArea.empty()) SoundEngine::SetState("LevelArea", soundLevelArea);
    if (!soundLevelProgress.empty())
        SoundEngine::SetState(soundProgressionState, soundLevelProgress);
    if (!soundEvent.empty()) SoundEngine::Event(soundEvent);
}

void DoorTrigger::onStep() {
    if (!triggered) return;
    if (walkToPoint && PlayerGlobal::instance) {
        const Vec3 goal = walkToPoint->position();
        PlayerGlobal::instance->Cutscene_MoveTo(goal, goal, walkSpeed);
    }
    // No fader counts as dark, or the player would wait here for good. On the way to another level
    // `siteToSiteActive` stays false, and only the walk goes on.
    const bool isDark = !ScreenFade::instance || !ScreenFade::instance->IsFading();
    if (siteToSiteActive && isDark) goThrough();
}

// --- To a neighbour in the same level

void DoorTrigger::goThrough() {
    siteToSiteActive = triggered = false;
    // Must come before the override is switched on below, since it may switch it off.
    ClearSpawnTimer();
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput(*this);
    if (parentDoor) parentDoor->Close();  // else it would lead him on from where he arrives
    if (!linkedLocalDoor)
        logInfo("Door without a way: ", object().path(), " has no scene and no linked door");
    // The receiving door's timer takes this back. Without a linked door this one receives the
    // player itself, so that the screen brightens again.
    if (ScreenFade::instance) ScreenFade::instance->SetOverrideFade(true);
    (linkedLocalDoor ? *linkedLocalDoor : *this).arriveFromNeighbour();
}

void DoorTrigger::arriveFromNeighbour() {
    spawnTimer = untilNextFrame;
    if (!spawnPoint) spawnPoint = object().child(0);  // a door that has been off until now
    if (PlayerGlobal::instance && spawnPoint) {
        PlayerGlobal& player = *PlayerGlobal::instance;
        player.SetPosition(spawnPoint->position(), true);
        player.SetRotation(spawnPoint->rotation());
        logInfo("SPAWNING from : ", doorId, " ppos: ", player.object().position());
        player.UnPauseInput_Cutscene();
        player.SetJustArrived();
        player.KeepFrom(object().position() - spawnPoint->position());
        // While it is dark: the contacts would change the room some steps later.
        GameRoom* room = GameRoomManager::CollisionCheckToFindActiveRoom();
        if (room && !room->IsCurrentRoom()) room->EnterRoom();
    }
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(fadeInTime, true);
    // Its onFrame would not end the timer, and the override would stay on.
    if (!object().isOn()) ClearSpawnTimer();  // a shut crack counts no time
    if (!parentDoor) parentDoor = object().getInParents<ShortcutDoor>();
    if (parentDoor)
        parentDoor->StartOpen();
    else
        logInfo("Parent shortcut door not found");
}

void DoorTrigger::onFrame() {
    constexpr int framesToSettle = 5;
    // The first five calls only count up from 0 to 5; the sixth is the first to run the timer
    // down. The count never goes back, so later arrivals don't wait again.
    if (framesPassed < framesToSettle)
        ++framesPassed;
    else if (countDown(spawnTimer, Clock::frameTime()) && ScreenFade::instance)
        ScreenFade::instance->SetOverrideFade(false);
}

void DoorTrigger::onTriggerExit(Collider&) { ClearSpawnTimer(); }

void DoorTrigger::ClearSpawnTimer() {
    // The old value is tested after the timer is zeroed, so a second call leaves the fader alone.
    if (std::exchange(spawnTimer, 0.0f) > 0 && ScreenFade::instance)
        ScreenFade::instance->SetOverrideFade(false);
}

// --- Shortcut doors and cracks let nobody in while they are shut

void DoorTrigger::Open() {
    object().setOn(true);
    ClearSpawnTimer();
}

void DoorTrigger::Close() { object().setOn(false); }
