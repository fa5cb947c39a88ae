#pragma once
#include <optional>
#include <vector>

#include "engine/animation/timeline.h"
#include "engine/core/curve.h"
#include "engine/scene/world.h"

/// Pose and field of view.
struct CameraState {
    Vec3 position{0};
    Quat rotation = noTurn;
    float fieldOfView = 60;
    /// What it looks at. A blend between two states with a target keeps it in view.
    std::optional<Vec3> lookAt;
};
CameraState blend(const CameraState& a, const CameraState& b, float share);

/// A viewpoint for cameras. Of all enabled ones the one with the highest priority is live; among
/// equals the one that was enabled last. Every CameraBrain blends its camera to the live one.
class VirtualCamera : public Component {
public:
    int priority = 10;
    float fieldOfView = 60;  // from the lower to the upper edge, in degrees

    // Optional targets; without them it has the object's own pose.
    Ref<SceneObject> follow;
    Vec3 followOffset{0};  // along the world's axes
    Ref<SceneObject> lookAt;

    // The blend from the one that was live before.
    float blendTime = 1;  // seconds of game time; 0: a cut
    Curve blendCurve = Curve::ease(0, 0, 1, 1);

    /// Moves the object by its targets and applies the extensions.
    CameraState state();

    /// None when all are off: cameras then stay where they are.
    static VirtualCamera* live();

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// Component beside a virtual camera that changes its state for one frame: shake, limits.
class VirtualCameraExtension : public Component {
public:
    virtual void afterAim(CameraState& state) = 0;
};

/// Component beside a Camera: applies pose and field of view of the live virtual camera. A
/// timeline's camera track overrides priorities: its shots are objects with a virtual camera. Its
/// first shot and its end are cuts.
class CameraBrain : public ShotBlender {
public:
    /// Another one that it goes along with, so that two cameras always see the same. None: by itself.
    Ref<CameraBrain> leader;

    void showShots(SceneObject* from, SceneObject& to, float share) override;
    void endShots() override;

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class VirtualCameras;
    void update(float time);
    void follow();
    CameraState stateOf(SceneObject& shot) const;
    CameraState blendWays(float time);

    /// Nested blends: a camera that becomes live during a blend starts from the blended state.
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

/// Updates all CameraBrains after the late hooks. Add it before interface and renderer.
class VirtualCameras final : public WorldPart {
public:
    void present() override;
};
