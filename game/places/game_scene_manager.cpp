/*
 * Carries the game from one level to the next. A request lies in `Arrival::next` until onFrame
 * sees the fader at rest; LoadScene then saves, closes the old level and starts loadLevel, which
 * opens the player scene if needed and then the level. The loaded signal leads through
 * onSceneLoaded to arriveAt, where an ArrivalPlace takes the player, and finishArrival follows in
 * a later onFrame. The Arrival under way is kept in the member `arrival`, so that a new request
 * can wait in `Arrival::next` without disturbing it.
 */
#include "game/places/game_scene_manager.h"

#include "engine/navigation/navigation.h"
#include "game/actors/game_tools.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/ai/ai_master.h"
#include "game/core/game_save.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/area_name.h"
#include "game/places/door_trigger.h"
#include "game/places/level_spawn.h"
#include "game/places/loading_icon.h"
#include "game/places/shortcut_door.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/rooms/game_room.h"

COMPONENT(GameSceneManager, Component, FIELDS(fadeInTime) CALLS(ReturnToTitle))

namespace {

constexpr const char* playerScene = "_PLAYER";
constexpr const char* managerScene = "_GAMEMANAGER";
constexpr const char* setupScene = "_Setup_scene";
constexpr const char* titleScene = "TitleScreen";
constexpr const char* firstLevel = "lvl_HallOfDoors";

// With 2, two frames at rest count down to 1 and 0, and the third one loads.
constexpr int idleFramesBeforeLoad = 2;
constexpr float areaTitleFade = 0.5f;

// A scene that isn't open is left alone, so callers needn't ask first.
void closeInBackground(std::string_view sceneName) {
    logInfo("ASYNC UNLOAD START: ", sceneName);
    if (scenes::isOpen(sceneName)) scenes::unload(sceneName);
}

bool isSameScene(std::string_view a, std::string_view b) {
    // Both ends are given, so names of different length are unequal. The characters are unsigned
    // because std::tolower is undefined for negative values other than EOF.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](unsigned char x, unsigned char y) {
        return std::tolower(x) == std::tolower(y);
    });
}

void fadeIn(float seconds) {
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(seconds, true);
}

}  // namespace

void GameSceneManager::onCreate() {
    // A second manager removes itself and leaves the first one in charge.
    if (instance) {
        object().destroy();
        return;
    }
    instance = this;
    object().keepAcrossLoads();
    // A level that was opened by itself is there already, and the player comes next.
    if (!PlayerGlobal::instance) ArrivalPlace::takePlayerIn(std::exchange(Arrival::next, {}));
}

void GameSceneManager::onStart() {
    // Keeps a duplicate from overwriting `currentScene` and from handling each loaded scene a
    // second time.
    if (instance != this) return;
    currentScene = scenes::active().name;
    logInfo("CurrentScene: ", currentScene);
    scenes::loaded.join(this, [this](Scene& scene) { onSceneLoaded(scene); });
}

/// Who closes the window in the middle of a level goes on there, too, whatever he was watching. A
/// load has saved by itself.
void GameSceneManager::onQuit() {
    const bool inPlay = PlayerGlobal::instance && !isCurrentlyLoading;
    if (inPlay && GameSave::currentSave && !GameSave::currentSave->saveId.empty())
        GameSave::SaveGameState();
}

// --- Asking for another level

void GameSceneManager::LoadSceneFadeOut(Arrival arrival, bool postSceneExit) {
    if (postSceneExit) SoundEngine::Event("SceneExit");
    if (AreaName::lastShown) AreaName::lastShown->ForceStop(areaTitleFade);
    Arrival::next = std::move(arrival);
    if (instance) instance->loadOnFadeOut = true;
    navigation::clear();  // nobody sets out any more
}

void GameSceneManager::LoadSceneFadeOut(std::string_view sceneName, float fadeBackInTime,
                                        bool postSceneExit) {
    // Starts from a copy, so that flags set earlier survive: reload sets `reloadPlayerScene`,
    // which is `Arrival::next.freshPlayer`, and it is still true when the copy is handed on.
    Arrival arrival = Arrival::next;
    arrival.scene = sceneName;
    arrival.fadeIn = fadeBackInTime;
    LoadSceneFadeOut(std::move(arrival), postSceneExit);
}

void GameSceneManager::SkipDoorTriggerReset() {
    // Both are needed: the second holds until the load begins, and LoadScene then sets it anew
    // from the first.
    skipDoorReset = true;
    DoorTrigger::spawnedAtDoor = true;
}

void GameSceneManager::SetFadeInTime(float seconds) {
    if (instance) instance->fadeInTime = seconds;
}

