#pragma once
#include <vector>

#include "engine/core/triangles.h"

/// Neighbouring triangles of a large mesh. A level's ground is one mesh, but the camera sees little
/// of it: only the pieces in view are drawn.
struct MeshPiece {
    Bounds bounds;
    Triangles::Part corners;
};

/// Brings the triangles of one part into such an order that neighbours follow each other. None for a
/// small part, which stays whole.
std::vector<MeshPiece> cutIntoPieces(Triangles& mesh, int part);
