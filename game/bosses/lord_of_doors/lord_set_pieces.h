#pragma once
#include "game/core/button_target.h"

class Animator;
class BaseKey;
class CameraFocusObject;
class Drawable;
class NPCCharacter;
class ParticleSystem;
class ShortcutDoor;

/// The travel door: once its inner door has been opened, it trembles and drops into its place.
class LodDoorDropper : public Component {
public:
    float maxShake = 0.1f;
    Curve curve;                   // how the camera is drawn to it, over a second
    Ref<SceneObject> doorTrigger;  // the way through, on once it stands

    bool didDrop = false;

    // --- Told by its clip
    void Anim_Slam();
    void Anim_DidAbsorb() { isDropping = false; }

    void onStart() override;
    void onFrame() override;

private:
    void pullCamera(float time);

    Ref<ShortcutDoor> internalDoor;
    Ref<Animator> anim;
    Ref<CameraFocusObject> camFocus;
    bool isDropping = false;
    bool focus = false;
    float tween = 0;  // seconds
};

/// The lord's ghost: takes shape, speaks once, and dissolves.
class LodGhost : public ButtonTarget {
public:
    Ref<NPCCharacter> speech;
    Ref<SceneObject> triggerBox;  // where he can be spoken to
    Ref<Drawable> mesh;
    float dissolveMax = 1;  // hidden
    float dissolveSpeed = 1;
    Ref<ParticleSystem> pSys;
    Ref<BaseKey> spawnKey;  // he is there once it is unlocked in this visit

    bool active = false;

    void Trigger() override;

    void onStart() override;
    void onEnable() override;
    void onFrame() override;

private:
    void takeShape(float time);
    void vanish(float time);
    void show(float dissolved) const;

    float dissolveIn = 0;  // 0: he has taken shape
    float dissolve = -5;   // grows while he dissolves
    float endTimer = 0;    // seconds until he is off
    bool didEnd = false;
};

/// The lord's body is dragged away, a pull at a time.
class LodCorpseDrag : public Component {
public:
    std::vector<Ref<SceneObject>> start, end, mover;  // of the same length
    float stepPower = 0.2f;
    float friction = 0.2f;  // of the pull, lost in a second

    float tween = 0;  // of the way

    void StartStep() { accel = stepPower; }

    void onStep() override;
    void onFrame() override;

private:
    float accel = 0;  // what is left of the pull
    bool didInit = false;
};

/// The light of the room of the last fight, which goes out through a keyhole.
class LodFightRoomControl : public Component {
public:
    std::vector<Ref<Drawable>> floors;
    Ref<Drawable> keyholeMesh;
    float transitionKeyhole = 0;  // 0 to 1; the scene's clip moves it
    Curve transCurve;
    Colour blackColor{0.28f, 0.28f, 0.28f};

    void CanDarken();
    void Darken();
    void Reset();

    void onStart() override;
    void onFrame() override;

private:
    void show(Colour ambience, float floorAlpha) const;

    Colour startAmbience;
    float startFloorAlpha = 0.5f;
    bool canDarken = false, isDark = false;
};