void GameSceneManager::onFrame() {
    const bool fading = ScreenFade::instance && ScreenFade::instance->IsFading();
    // A request made during a load stays pending here until that load is over. Without a fader
    // there is nothing to wait for.
    if (loadOnFadeOut && !fading && !isCurrentlyLoading) {
        if (loadFadeFrameCount > 0) {
            --loadFadeFrameCount;
        } else {
            // The argument is copied before LoadScene empties `Arrival::next`. The counter is
            // refilled for the next change.
            LoadScene(Arrival::next);
            loadFadeFrameCount = idleFramesBeforeLoad;
        }
    }
    if (justLoadedCheckRoom) finishArrival();
}

/// A level that isn't there is found out before anything closes.
std::string GameSceneManager::existingLevel(std::string_view sceneName) {
    if (scenes::exists(sceneName)) return std::string(sceneName);
    // If the first level is missing too, the title is what remains.
    const char* instead = scenes::exists(firstLevel) ? firstLevel : titleScene;
    logError("There is no level called \"", sceneName, "\"; going to ", instead);
    return instead;
}

void GameSceneManager::LoadScene(std::string_view sceneName, bool autoSave) {
    Arrival arrival = Arrival::next;
    arrival.scene = sceneName;
    arrival.dontSave = !autoSave;
    // The fade-in comes from the manager and replaces the one in `Arrival::next`, so SetFadeInTime
    // has an effect here.
    if (instance) arrival.fadeIn = instance->fadeInTime;
    LoadScene(std::move(arrival));
}

void GameSceneManager::LoadScene(Arrival arrival) {
    if (!instance || instance->isLeaving) return;
    const std::string level = existingLevel(arrival.scene);
    // Only the fallback takes this road; a request that names the title itself goes on below.
    if (level == titleScene && level != arrival.scene) return ReturnToTitle();
    arrival.scene = level;
    // While the level before is on its way it can't be closed.
    const bool waits = instance->isCurrentlyLoading;
    // `currentScene` already names the target during a load, so asking for the same level twice
    // changes nothing.
    if (waits && level == currentScene) return logInfo("Already on the way to ", level);
    // With level A loading and B asked for, B is put back into `Arrival::next` and `loadOnFadeOut`
    // stays true; onFrame starts it once A is there. Otherwise both are cleared, so that no flag
    // leaks into a later arrival.
    Arrival::next = waits ? arrival : Arrival();
    instance->loadOnFadeOut = waits;
    if (waits) return;

    GameRoomManager::Init();
    if (PlayerGlobal::instance) PlayerGlobal::instance->SetGodMode(false);
    logInfo("Spawn spawnedAtDoor = false;");
    DoorTrigger::spawnedAtDoor = arrival.skipSavedDoor;
    LoadingIcon::StartLoading();
    // onSceneLoaded releases this with the same owner when the level has come.
    GameTime::Hold(*instance);
    // Saved while the old level and the player are still open.
    if (!arrival.dontSave) GameSave::GetSaveData()->AutoSave();

    // A player who died after the request was made is replaced as well, though nobody asked for a
    // fresh one.
    const bool diedOnTheWay = PlayerGlobal::instance && !PlayerGlobal::instance->IsAlive();
    if (arrival.freshPlayer || diedOnTheWay) {
        logInfo("UNLOAD PLAYER");
        closeInBackground(playerScene);
        AI_Brain::brainsPaused = false;  // by him or his death: nobody would wake those who come now
    }
    logInfo("Unload old scene: ", currentScene);
    closeInBackground(currentScene);

    instance->isCurrentlyLoading = true;  // from now on: nobody pauses the game in between
    instance->loading = instance->startRoutine(instance->loadLevel(level));
    ScreenShake::StopShake();
    // Changed only after the old level has been closed by this name; onSceneLoaded recognises the
    // new level by it.
    currentScene = level;
    if (GameSave::currentSave) GameSave::currentSave->ClearTempSpawn();
    // Read before `arrival` is moved away in the next step.
    instance->fadeInTime = arrival.fadeIn;
    instance->arrival = std::move(arrival);
}

