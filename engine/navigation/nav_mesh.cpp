/*
 * Builds a mesh of walkable ground from triangles with Recast, tile by tile on several threads,
 * and finds paths on it with Detour. The constructor has a Builder measure the ground, choose the
 * cell size and make the tiles, then sets up the query on the finished mesh. Cuts given there only
 * draw borders between polygons; close() later shuts or opens the polygons within cuts by their
 * flags, which the searches heed, so nothing is built anew. Without ground there is no mesh:
 * close() does nothing and searches come back without a result.
 */
#include "engine/navigation/nav_mesh.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <atomic>
#include <cmath>
#include <thread>

namespace {

constexpr float walkerHeight = 1.6f;
constexpr float highestStep = 0.5f;
constexpr float steepestSlope = 50;

// How finely the ground is looked at. A very large level gets larger cells instead of more tiles.
constexpr float finestCell = 0.25f;
// With the finest cell a tile is 128 * 0.25 = 32 units wide, and 32 of them cover 1024 units.
// Wider ground makes the cells grow.
constexpr int tileCells = 128;
constexpr int mostTilesAlongSide = 32;
// Takes over from the finest cell beyond 125000 units from the origin: at 500000 the cells are 1
// unit wide.
constexpr float finestShare = 2e-6f;  // of the way from the origin: floats tell no less apart
constexpr float cellHeight = 0.1f;

constexpr int mostPolygonsOfPath = 1024;
constexpr int mostSearched = 2048;      // polygons; bounds the time of a search that finds no way
constexpr unsigned short walkable = 1;  // the flag of polygons that no cut closes

/// Cuts need areas of their own for borders between them; more than there are numbers for may
/// share one unless they touch.
constexpr int firstCutArea = 1, cutAreas = 60;

// Lets a unique_ptr free what Recast allocates by the function that belongs to it, on early
// returns as well.
template <class T, void (*release)(T*)>
struct Release {
    void operator()(T* thing) const { release(thing); }
};
template <class T, void (*release)(T*)>
using Owned = std::unique_ptr<T, Release<T, release>>;

using CompactField = Owned<rcCompactHeightfield, rcFreeCompactHeightfield>;

/// What Detour keeps of a tile.
struct TileData {
    // Allocated by Detour and owned by nobody until the mesh takes it in build(). Null when the
    // tile has no ground to walk on or could not be built.
    unsigned char* bytes = nullptr;
    int size = 0;
};

/// Builds the tiles of a mesh, each by itself, so that all processors can take part.
class Builder {
public:
    // Keeps references, so both must outlive the builder. The ground must have at least one point.
    Builder(const Triangles& ground, const std::vector<NavMesh::Cut>& cuts)
        : ground(ground), cuts(cuts) {
        rcCalcBounds(&ground.points.front().x, int(ground.points.size()), &bounds.min.x,
                     &bounds.max.x);
        const float side = std::max(bounds.size().x, bounds.size().z);
        const Vec3 far = glm::max(glm::abs(bounds.min), glm::abs(bounds.max));
        // The largest of three demands wins. Ground 2048 wide near the origin needs 2048 / (32 *
        // 128) = 0.5, so its tiles are 64 wide and 32 of them reach across.
        cell = std::max({finestCell, side / float(mostTilesAlongSide * tileCells),
                         std::max(far.x, far.z) * finestShare});
        if (cell > finestCell)
            logInfo("The ground is ", side, " units wide and reaches as far as ", far,
                    ": paths see nothing smaller than ", cell);
        tilesAlongX = tilesFor(bounds.size().x);
        tilesAlongZ = tilesFor(bounds.size().z);
    }
    dtNavMesh* build() const;

private:
    int tilesFor(float length) const {
        // Ground 100 units long with tiles of 32 needs 3.125, so 4. The lower bound gives ground
        // without any width one tile, and the upper one catches rounding.
        return std::clamp(int(std::ceil(length / tileSize())), 1, mostTilesAlongSide);
    }
    float tileSize() const { return cell * float(tileCells); }
    rcConfig settings(int tileX, int tileZ) const;
    CompactField findStandingRoom(rcContext& context, const rcConfig& settings) const;
    TileData buildTile(int tileX, int tileZ) const;

