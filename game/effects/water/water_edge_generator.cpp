/*
 * Builds a flat-shaded strip of quads along a chain of points, one for each edge, white at the
 * chain and clear at the outer side. CalcNormals walks the edges, pushes their ends out by the
 * directions from normalAt, and replaces the renderer's mesh.
 */
#include "game/effects/water/water_edge_generator.h"

#include "engine/render/mesh_renderer.h"

COMPONENT(WaterEdgeGenerator, Component,
          FIELDS(pointList, loop, clockwise, size, density, depth) CALLS(CalcNormals))

Vec3 WaterEdgeGenerator::normalAt(std::size_t edge) const {
    const std::size_t count = pointList.size();
    const Vec3 from = pointList[edge % count], to = pointList[(edge + 1) % count];
    // Level even where the edge slopes, since it is square to the upright axis. An edge along +x
    // gives +z, or -z without clockwise. Neighbouring points must differ in more than height, or
    // there is no direction to find.
    return unit(glm::cross(to - from, axis::up)) * (clockwise ? 1.0f : -1.0f);
}

void WaterEdgeGenerator::onStart() {
    const auto* renderer = object().get<MeshRenderer>();
    if (renderer && !renderer->mesh) CalcNormals();
}

void WaterEdgeGenerator::CalcNormals() {
    const std::size_t count = pointList.size();
    auto* renderer = object().get<MeshRenderer>();
    if (count < 2 || !renderer) return;
    // Four points make four edges in a loop, three in an open chain.
    const std::size_t edges = loop ? count : count - 1;
    // At a corner the strip is pushed out between the normals of both edges.
    const auto outwards = [&](std::size_t point) {
        if (!loop && point == 0) return normalAt(0);
        if (!loop && point == edges) return normalAt(edges - 1);
        // Adding count before taking 1 keeps the unsigned index from falling below zero at point
        // 0; normalAt wraps it. The push has length size along the middle, so at a right-angled
        // corner with size 3 the rim lies about 2.1 from either edge.
        return unit(normalAt(point + count - 1) + normalAt(point));
    };
    MeshData strip;
    // Carried from edge to edge so the picture runs on without a seam: with density 2, an edge of
    // length 3 that begins at 4 spans 2 to 3.5.
    float along = 0;
    for (std::size_t i = 0; i < edges; ++i) {
        const Vec3 from = pointList[i], to = pointList[(i + 1) % count];
        const float end = along + distance(from, to);
        const auto first = std::uint32_t(strip.points.size());
        const float outer = i + 1 < count ? depth : 1;  // the closing edge has one picture across
        strip.points.insert(strip.points.end(),
                            {from, from + outwards(i) * size, to, to + outwards(i + 1) * size});
        strip.uvs.insert(strip.uvs.end(), {{along / density, 0},
                                           {along / density, outer},
                                           {end / density, 0},
                                           {end / density, outer}});
        strip.colours.insert(strip.colours.end(),
                             {Colour::white, Colour::clear, Colour::white, Colour::clear});
        strip.normals.insert(strip.normals.end(), 4, axis::up);
        // The points go inner, outer, inner, outer, and the two triangles share the diagonal from
        // 1 to 2.
        for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3})
            strip.corners.push_back(first + corner);
        along = end;
    }
    renderer->mesh = Mesh::make(std::move(strip));
}
