#pragma once
#include "game/core/button_target.h"

class Animator;
class BaseKey;
class LookAtSolver;
class VirtualCamera;

/// Watches the player. Greeted, it dances, unlocks the key on its object and flies away for good.
class Owl : public ButtonTarget {
public:
    // --- Set by the scene.
    Ref<SceneObject> headBone;
    Ref<SceneObject> perch;        // what it sits on; stays when it flies away
    Ref<SceneObject> pStand;       // where the player watches the dance
    Ref<SceneObject> targetPoint;  // where it flies to
    float speed = 1, maxSpeed = 10, accel = 5;
    Ref<VirtualCamera> vCam;
    Ref<SceneObject> dofFocus;

    // --- State
    bool started = false;  // it dances
    bool moving = false;   // and flies

    void Trigger() override;
    void Anim_StartFlight();  // called by its clip
    virtual void unfocusCamera();
    void unfocusDof();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;

private:
    void fly(float time);
    void finish();
    void watchPlayer() const;

    Ref<Animator> anim;
    Ref<LookAtSolver> ikLook;
    Ref<BaseKey> theKey;
    Vec3 owlTargetPos{0};
    float realSpeed = 0;
    float startTween = 1, moveTween = 1;  // 1 to 0 once it dances, and once it flies
    float animSpeed = 0;
    float spawnTimer = 3;  // seconds of its flight until the player may go on
    int soundWaitFrames = 5;
};