    const Triangles& ground;
    const std::vector<NavMesh::Cut>& cuts;
    Bounds bounds;
    float cell = finestCell;
    int tilesAlongX = 1, tilesAlongZ = 1;
};

dtNavMesh* Builder::build() const {
    std::vector<TileData> tiles(std::size_t(tilesAlongX * tilesAlongZ));
    // The threads draw tile numbers from this counter. Each number is given out once and each tile
    // has its own slot, so the results need no lock. With 3 tiles along x, number 7 is the tile at
    // x 1, z 2.
    std::atomic<int> next = 0;
    const auto work = [&] {
        for (int i; (i = next++) < int(tiles.size());)
            tiles[std::size_t(i)] = buildTile(i % tilesAlongX, i / tilesAlongX);
    };
    const std::size_t processors = std::thread::hardware_concurrency();  // 0: not known
    // One fewer than the threads wanted, as this one works, too. There are never more threads than
    // tiles, and an unknown number of processors counts as one.
    std::vector<std::thread> helpers(std::clamp<std::size_t>(processors, 1, tiles.size()) - 1);
    for (std::thread& helper : helpers) helper = std::thread(work);
    work();
    // The tiles may only be read once all helpers are done.
    for (std::thread& helper : helpers) helper.join();

    dtNavMeshParams parts{};
    rcVcopy(parts.orig, &bounds.min.x);
    parts.tileWidth = parts.tileHeight = tileSize();
    parts.maxTiles = mostTilesAlongSide * mostTilesAlongSide;
    // With references of 32 bits, 1024 tiles take 10 and 4096 polygons take 12, which leaves 10
    // for Detour's salt, the fewest that init() accepts.
    parts.maxPolys = 1 << 12;  // in a tile: what is left in a reference beside the tile's number
    dtNavMesh* mesh = dtAllocNavMesh();
    mesh->init(&parts);
    // With DT_TILE_FREE_DATA the mesh frees the bytes of a tile it has taken. One that it refuses
    // is still ours to free. Empty tiles are left out.
    for (const TileData& tile : tiles)
        if (tile.bytes &&
            dtStatusFailed(mesh->addTile(tile.bytes, tile.size, DT_TILE_FREE_DATA, 0, nullptr)))
            dtFree(tile.bytes);
    return mesh;
}

rcConfig Builder::settings(int tileX, int tileZ) const {
    rcConfig settings{};
    settings.cs = cell;
    settings.ch = cellHeight;
    settings.walkableSlopeAngle = steepestSlope;
    // Recast counts in cells: 1.6 becomes 16 and the step of 0.5 becomes 5. Height and radius are
    // rounded up and the step down, so rounding never lets a walker through where he doesn't fit.
    settings.walkableHeight = int(std::ceil(walkerHeight / cellHeight));
    settings.walkableClimb = int(highestStep / cellHeight);
    settings.walkableRadius = int(std::ceil(NavMesh::walkerRadius / cell));
    settings.maxEdgeLen = tileCells / 2;
    settings.maxSimplificationError = 1.3f;
    // Both areas count cells: at the finest cell, 30 of them are about 1.9 square units. Smaller
    // patches that stand alone are dropped, and regions below the second number are joined to
    // neighbours where possible.
    settings.minRegionArea = 30;
    settings.mergeRegionArea = 400;
    settings.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    settings.detailSampleDist = 6 * cell;
    settings.detailSampleMaxError = cellHeight;

    // A tile sees a little of its neighbours, so that their borders fit.
    settings.borderSize = settings.walkableRadius + 3;
    settings.tileSize = tileCells;
    // The border lies on both sides of the tile, and the box below is widened by the same amount.
    // Size and box must agree, or the cells would be shifted against the ground.
    settings.width = settings.height = tileCells + 2 * settings.borderSize;
    const float border = float(settings.borderSize) * cell;
    const float x = bounds.min.x + float(tileX) * tileSize();
    const float z = bounds.min.z + float(tileZ) * tileSize();
    const Vec3 low(x - border, bounds.min.y, z - border);
    const Vec3 high(x + tileSize() + border, bounds.max.y, z + tileSize() + border);
    rcVcopy(settings.bmin, &low.x);
    rcVcopy(settings.bmax, &high.x);
    return settings;
}

/// The surfaces of a tile that somebody could stand on, with room above them and away from walls.
CompactField Builder::findStandingRoom(rcContext& context, const rcConfig& settings) const {
    // The solid field is only needed on the way to the compact one and goes at the end of this
    // function.
    const Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *field, settings.width, settings.height, settings.bmin,
                             settings.bmax, settings.cs, settings.ch))
        return nullptr;
    for (std::size_t i = 0; i + 2 < ground.corners.size(); i += 3) {
        const Vec3 triangle[] = {ground.points[ground.corners[i]],
                                 ground.points[ground.corners[i + 1]],
                                 ground.points[ground.corners[i + 2]]};
        // Every tile goes through all triangles, so those that miss its box, seen from above, are
        // dropped early.
        const Vec3 low = glm::min(glm::min(triangle[0], triangle[1]), triangle[2]);
        const Vec3 high = glm::max(glm::max(triangle[0], triangle[1]), triangle[2]);
        if (high.x < settings.bmin[0] || low.x > settings.bmax[0] || high.z < settings.bmin[2] ||
            low.z > settings.bmax[2])
            continue;
        const int corners[] = {0, 1, 2};
        // Stays so unless the triangle faces up and is flat enough. Steep ones are drawn all the
        // same, because they still stand in the way.
        unsigned char area = RC_NULL_AREA;
        rcMarkWalkableTriangles(&context, settings.walkableSlopeAngle, &triangle[0].x, 3, corners,
                                1, &area);
        rcRasterizeTriangle(&context, &triangle[0].x, &triangle[1].x, &triangle[2].x, area, *field,
                            settings.walkableClimb);
    }
    // Works on the finished field, and the order counts: first low things that one can step onto
    // become walkable, then ledges and places with too little room above are taken out.
    rcFilterLowHangingWalkableObstacles(&context, settings.walkableClimb, *field);
    rcFilterLedgeSpans(&context, settings.walkableHeight, settings.walkableClimb, *field);
    rcFilterWalkableLowHeightSpans(&context, settings.walkableHeight, *field);
    CompactField compact(rcAllocCompactHeightfield());
    // The erosion takes away a rim as wide as the walker, so that a path may be followed by his
    // middle without touching walls.
    if (!rcBuildCompactHeightfield(&context, settings.walkableHeight, settings.walkableClimb,
                                   *field, *compact) ||
        !rcErodeWalkableArea(&context, settings.walkableRadius, *compact))
        return nullptr;
    return compact;
}

