/*
 * Builds meshes out of a few measures, either by direct calls or from JSON. Spheres, capsules,
 * cylinders and rings are merely outlines that shapes::turned spins around the y axis, and a plane
 * is a heightfield of height 0. For data, shapes::read fills a list of records; group sorts them
 * by material, and for each one repeated builds the shape, colours and places it and multiplies it
 * before it is added to the common mesh. All triangles keep one rule: cross(b - a, c - a) points
 * to the side from which they are seen.
 */
#include "engine/render/shapes.h"

#include <cmath>

#include "engine/core/random.h"

namespace {

// A full circle in radians. ModelPart::turn and the angle in repeated share the name but not the
// meaning.
constexpr float turn = 6.2831853f;

/// Two triangles between four points: lower right, lower left, upper left, upper right.
void addSquare(MeshData& to, std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
    // Split along the diagonal from a to c. Both halves run the same way round, so the order of
    // the arguments alone decides which side is the front.
    to.corners.insert(to.corners.end(), {a, b, c, a, c, d});
}

// Keeps the three lists equally long, since one index in corners stands for an entry in each of
// them.
void addPoint(MeshData& to, Vec3 place, Vec3 normal, Vec2 uv) {
    to.points.push_back(place);
    to.normals.push_back(normal);
    to.uvs.push_back(uv);
}

/// Positions of the grid lines on one side of a box: edges and ends of the bevel.
std::vector<float> linesAcross(float half, float bevel) {
    // For half = 1 and bevel = 0.2 this gives -1, -0.8, 0.8 and 1: three strips, of which the
    // outer two become the rounding. Without a bevel, one strip is enough.
    if (bevel <= 0) return {-half, half};
    return {-half, bevel - half, half - bevel, half};
}

}  // namespace

// Every side has points of its own, 4 without a bevel and 16 with one, because normals and uvs
// differ between sides that meet.
MeshData shapes::box(Vec3 size, float bevel) {
    MeshData mesh;
    const Vec3 half = glm::abs(size) * 0.5f;
    // Stays just below half of the shortest side, so that half - bevel remains above 0 and the
    // inner box used below can't turn inside out.
    bevel = std::clamp(bevel, 0.0f, std::min({half.x, half.y, half.z}) * 0.999f);
    for (int side = 0; side < 6; ++side) {
        // Sides 0 and 1 are +x and -x, then come y and z. The other two axes follow in cyclic
        // order, which makes cross(right, up) point along the positive axis.
        const int along = side / 2, right = (along + 1) % 3, up = (along + 2) % 3;
        const float sign = side % 2 ? -1.0f : 1.0f;
        const auto columns = linesAcross(half[right], bevel), rows = linesAcross(half[up], bevel);
        const auto first = std::uint32_t(mesh.points.size());
        const auto width = std::uint32_t(columns.size());
        for (float v : rows)
            for (float u : columns) {
                Vec3 place{0}, normal{0};
                place[along] = sign * half[along];
                place[right] = u;
                place[up] = v;
                normal[along] = sign;
                if (bevel > 0) {
                    // The nearest point of a box that is smaller by the bevel; the surface lies at
                    // the distance bevel from it. With half = 1 and bevel = 0.2, the corner (1, 1,
                    // 1) has its inner point at 0.8 and moves to about 0.915 on each axis, while
                    // (1, 0.8, 0.8) stays in place with the normal (1, 0, 0). Neighbouring sides
                    // arrive at the same places and normals, so no seam shows.
                    const Vec3 inner = glm::clamp(place, bevel - half, half - bevel);
                    normal = unit(place - inner);
                    place = inner + normal * bevel;
                }
                // The uv comes from the grid line and not from the rounded place, so the picture
                // still reaches from 0 to 1 on each side.
                addPoint(mesh, place, normal, {u / size[right] + 0.5f, v / size[up] + 0.5f});
            }
        for (std::uint32_t y = 0; y + 1 < rows.size(); ++y)
            for (std::uint32_t x = 0; x + 1 < width; ++x) {
                const std::uint32_t a = first + y * width + x, b = a + 1, c = b + width,
                                    d = a + width;
                // Seen from outside, right and left are swapped on the negative sides, so their
                // squares are listed mirrored.
                sign > 0 ? addSquare(mesh, a, b, c, d) : addSquare(mesh, b, a, d, c);
            }
    }
    return mesh;
}

