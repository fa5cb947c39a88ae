#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/triangles.h"
#include "engine/navigation/navigation.h"

class dtNavMesh;
class dtNavMeshQuery;

/// The places on some triangles where somebody can walk.
class NavMesh {
public:
    /// Everybody shares one mesh, so it is made for the ordinary enemy.
    static constexpr float walkerRadius = 0.4f;

    /// Ground that may be closed: an upright box that may be turned.
    struct Cut {
        Vec3 corners[4];  // seen from above, in order
        float bottom = 0, top = 0;

        bool contains(Vec3 point) const;
        bool operator==(const Cut&) const = default;
    };

    /// The borders of these cuts become borders in the mesh, so that they close exactly.
    NavMesh(const Triangles& ground, const std::vector<Cut>& cuts);
    ~NavMesh();

    /// Opens all the rest.
    void close(const std::vector<Cut>& cuts);

    NavPath findPath(Vec3 from, Vec3 to) const;
    std::optional<Vec3> nearestPoint(Vec3 to, float within) const;

private:
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh;
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> query;
};
