#pragma once
#include "engine/engine.h"

// Small components that keep their object where another one is.

/// Copies the pose of the target, of the player's camera or of what that looks at.
class CopyTransform : public Component {
public:
    enum class UpdateType { Update, Fixed, Late };  // frames, physics steps, late frames

    Ref<SceneObject> target;
    Vec3 offset{0};
    UpdateType updateWhen = UpdateType::Update;
    bool trackCamera = false;
    // These count in frames; copyRot also for a target in steps.
    bool trackCameraFocus = false;  // without its rotation
    float camDistance = 0;          // ahead of the camera
    bool copyPos = true, copyRot = true;

    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;

private:
    const SceneObject* source() const;
};
ENUM_NAMES(CopyTransform::UpdateType, "Update", "Fixed", "Late")

/// Between two targets, as far along as a bone is on its way from `low` to `high`.
class CopyTransformDriver : public Component {
public:
    Ref<SceneObject> target, target2, driverBone;
    Vec3 low{0}, high{0};  // in the space of the bone's parent

    void onStart() override;
    void onLateFrame() override;
};

/// Goes after the first of the listed objects that is on.
class CopyPositionMultiple : public Component {
public:
    std::vector<Ref<SceneObject>> copyPriority;
    float lerpSpeed = 0;  // share of the way a second

    void onFrame() override;
};

/// Goes after the target, or the player when there is none.
class TrackPosition : public Component {
public:
    Ref<SceneObject> target;
    Vec3 offset{0};
    float lerpValue = 1;        // share of the way a frame
    bool useDeltaTime = false;  // a second instead

    void onFrame() override;
};

class TrackRotation : public Component {
public:
    Ref<SceneObject> target;

    void onFrame() override;
};

class TrackTransform : public Component {
public:
    Ref<SceneObject> target;

    void onFrame() override;
};
