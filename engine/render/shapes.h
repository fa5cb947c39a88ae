#pragma once
#include <functional>
#include <span>

#include "engine/render/mesh.h"

/// Primitives, centred, with smooth normals where they are round. Sizes are full extents, not
/// halves. `smoothness` is the number of segments.
namespace shapes {

/// With a bevel the edges are rounded off in two steps and catch the light.
MeshData box(Vec3 size, float bevel = 0);
/// A bevelled box without underside at a quarter of the triangles: for walls of thousands of them.
MeshData block(Vec3 size, float bevel);
MeshData sphere(float radius, int smoothness = 20);
/// A lathe: a profile of points (distance from the axis, height), from below to above, rotated
/// about the vertical axis. Corners sharper than 60 degrees stay hard. An `arc` below 360 degrees
/// leaves a slice around the forward axis, with closed ends.
MeshData turned(std::span<const Vec2> line, int smoothness = 24, float arc = 360);
/// Vertical; `height` includes both caps. The upper end may have a radius of its own, for limbs.
MeshData capsule(float radius, float height, float topRadius, int smoothness = 16);
/// `topRadius` 0 gives a cone.
MeshData cylinder(float radius, float height, float topRadius, float bevel = 0,
                  int smoothness = 24);
/// A horizontal torus.
MeshData ring(float radius, float thickness, int smoothness = 32);
/// Horizontal, facing up; each side divided into `cells`.
MeshData plane(Vec2 size, int cells = 1);
/// A plane with heights.
MeshData heightfield(Vec2 size, int cells, const std::function<float(float, float)>& height);
/// A vertical quad that faces -z.
MeshData square(Vec2 size);

/// A table with "shape" and its measures, or with "parts", a list of such tables. Each may add its
/// place, colour and bone: docs/rendering.md shows them all.
MeshData read(const Json& from, FieldSource& source);

}  // namespace shapes
