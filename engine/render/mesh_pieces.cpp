/*
 * Sorts the triangles of one large part into square columns, so that each column's corners lie in
 * one run that can be drawn alone. The corners are rewritten within the part's own range, so the
 * other parts and the points stay as they are.
 */
#include "engine/render/mesh_pieces.h"

#include <algorithm>
#include <cmath>

std::vector<MeshPiece> cutIntoPieces(Triangles& mesh, int index) {
    constexpr std::uint32_t fewTriangles = 4000, inPiece = 300;
    const Triangles::Part whole{0, std::uint32_t(mesh.corners.size())};
    const Triangles::Part part = mesh.parts.empty() ? whole : mesh.parts[std::size_t(index)];
    const std::uint32_t count = part.cornerCount / 3;
    if (count < fewTriangles) return {};

    // A copy, because the corners are overwritten below while they are still being read.
    const std::vector<std::uint32_t> before(mesh.corners.begin() + part.firstCorner,
                                            mesh.corners.begin() + part.firstCorner + count * 3);
    Bounds around{mesh.points[before[0]], mesh.points[before[0]]};
    for (std::uint32_t corner : before) around.include(mesh.points[corner]);

    // Square columns across the two longest sides, row by row: neighbours in a row are drawn at once.
    const Vec3 size = around.size();
    const int least = size.y <= std::min(size.x, size.z) ? 1 : size.x <= size.z ? 0 : 2;
    const int across = least == 0 ? 1 : 0, along = least == 2 ? 1 : 2;
    // Sized for about 300 triangles each: 12000 on 100 by 100 give a side of sqrt(250) = 15.8, so
    // 7 by 7 columns. The added 1 keeps triangles at the far edge in range.
    const float side = std::sqrt(size[across] * size[along] * float(inPiece) / float(count));
    if (!(side > 0)) return {};  // no more than a line
    const int columns = int(size[across] / side) + 1, rows = int(size[along] / side) + 1;

    // A counting sort. It keeps the order within a piece, where triangles share points.
    std::vector<std::uint32_t> pieceOf(count), starts(std::size_t(columns * rows) + 1);
    for (std::uint32_t i = 0; i < count; ++i) {
        // The first corner alone decides, so pieces' bounds may overlap.
        const Vec3 from = (mesh.points[before[i * 3]] - around.min) / side;
        pieceOf[i] = std::uint32_t(int(from[along]) * columns + int(from[across]));
        // Counted one place further on, so that the sums below give each piece's start: counts 2,
        // 0, 3 become starts 0, 2, 2, 5.
        ++starts[pieceOf[i] + 1];
    }
    for (std::size_t i = 1; i < starts.size(); ++i) starts[i] += starts[i - 1];

    std::vector<MeshPiece> pieces(std::size_t(columns * rows));
    for (std::uint32_t i = 0; i < count; ++i) {
        MeshPiece& piece = pieces[pieceOf[i]];
        auto& [first, corners] = piece.corners;
        if (corners == 0) {
            first = part.firstCorner + starts[pieceOf[i]] * 3;
            piece.bounds = {Vec3(1e30f), Vec3(-1e30f)};
        }
        for (std::uint32_t k = 0; k < 3; ++k, ++corners) {
            mesh.corners[first + corners] = before[i * 3 + k];
            piece.bounds.include(mesh.points[before[i * 3 + k]]);
        }
    }
    std::erase_if(pieces, [](const MeshPiece& piece) { return piece.corners.cornerCount == 0; });
    return pieces;
}
