/*
 * Turns the wild cells of a plan into one mesh for each material. A cell without a stair or an
 * edge becomes a single square; others are cut into quarters, each with its top from spread and,
 * where the ground beside is lower, a side from buildSide with a hanging lip and rows of rock.
 * Corners are counted in half cells, two to a cell. How far a corner moves from its grid place
 * comes from edgeAt, which remembers it by corner and height, so that squares that meet there use
 * the same point and no gap opens.
 */
#include "game/world/plan/earthwork.h"

namespace {

constexpr float sameHeight = 0.05f;
// Height of a place without a tile: so low that the ground next to it ends in an edge.
constexpr float nothing = -1000;

/// How far below the top of a side a row of rock begins. Deep down, where it is dark, they are coarse.
float rockAt(int row) {
    constexpr float begins = 0.12f, height = 0.6f, growth = 0.35f;
    const auto deep = float(std::max(row - 3, 0));
    // Rows begin at 0.12, 0.72, 1.32 and 1.92, evenly down to row 3; then the steps grow, to 2.73
    // for row 4 and 3.96 for row 5.
    return begins + height * (float(row) + growth * deep * deep);
}

Colour lookOf(const PlanCells::Cell& cell) {
    const bool isDeep = cell.is(PlanTile::Form::pit) || cell.is(PlanTile::Form::water);
    return shaded(cell.look()->colour, isDeep ? 0.5f : 1);
}

/// Edges swing out in long waves, and a little by chance.
float raggedAt(Vec3 place) {
    constexpr float waves = 0.13f, chances = 0.1f;
    const float wave =
        std::sin(place.x * 1.3f + place.z * 2.1f) * std::sin(place.z - place.x * 0.7f);
    return waves * (1 + wave) + chances * chanceAt(place).value();
}

void addPoint(MeshData& to, Vec3 place, Vec3 normal, Colour colour) {
    to.points.push_back(place);
    to.normals.push_back(normal);
    to.colours.push_back(colour);
}

/// Two triangles between the last four points, which go around; seen from where they face.
void addSquare(MeshData& to) {
    const auto first = std::uint32_t(to.points.size() - 4);
    const Vec3 *at = &to.points[first], *normal = &to.normals[first];
    const Vec3 front =
        glm::cross(at[1] - at[0], at[2] - at[0]) + glm::cross(at[2] - at[0], at[3] - at[0]);
    const bool isTurned = glm::dot(front, normal[0] + normal[1] + normal[2] + normal[3]) < 0;
    for (std::uint32_t i : {1u, 2u})
        isTurned ? to.corners.insert(to.corners.end(), {first, first + i + 1, first + i})
                 : to.corners.insert(to.corners.end(), {first, first + i, first + i + 1});
}

/// The last square becomes one flat piece, as broken rock is.
void flatten(MeshData& mesh) {
    // Has to follow addSquare directly, as it takes the last four points. Squares share no points,
    // so the neighbours keep their normals.
    const std::size_t first = mesh.points.size() - 4;
    const Vec3* at = &mesh.points[first];
    const Vec3 normal = unit(glm::cross(at[2] - at[0], at[3] - at[1]));
    const bool isTurned = glm::dot(normal, mesh.normals[first] + mesh.normals[first + 1]) < 0;
    for (std::size_t i = first; i < mesh.normals.size(); ++i)
        mesh.normals[i] = isTurned ? -normal : normal;
}

}  // namespace

void Earthwork::build() {
    for (int near = 0; near < cells.height(); ++near)
        for (int right = 0; right < cells.width(); ++right) {
            const Cell& cell = cells.at(right, near);
            if (!cell.isWild()) continue;
            const Corner farLeft{2 * right, 2 * near};
            if (isOpen(cell, farLeft)) {
                spread(cell, farLeft, 2);
                continue;
            }
            for (int half = 0; half < 4; ++half)
                buildHalf(cell, {farLeft.right + half % 2, farLeft.near + half / 2});
        }
}

/// No edge runs through it: there is nothing to see that needs a finer grid.
bool Earthwork::isOpen(const Cell& cell, Corner farLeft) {
    if (cell.stair >= 0) return false;
    for (int near = 0; near <= 2; ++near)
        for (int right = 0; right <= 2; ++right) {
            const Corner corner{farLeft.right + right, farLeft.near + near};
            if (edgeAt(corner, heightAt(cell, corner)).outwards != Vec3(0)) return false;
        }
    return true;
}

void Earthwork::buildHalf(const Cell& cell, Corner farLeft) {
    const auto [right, near] = farLeft;
    const Corner farRight{right + 1, near}, nearRight{right + 1, near + 1},
        nearLeft{right, near + 1};
    spread(cell, farLeft, 1);
    buildSide(cell, farLeft, farRight, halfCell(right, near - 1));
    buildSide(cell, farRight, nearRight, halfCell(right + 1, near));
    buildSide(cell, nearRight, nearLeft, halfCell(right, near + 1));
    buildSide(cell, nearLeft, farLeft, halfCell(right - 1, near));
}

