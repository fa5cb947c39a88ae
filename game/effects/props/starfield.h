#pragma once
#include "engine/engine.h"

/// Fills a box with stars; the same seed gives the same sky.
class Starfield : public Component {
public:
    int seed = 9521;
    int maxStars = 0;
    Ref<SceneObject> prefabStar;
    Vec3 bounds{1};
    float minScale = 1, maxScale = 1;

    /// Instead of those that are there.
    void Generate();
};
