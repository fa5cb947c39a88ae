#pragma once
#include "engine/engine.h"

class PlayerInputControl;
class Timeline;

/// The one component through which the game reaches the player. Where the next player appears is
/// told before that player exists, so those values outlive the scenes.
class PlayerGlobal : public Component {
public:
    static inline Ref<PlayerGlobal> instance;
    static inline Vec3 spawnPos;
    static inline bool hasSpawnPos = false;
    static inline Quat spawnRotation = noTurn;

    bool godMode = false;

    static void SetSpawnPos(Vec3 position, Quat rotation);
    static void ResetStaticVars();

    void SetPosition(Vec3 position, bool forceCam = false, bool forceNoCam = false);
    void SetRotation(Quat rotation) { object().setRotation(rotation); }
    /// Where a fall leads back to.
    void SetSafePos(Vec3 position) { safePos = position; }
    void SetGodMode(bool value) { godMode = value; }

    // --- For arrivals and scripted walks
    /// One step towards the point.
    void Cutscene_MoveTo(Vec3 position, Vec3 lookAt, float speed);
    void PlayAnim(std::string_view state);
    void PlayAnimTrigger(std::string_view parameter);
    // He can't roll, climb or be hurt by a fall yet.
    void CancelRoll() {}
    bool CheckLadderSpawn() { return false; }
    static void SpawnInjuredFalling(Vec3 /*cameraPosition*/, Timeline* /*atLanding*/) {}
    static void SetGetUpDontUnlockInput() {}
    static void SetInjuredLandingSound(std::string /*landId*/) {}

    /// A level has arrived around a player that came along.
    void WakeInNewLevel();

    // --- Who keeps him from acting
    // Whoever pauses him lets go again, or is gone. He acts once nobody holds a pause of any kind.
    void PauseInput(Component& by);
    void PauseInput_Cutscene(Component& by);
    void PauseInput_Talk(Component& by);
    void PauseInput_PauseMenu(Component& by);
    void UnPauseInput(const Component& by);
    void UnPauseInput_Cutscene(const Component& by);
    void UnPauseInput_Talk(const Component& by);  // a moment later
    void UnPauseInput_PauseMenu(const Component& by);
    /// For clips and signals that give control back: everybody but the menus lets go.
    void UnPauseInput_Cutscene();
    /// For so long only, beside all pauses. The last thing he presses meanwhile follows then.
    void PauseInput(float seconds);

    bool InputPaused() const;
    bool IsInputPausedCutscene() const;
    bool IsInputPausedTalk() const;
    bool IsInputPausedMenu() const;

    void onCreate() override;
    void onStart() override;
    void onDestroy() override;

private:
    Ref<PlayerInputControl> input;
    Vec3 safePos{0};
};