// A cheaper box for things that stand on the ground: 24 points, flat bevels, no underside and all
// uvs 0. With a bevel it has 30 triangles, where box needs 108.
MeshData shapes::block(Vec3 size, float bevel) {
    MeshData mesh;
    const Vec3 half = glm::abs(size) * 0.5f;
    bevel = std::clamp(bevel, 0.0f, std::min({half.x, half.y, half.z}) * 0.999f);
    // Each corner has one point for each of the three sides that meet there; the bevel lies
    // between.
    auto point = [](int corner, int along) { return std::uint32_t(corner * 3 + along); };
    for (int corner = 0; corner < 8; ++corner) {
        // The bits 1, 2 and 4 of a corner's number choose the positive side of x, y and z: corner
        // 5 is (+, -, +).
        const Vec3 sign(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        for (int along = 0; along < 3; ++along) {
            // Lies on its own side and is drawn back by the bevel along the two others: for half =
            // 1 and bevel = 0.1, corner 7 has (1, 0.9, 0.9) for the x side.
            Vec3 place = sign * (half - bevel), normal{0};
            place[along] = sign[along] * half[along];
            normal[along] = sign[along];
            if (sign.y < 0) place.y = -half.y;  // stands on something
            addPoint(mesh, place, normal, Vec2(0));
        }
    }
    // Clockwise from outside, whatever the order in which the points come.
    auto add = [&](std::initializer_list<std::uint32_t> corners) {
        const std::uint32_t* c = corners.begin();
        // The first three corners decide the direction for the whole polygon, by comparison with
        // the sum of their normals. The rest follows as a fan from the first corner, so the
        // corners must be given in order around a convex outline.
        const Vec3 a = mesh.points[c[0]], b = mesh.points[c[1]], d = mesh.points[c[2]];
        const Vec3 out = mesh.normals[c[0]] + mesh.normals[c[1]] + mesh.normals[c[2]];
        const bool isClockwise = glm::dot(glm::cross(b - a, d - a), out) > 0;
        for (std::size_t i = 2; i < corners.size(); ++i)
            isClockwise ? mesh.corners.insert(mesh.corners.end(), {c[0], c[i - 1], c[i]})
                        : mesh.corners.insert(mesh.corners.end(), {c[0], c[i], c[i - 1]});
    };
    for (int along = 0; along < 3; ++along) {
        // These are bits of corner numbers. For along = 1 they are 4, 1 and 2, so the top consists
        // of the corners 2, 6, 7 and 3.
        const int right = 1 << (along + 1) % 3, up = 1 << (along + 2) % 3, far = 1 << along;
        for (int side : {0, far}) {
            if (along == 1 && side == 0) continue;  // the underside
            add({point(side, along), point(side | right, along), point(side | right | up, along),
                 point(side | up, along)});
        }
        if (bevel <= 0) continue;
        const int a = (along + 1) % 3, b = (along + 2) % 3;
        for (int edge : {0, right, up, right | up}) {
            // Bit 2 is the upper half. Edges along x or z without it lie on the ground and get no
            // bevel; the four upright edges (along = 1) all get one.
            const bool isBelow = (along != 1) && !(edge & 2);
            if (!isBelow)
                add({point(edge, a), point(edge | far, a), point(edge | far, b), point(edge, b)});
        }
    }
    // The corners with bit 2, the upper ones. Each closes the gap between three bevels with one
    // triangle.
    if (bevel > 0)
        for (int corner : {2, 3, 6, 7}) add({point(corner, 0), point(corner, 1), point(corner, 2)});
    return mesh;
}

/// One end of a slice, at this angle: on its near (-1) or far side.
static void closeSlice(MeshData& mesh, std::span<const Vec2> line, float angle, float side) {
    // Fills the outline as a fan from its first point, with an edge from the last point back to
    // the first. This suits outlines that can be seen whole from that first point.
    const Vec3 radial{std::sin(angle), 0, std::cos(angle)};
    // The direction in which the angle grows, so the far end faces onwards and the near end
    // backwards.
    const Vec3 out = Vec3(radial.z, 0, -radial.x) * side;
    const auto first = std::uint32_t(mesh.points.size());
    float area = 0;  // its sign tells which way round the line runs
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Vec2 a = line[i], b = line[(i + 1) % line.size()];
        // Twice the enclosed area, positive when the line runs counterclockwise with x to the
        // right and y up. Together with side it picks the winding, so a cut faces outwards for
        // either direction of the line.
        area += a.x * b.y - b.x * a.y;
        addPoint(mesh, radial * a.x + axis::up * a.y, out, a);
    }
    for (std::uint32_t i = 2; i < line.size(); ++i)
        if (area * side > 0)
            mesh.corners.insert(mesh.corners.end(), {first, first + i, first + i - 1});
        else
            mesh.corners.insert(mesh.corners.end(), {first, first + i - 1, first + i});
}