// The name is taken by value: LoadScene's local string is gone when the routine resumes after its
// first wait.
Routine GameSceneManager::loadLevel(std::string sceneName) {
    constexpr float waitsForActivation = 0.9f;
    // Gives the unloading that LoadScene asked for a frame before the player scene is looked for.
    co_await nextFrame();

    // The player scene goes first, because arriveAt can place nobody if he isn't there.
    if (!hasPlayerScene()) {
        SceneTask player = scenes::loadInBackground(playerScene, LoadMode::additive, false);
        logInfo("1 Async Player Load Progress: ", player.progress());
        // Activation is withheld at the start, so this loop must not wait for isDone alone: at
        // 0.85 it goes on, at 0.9 it ends and the scene is let in.
        while (!player.isDone() && player.progress() < waitsForActivation) {
            logTrace("2 Async Player Load Progress: ", player.progress() * 100, "%");
            co_await nextFrame();
        }
        player.allowActivation();
        if (SoundEngine::IsAudioEngineInitialised()) {
            logInfo("START SOUND ENGINE");
            SoundEngine::SetInitialised();
            SoundEngine::Event("Spawn", &object());
        }
        logInfo("Async player scene loaded");
    }

    SceneTask level = scenes::loadInBackground(sceneName, LoadMode::additive, false);
    logInfo("1 Async Load Progress: ", level.progress());
    // Unlike the loop for the player, this one allows activation from within and runs until the
    // level is done.
    while (!level.isDone()) {
        logTrace("2 Async Load Progress: ", level.progress() * 100, "%");
        if (level.progress() >= waitsForActivation) level.allowActivation();
        co_await nextFrame();
    }
    // From now on onFrame may start a level that was asked for in the meantime.
    isCurrentlyLoading = false;
    if (level.hasFailed()) ReturnToTitle();  // nothing has arrived that could be played
}

// --- Arriving

void GameSceneManager::onSceneLoaded(Scene& scene) {
    logInfo("OnSceneLoaded: ", scene.name, " TotalScene Count: ", scenes::open().size());
    // The player scene comes before the level; the game's time must stay held until the level
    // itself is there.
    if (scene.name != playerScene && scene.name != managerScene) {
        if (instance) GameTime::Release(*instance);
        GameTools::SetGameTimeScale(1);
        if (ScreenFade::instance) {
            ScreenFade::instance->isInitialised = true;
            if (!ScreenFade::instance->IsFading()) fadeIn(0.5f);
        }
    }
    if (isSameScene(scene.name, currentScene))
        arriveAt(scene);
    else
        logInfo("Current Active Scene (MISMATCH): ", scene.name, " Expected: ", currentScene);
    AI_Master::Clear();
    LoadingIcon::EndLoading();
}

void GameSceneManager::arriveAt(Scene& level) {
    // Emptied as it is read, so its flags count for this arrival only.
    const Arrival how = std::exchange(arrival, {});
    // Comes before the player is taken in, since a place may look into the save to make its claim,
    // as ForceSpawnPoint does.
    if (how.rereadSave) {
        logInfo("RE-POPULATE SAVE DATA");
        const auto save = GameSave::GetSaveData();
        if (!save->Load(true)) save->SetKeyState("cts_bus", true, false);  // a new game begins
    }
    fadeIn(fadeInTime);
    logInfo("Current Active Scene: ", level.name);
    scenes::setActive(level);
    justLoadedCheckRoom = true;

    // finishArrival is already booked above, so the AI wakes even without a player.
    if (!PlayerGlobal::instance) return;
    const ArrivalPlace* place = ArrivalPlace::takePlayerIn(how);
    if (!place) logError("Nobody can arrive in ", level.name, ": it has no LevelSpawn");
    // The chosen place is asked again for its reason: only a door named by the arrival is
    // remembered, not a default door or a spawn point.
    if (place && place->claim(how) == ArrivalPlace::Claim::door) rememberEntrance(how.door);
    PlayerGlobal::instance->WakeInNewLevel();
    if (GameRoom::currentRoom) return;  // the one of the place
    if (GameRoom* room = GameRoomManager::CollisionCheckToFindActiveRoom())
        room->ActivateRoom();
    else
        logInfo("ROOM: Couldnt find a room?");
}

/// He begins again at the level's own door; until it is open, where he came in.
void GameSceneManager::rememberEntrance(const std::string& door) {
    const EnvironmentMeshControl* level = EnvironmentMeshControl::instance.get();
    // In a level without a default door nothing is remembered, and the spawn point stays as it
    // was.
    if (!level || !level->defaultSceneDoor) return;
    if (level->defaultSceneDoor->IsUnlocked())
        level->defaultSceneDoor->SetAsRespawnDoor();
    else
        GameSave::GetSaveData()->SetSpawnPoint(currentScene, door);
}