float Earthwork::heightAt(const Cell& cell, Corner corner) const {
    return cell.tile ? cells.heightAt(cell, Vec2(corner.right, corner.near) * 0.5f) : nothing;
}

Vec3 Earthwork::placeOf(Corner corner, float height) const {
    return Vec3(float(corner.right) - 1, 0, 1 - float(corner.near)) * size * 0.5f +
           axis::up * height;
}

const Earthwork::Edge& Earthwork::edgeAt(Corner corner, float height) {
    const auto [found, isNew] = edges.try_emplace({corner.right, corner.near, height});
    // findEdge may come back here through wanderAt and add entries, so the container must keep
    // found valid meanwhile. This goes one level deep: wanderAt asks only for the corners of whole
    // cells, and for those it asks no further.
    if (isNew) found->second = findEdge(corner, height);
    return found->second;
}

/// The ground goes on where it is as high or higher. Elsewhere it ends in an edge, which reaches out
/// the farther the more ground there is around it: so corners get round.
Earthwork::Edge Earthwork::findEdge(Corner corner, float height) {
    constexpr float reach = 0.7f, tip = 0.25f;
    Vec3 inwards{0};
    float ground = 0;
    bool isEdge = false, isWild = true;
    for (int near = -2; near < 2; ++near)
        for (int right = -2; right < 2; ++right) {
            const Cell& cell = halfCell(corner.right + right, corner.near + near);
            // Only the four half cells that meet at the corner decide whether it is an edge; the
            // twelve around them just help to shape it.
            const bool touches = near >= -1 && near < 1 && right >= -1 && right < 1;
            const float there = heightAt(cell, corner);
            if (there > height - sameHeight) {
                inwards += unit(Vec3(float(right) + 0.5f, 0, -0.5f - float(near)));
                ground += 1.0f / 16;
            }
            if (!touches) continue;
            isEdge |= there <= height - sameHeight;
            isWild &= cell.isWild() && std::abs(there - height) < sameHeight;
        }
    const Vec3 place = placeOf(corner, height);
    // Next to a cell that isn't wild, or to higher ground, the corner stays on the grid so that
    // the two still meet.
    if (!isEdge) return {isWild ? wanderAt(corner, height) : Vec3(0), Vec3(0)};
    // On a straight edge 8 of 16 half cells are ground, so it goes out by 0.175 of size; a jutting
    // corner with 4 goes out by 0, a hollow one with 12 by 0.35. The raggedness comes on top.
    const float out = std::max(ground - tip, 0.0f) * reach + raggedAt(place);
    const Vec3 outwards = -unit(inwards);
    return {outwards * out * size, outwards};
}

/// On the side of a cell it stays in line with the corners, as an open cell has nothing in between.
Vec3 Earthwork::wanderAt(Corner corner, float height) {
    constexpr float wander = 0.2f;
    const int right = corner.right & 1, near = corner.near & 1;
    // One odd and one even number mean the middle of a cell's side. An open cell draws a straight
    // line there, so the point of a divided neighbour has to lie halfway between the shifted ends,
    // or a crack shows. If one end is an edge, the cells on both sides of the line are divided,
    // and the point may wander.
    if (right != near) {
        const Edge& before = edgeAt({corner.right - right, corner.near - near}, height);
        const Edge& after = edgeAt({corner.right + right, corner.near + near}, height);
        if (before.outwards == Vec3(0) && after.outwards == Vec3(0))
            return (before.shift + after.shift) * 0.5f;
    }
    return chanceAt(placeOf(corner, height)).insideSphere() * Vec3(wander, 0, wander);
}

/// Neighbours of one material run into each other.
Colour Earthwork::colourAt(Corner corner, const Cell& cell, float height) const {
    Colour sum;
    float count = 0;
    for (int near : {-1, 0})
        for (int right : {-1, 0}) {
            const Cell& beside = halfCell(corner.right + right, corner.near + near);
            if (!beside.isWild() || beside.look()->material != cell.look()->material) continue;
            if (std::abs(heightAt(beside, corner) - height) > sameHeight) continue;
            sum = sum + lookOf(beside);
            ++count;
        }
    const float spot = chanceAt(placeOf(corner, height)).range(-1.0f, 1.0f) * cell.look()->variety;
    // count is at least 1 as long as the cell touches the corner and height is its own height
    // there, since it then counts itself. Callers must keep to that.
    return shaded(sum * (1 / count), 1 + spot);
}

MeshData& Earthwork::meshOf(const Material& material) {
    for (auto& [known, mesh] : made)
        if (known == material) return mesh;
    return made.emplace_back(material, MeshData()).second;
}