// x of the line is the distance from the axis and y the height. A line running upwards is seen
// from outside; one running downwards gets both normals and winding reversed and shows its inside.
MeshData shapes::turned(std::span<const Vec2> line, int smoothness, float arc) {
    MeshData mesh;
    if (line.size() < 2) return mesh;
    const bool isSlice = arc < 360;
    // A closed shape needs at least three steps to enclose anything, while a slice can do with
    // one.
    smoothness = std::clamp(smoothness, isSlice ? 1 : 3, 256);
    // A slice is centred on the z axis: an arc of 90 degrees runs from -45 to 45.
    const float whole = isSlice ? glm::radians(arc) : turn, start = isSlice ? -whole / 2 : 0;

    // Normals weighted by length, so that flat parts stay flat beside a bevel.
    auto outwards = [&](std::size_t piece) {
        const Vec2 way = line[piece + 1] - line[piece];
        return Vec2(way.y, -way.x);
    };
    // A row of points around the axis. A sharp bend of the line gives two rings in one place with
    // different normals, and the first is not joined, as there is nothing to fill between them.
    struct Ring {
        Vec2 place, normal;
        float height;
        bool joined;  // with the next one
    };
    std::vector<Ring> rings;
    const float bottom = line.front().y, rise = line.back().y - bottom;
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Vec2 before = i > 0 ? outwards(i - 1) : Vec2(0);
        const Vec2 after = i + 1 < line.size() ? outwards(i) : Vec2(0);
        // Becomes v of the uv: the share of the total rise, so the middle of a cylinder's wall
        // gets 0.5. A line that ends at the height where it began has no rise to divide by and
        // counts its points instead.
        const float height = rise != 0 ? (line[i].y - bottom) / rise : float(i);
        // Bends of more than 60 degrees become hard edges. The rim of a cylinder without a bevel
        // turns by 90 degrees (dot 0) and is split; with a bevel it turns twice by 45 (dot 0.71)
        // and is shaded smoothly.
        const bool isEdge =
            i > 0 && i + 1 < line.size() && glm::dot(unit(before), unit(after)) < 0.5f;
        if (isEdge) {
            rings.push_back({line[i], unit(before), height, false});
            rings.push_back({line[i], unit(after), height, true});
        } else {
            rings.push_back({line[i], unit(before + after), height, i + 1 < line.size()});
        }
    }

    // One more than there are steps: the last point of a full circle repeats the place of the
    // first, but has u = 1 instead of 0.
    const auto around = std::uint32_t(smoothness + 1);
    for (const Ring& ring : rings)
        for (std::uint32_t i = 0; i < around; ++i) {
            const float angle = start + whole * float(i) / float(smoothness);
            const Vec3 out{std::sin(angle), 0, std::cos(angle)};
            addPoint(mesh, out * ring.place.x + axis::up * ring.place.y,
                     out * ring.normal.x + axis::up * ring.normal.y,
                     {float(i) / float(smoothness), ring.height});
        }
    for (std::uint32_t r = 0; r + 1 < rings.size(); ++r) {
        if (!rings[r].joined) continue;
        for (std::uint32_t i = 0; i + 1 < around; ++i) {
            const std::uint32_t a = r * around + i, b = a + 1, c = b + around, d = a + around;
            // A ring on the axis has all its points in one place, so the triangle with two corners
            // on that ring would have no area and is left out.
            if (rings[r].place.x > 0) mesh.corners.insert(mesh.corners.end(), {a, b, c});
            if (rings[r + 1].place.x > 0) mesh.corners.insert(mesh.corners.end(), {a, c, d});
        }
    }
    if (!isSlice) return mesh;
    closeSlice(mesh, line, start, -1);
    closeSlice(mesh, line, start + whole, 1);
    return mesh;
}

