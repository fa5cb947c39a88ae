#pragma once
#include "engine/engine.h"

/// Turns the posed figure below it into still meshes: a statue that costs as little as a stone.
class SkinnedMeshBaker : public Component {
public:
    void onStart() override;
};

/// Keeps the figure below it in the picture whatever its clips do: it counts as so large.
class SkinnedMeshFixer : public Component {
public:
    float maxSize = 20;

    void onCreate() override { enlarge(); }
    void onStart() override { enlarge(); }  // with what has been added since

private:
    void enlarge();
};
