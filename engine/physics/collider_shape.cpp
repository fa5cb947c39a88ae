/*
 * Does the geometry of a ColliderShape in the collider's own space: nearest points, containment,
 * bounds, triangles and the matching Bullet shape. What `size` means depends on the kind: half
 * lengths of a box, radius and half straight length of round shapes, the scale of a mesh. Both
 * mesh kinds go through a shared SolidMesh, which builds its search tree and convex hull unscaled
 * at first need, so that the scale is applied by whoever uses them. The overlap functions at the
 * end of the chain compare two finished Bullet shapes.
 */
#include "engine/physics/collider_shape.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <LinearMath/btConvexHullComputer.h>

#include <unordered_map>

namespace {

// Corners are tried first, then edges, then the inside, and later tests count on the earlier ones
// having failed. With a = (0,0,0), b = (2,0,0), c = (0,2,0) and p = (1,-1,0), no corner fits;
// overC is -8, so p lies beyond ab, and 2 / (2 + 2) of the way along it gives (1,0,0).
Vec3 closestOnTriangle(Vec3 p, Vec3 a, Vec3 b, Vec3 c) {
    // Which corner, edge or side of the triangle the point lies before, by its shadows on them.
    const Vec3 ab = b - a, ac = c - a;
    const float abA = glm::dot(ab, p - a), acA = glm::dot(ac, p - a);
    if (abA <= 0 && acA <= 0) return a;
    const float abB = glm::dot(ab, p - b), acB = glm::dot(ac, p - b);
    if (abB >= 0 && acB <= abB) return b;
    const float abC = glm::dot(ab, p - c), acC = glm::dot(ac, p - c);
    if (acC >= 0 && abC <= acC) return c;
    // overA, overB and overC are the weights of the corners they are named after. One that isn't
    // positive puts the point on or beyond the opposite edge.
    const float overC = abA * acB - abB * acA;
    if (overC <= 0 && abA >= 0 && abB <= 0) return a + ab * (abA / (abA - abB));
    const float overB = abC * acA - abA * acC;
    if (overB <= 0 && acA >= 0 && acC <= 0) return a + ac * (acA / (acA - acC));
    const float overA = abB * acC - abC * acB;
    // The shadows on the edge bc, measured from b and from c, made from the products at hand.
    const float fromB = acB - abB, fromC = abC - acC;
    if (overA <= 0 && fromB >= 0 && fromC >= 0) return b + (c - b) * (fromB / (fromB + fromC));
    const float whole = overA + overB + overC;
    // Here the weights give the foot of the point on the face: for p = (0.5,0.5,3) above the same
    // triangle they are 8, 4 and 4, so a quarter of ab and of ac leads to (0.5,0.5,0). A triangle
    // without area has no weights and falls back to a.
    return whole == 0 ? a : a + ab * (overB / whole) + ac * (overC / whole);
}

// `from` has to be set before the first look. The infinite distance lets the first triangle win,
// and of equal ones the earlier stays.
struct Nearest {
    Vec3 from, point;
    float distance = std::numeric_limits<float>::infinity();

