#pragma once
#include <vector>

#include "engine/core/component.h"

/// Lets a bone and all below it swing after the movements of what they hang on: a skirt, a
/// plume, a branch. Works on top of whatever pose the animators give.
class SpringBone : public Component {
public:
    Ref<SceneObject> root;    // none: the own object
    float damping = 0.1f;     // 0 swings for long, 1 not at all
    float elasticity = 0.1f;  // how hard it strives back to its pose, 0..1
    float weight = 1;         // 0 shows the pose alone
    Vec3 gravity{0};          // units per second, every second
    Vec3 end{0, 1, 0};        // where a last bone ends, seen from it

    void solve(float frameTime);

protected:
    void joinWorld() override;
    void leaveWorld() override;
};
