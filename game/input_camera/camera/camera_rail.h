#pragma once
#include "game/input_camera/camera/camera_focus.h"

/// While the player is inside, the camera keeps to the line from `point1` to `point2`.
class CameraRail : public CameraFocusArea {
public:
    bool lockToRail = true;
    Ref<SceneObject> point1, point2;
    bool lockEnd1 = false, lockEnd2 = false;  // it stops softly behind the end
    Curve falloffTween;
    float maxFalloff = 3;  // how far behind the end at most
    Vec3 cameraOffset{0};  // grows along the rail, whole at `point2`

    void onStart() override;
    void onEnable() override { tween = 0; }  // instead of CameraFocusArea's: stays inside
    void onDisable() override;
    void onFrame() override;

protected:
    void updateZoom() override;
    /// 0 at `point1`, 1 at `point2`.
    float getDistanceAlongRail() const;
    Vec3 trackPosition{0};

private:
    void checkSpawn();
    void stopSoftly(Vec3 end, Vec3 outwards);
    Vec3 direction{0};  // from `point2` to `point1`
    float railLength = 0;
    bool checkedSpawn = false;
};

/// Turns the camera along the rail, too.
class CameraRailRotation : public CameraRail {
public:
    Curve rotationCurve;
    float endDegrees = 0;  // the heading at `point2`
    Curve heightCurve;
    float heightRotation = -1;  // by how much it looks less steeply there; -1: not at all

    void onFrame() override;

protected:
    void updateZoom() override;

private:
    bool doTween = false;
    float gracePeriod = 0;  // seconds for which it still turns once the player is gone
    float oldDist = 0;
    float lerpZoom = 0;
};

/// Doesn't pull: lets the camera look from the rail towards the player, as around a tower.
class CameraRailSpiral : public CameraRail {
public:
    void onFrame() override;

protected:
    void track(Vec3, float) override {}
};