void Earthwork::spread(const Cell& cell, Corner farLeft, int halves) {
    constexpr float bend = 0.5f;  // of the normals at edges, which catch the light
    MeshData& ground = meshOf(cell.look()->material);
    Vec3 normal = axis::up;
    if (cell.stair >= 0) {
        const PlanCells::Stair& slope = cells.stairs()[std::size_t(cell.stair)];
        const float length = glm::dot(Vec2(slope.columns, slope.rows), glm::abs(slope.up)) * size;
        // length is the run of the slope and to - from its rise: the normal leans downhill, the
        // more the steeper it is.
        normal =
            unit(axis::up * length - Vec3(slope.up.x, 0, -slope.up.y) * (slope.to - slope.from));
    }
    // The corners go around, as addSquare expects. halves is 2 for a whole cell and 1 for a
    // quarter.
    for (const auto& [right, near] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}}) {
        const Corner corner{farLeft.right + right * halves, farLeft.near + near * halves};
        const float height = heightAt(cell, corner);
        const Edge edge = edgeAt(corner, height);
        addPoint(ground, placeOf(corner, height) + edge.shift, unit(normal + edge.outwards * bend),
                 colourAt(corner, cell, height));
    }
    addSquare(ground);
}

/// A lip of what grows on the ground hangs over soil and rock.
void Earthwork::buildSide(const Cell& cell, Corner from, Corner to, const Cell& beside) {
    auto columnAt = [&](Corner corner) {
        const float top = heightAt(cell, corner);
        // Without a tile beside it, the side goes down to foot below the cell's level. Higher
        // ground beside it gives a drop of 0, so a step between two wild cells gets its side from
        // the higher one only.
        const float bottom = beside.tile ? heightAt(beside, corner) : cell.level - foot;
        return Column{placeOf(corner, top), std::max(top - bottom, 0.0f), edgeAt(corner, top),
                      colourAt(corner, cell, top)};
    };
    const std::array<Column, 2> columns{columnAt(from), columnAt(to)};
    const float drop = std::max(columns[0].drop, columns[1].drop);
    if (drop < sameHeight) return;

    const PlanTile& look = *cell.look();
    MeshData& side = meshOf(look.material);
    auto addStrip = [&](auto addRow) {
        addRow(columns[0], 0);
        addRow(columns[1], 0);
        addRow(columns[1], 1);
        addRow(columns[0], 1);
        addSquare(side);
    };
    for (int row = 0; row < 2; ++row)
        addStrip([&](const Column& column, int next) { addLip(side, column, row + next); });
    // A drop of 1 takes two strips, from 0.12 and from 0.72, as 1.32 is past it; a drop of 0.1 has
    // only the lip.
    for (int row = 0; rockAt(row) < drop; ++row) {
        addStrip(
            [&](const Column& column, int next) { addRock(side, column, row + next, look.soil); });
        flatten(side);
    }
}

void Earthwork::addLip(MeshData& side, const Column& column, int row) {
    struct Row {
        float down, out, shade, up;
    };
    static constexpr std::array<Row, 3> rows{
        {{0, 0, 1, 0.5f}, {0.07f, 0.08f, 1, 0.4f}, {0.3f, 0.07f, 0.7f, 0.2f}}};
    const Row& here = rows[std::size_t(row)];
    // The hem ends between 0.18 and 0.48 down, lower than the 0.12 where the rock begins, so the
    // lip covers the rock's upper end.
    const float hangs = row == 2 ? chanceAt(column.top).range(0.6f, 1.6f) : 1;
    addPoint(side, column.at(here.down * hangs, here.out),
             unit(column.edge.outwards + axis::up * here.up), shaded(column.colour, here.shade));
}

/// It comes out again below the lip, and gets dark towards the depth.
void Earthwork::addRock(MeshData& side, const Column& column, int row, Colour soil) {
    constexpr float under = -0.08f, foot = 0.08f, footEnds = 2;
    constexpr float darker = 0.13f, darkest = 0.35f;
    const float down = rockAt(row);
    // Chance comes from the place, because the lower row of one strip and the upper row of the
    // next are made by separate calls and must match.
    Random chance = chanceAt(column.top - axis::up * down);
    // The first row gets no roughness and so stays tucked in behind the lip: at 0.12 down it lies
    // 0.07 inwards.
    const float rough = row > 0 ? chance.range(-0.08f, 0.2f) : 0;
    // Before chance the shade is 0.74 at a depth of 2, and from 5 on it stays at 0.35.
    const float shade = std::max(darkest, 1 - darker * down) * chance.range(0.88f, 1.12f);
    addPoint(side, column.at(down, under + foot * std::min(down, footEnds) + rough),
             column.edge.outwards, shaded(soil, shade));
}