/// The first frame after the arrival.
void GameSceneManager::finishArrival() {
    logInfo("just loaded check room");
    AI_Brain::brainsPaused = false;
    justLoadedCheckRoom = false;
    const Ref<ScreenFade>& fader = ScreenFade::instance;
    // Steps in only if the screen is fully dark and nothing moves; a fade begun by arriveAt is
    // left to run.
    if (!fader || !fader->IsFaded() || fader->IsFading()) return;
    // An alpha above 0 marks a colour that was put by for this fade-in.
    if (ScreenFade::storedFadeColor.a > 0) {
        fader->SetColor(ScreenFade::storedFadeColor, false);
        ScreenFade::storedFadeColor = {};
    }
    fader->FadeIn(fadeInTime, true);
}

// --- Other roads

void GameSceneManager::fadeOutBlackForReload() {
    constexpr float fadeOutTime = 0.5f;
    if (ScreenFade::instance) {
        ScreenFade::instance->fadeColor = Colour::black;
        ScreenFade::instance->FadeOut(fadeOutTime, true);
    }
    if (AreaName::lastShown) AreaName::lastShown->ForceStop(areaTitleFade);
}

ShortcutDoor* GameSceneManager::doorAfterDeath() {
    const GameRoom* room = GameRoom::currentRoom.get();
    const EnvironmentMeshControl* level = EnvironmentMeshControl::instance.get();
    // The order decides: the room's door comes before the level's. If the room's is locked and the
    // level's is open, the level's is returned; if neither is open, null.
    for (ShortcutDoor* door : {room ? room->shortcutDoor.get() : nullptr,
                               level ? level->defaultSceneDoor.get() : nullptr})
        if (door && door->IsUnlocked()) return door;
    return nullptr;
}

void GameSceneManager::Respawn() {
    // Must precede LoadSpawnPoint, so that the scene and door read below can already be those of
    // this door.
    if (ShortcutDoor* door = doorAfterDeath()) door->SetAsRespawnDoor();
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    save->LoadSpawnPoint();
    // A save without a spawn scene brings him back into the present level.
    const std::string scene = save->GetSpawnScene().empty() ? currentScene : save->GetSpawnScene();
    logInfo("RESPAWN SCENE: ", scene, " door: ", save->GetSpawnID());
    LoadSceneFadeOut({.scene = scene,
                      .door = save->GetSpawnID(),
                      .spawnId = LevelSpawn::currentSpawnID,
                      .freshPlayer = true});
    fadeOutBlackForReload();
}

void GameSceneManager::reload(float refadeTime) {
    logInfo("Attempt reload scene");
    // Set before the call, which copies `Arrival::next`.
    reloadPlayerScene = true;
    LoadSceneFadeOut(currentScene, refadeTime, true);
    fadeOutBlackForReload();
}

void GameSceneManager::ReloadCurrentScene() {
    logInfo("RESPAWN SCENE: ", currentScene, " door: ", DoorTrigger::currentTargetDoor);
    reloadPlayerScene = true;
    // Loads at once, without a fade-out.
    LoadScene(std::string(currentScene), true);
}

void GameSceneManager::LoadSceneForcedLeave(std::string_view nextScene) {
    logInfo("RESPAWN SCENE FORCED EXIT: ", nextScene, " door: ", DoorTrigger::currentTargetDoor);
    reloadPlayerScene = true;
    // LoadScene takes its fade-in from this field, so it has to be set first.
    fadeInTime = 1;
    if (ScreenFade::instance) ScreenFade::instance->fadeColor = Colour::black;
    LoadScene(nextScene, true);
}

void GameSceneManager::leavePlay() {
    if (instance) {
        // LoadScene returns at once while this is set, and the routine is stopped so that no
        // further level opens.
        instance->isLeaving = true;  // nothing may open behind the scene that comes now
        instance->loading.stop();
    }
    if (Globals::instance) Globals::instance->object().destroy();
}

void GameSceneManager::ReturnToTitle() {
    // Comes first, while the player and the shared objects still exist.
    GameSave::SaveGameState();
    logInfo("Return to title");
    if (ScreenFade::instance) ScreenFade::instance->StayForTheNext();
    leavePlay();
    scenes::load(titleScene, LoadMode::single);
    ScreenShake::StopShake();
    currentScene = titleScene;
    if (ScreenFade::instance) ScreenFade::instance->fadeColor = Colour::black;
    fadeIn(1);
}

void GameSceneManager::ResetGameCompletelyForProfileChange() {
    logInfo("[BRQX] [Halvane] GameSceneManager.ResetGameCompletelyForProfileChange()");
    // Set before the setup scene is asked for. Unlike ReturnToTitle, this road doesn't save.
    IsChangingProfile = true;
    SoundEngine::Event("SceneExit");
    leavePlay();
    scenes::load(setupScene, LoadMode::single);
    ScreenShake::StopShake();
    currentScene = setupScene;
}