    void look(Vec3 a, Vec3 b, Vec3 c) {
        const Vec3 there = closestOnTriangle(from, a, b, c);
        const float away = ::distance(from, there);
        if (away < distance) distance = away, point = there;
    }
};

/// A scaled mesh shares the tree of the unscaled one.
btScaledBvhTriangleMeshShape scaled(SolidMesh& mesh, Vec3 scale) {
    // The result only points to the tree, so the SolidMesh must outlive it.
    return {&mesh.surface(), toBullet(scale)};
}

Vec3 closestOnSurface(SolidMesh& mesh, Vec3 scale, Vec3 from) {
    struct Look final : btTriangleCallback {
        Nearest nearest;
        void processTriangle(btVector3* corners, int, int) override {
            nearest.look(fromBullet(corners[0]), fromBullet(corners[1]), fromBullet(corners[2]));
        }
    } look;
    look.nearest.from = from;
    const auto shape = scaled(mesh, scale);
    const Vec3 low = mesh.bounds().min * scale, high = mesh.bounds().max * scale;
    // A mirrored scale swaps low and high, and clamp needs them in order.
    const Vec3 onBox = glm::clamp(from, glm::min(low, high), glm::max(low, high));
    // Ever larger boxes, until the nearest triangle found can't be beaten by one outside.
    const float whole = distance(from, onBox) + distance(low, high) + 1;
    // `whole` is more than the way to the farthest point of the mesh, so a box of that reach holds
    // every triangle and the loop ends. At 3 from a mesh with a diagonal of 12, `whole` is 16 and
    // the reach goes 3.25, 6.5, 13, 26 at most.
    for (float reach = distance(from, onBox) + whole / 64;; reach *= 2) {
        const btVector3 around(reach, reach, reach);
        shape.processAllTriangles(&look, toBullet(from) - around, toBullet(from) + around);
        // Whatever lies outside the box is farther away than `reach`, so a find within it is
        // final. One found in a corner of the box may be farther and needs another round.
        if (look.nearest.distance <= reach || reach > whole) return look.nearest.point;
    }
}

void addBox(Triangles& to, Vec3 centre, Vec3 half, const Mat4& place) {
    Triangles box;
    // The bits of the number choose the sides: 1 for x, 2 for y, 4 for z, so corner 5 lies at +x,
    // -y, +z.
    for (int corner = 0; corner < 8; ++corner)
        box.points.push_back(
            centre + half * Vec3(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1));
    // Two triangles for each side, all wound so that their normals point outwards.
    box.corners = {0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5, 0, 1, 5, 0, 5, 4,
                   2, 6, 7, 2, 7, 3, 0, 2, 3, 0, 3, 1, 4, 5, 7, 4, 7, 6};
    to.add(box, place);
}

/// A ball of eight sides that is cut in the middle and pulled apart by `toEnd`.
void addRound(Triangles& to, Vec3 centre, float radius, Vec3 toEnd, const Mat4& place) {
    constexpr int sides = 8, rings = 6;
    const Vec3 up = toEnd == Vec3(0) ? axis::up : unit(toEnd);
    // Must stand at a right angle to `up` for the ball to be round. That holds because `toEnd`
    // runs along one axis; a slanted one would need another choice.
    const Vec3 right = std::abs(up.x) > 0.9f ? axis::up : axis::right;
    const Vec3 forward = glm::cross(right, up);
    Triangles round;
    for (int ring = 0; ring <= rings; ++ring)
        for (int side = 0; side < sides; ++side) {
            // The middle ring stands twice, once at each end.
            const int level = ring < rings / 2 ? ring : ring - 1;
            // The seven rings get pitches of -90, -54, -18, -18, 18, 54 and 90 degrees. The two at
            // -18 sit at opposite ends, and the band between them is the straight wall; in a
            // sphere it has no area, like half the triangles at the poles.
            const float pitch = glm::radians(180.0f * (float(level) / (rings - 1) - 0.5f));
            const float yaw = glm::radians(360.0f * float(side) / sides);
            const Vec3 out = up * std::sin(pitch) +
                             (right * std::cos(yaw) + forward * std::sin(yaw)) * std::cos(pitch);
            round.points.push_back(centre + (ring < rings / 2 ? -toEnd : toEnd) + out * radius);
        }
    for (std::uint32_t ring = 0; ring < rings; ++ring)
        for (std::uint32_t side = 0; side < sides; ++side) {
            // The remainder joins the last side to the first.
            const std::uint32_t a = ring * sides + side, b = ring * sides + (side + 1) % sides;
            for (std::uint32_t corner : {a, a + sides, b + sides, a, b + sides, b})
                round.corners.push_back(corner);
        }
    to.add(round, place);
}

}  // namespace

// --- ColliderShape

Vec3 ColliderShape::toCapsuleEnd() const {
    Vec3 to(0);
    to[int(axis)] = size.y;
    return to;
}