MeshData shapes::sphere(float radius, int smoothness) {
    // The height leaves nothing between the two caps, so they meet at the equator.
    return capsule(radius, 2 * radius, radius, smoothness);
}

MeshData shapes::capsule(float radius, float height, float topRadius, int smoothness) {
    // Steps for a quarter of a circle, so that the outline is about as fine as the circle around
    // the axis: 20 gives 5 steps of 18 degrees.
    const int steps = std::clamp(smoothness / 4, 2, 64);
    // The height includes the caps. It is raised to the sum of both radii if necessary, since the
    // centre of the upper cap would otherwise lie below that of the lower one.
    const float half = std::max(height, radius + topRadius) * 0.5f;
    std::vector<Vec2> line;
    auto addCap = [&](float capRadius, float centre, float from) {
        for (int i = 0; i <= steps; ++i) {
            const float angle = from + turn / 4 * float(i) / float(steps);
            const Vec2 point = Vec2(std::cos(angle), std::sin(angle)) * capRadius + Vec2(0, centre);
            // Where the caps of a sphere meet, the same point comes twice; a piece of length 0
            // would have no direction for its normal.
            if (line.empty() || glm::distance(line.back(), point) > 1e-5f) line.push_back(point);
        }
    };
    addCap(radius, radius - half, -turn / 4);
    addCap(topRadius, half - topRadius, 0);
    // The cosine of a quarter turn isn't exactly 0 in floats. Exact zeros let turned leave out the
    // empty triangles at the poles.
    line.front().x = line.back().x = 0;
    return turned(line, smoothness);
}

MeshData shapes::cylinder(float radius, float height, float topRadius, float bevel,
                          int smoothness) {
    const float half = height * 0.5f;
    // Starts and ends on the axis, so the two flat ends are part of the outline and need no code
    // of their own.
    std::vector<Vec2> line{{0, -half}};
    bevel = std::min({bevel, radius, half});
    if (bevel > 0) line.push_back({radius - bevel, -half});
    line.push_back({radius, -half + bevel});
    // With a top radius of 0 both of the next points are left out, and the wall runs straight to
    // the tip at (0, half).
    const float topBevel = std::min(bevel, topRadius);
    if (topRadius > 0) line.push_back({topRadius, half - topBevel});
    if (topBevel > 0) line.push_back({topRadius - topBevel, half});
    line.push_back({0, half});
    return turned(line, smoothness);
}

MeshData shapes::ring(float radius, float thickness, int smoothness) {
    constexpr int steps = 10;
    std::vector<Vec2> line;
    for (int i = 0; i <= steps; ++i) {
        // Goes around the tube's cross-section, a circle with the diameter thickness whose centre
        // is radius away from the axis. It starts at the lowest point and turns outwards first,
        // which makes the normals point out of the tube.
        const float angle = turn * float(i) / steps;
        line.push_back(Vec2(radius, 0) +
                       Vec2(std::sin(angle), -std::cos(angle)) * thickness * 0.5f);
    }
    return turned(line, smoothness);
}

