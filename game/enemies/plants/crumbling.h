#pragma once
#include "engine/engine.h"

class Drawable;

/// How a dead plant crumbles to nothing.
class Crumbling {
public:
    /// All that is seen of it.
    void take(const SceneObject& plant);
    /// Adds to its decay; answers whether it is gone.
    bool goOn(float step);

private:
    std::vector<Ref<Drawable>> meshes;
    float decay = 0;  // 0 whole, 2 gone
};