Vec3 ColliderShape::shapeCentre() const {
    // `make` shifts a skin so that the middle of its box is the origin. Whoever places the made
    // shape has to add this point again.
    return kind == Kind::skin ? SolidMesh::of(mesh)->bounds().centre() * size : centre;
}

Bounds ColliderShape::bounds() const {
    Vec3 half(0);
    switch (kind) {
        case Kind::nothing: break;
        case Kind::box: half = size; break;
        case Kind::sphere: half = Vec3(size.x); break;
        case Kind::capsule: half = toCapsuleEnd() + Vec3(size.x); break;
        case Kind::surface:
        case Kind::skin: {
            const Bounds box = SolidMesh::of(mesh)->bounds();
            // A negative scale turns the box over: 1 to 3 at scale -2 becomes -2 to -6, so low and
            // high are sorted again.
            return {glm::min(box.min * size, box.max * size),
                    glm::max(box.min * size, box.max * size)};
        }
    }
    return {centre - half, centre + half};
}

Vec3 ColliderShape::closestPoint(Vec3 point) const {
    // Goes from the core, a centre or the nearest point of a capsule's middle line, out to the
    // radius. With radius 1 and a point 4 away that is a quarter of the way. The division is
    // reached only when the distance is above the radius, so never with zero.
    const auto towards = [&](Vec3 core) {
        const float away = distance(core, point);
        return away <= size.x ? point : core + (point - core) * (size.x / away);
    };
    switch (kind) {
        case Kind::nothing: return centre;
        case Kind::box: return glm::clamp(point, centre - size, centre + size);
        case Kind::sphere: return towards(centre);
        case Kind::capsule: {
            const Vec3 end = toCapsuleEnd();
            // `end` is zero on two axes, so this clamp keeps the point on the line between the
            // round ends.
            return towards(glm::clamp(point, centre - end, centre + end));
        }
        // The temporary pointer keeps the SolidMesh alive until the search has returned.
        case Kind::surface: return closestOnSurface(*SolidMesh::of(mesh), size, point);
        case Kind::skin: {
            if (contains(point)) return point;
            const auto solid = SolidMesh::of(mesh);
            const Triangles& skin = solid->skin();
            Nearest nearest{point, centre};
            // Corners are scaled before measuring, because under an uneven scale the nearest
            // triangle of the unscaled skin may be another one.
            for (std::size_t i = 0; i < skin.corners.size(); i += 3)
                nearest.look(skin.points[skin.corners[i]] * size,
                             skin.points[skin.corners[i + 1]] * size,
                             skin.points[skin.corners[i + 2]] * size);
            return nearest.point;
        }
    }
    return point;
}

bool ColliderShape::contains(Vec3 point) const {
    // A surface is only a sheet of triangles and has no inside.
    if (kind == Kind::nothing || kind == Kind::surface) return false;
    // Exact comparison works because `closestPoint` gives back the very same values for a point
    // inside.
    if (kind != Kind::skin) return closestPoint(point) == point;
    // Scaling the one point back spares scaling the whole skin, and under a mirrored scale the
    // normals still point outwards.
    const Vec3 unscaled = point / size;
    const auto solid = SolidMesh::of(mesh);
    const Triangles& skin = solid->skin();
    for (std::size_t i = 0; i < skin.corners.size(); i += 3) {
        const Vec3 a = skin.points[skin.corners[i]], b = skin.points[skin.corners[i + 1]],
                   c = skin.points[skin.corners[i + 2]];
        // In front of a single face is enough to be outside; a point on a face counts as inside.
        if (glm::dot(glm::cross(b - a, c - a), unscaled - a) > 0) return false;
    }
    // Without faces the loop rejects nothing, so an empty skin has to be refused here.
    return !skin.corners.empty();
}

