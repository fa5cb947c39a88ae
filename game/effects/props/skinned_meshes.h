#pragma once
#include "engine/engine.h"

/// Turns the posed figure below it into still meshes: a statue that costs as little as a stone.
class SkinnedMeshBaker : public Component {
public:
    void onStart() override;
};
