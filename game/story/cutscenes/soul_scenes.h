#pragma once
#include "engine/engine.h"

class CameraFocusObject;
class Drawable;
class GameRoom;
class MeshRenderer;
class SoulAbsorbCutscene;

/// The end of a boss: he glows up, his soul rises out of him until all is white, and the scene in
/// which it is taken in begins. Then his whole object, one above this, is switched off.
class SoulEmerge : public Component {
public:
    // --- Set by the scene
    Ref<SceneObject> rendererParent;  // what glows
    Ref<SceneObject> soulPrefab, soulOrigin;
    Curve raiseCurve;
    float raiseTime = 4;  // seconds
    float maxHeight = 6;
    Ref<SoulAbsorbCutscene> cutSceneReference;  // may be none

    bool started = false;

    void StartCutscene();

    void onStart() override;
    void onFrame() override;

private:
    void glowUp(float time);
    void spawnSoul();
    void rise(float time);
    void hold(float time);
    void handOver();
    void showGlow();
    void brighten(float amount);

    std::vector<Ref<Drawable>> renderers, soulRenderers;
    Ref<SceneObject> soulObject;
    Ref<CameraFocusObject> soulFocus;
    Vec3 spawnPoint{0};
    float deathGlow = 5, soulGlow = 20, soulScale = 0;
    float timer = 0, cutsceneTimer = 0;  // 0 to 1
    bool startFade = false;
};

/// The player takes in a boss's soul at a key hole, with the level hidden. Its clips say when it is
/// over; then the next cutscene follows.
class SoulAbsorbCutscene : public Component {
public:
    // --- Set by the scene
    Ref<MeshRenderer> keyholeRenderer;  // may be none
    float keyholeAppearTime = 2;        // seconds
    Ref<SceneObject> dofTarget;
    Ref<SceneObject> graveDiggerCutscene;  // holds the next cutscene
    std::vector<Ref<SceneObject>> deactivateList;
    Colour soulColor{1, 225 / 255.0f, 235 / 255.0f, 1};

    void StartCutscene();
    void Finish();
    void EndCutscene();
    // The same for the last soul of all.
    void FinishFinal();
    void EndCutsceneFinal();
    void HideUi();

    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    void showKeyhole();
    void showLevel(bool on);
    void fadeTo(Colour colour, float seconds);
    void comeBack(Colour colour, float seconds, bool triggerNext);

    Ref<GameRoom> room;
    Colour oldAmbience;
    bool isPlaying = false;
    float keyholeTween = 0, fadeTimer = 0;
};
