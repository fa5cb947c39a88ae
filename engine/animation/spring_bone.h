#pragma once
#include <vector>

#include "engine/scene/component.h"

/// Lets a bone and all below it swing after the movements of what they hang on: a skirt, a
/// plume, a branch. Works on top of whatever pose they are given.
class SpringBone : public Component {
public:
    Ref<SceneObject> root;    // none: the own object
    float damping = 0.1f;     // 0 swings for long, 1 not at all
    float elasticity = 0.1f;  // how hard it is pulled back to its pose: 0 to 1
    float weight = 1;         // 0 shows the pose alone
    Vec3 gravity{0};          // units per second, every second
    Vec3 end{0, 1, 0};        // where a bone without children ends, seen from it

    /// The engine calls it once a frame.
    void solve(float frameTime);

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    /// Its far end is a weight on a spring; the bone points at it.
    struct Bone {
        Ref<SceneObject> object;
        Vec3 end;       // seen from the bone
        Vec3 joint{0};  // the rest is in the world
        Vec3 weight{0}, before{0};
    };
    void collect(SceneObject& object);
    void swing(Bone& bone, int steps);

    std::vector<Bone> bones;  // parents first
    float pendingSteps = 0;
};