void ColliderShape::addTriangles(Triangles& to, const Mat4& place) const {
    switch (kind) {
        case Kind::nothing: break;
        case Kind::box: addBox(to, centre, size, place); break;
        case Kind::sphere: addRound(to, centre, size.x, Vec3(0), place); break;
        case Kind::capsule: addRound(to, centre, size.x, toCapsuleEnd(), place); break;
        // Mesh triangles are unscaled, so here the scale goes into the matrix; the shapes above
        // carry it already.
        case Kind::surface: to.add(*mesh, glm::scale(place, size)); break;
        case Kind::skin: to.add(SolidMesh::of(mesh)->skin(), glm::scale(place, size)); break;
    }
}

// Gives null for a shape of nothing, which the caller has to expect.
std::unique_ptr<btCollisionShape> ColliderShape::make() const {
    switch (kind) {
        case Kind::nothing: break;
        case Kind::box: return std::make_unique<btBoxShape>(toBullet(size));
        case Kind::sphere: return std::make_unique<btSphereShape>(size.x);
        case Kind::capsule:
            // Bullet measures the height of a capsule between the centres of its round ends, hence
            // twice `size.y` without the radius.
            if (axis == CapsuleAxis::x)
                return std::make_unique<btCapsuleShapeX>(size.x, size.y * 2);
            if (axis == CapsuleAxis::z)
                return std::make_unique<btCapsuleShapeZ>(size.x, size.y * 2);
            return std::make_unique<btCapsuleShape>(size.x, size.y * 2);
        // The shape refers to the tree in the SolidMesh, so somebody must hold that for as long as
        // the shape lives.
        case Kind::surface:
            return std::make_unique<btScaledBvhTriangleMeshShape>(&SolidMesh::of(mesh)->surface(),
                                                                  toBullet(size));
        case Kind::skin: {
            auto skin = std::make_unique<btConvexHullShape>();
            const auto solid = SolidMesh::of(mesh);
            for (const Vec3& point : solid->skin().points)
                skin->addPoint(toBullet(point * size - shapeCentre()), false);
            // The simulation rounds the edges outwards by this much.
            skin->setMargin(0.005f);
            // The points were added without updating the box each time. It is worked out once
            // here, after the margin, which it includes.
            skin->recalcLocalAabb();
            return skin;
        }
    }
    return nullptr;
}

// --- Overlap

namespace {

bool overlap(const btConvexShape& a, const btTransform& placeA, const btConvexShape& b,
             const btTransform& placeB) {
    btGjkEpaSolver2::sResults result;
    const btVector3 way = placeB.getOrigin() - placeA.getOrigin();
    // The distance between the cores, without the roundness around them; none when they overlap.
    if (!btGjkEpaSolver2::Distance(&a, placeA, &b, placeB, way, result)) return true;
    // For spheres and capsules Bullet's margin is the radius: balls of radius 1 and 2 overlap
    // while their centres are at most 3 apart. Touching counts.
    return result.distance <= a.getMarginNonVirtual() + b.getMarginNonVirtual();
}

// Brings the convex shape into the space of the surface, so the triangles can be used as they
// come, with the identity as their place.
bool overlapSurface(const btConvexShape& a, const btTransform& placeA, const btConcaveShape& b,
                    const btTransform& placeB) {
    struct Look final : btTriangleCallback {
        const btConvexShape& shape;
        const btTransform place;
        bool found = false;
        Look(const btConvexShape& shape, const btTransform& place) : shape(shape), place(place) {}
        void processTriangle(btVector3* corners, int, int) override {
            // Bullet goes on through the remaining triangles after a hit, so they are skipped
            // here.
            if (found) return;
            btTriangleShape triangle(corners[0], corners[1], corners[2]);
            triangle.setMargin(0);
            found = overlap(shape, place, triangle, btTransform::getIdentity());
        }
    } look(a, placeB.inverse() * placeA);
    btVector3 min, max;
    // Only triangles near this box are looked at, not the whole surface.
    a.getAabb(look.place, min, max);
    b.processAllTriangles(&look, min, max);
    return look.found;
}

}  // namespace

