#pragma once
#include <array>

#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/render/shader_text.h"

/// The six planes around what a camera or a light sees.
class Frustum {
public:
    Frustum() = default;
    /// Without the near plane it also contains everything that casts shadows into it.
    explicit Frustum(const Mat4& worldToClip, bool hasNearPlane = true);
    bool touches(const Bounds& box) const;
    /// It and whatever is before it by up to `way`: things whose shadows fall that way into it.
    Frustum reachedOn(Vec3 way) const;
    /// The same one in the space of an object.
    Frustum inObject(const Mat4& toWorld) const;

private:
    std::array<Vec4, 6> planes{};
};

/// Sets the uniforms of all programs.
void useView(const shaderText::View& view);

/// A program's locations of the view's uniforms.
class ViewPlace {
public:
    ViewPlace() = default;
    explicit ViewPlace(GLuint program);
    /// Updates the program in use when the view has changed.
    void send();

private:
    std::array<GLint, 22> places{};
    std::uint32_t sent = 0;
};

/// The uniforms of a camera, without suns and shadows: see Lighting::prepare.
shaderText::View describeView(const Camera& camera, Vec2 pictureSize);