TileData Builder::buildTile(int tileX, int tileZ) const {
    // Without log and timers. Each tile has its own, so the threads share none.
    rcContext context(false);
    const rcConfig settings = this->settings(tileX, tileZ);
    const CompactField field = findStandingRoom(context, settings);
    if (!field) return {};
    // After the erosion, so that a cut takes no rim from the ground around it. Regions do not grow
    // across different areas, which puts polygon borders along the cut. The numbers run from 1 to
    // 60, and the 61st cut gets 1 again.
    for (std::size_t i = 0; i < cuts.size(); ++i)
        rcMarkConvexPolyArea(&context, &cuts[i].corners[0].x, 4, cuts[i].bottom, cuts[i].top,
                             (unsigned char)(firstCutArea + i % cutAreas), *field);

    const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    const Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
    const Owned<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    // Each step reads what the one before it has made, and the first failure ends the chain. No
    // contours means that there is nothing to walk on here, which also gives an empty tile.
    if (!rcBuildDistanceField(&context, *field) ||
        !rcBuildRegions(&context, *field, settings.borderSize, settings.minRegionArea,
                        settings.mergeRegionArea) ||
        !rcBuildContours(&context, *field, settings.maxSimplificationError, settings.maxEdgeLen,
                         *contours) ||
        contours->nconts == 0 ||
        !rcBuildPolyMesh(&context, *contours, settings.maxVertsPerPoly, *polygons) ||
        !rcBuildPolyMeshDetail(&context, *polygons, *field, settings.detailSampleDist,
                               settings.detailSampleMaxError, *detail))
        return {};
    // Everything starts open, also within the cuts, until close() is called.
    std::fill_n(polygons->flags, polygons->npolys, walkable);

    // Only points into the meshes above. Detour copies them into one block of its own, so they may
    // be freed on return.
    dtNavMeshCreateParams parts{};
    parts.verts = polygons->verts;
    parts.vertCount = polygons->nverts;
    parts.polys = polygons->polys;
    parts.polyAreas = polygons->areas;
    parts.polyFlags = polygons->flags;
    parts.polyCount = polygons->npolys;
    parts.nvp = polygons->nvp;
    parts.detailMeshes = detail->meshes;
    parts.detailVerts = detail->verts;
    parts.detailVertsCount = detail->nverts;
    parts.detailTris = detail->tris;
    parts.detailTriCount = detail->ntris;
    // In units of the world, unlike the same three in the settings, which count cells.
    parts.walkableHeight = walkerHeight;
    parts.walkableRadius = NavMesh::walkerRadius;
    parts.walkableClimb = highestStep;
    parts.tileX = tileX;
    // Detour's second tile axis is the world's z.
    parts.tileY = tileZ;
    rcVcopy(parts.bmin, polygons->bmin);
    rcVcopy(parts.bmax, polygons->bmax);
    parts.cs = settings.cs;
    parts.ch = settings.ch;
    parts.buildBvTree = true;
    TileData tile;
    // On failure the bytes stay null, and build() leaves the tile out.
    dtCreateNavMeshData(&parts, &tile.bytes, &tile.size);
    return tile;
}