bool overlap(const btCollisionShape& a, const btTransform& placeA, const btCollisionShape& b,
             const btTransform& placeB) {
    // Puts the convex shape first, whichever way round they came. Two surfaces never overlap, as
    // neither has an inside.
    if (!a.isConvex()) return b.isConvex() && overlap(b, placeB, a, placeA);
    const auto& convex = static_cast<const btConvexShape&>(a);
    if (b.isConvex()) return overlap(convex, placeA, static_cast<const btConvexShape&>(b), placeB);
    return overlapSurface(convex, placeA, static_cast<const btConcaveShape&>(b), placeB);
}

// --- SolidMesh

std::shared_ptr<SolidMesh> SolidMesh::of(const SharedTriangles& triangles) {
    // Holds the meshes weakly: colliders with the same triangles share one tree and hull, and
    // these go when the last user lets go.
    static std::unordered_map<const Triangles*, std::weak_ptr<SolidMesh>> all;
    if (const auto known = all.find(triangles.get()); known != all.end())
        if (auto mesh = known->second.lock()) return mesh;
    // Sweeping before each new entry keeps the map from filling up with meshes that are gone.
    std::erase_if(all, [](const auto& one) { return one.second.expired(); });
    auto mesh = std::make_shared<SolidMesh>(triangles);
    all[triangles.get()] = mesh;
    return mesh;
}

SolidMesh::SolidMesh(const SharedTriangles& triangles) : triangles(triangles) {
    // Starts from a real corner, since a box around zero would be too large for a mesh that lies
    // elsewhere. Points that no triangle uses don't count, and at least one corner must exist.
    box = {triangles->points[triangles->corners[0]], triangles->points[triangles->corners[0]]};
    for (const std::uint32_t corner : triangles->corners) box.include(triangles->points[corner]);
}

btBvhTriangleMeshShape& SolidMesh::surface() {
    if (!tree) {
        btIndexedMesh mesh;
        mesh.m_numTriangles = int(triangles->corners.size() / 3);
        // Bullet reads corners and points in place instead of copying them, so these arrays must
        // neither move nor change while the tree is in use.
        mesh.m_triangleIndexBase =
            reinterpret_cast<const unsigned char*>(triangles->corners.data());
        mesh.m_triangleIndexStride = 3 * sizeof(std::uint32_t);
        mesh.m_numVertices = int(triangles->points.size());
        mesh.m_vertexBase = reinterpret_cast<const unsigned char*>(triangles->points.data());
        mesh.m_vertexStride = sizeof(Vec3);
        vertices.addIndexedMesh(mesh, PHY_INTEGER);
        tree = std::make_unique<btBvhTriangleMeshShape>(&vertices, true);
        tree->setMargin(0);
        // Lets things slide over the seams between triangles.
        btGenerateInternalEdgeInfo(tree.get(), &edges);
    }
    return *tree;
}

const Triangles& SolidMesh::skin() {
    // An empty hull means it has not been computed yet; later calls return the stored one.
    if (hull.points.empty()) {
        btConvexHullComputer computer;
        computer.compute(&triangles->points[0].x, sizeof(Vec3), int(triangles->points.size()), 0,
                         0);
        for (int i = 0; i < computer.vertices.size(); ++i)
            hull.points.push_back(fromBullet(computer.vertices[i]));
        for (int i = 0; i < computer.faces.size(); ++i) {
            // Faces may have more than three corners, so each is cut into a fan from its first
            // one: corners 0, 1, 2, 3 become 0 1 2 and 0 2 3. The order around the face is kept,
            // as `contains` reads the outward side from it.
            const auto* first = &computer.edges[computer.faces[i]];
            const auto* edge = first->getNextEdgeOfFace();
            for (; edge->getNextEdgeOfFace() != first; edge = edge->getNextEdgeOfFace())
                for (const int corner :
                     {first->getSourceVertex(), edge->getSourceVertex(), edge->getTargetVertex()})
                    hull.corners.push_back(std::uint32_t(corner));
        }
    }
    return hull;
}
