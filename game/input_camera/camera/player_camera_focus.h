#pragma once
#include "engine/engine.h"

/// The point near the player that the camera follows. Aiming moves it ahead of him.
class PlayerCameraFocus : public Component {
public:
    static inline Ref<PlayerCameraFocus> instance;

    Ref<SceneObject> realFocus;  // the player; set by the scene
    bool locked = false;         // stays where it is

    void MoveTo(Vec3 dir, float tween, float distance);
    void MoveToPoint(Vec3 /*p*/, float /*tweenTime*/, float /*timeToStay*/) { locked = true; }
    void Reset() { locked = false; }

    void onCreate() override { instance = this; }
    void onFrame() override;
};
