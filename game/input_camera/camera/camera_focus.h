#pragma once
#include "game/input_camera/camera/camera_movement_control.h"

class FovZoom;

// What draws the player's camera towards itself: components that hand a point in while they pull.

class CameraFocusObject : public Component {
public:
    float strength = 1;

    /// Lets go within `time` seconds, then switches itself off.
    void Kill(float time) { killTime = time; }

    void onEnable() override;
    void onDisable() override;
    void onFrame() override;

protected:
    virtual void track(Vec3 point, float str);
    void updateKill();

private:
    CameraMovementControl::CamFocusPoint fPoint;
    float killTime = 0;
};

/// Knows whether the player is in its trigger volume, and since when. Others pull with it.
class CameraFocusArea : public CameraFocusObject {
public:
    Curve tweenCurve;
    float transitionTime = 1;  // seconds
    float zoomMultiplier = 0;  // share by which the view gets narrower

    float GetTweenValue() const { return tween; }

    void onStart() override;
    void onEnable() override;
    void onDisable() override;
    void onFrame() override;
    void onTriggerStay(Collider& other) override;
    void onTriggerExit(Collider& other) override;

protected:
    void updateTween();
    virtual void updateZoom() {}

    float tween = 0;  // from outside 0 to inside 1
    bool playerInside = false;
    bool canUpdateZoom = false;
};

/// Pulls towards somebody while the player is inside.
class CameraFocusAreaPoint : public CameraFocusArea {
public:
    Ref<SceneObject> trackTransform;

    void onFrame() override;
};

/// Pulls towards itself, but not farther from the player than its range.
class CameraFocusObjectLimited : public CameraFocusObject {
public:
    float maxRange = 10;
    float falloffRange = 5;  // how much farther at most
    Curve falloffCurve;

    void onFrame() override;
};

/// Changes the strength of the focus on the same object.
class CameraFocusTweener : public Component {
public:
    Curve curve;

    void ChangeStrength(float str, float t = 3);
    /// The same for timelines.
    void FocusOn(float str) { ChangeStrength(str); }

    void onStart() override { focusObject = object().get<CameraFocusObject>(); }
    void onFrame() override;

private:
    Ref<CameraFocusObject> focusObject;
    float newStrength = 0, oldStrength = 0;
    float maxTime = 1, timer = 1;
};