Vec3 toVec(const float* v) { return {v[0], v[1], v[2]}; }

/// Without walking on what is closed.
dtQueryFilter openGround() {
    dtQueryFilter filter;
    // A polygon passes if it has one of these flags, so one whose flags are 0 is never entered.
    filter.setIncludeFlags(walkable);
    return filter;
}

/// The polygon nearest to a place, and the place on it; 0 when there is none.
dtPolyRef nearest(const dtNavMeshQuery& query, Vec3 to, Vec3 within, Vec3& place) {
    // The search covers a box that reaches as far as `within` to both sides on each axis. When it
    // finds nothing, this stays 0 and `place` is left as it was.
    dtPolyRef polygon = 0;
    const dtQueryFilter filter = openGround();
    query.findNearestPoly(&to.x, &within.x, &filter, &polygon, &place.x);
    return polygon;
}

/// Searches nearby first: a wide search is slow.
dtPolyRef nearest(const dtNavMeshQuery& query, Vec3 to, Vec3& place) {
    // Each size is tried only when the smaller one found nothing; ground outside the largest box
    // is not found.
    for (const Vec3& within : {Vec3(1, 2, 1), Vec3(5, 8, 5), Vec3(50, 50, 50)})
        if (const dtPolyRef polygon = nearest(query, to, within, place)) return polygon;
    return 0;
}

}  // namespace

NavMesh::NavMesh(const Triangles& ground, const std::vector<Cut>& cuts)
    : mesh(nullptr, dtFreeNavMesh), query(dtAllocNavMeshQuery(), dtFreeNavMeshQuery) {
    // There would be no points to measure. The mesh stays null, which the other methods check
    // before they touch the query.
    if (ground.corners.empty()) return;
    mesh.reset(Builder(ground, cuts).build());
    query->init(mesh.get(), mostSearched);
}
NavMesh::~NavMesh() = default;