MeshData shapes::plane(Vec2 size, int cells) {
    return heightfield(size, cells, [](float, float) { return 0.0f; });
}

MeshData shapes::heightfield(Vec2 size, int cells,
                             const std::function<float(float, float)>& height) {
    MeshData mesh;
    // The limit of 512 means at most 513 * 513 = 263,169 points.
    cells = std::clamp(cells, 1, 512);
    const auto width = std::uint32_t(cells + 1);
    for (std::uint32_t z = 0; z < width; ++z)
        for (std::uint32_t x = 0; x < width; ++x) {
            const Vec2 uv = Vec2(x, z) / float(cells);
            // Centred on the origin. height gets these coordinates in units of the mesh, from
            // -size / 2 to size / 2, and fromHeights relies on that.
            const Vec2 place = (uv - 0.5f) * size;
            mesh.points.push_back({place.x, height(place.x, place.y), place.y});
            mesh.uvs.push_back(uv);
        }
    for (std::uint32_t z = 0; z + 1 < width; ++z)
        for (std::uint32_t x = 0; x + 1 < width; ++x) {
            const std::uint32_t a = z * width + x;
            addSquare(mesh, a + 1, a, a + width, a + width + 1);
        }
    // Has to come last, as slopes follow from the finished points and triangles; that is why the
    // loop above adds no normals.
    mesh.computeNormals();
    return mesh;
}

MeshData shapes::square(Vec2 size) {
    MeshData mesh;
    // In the order that addSquare expects, starting at the lower right.
    for (Vec2 uv : {Vec2(1, 0), Vec2(0, 0), Vec2(0, 1), Vec2(1, 1)})
        addPoint(mesh, Vec3((uv - 0.5f) * size, 0), -axis::forward, uv);
    addSquare(mesh, 0, 1, 2, 3);
    return mesh;
}

// --- From data

namespace {

// A new shape needs a name in the list below, which follows the same order, and a case in build.
enum class Shape {
    box,
    sphere,
    capsule,
    cylinder,
    cone,
    ring,
    plane,
    heightfield,
    square,
    turned,
    mesh
};
ENUM_NAMES(Shape, "box", "sphere", "capsule", "cylinder", "cone", "ring", "plane", "heightfield",
           "square", "turned", "mesh")

/// One shape of a group, as its file writes it.
struct ModelPart {
    Shape shape = Shape::box;
    // Full lengths. Planes and heightfields use x and z, a square x and y.
    Vec3 size{1};
    float bevel = 0;
    // A cone is the exception: it takes a negative topRadius as 0 and so ends in a tip.
    float radius = 0.5f, topRadius = -1;  // below 0: like the lower one
    float height = 1;
    float thickness = 0.2f;
    // In degrees and just for turned; from 360 on the shape is closed.
    float arc = 360;
    int smoothness = 0;  // 0: the shape's own
    // For a heightfield a minimum: it gets at least as many cells as its heights have intervals.
    int cells = 1;
    std::vector<std::vector<float>> heights;  // rows from near to far
    std::vector<Vec2> line;
    Mesh mesh;

    Vec3 at{0};
    Quat turn = noTurn;
    Vec3 scale{1};
    Colour colour = Colour::white;
    // Also the index of the part in the finished mesh; group limits it to 0 to 15.
    int material = 0;
    // As soon as one shape of a group names a bone, every point of the group gets bone weights.
    std::string bone;

