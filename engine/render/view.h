#pragma once
#include <array>

#include "engine/render/camera.h"
#include "engine/render/shader_text.h"

/// The space that a camera or a light sees, between six planes.
class Frustum {
public:
    Frustum() = default;
    /// Without the near plane it reaches back without end: for what throws shadows into it.
    explicit Frustum(const Mat4& worldToClip, bool hasNearPlane = true);
    bool touches(const Bounds& box) const;

private:
    std::array<Vec4, 6> planes{};
};

/// How a camera's view and the surroundings reach the shaders. Suns and shadows are still missing.
shaderText::View describeView(const Camera& camera, Vec2 pictureSize);
