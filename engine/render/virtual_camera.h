#pragma once
#include <optional>
#include <vector>

#include "engine/animation/timeline.h"
#include "engine/core/curve.h"
#include "engine/scene/world.h"

/// Where a picture is taken from, and how wide it is.
struct CameraState {
    Vec3 position{0};
    Quat rotation = noTurn;
    float fieldOfView = 60;
    /// What it aims at. Between two states that have one, the camera keeps it in view.
    std::optional<Vec3> lookAt;
};
CameraState blend(const CameraState& a, const CameraState& b, float share);

/// A place to take the picture from. It draws nothing: the one with the highest priority of all
/// that are on, the latest switched on among equals, is live, and every CameraBrain brings its
/// camera there.
class VirtualCamera : public Component {
public:
    int priority = 10;
    float fieldOfView = 60;  // from the lower to the upper edge, in degrees

    // Without these it stands and looks as its object does, which others may move.
    Ref<SceneObject> follow;
    Vec3 followOffset{0};  // along the world's axes
    Ref<SceneObject> lookAt;

    // The way here from the one that was live before.
    float blendTime = 1;  // in seconds of game time; none: a cut
    Curve blendCurve = Curve::ease(0, 0, 1, 1);

    /// Places the object by its targets and asks the extensions on it.
    CameraState state();

    /// None when all are off: cameras then stay where they are.
    static VirtualCamera* live();

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// Stands beside a virtual camera and has the last say about its picture: shake, limits. Its
/// changes last for one frame.
class VirtualCameraExtension : public Component {
public:
    virtual void afterAim(CameraState& state) = 0;
};

/// Stands beside a Camera and gives it the place and the field of view of the live virtual camera.
/// A timeline's camera track goes before: its first shot and its end are cuts, and its shots are
/// objects with a virtual camera, whatever that one's priority.
class CameraBrain : public ShotBlender {
public:
    bool isBlending() const { return ways.size() > 1; }
    void showShots(SceneObject* from, SceneObject& to, float share) override;
    void endShots() override;

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class VirtualCameras;
    void update(float time);
    CameraState stateOf(SceneObject& shot) const;
    CameraState blendWays(float time);

    /// One behind the other: who becomes live while the camera is still on its way to another
    /// takes it over there, without a jump.
    struct Way {
        Ref<VirtualCamera> to;
        CameraState state;  // the last one, for when `to` is gone
        float time = 0;
        Curve curve;
        float passed = 0;
    };
    std::vector<Way> ways;
    Ref<SceneObject> shotBefore, shot;
    float shotShare = 1;
};

/// Moves all cameras that have a brain, after the late hooks. Goes into the world before the parts
/// that need to know where cameras are: interface and renderer.
class VirtualCameras final : public WorldPart {
public:
    void present() override;
};