    // Rows, layers and fields of the same thing, from `at` on.
    std::array<int, 3> copies{1, 1, 1};
    // Distance between neighbours along the axes of the group; the shape's own turn and scale
    // don't affect it.
    Vec3 step{1};
    float uneven = 0;   // chance moves and turns each copy: 1 by a tenth of its step
    float variety = 0;  // and makes it lighter or darker by up to this part
    float missing = 0;  // this part of the copies isn't there
};
RECORD(ModelPart, FIELDS(shape, size, bevel, radius, topRadius, height, thickness, arc, smoothness,
                         cells, heights, line, mesh, at, turn, scale, colour, material, bone,
                         copies, step, uneven, variety, missing))

MeshData fromHeights(const ModelPart& note) {
    const auto& rows = note.heights;
    auto at = [&](int x, int z) {
        if (rows.empty()) return 0.0f;
        // Indices past the edge repeat the last value, so interpolation may ask for one more row
        // or column, and rows may be shorter than the first.
        const auto& row = rows[std::size_t(std::clamp(z, 0, int(rows.size()) - 1))];
        return row.empty() ? 0.0f : row[std::size_t(std::clamp(x, 0, int(row.size()) - 1))];
    };
    // Counts the intervals, not the values: five numbers in the first row make 4.
    const int across = rows.empty() ? 1 : int(rows[0].size()) - 1, deep = int(rows.size()) - 1;
    const int cells = std::max({note.cells, across, deep, 1});
    const Vec2 size{note.size.x, note.size.z};
    return shapes::heightfield(size, cells, [&](float x, float z) {
        // From mesh units to rows and columns: with size 10 and 4 intervals, x = 2.5 gives (0.25 +
        // 0.5) * 4 = 3, exactly the fourth value.
        const Vec2 place = (Vec2(x, z) / size + 0.5f) * Vec2(across, deep);
        // The smoothed fraction makes the slope level out at each given value, so the ground has
        // no creases along rows and columns.
        const Vec2 cell = glm::floor(place), t = glm::smoothstep(Vec2(0), Vec2(1), place - cell);
        const int i = int(cell.x), j = int(cell.y);
        return glm::mix(glm::mix(at(i, j), at(i + 1, j), t.x),
                        glm::mix(at(i, j + 1), at(i + 1, j + 1), t.x), t.y);
    });
}

// Gives the shape around its own origin; colour, place and copies are added by repeated.
MeshData build(const ModelPart& note) {
    const float top = note.topRadius < 0 ? note.radius : note.topRadius;
    auto smoothness = [&](int usual) { return note.smoothness > 0 ? note.smoothness : usual; };
    switch (note.shape) {
        case Shape::box: return shapes::box(note.size, note.bevel);
        case Shape::sphere: return shapes::sphere(note.radius, smoothness(20));
        case Shape::capsule: return shapes::capsule(note.radius, note.height, top, smoothness(16));
        case Shape::cylinder:
            return shapes::cylinder(note.radius, note.height, top, note.bevel, smoothness(24));
        case Shape::cone:
            return shapes::cylinder(note.radius, note.height, std::max(note.topRadius, 0.0f),
                                    note.bevel, smoothness(24));
        case Shape::ring: return shapes::ring(note.radius, note.thickness, smoothness(32));
        case Shape::plane: return shapes::plane({note.size.x, note.size.z}, note.cells);
        case Shape::heightfield: return fromHeights(note);
        case Shape::square: return shapes::square({note.size.x, note.size.y});
        case Shape::turned: return shapes::turned(note.line, smoothness(24), note.arc);
        case Shape::mesh: return note.mesh ? note.mesh.data() : MeshData();
    }
    return {};
}

Mat4 placeOf(const ModelPart& note) {
    // Scales the columns of the rotation, so a shape is stretched along its own axes first, then
    // turned, then moved.
    Mat4 place = glm::mat4_cast(note.turn);
    for (int i = 0; i < 3; ++i) place[i] *= note.scale[i];
    place[3] = Vec4(note.at, 1);
    return place;
}

MeshData repeated(const ModelPart& note) {
    MeshData one = build(note);
    // White leaves the colours that a mesh already brings along untouched; any other colour
    // replaces them.
    if (one.colours.empty() || note.colour != Colour::white) one.paint(note.colour);
    one.transform(placeOf(note));
    const auto [right, up, forward] = note.copies;
    const std::int64_t count = std::int64_t(right) * up * forward;
    // A single shape returns here and ignores uneven, variety and missing. So does a count below 1
    // on any axis, which doesn't remove the shape.
    if (count == 1 || right < 1 || up < 1 || forward < 1) return one;

    // Limited, so that a typing error can't fill the memory.
    const std::int64_t most = 2'000'000 / std::int64_t(one.points.size() + 1);
    MeshData all;
    // The seed is the number of copies, so the same data gives the same mesh each time, but
    // another count rearranges everything.
    Random random{std::uint64_t(count)};  // deterministic
    for (int i = 0; i < std::min(count, most); ++i) {
        // Counts along x first, then y, then z: with copies of 3, 2 and 2, number 7 is the cell
        // (1, 0, 1).
        const Vec3 cell(i % right, i / right % up, i / right / up);
        const float turn = random.range(-6.0f, 6.0f) * note.uneven;
        const Vec3 push = random.insideSphere() * glm::abs(note.step) * 0.1f * note.uneven;
        const float shade = 1 + random.range(-1.0f, 1.0f) * note.variety;
        // Comes after the other draws, so that a copy left out still uses up its random numbers.
        if (random.chance(note.missing)) continue;
        MeshData copy = one;
        // Read from the right: the shape, already at its place, goes back to the origin, turns
        // there and moves to its cell. Without the first step it would swing around the origin of
        // the group.
        copy.transform(glm::translate(Mat4(1), cell * note.step + push + note.at) *
                       glm::mat4_cast(turnAbout(axis::up, turn)) *
                       glm::translate(Mat4(1), -note.at));
        // Alpha is put back, as shading is meant for the colour alone.
        for (Colour& colour : copy.colours) colour = (colour * shade).withAlpha(colour.a);
        all.add(copy);
    }
    return all;
}

std::uint8_t boneNumber(MeshData& mesh, const std::string& name) {
    // Shapes with the same bone name share one entry. The number is a byte, so it has room for 256
    // bones.
    for (std::size_t i = 0; i < mesh.bones.size(); ++i)
        if (mesh.bones[i].name == name) return std::uint8_t(i);
    mesh.bones.push_back({name, Mat4(1)});
    return std::uint8_t(mesh.bones.size() - 1);
}

MeshData group(std::vector<ModelPart>& notes) {
    MeshData mesh;
    const bool hasBones = std::any_of(notes.begin(), notes.end(),
                                      [](const ModelPart& note) { return !note.bone.empty(); });
    // A part of the mesh is one unbroken range of corners, so shapes of one material must be added
    // one after another. Stable, to keep the order of the file within a material.
    std::stable_sort(notes.begin(), notes.end(), [](const ModelPart& a, const ModelPart& b) {
        return a.material < b.material;
    });
    for (const ModelPart& note : notes) {
        const MeshData one = repeated(note);
        const auto first = std::uint32_t(mesh.corners.size());
        mesh.add(one);
        const auto part = std::size_t(std::clamp(note.material, 0, 15));
        // A new part starts at the corners just added. Numbers skipped on the way get empty
        // ranges: with the materials 0 and 2, part 1 exists with a count of 0.
        if (mesh.parts.size() <= part) mesh.parts.resize(part + 1, {first, 0});
        mesh.parts[part].cornerCount += std::uint32_t(one.corners.size());
        if (!hasBones) continue;
        MeshData::BoneWeights whole;
        whole.bones[0] = boneNumber(mesh, note.bone);
        // Fills in just the points that this shape has added; earlier ones keep their bone.
        mesh.boneWeights.resize(mesh.points.size(), whole);
    }
    // A single part would cover all corners and say nothing.
    if (mesh.parts.size() == 1) mesh.parts.clear();
    return mesh;
}

}  // namespace

// The data either lists shapes under "parts" or is one shape itself. Both go through group, so a
// single shape can have copies, a material and a bone as well.
MeshData shapes::read(const Json& from, FieldSource& source) {
    std::vector<ModelPart> notes;
    if (from.has("parts")) {
        source.enter("parts");
        FieldTraits<std::vector<ModelPart>>::read(notes, from["parts"], source);
        source.leave();
    } else {
        FieldTraits<ModelPart>::read(notes.emplace_back(), from, source);
    }
    return group(notes);
}
