#pragma once
#include "engine/engine.h"

/// The soft rim where water meets a shore: a strip along a chain of points, opaque there and gone at
/// its outer edge. Built at the start, unless the scene gives its object a mesh, and when asked.
class WaterEdgeGenerator : public Component {
public:
    std::vector<Vec3> pointList;  // in the object's space
    bool loop = true;             // the last point is joined to the first
    bool clockwise = true;        // seen from above; else the strip lies on the other side
    float size = 3;               // its width
    float density = 1;            // length of one picture along it
    float depth = 1;              // pictures across

    void CalcNormals();

    void onStart() override;

private:
    /// Outwards from the edge that begins at a point.
    Vec3 normalAt(std::size_t edge) const;
};
