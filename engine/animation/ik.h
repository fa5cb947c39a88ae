#pragma once
#include <vector>

#include "engine/scene/component.h"

/// Changes bones after the animators have posed them and before the late hooks run. Bones that
/// scene data leaves out are found below the object by their usual names: Head, Spine, ArmL, …
/// A bone looks and points along its forward axis unless told otherwise.
class PoseSolver : public Component {
public:
    float weight = 1;  // 0 leaves the animated pose as it is

    /// The engine calls it once a frame.
    virtual void solve() = 0;

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// Turns the head, and the body a little, towards a target.
class LookAtSolver : public PoseSolver {
public:
    Ref<SceneObject> target;
    Ref<SceneObject> head;
    std::vector<Ref<SceneObject>> spine;  // from the hips up
    float headWeight = 1;
    float bodyWeight = 0.3f;
    float widest = 80;  // degrees to the side; what is farther behind draws less and less

    void solve() override;
};

/// Looks at a target like LookAtSolver and reaches for others with both hands.
class BodySolver : public LookAtSolver {
public:
    struct Hand {
        Ref<SceneObject> target;
        float weight = 0;
        float turnWeight = 0;                 // how much it takes of the target's rotation
        std::vector<Ref<SceneObject>> bones;  // from the shoulder to the hand
    };
    Hand left, right;

    void solve() override;
};

/// Bends a row of bones until what they hold points at the target.
class AimSolver : public PoseSolver {
public:
    Ref<SceneObject> target;
    Ref<SceneObject> pointer;             // a weapon or the hand; below the last bone or itself
    Vec3 pointing = axis::forward;        // its axis that aims
    std::vector<Ref<SceneObject>> bones;  // from the body outwards

    void solve() override;
};

/// Bends a row of bones until the last of them is at the target, or as near as it can be.
class LimbSolver : public PoseSolver {
public:
    Ref<SceneObject> target;
    std::vector<Ref<SceneObject>> bones;  // from the body outwards

    void solve() override;
};