bool NavMesh::Cut::contains(Vec3 point) const {
    if (point.y < bottom || point.y > top) return false;
    // Seen from above, a point is inside when no two sides have it on different hands, whichever
    // way round the corners go. For a square from (0, 0) to (2, 2), the point (1, 1) gives 2 at
    // each side, while (3, 1) gives 2 at the first and -2 at the second, so it is outside. A point
    // on the border gives 0 and counts as inside.
    bool left = false, right = false;
    for (int i = 0; i < 4; ++i) {
        const Vec3 side = corners[(i + 1) % 4] - corners[i], to = point - corners[i];
        const float turn = side.x * to.z - side.z * to.x;
        left |= turn > 0;
        right |= turn < 0;
    }
    return !(left && right);
}

// Takes the whole list of what is closed now: polygons in none of these cuts are opened again.
void NavMesh::close(const std::vector<Cut>& cuts) {
    for (int t = 0; mesh && t < mesh->getMaxTiles(); ++t) {
        // Detour's getTile() for a mesh that isn't const is private, so the cast picks the public
        // one.
        const dtMeshTile& tile = *const_cast<const dtNavMesh&>(*mesh).getTile(t);
        // Slots without a tile have no header and are passed over.
        const int count = tile.header ? tile.header->polyCount : 0;
        const dtPolyRef first = mesh->getPolyRefBase(&tile);
        for (int i = 0; i < count; ++i) {
            const dtPoly& polygon = tile.polys[i];
            // The centre decides for the whole polygon. That fits cuts that were given to the
            // constructor, since polygon borders run along them.
            Vec3 centre(0);
            for (int corner = 0; corner < polygon.vertCount; ++corner)
                centre += toVec(&tile.verts[3 * polygon.verts[corner]]) / float(polygon.vertCount);
            const bool closed = std::any_of(cuts.begin(), cuts.end(),
                                            [&](const Cut& cut) { return cut.contains(centre); });
            // The polygon's number fills the lowest bits of a reference, so it can be put into the
            // tile's base.
            mesh->setPolyFlags(first | dtPolyRef(i), closed ? 0 : walkable);
        }
    }
}

// Goes in two steps: a chain of neighbouring polygons from start to end, then the shortest line
// through that chain. The query keeps its search nodes in itself, so a NavMesh serves one search
// at a time.
NavPath NavMesh::findPath(Vec3 from, Vec3 to) const {
    NavPath path;
    if (!mesh) return path;
    Vec3 start(0), end(0);
    const dtPolyRef first = nearest(*query, from, start), last = nearest(*query, to, end);
    if (!first || !last) return path;

    dtPolyRef polygons[mostPolygonsOfPath];
    int count = 0;
    const dtQueryFilter filter = openGround();
    query->findPath(first, last, &start.x, &end.x, &filter, polygons, &count, mostPolygonsOfPath);
    if (count == 0) return path;
    // It may end on the way, as near as one can get.
    if (polygons[count - 1] != last)
        query->closestPointOnPoly(polygons[count - 1], &to.x, &end.x, nullptr);

    Vec3 points[mostPolygonsOfPath];
    int pointCount = 0;
    // Gives the start, the corners where the way bends and the end, at most as many as the array
    // holds.
    query->findStraightPath(&start.x, &end.x, polygons, count, &points[0].x, nullptr, nullptr,
                            &pointCount, mostPolygonsOfPath);
    path.failed = pointCount == 0;
    path.points.assign(points, points + pointCount);
    for (int i = 1; i < pointCount; ++i) path.length += distance(points[i - 1], points[i]);
    return path;
}

std::optional<Vec3> NavMesh::nearestPoint(Vec3 to, float within) const {
    Vec3 place(0);
    // The box reaches farther at its corners than `within`: for 1, a place 0.9 away along both x
    // and z is found although its distance is about 1.27. Hence the second test.
    if (!mesh || !nearest(*query, to, Vec3(within), place) || distance(to, place) > within)
        return std::nullopt;
    return place;
}
