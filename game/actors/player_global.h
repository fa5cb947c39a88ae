#pragma once
#include "engine/engine.h"

/// The one component through which the game reaches the player. Where the next player appears is
/// told before that player exists, so those values outlive the scenes.
class PlayerGlobal : public Component {
public:
    static inline Ref<PlayerGlobal> instance;
    static inline Vec3 spawnPos;
    static inline bool hasSpawnPos = false;
    static inline Quat spawnRotation = noTurn;

    bool pausedPauseMenu = false;
    bool inputPaused = false;
    bool cutsceneInputPaused = false;
    bool talkInputPaused = false;
    bool godMode = false;

    static void SetSpawnPos(Vec3 position, Quat rotation);
    static void ResetStaticVars();

    void SetPosition(Vec3 position, bool forceCam = false, bool forceNoCam = false);
    void SetGodMode(bool value) { godMode = value; }
    /// A level has arrived around a player that came along.
    void WakeInNewLevel();

    void PauseInput() { inputPaused = true; }
    void UnPauseInput() { inputPaused = false; }
    void PauseInput_PauseMenu();
    void UnPauseInput_PauseMenu();
    bool InputPaused() const { return inputPaused; }

    void onCreate() override;
    void onStart() override;
    void onDestroy() override;
};
