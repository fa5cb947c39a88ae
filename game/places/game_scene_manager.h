#pragma once
#include "engine/engine.h"
#include "game/core/arrival.h"

class ShortcutDoor;

/// Moves the game from level to level. A level is open beside "_GAMEMANAGER" (what the whole game
/// shares) and "_PLAYER"; every change asks here, waits for the fader, saves, closes the old level
/// and opens the next one, which then places the player and fades in.
class GameSceneManager : public Component {
public:
    static inline bool IsChangingProfile = false;  // start-up skips its logos
    static inline Ref<GameSceneManager> instance;
    static inline std::string currentScene;

    /// Changes the level once the present fade-out has ended. Does not fade by itself. The last one
    /// who asks decides.
    static void LoadSceneFadeOut(Arrival arrival, bool postSceneExit = true);
    /// Changes the level at once.
    static void LoadScene(Arrival arrival);

    // The same piece by piece: what was said of the next arrival before counts, too.
    static void LoadSceneFadeOut(std::string_view sceneName, float fadeBackInTime,
                                 bool postSceneExit);
    static void LoadScene(std::string_view sceneName, bool autoSave);
    static inline std::string& nextSceneName = Arrival::next.scene;
    static inline bool& dontSave = Arrival::next.dontSave;
    static inline bool& reloadSaveOnLoad = Arrival::next.rereadSave;
    static inline bool& reloadPlayerScene = Arrival::next.freshPlayer;
    static inline bool& skipDoorReset = Arrival::next.skipSavedDoor;
    static void DontSaveNext() { dontSave = true; }
    static void ReloadSaveOnLoad() { reloadSaveOnLoad = true; }
    static void SkipDoorTriggerReset();
    static void SetFadeInTime(float seconds);

    bool loadOnFadeOut = false;
    float fadeInTime = 1;  // seconds, of the present arrival
    bool justLoadedCheckRoom = false;
    int loadFadeFrameCount = 2;
    bool isCurrentlyLoading = false;

    static const std::string& GetCurrentSceneName() { return currentScene; }
    static void ReturnToTitle();
    /// Another player has signed in: everything starts anew.
    static void ResetGameCompletelyForProfileChange();

    /// The room's own or else the level's, if the player has unlocked it.
    static ShortcutDoor* doorAfterDeath();
    /// After death: back to the last spawn point with a fresh player.
    void Respawn();
    void Restart(float /*refadeTime*/) { Respawn(); }
    void reload(float refadeTime);
    void ReloadCurrentScene();
    void LoadSceneForcedLeave(std::string_view nextScene);
    bool IsLoading() const { return isCurrentlyLoading; }
    bool hasPlayerScene() const { return scenes::isOpen("_PLAYER"); }

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
    void onQuit() override;

private:
    Routine loadLevel(std::string sceneName);
    void onSceneLoaded(Scene& scene);
    void arriveAt(Scene& level);
    static void rememberEntrance(const std::string& door);
    void finishArrival();
    void fadeOutBlackForReload();
    static std::string existingLevel(std::string_view sceneName);
    static void leavePlay();

    Arrival arrival;  // the one that is under way
    RoutineHandle loading;
    bool isLeaving = false;  // for a scene that isn't part of the game
};
