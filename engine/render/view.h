#pragma once
#include <array>

#include "engine/render/camera.h"
#include "engine/render/graphics.h"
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

/// From now on programs draw this view.
void useView(const shaderText::View& view);

/// Where a program keeps the view.
class ViewPlace {
public:
    ViewPlace() = default;
    explicit ViewPlace(GLuint program);
    /// To the program in use, unless it has it already.
    void send();

private:
    std::array<GLint, 22> places{};
    std::uint32_t sent = 0;
};

/// How a camera's view and the surroundings reach the shaders. Suns and shadows are still missing.
shaderText::View describeView(const Camera& camera, Vec2 pictureSize);
