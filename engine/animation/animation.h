#pragma once
#include "engine/scene/world.h"

/// Runs timelines and animators, then inverse kinematics and spring bones. Without it
/// parameters can still be set and asked, but nothing moves.
class Animation final : public WorldPart {
public:
    ~Animation() override;
    void animate(float frameTime) override;
    void pose(float frameTime) override;
};
