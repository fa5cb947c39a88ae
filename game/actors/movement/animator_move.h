#pragma once
#include "engine/engine.h"

class Body;

/// Stands beside an animator on a child: its clips move the body above, but not into walls or others, nor
/// over an edge.
class AnimatorMove : public Component {
public:
    void onStart() override;
    void onRootMotion(Vec3 move, Quat turn) override;

private:
    Ref<Body> body;
};
