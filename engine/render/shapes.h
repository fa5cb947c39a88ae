#pragma once
#include <functional>
#include <span>

#include "engine/render/mesh.h"

/// Simple solids around their centre, with soft normals where they are round. Sizes are whole
/// ones, not halves. `smoothness` is the number of corners around.
namespace shapes {

/// With a bevel the edges are rounded off in two steps and catch the light.
MeshData box(Vec3 size, float bevel = 0);
/// A bevelled box without underside at a quarter of the triangles: for walls of thousands of them.
MeshData block(Vec3 size, float bevel);
MeshData sphere(float radius, int smoothness = 20);
/// Turned around the upright axis: a line of points (distance from the axis, height) from below to
/// above. Corners sharper than 60 degrees stay edges. An `arc` below 360 degrees leaves a slice, in
/// the middle of which is the forward axis; its ends are closed.
MeshData turned(std::span<const Vec2> line, int smoothness = 24, float arc = 360);
/// Stands upright; `height` with both caps. The upper end may have a radius of its own, for limbs.
MeshData capsule(float radius, float height, float topRadius, int smoothness = 16);
/// `topRadius` 0 gives a cone.
MeshData cylinder(float radius, float height, float topRadius, float bevel = 0,
                  int smoothness = 24);
/// A tube lying flat.
MeshData ring(float radius, float thickness, int smoothness = 32);
/// Level and seen from above; each side cut into `cells`.
MeshData plane(Vec2 size, int cells = 1);
/// Like the plane, lifted by `height(x, z)`.
MeshData heightfield(Vec2 size, int cells, const std::function<float(float, float)>& height);
/// A flat square that faces back along z, like a picture on a wall seen when looking forward.
MeshData square(Vec2 size);

/// A table with "shape" and its measures, or with "parts", a list of such tables. Each may add its
/// place, colour and bone: docs/rendering.md shows them all.
MeshData read(const Json& from, FieldSource& source);

}  // namespace shapes
