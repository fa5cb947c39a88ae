/*
 * Builds the meshes of all that is laid from stones, and of bare ground and water, for tiles that
 * aren't wild. build() goes through floors, sides, walls, arches, stairs, railings and water; the
 * steps don't need each other's results, but all add to `made`, which holds one mesh for each
 * material. Like cells are first gathered into rectangles or runs, then cut into stones, and
 * addStone() shapes, shifts and tints each one. Behind and below the stones lie plain dark cores,
 * so that one can't look through the joints. What varies is drawn from chanceAt() with the place
 * of the stone or point.
 */
#include "game/world/plan/masonry.h"

#include "engine/render/shapes.h"

namespace {

// Taken off the length of a stone that keeps its middle, so half of it opens at each end.
constexpr float joint = 0.05f;
constexpr float paving = 0.25f;  // thickness of the stones on the ground
constexpr float noCourse = -1e9f;

// A negative x stands for the usual size: 1.1 long and 0.6 high in walls and arches, 2 by 2
// elsewhere. Zero in both measures means no single stones: bare ground, or a wall in one block.
Vec2 stonesOf(const PlanTile& tile) {
    const bool isWall = tile.form == PlanTile::Form::wall || tile.form == PlanTile::Form::arch;
    return tile.stones.x >= 0 ? tile.stones : isWall ? Vec2(1.1f, 0.6f) : Vec2(2);
}

// Walls lower than 0.8 get none. Courses and filling both end this much below the top of the wall,
// so they have to ask here, too.
float copingOf(const PlanCells::Cell& cell) {
    const bool isWall = cell.is(PlanTile::Form::wall) && !cell.isWild();
    return isWall && cell.tile->standsHigh() >= 0.8f ? cell.tile->coping : 0;
}

/// Where a length is cut into stones: at whole multiples of theirs, so that a longer wall changes
/// only its end. Short rests stay with their neighbour.
std::vector<float> cutsOf(float from, float to, float length, float shift) {
    // Example: from -0.5 to 3.5 with a length of 1.1 and no shift, the multiples are 0, 1.1, 2.2
    // and 3.3. The last would leave a rest of 0.2, less than 0.3 of a stone, so it is dropped and
    // the last stone is 1.3 long. A length of 0 gives one piece.
    std::vector<float> cuts{from};
    if (length > 0)
        for (float at = (std::floor((from - shift) / length) + 1) * length + shift; at < to;
             at += length)
            if (at - cuts.back() > 0.3f * length && to - at > 0.3f * length) cuts.push_back(at);
    cuts.push_back(to);
    return cuts;
}

/// A size whose first measure goes along a line that leads to the right, or away.
Vec3 sized(bool across, float along, float up, float deep) {
    return across ? Vec3(along, up, deep) : Vec3(deep, up, along);
}

}  // namespace

void Masonry::build() {
    pave();
    buildSides();
    buildWalls();
    cells.forEachRectangle(
        [&](const Cell& cell) { return cell.is(Form::arch); },
        [&](int c, int r, int c2, int r2) { return cells.at(c, r).tile == cells.at(c2, r2).tile; },
        [&](const Cell& cell, int column, int row, int columns, int rows) {
            // Walls at the left or right end of the first row decide which way the arch spans.
            // Width is measured along the span and thickness across it: two columns and one row of
            // size 1 between such walls give width 2 and thickness 1.
            const bool across = cells.at(column - 1, row).is(Form::wall) ||
                                cells.at(column + columns, row).is(Form::wall);
            const Vec3 extent = Vec3(columns, 0, -rows) * size;
            const Vec3 middle = corner(column, row) + extent * 0.5f + axis::up * cell.level;
            buildArch(cell, middle, across, float(across ? columns : rows) * size,
                      float(across ? rows : columns) * size);
        });
    for (const PlanCells::Stair& stair : cells.stairs()) buildStair(stair);
    cells.forEachCell([&](int column, int row) {
        if (cells.at(column, row).is(Form::railing)) buildRailing(column, row);
    });
    fillWater();
}

// Calls `visit` with the middle of each stone, at height 0, and its length including the joint;
// callers add the height and take off the joint. Lengths count from the plan's origin, not from
// the start of the run, so that the cuts of separate runs in one line fit the same pattern. Three
// cells of size 1 from column 2 on reach from 1.5 to 4.5.
template <class Visit>
void Masonry::forEachStone(const Run& run, float length, float shift, Visit visit) const {
    const Vec3 way = run.across ? axis::right : -axis::forward;
    const Vec3 start = Vec3(run.column, 0, -run.row) * size - way * size * 0.5f;
    const float from = glm::dot(start, way);
    const auto cuts = cutsOf(from, from + float(run.count) * size, length, shift);
    for (std::size_t i = 0; i + 1 < cuts.size(); ++i)
        visit(start + way * ((cuts[i] + cuts[i + 1]) * 0.5f - from), cuts[i + 1] - cuts[i]);
}

// Use the reference at once and don't keep it: a later call may append to `made`.
MeshData& Masonry::meshOf(const Material& material) {
    const Material worn = material ? material : Material::find("stone");
    for (auto& [known, mesh] : made)
        if (known == worn) return mesh;
    return made.emplace_back(worn, MeshData()).second;
}

void Masonry::addStone(const PlanTile& look, Vec3 centre, Vec3 stoneSize, float shade, Quat turn) {
    Random chance = chanceAt(centre);
    const float smallest = std::min({stoneSize.x, stoneSize.y, stoneSize.z});
    // At most a quarter of the thinnest measure, so that the bevels of two opposite edges can't
    // meet: a rail 0.1 thick gets no more than 0.025.
    MeshData stone = shapes::block(stoneSize, std::min(look.bevel, smallest * 0.25f));
    // The order of the draws matters: push, lean and shade come from one chance, so a new draw in
    // between changes the look of all stones. With `uneven` at 0 a stone sits exactly in place.
    const Vec3 push = chance.insideSphere() * 0.15f * look.uneven;
    const float lean = chance.range(-6.0f, 6.0f) * look.uneven;
    // Read from the right: the stone first leans about its own upright axis, then takes its turn,
    // then moves to its place.
    stone.transform(glm::translate(Mat4(1), centre + push) *
                    glm::mat4_cast(turn * turnAbout(axis::up, lean)));
    stone.paint(shaded(look.colour, shade * (1 + chance.range(-1.0f, 1.0f) * look.variety)));
    meshOf(look.material).add(stone);
}

// Has neither bevel nor chance, so its faces stay exactly where the caller puts them, behind those
// of the stones.
void Masonry::addCore(const PlanTile& look, Vec3 from, Vec3 to, float shade) {
    MeshData core = shapes::block(to - from, 0);
    core.transform(glm::translate(Mat4(1), (from + to) * 0.5f));
    core.paint(shaded(look.colour, shade));
    meshOf(look.material).add(core);
}

// --- The ground

void Masonry::pave() {
    // Which stone of the pattern a cell belongs to. Long ones lie staggered.
    auto stoneAt = [&](const Cell& cell, int column, int row) {
        // Gives each cell the number of its stone; cells with equal numbers become one slab. With
        // cells of 1 and stones of 2 by 1, row 0 pairs columns 0 and 1, while row 1 is staggered
        // by one and pairs 1 and 2. Stones smaller than a cell count as one cell here, and
        // layStones() divides them.
        const Vec2 stones = stonesOf(*cell.floor);
        const int across = std::max(1, int(std::lround(stones.x / size)));
        const int deep = std::max(1, int(std::lround(stones.y / size)));
        const int line = row / deep, stagger = across >= 2 * deep ? line % 2 * (across / 2) : 0;
        return std::pair((column + stagger) / across, line);
    };
    auto isPaved = [&](const Cell& cell) {
        return cell.isOpen() && !cell.is(Form::stair) && !cell.isWild() &&
               stonesOf(*cell.floor) != Vec2(0);
    };
    auto isSameFloor = [&](int c, int r, int c2, int r2) {
        const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
        return a.floor == b.floor && a.level == b.level;
    };
    // Beds lie below walls as well. There the look comes from the tile instead of the floor, so
    // closed cells need the same tile to share one.
    cells.forEachRectangle([](const Cell& cell) { return cell.tile && !cell.isWild(); },
                           [&](int c, int r, int c2, int r2) {
                               const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
                               return isSameFloor(c, r, c2, r2) && a.isOpen() == b.isOpen() &&
                                      (a.isOpen() || a.tile == b.tile);
                           },
                           [&](const Cell& cell, int column, int row, int columns, int rows) {
                               layBed(cell, column, row, columns, rows);
                           });
    cells.forEachRectangle(
        isPaved,
        [&](int c, int r, int c2, int r2) {
            return isSameFloor(c, r, c2, r2) &&
                   stoneAt(cells.at(c, r), c, r) == stoneAt(cells.at(c2, r2), c2, r2);
        },
        [&](const Cell& cell, int column, int row, int columns, int rows) {
            const Vec3 from = corner(column, row);
            layStones(cell, from, from + Vec3(columns, 0, -rows) * size);
        });
}

/// What shows between the stones and below fallen ones, or the ground itself where there are none.
void Masonry::layBed(const Cell& cell, int column, int row, int columns, int rows) {
    const PlanTile& look = cell.isOpen() && cell.floor ? *cell.floor : *cell.tile;
    const bool isPaved = cell.isOpen() && stonesOf(look) != Vec2(0);
    if (cell.isOpen() && !isPaved) spreadGround(cell, column, row, columns, rows);
    const Vec3 from = corner(column, row) + axis::up * (cell.level - paving);
    // Between paving stones the bed shows 0.1 below the ground, dark like a joint. Without them it
    // ends 0.02 below, so that it doesn't flicker through the surface that spreadGround() lays at
    // the level itself.
    const float thickness = paving - (isPaved ? 0.1f : 0.02f);
    addCore(look, from, from + Vec3(columns, 0, -rows) * size + axis::up * thickness,
            isPaved ? 0.4f : 0.8f);
}

/// One stone, or several where they are smaller than a cell.
void Masonry::layStones(const Cell& cell, Vec3 from, Vec3 to) {
    const Vec2 stones = stonesOf(*cell.floor);
    const Vec3 extent = glm::abs(to - from);
    // The count is rounded and the stones stretched to fill the rectangle: 1 by 1 with stones of
    // 0.5 gives four. The lower limit of 0.1 keeps a tile with a single measure of 0 from dividing
    // by zero.
    const int across = std::max(1, int(std::lround(extent.x / std::max(stones.x, 0.1f))));
    const int deep = std::max(1, int(std::lround(extent.z / std::max(stones.y, 0.1f))));
    const Vec3 one(extent.x / float(across), paving, extent.z / float(deep));
    const float shade = cell.is(Form::pit) || cell.is(Form::water) ? 0.45f : 1;
    for (int x = 0; x < across; ++x)
        for (int z = 0; z < deep; ++z) {
            // The upper face is flush with the level of the cell. Rows go towards -z, hence the
            // minus.
            const Vec3 centre(from.x + (float(x) + 0.5f) * one.x, cell.level - paving / 2,
                              from.z - (float(z) + 0.5f) * one.z);
            addStone(*cell.floor, centre, one - Vec3(joint, 0, joint), shade);
        }
}

/// Earth, sand, grass: one surface with lighter and darker spots.
void Masonry::spreadGround(const Cell& cell, int column, int row, int columns, int rows) {
    const PlanTile& look = *cell.floor;
    MeshData ground;
    // One point more than cells each way, since points are the corners of cells and neighbours
    // share them. The spot is drawn by place, so patches that meet at one height ask for the same
    // one.
    for (int r = 0; r <= rows; ++r)
        for (int c = 0; c <= columns; ++c) {
            const Vec3 place = corner(column + c, row + r) + axis::up * cell.level;
            ground.points.push_back(place);
            const float spot = chanceAt(place).range(-1.0f, 1.0f) * look.variety;
            ground.colours.push_back(shaded(look.colour, 1 + spot));
        }
    const auto width = std::uint32_t(columns + 1);
    for (std::uint32_t r = 0; r < std::uint32_t(rows); ++r)
        for (std::uint32_t c = 0; c < std::uint32_t(columns); ++c) {
            // Two triangles for each cell. With two columns a line has three points, so the cell
            // at r 1, c 1 has far 4 and near 7, and its triangles are 4, 5, 8 and 4, 8, 7.
            const std::uint32_t far = r * width + c, near = far + width;
            ground.corners.insert(ground.corners.end(),
                                  {far, far + 1, near + 1, far, near + 1, near});
        }
    ground.normals.assign(ground.points.size(), axis::up);
    meshOf(look.material).add(ground);
}

// --- The sides of what ends over a drop

void Masonry::buildSides() {
    for (const auto& [right, near] : {std::pair(0, 1), {0, -1}, {1, 0}, {-1, 0}}) {
        auto bottomOf = [&, right = right, near = near](int column, int row) {
            const Cell& beside = cells.at(column + right, row + near);
            const float level = cells.at(column, row).level;
            if (beside.is(Form::wall) && beside.top > level) return level;  // nobody sees it
            if (beside.tile) return std::min(beside.level, level);
            // Where a pit reaches to the outer wall, nobody looks below that into it.
            const Cell& inside = cells.at(column - right, row - near);
            // Beyond the plan the side reaches `foot` down, or deeper if the cell on the opposite
            // side is a pit. At level 0 with a foot of 2.5 and a pit at -4 behind, it ends at
            // -4.25 instead of -2.5.
            return std::min(level - foot, inside.tile ? inside.level - paving : level);
        };
        cells.forEachRun(
            right == 0,
            [&](int column, int row) {
                const Cell& cell = cells.at(column, row);
                // Steps of up to 0.02 are too small to need a side.
                return cell.tile && !cell.isWild() && bottomOf(column, row) < cell.level - 0.02f;
            },
            [&](int c, int r, int c2, int r2) {
                const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
                return a.tile == b.tile && a.level == b.level && bottomOf(c, r) == bottomOf(c2, r2);
            },
            [&, right = right, near = near](const Run& run) {
                // Down into the joints of what lies below.
                const Cell& below = cells.at(run.column + right, run.row + near);
                const bool isHole = !below.tile || below.is(Form::pit) || below.is(Form::water);
                buildSide(run, Vec3(right, 0, -near), bottomOf(run.column, run.row) - paving,
                          isHole);
            });
    }
}

void Masonry::buildSide(const Run& run, Vec3 outwards, float bottom, bool isHole) {
    constexpr float thickness = 0.4f, courseHeight = 0.55f, stoneLength = 1.15f;
    constexpr int courses = 8;  // down a hole: below them it's too dark to see stones
    constexpr float nearTop = 0.85f, inTheDeep = 0.5f;
    const Cell& cell = cells.at(run.column, run.row);
    const PlanTile& look = cell.isOpen() && cell.floor ? *cell.floor : *cell.tile;
    // Puts the outer face of the stones on the edge of the cell: with cells of 1 their middle is
    // 0.3 out, and half the thickness makes it 0.5.
    const Vec3 edge = outwards * (size - thickness) * 0.5f;
    float top = cell.level - (cell.isOpen() && stonesOf(look) != Vec2(0) ? paving : 0.03f);
    // Courses go downwards, and the last one is cut to what is left. Down a hole they end after
    // eight, 4.4 below the top, and darken on the way: the fifth has a shade of 0.675.
    for (int course = 0; (course < courses || !isHole) && top > bottom; ++course) {
        const float height = std::min(courseHeight, top - bottom);
        const float depth = isHole ? float(course) / courses : 0;
        const float shade = nearTop + (inTheDeep - nearTop) * depth;
        const float shift = course % 2 ? stoneLength * 0.5f : 0;
        forEachStone(run, stoneLength, shift, [&](Vec3 middle, float length) {
            addStone(look, middle + edge + axis::up * (top - height * 0.5f),
                     sized(run.across, length - joint, height - joint * 0.5f, thickness), shade);
        });
        top -= height;
    }
    // A length of 0 gives the whole run as one piece. It lies 0.06 behind the faces of the stones
    // and goes down to the bottom, so it is what one sees below the last course of a deep hole.
    forEachStone(run, 0, 0, [&](Vec3 middle, float length) {
        const Vec3 half = sized(run.across, length * 0.5f - joint, 0, thickness * 0.5f);
        const Vec3 inside = middle + edge - outwards * 0.06f;
        addCore(look, inside - half + axis::up * bottom,
                inside + half + axis::up * (cell.level - paving), inTheDeep);
    });
}

// --- Walls, in courses whose stones lie over the joints of those below

std::optional<float> Masonry::courseTop(const Cell& cell, int course) const {
    // Gives the height at which a course ends, or nothing if the wall has no such course; most
    // callers just ask whether there is one. A rest below 0.3 of a course is added to the one
    // beneath. With courses of 0.6 from level 0, a wall that ends at 2 has a fourth one from 1.8
    // to 2, but one that ends at 1.9 has three, the last being 0.7 high. A wall in one block has
    // course 0 alone.
    constexpr float lowest = 0.3f;  // part of a course that still counts as one
    if (!cell.is(Form::wall) || cell.isWild()) return std::nullopt;
    const float end = cell.top - copingOf(cell), height = stonesOf(*cell.tile).y;
    if (height <= 0) return course == 0 ? std::optional(end) : std::nullopt;
    const float bottom = cell.level + float(course) * height;
    if (course > 0 && bottom > end - lowest * height) return std::nullopt;
    return bottom + (1 + lowest) * height > end ? end : bottom + height;
}

/// Corners belong to both walls in turn.
bool Masonry::runsAcross(int column, int row, int course) const {
    auto joins = [&](int c, int r) {
        return cells.at(c, r).tile == cells.at(column, row).tile &&
               courseTop(cells.at(c, r), course);
    };
    const bool across = joins(column - 1, row) || joins(column + 1, row);
    const bool along = joins(column, row - 1) || joins(column, row + 1);
    // Where the wall goes on both ways or neither, even courses run across and odd ones along, so
    // that the stones of a corner interlock.
    return across == along ? course % 2 == 0 : across;
}

/// Inside of a thick wall.
bool Masonry::isHidden(int column, int row, int course) const {
    // Without a course above, the upper face would show, so such stones stay. All nine cells
    // around have to have this course, or one could see in from the side.
    if (!courseTop(cells.at(column, row), course + 1)) return false;
    for (int r = row - 1; r <= row + 1; ++r)
        for (int c = column - 1; c <= column + 1; ++c)
            if (!courseTop(cells.at(c, r), course)) return false;
    return true;
}

void Masonry::buildWalls() {
    auto isSameWall = [&](int c, int r, int c2, int r2) {
        const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
        return a.tile == b.tile && a.level == b.level && a.top == b.top;
    };
    auto isWhole = [&](const Cell& cell) { return stonesOf(*cell.tile) == Vec2(0); };
    cells.forEachRectangle(
        [&](const Cell& cell) { return courseTop(cell, 0) && isWhole(cell); }, isSameWall,
        [&](const Cell& cell, int column, int row, int columns, int rows) {
            const Vec3 from = corner(column, row), extent = Vec3(columns, 0, -rows) * size;
            const float top = courseTop(cell, 0).value_or(cell.level), gap = joint * 0.5f;
            addStone(*cell.tile, from + extent * 0.5f + axis::up * (cell.level + top) * 0.5f,
                     glm::abs(extent) + Vec3(-gap, top - cell.level - gap, -gap));
        });

    // The count carries over from cell to cell and just grows, so it ends as that of the wall with
    // the most courses.
    int courses = 0;
    cells.forEachCell([&](int column, int row) {
        while (courseTop(cells.at(column, row), courses)) ++courses;
    });
    for (int course = 0; course < courses; ++course)
        for (bool across : {true, false})
            cells.forEachRun(
                across,
                [&](int c, int r) {
                    // runsAcross() gives a cell one direction for each course, so no stone is laid
                    // twice in the two passes.
                    return courseTop(cells.at(c, r), course) && !isWhole(cells.at(c, r)) &&
                           runsAcross(c, r, course) == across && !isHidden(c, r, course);
                },
                [&](int c, int r, int c2, int r2) {
                    const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
                    return a.tile == b.tile && a.level == b.level &&
                           courseTop(a, course) == courseTop(b, course);
                },
                [&](const Run& run) { layCourse(run, course); });

    for (bool across : {true, false})
        cells.forEachRun(
            across,
            [&](int c, int r) {
                // The coping follows the direction of course 0, whatever course it lies on, and
                // goes on walls in one block, too.
                return copingOf(cells.at(c, r)) > 0 && runsAcross(c, r, 0) == across;
            },
            isSameWall, [&](const Run& run) { layCoping(run); });
    cells.forEachRectangle([&](const Cell& cell) { return cell.is(Form::wall) && !cell.isWild(); },
                           isSameWall,
                           [&](const Cell& cell, int column, int row, int columns, int rows) {
                               fillWall(cell, corner(column, row),
                                        corner(column, row) + Vec3(columns, 0, -rows) * size);
                           });
}

void Masonry::layCourse(const Run& run, int course) {
    const Cell& cell = cells.at(run.column, run.row);
    const Vec2 stones = stonesOf(*cell.tile);
    const float bottom = cell.level + float(course) * stones.y;
    const float top = courseTop(cell, course).value_or(bottom);
    const bool isLast = !courseTop(cell, course + 1);
    forEachStone(run, stones.x, course % 2 ? stones.x * 0.5f : 0, [&](Vec3 middle, float length) {
        const Vec3 centre = middle + axis::up * (bottom + top) * 0.5f;
        // Stones can be missing from the topmost course alone, so nothing hangs in the air. The
        // changed place keeps this draw apart from the one with which addStone() shapes the stone.
        if (isLast && chanceAt(centre * 1.7f).value() < cell.tile->missing) return;
        const float gap = joint * 0.5f;
        addStone(*cell.tile, centre,
                 sized(run.across, length - joint, top - bottom - gap, size - gap));
    });
}

void Masonry::layCoping(const Run& run) {
    constexpr float overhang = 0.07f, usualLength = 1.6f;
    const Cell& cell = cells.at(run.column, run.row);
    const float thickness = copingOf(cell);
    // Sticks out by 0.07 on both sides of the wall. Its upper face is the top of the wall, since
    // courseTop() has left room for it.
    forEachStone(run, usualLength, 0, [&](Vec3 middle, float length) {
        addStone(*cell.tile, middle + axis::up * (cell.top - thickness * 0.5f),
                 sized(run.across, length - joint, thickness, size + 2 * overhang), 1.18f);
    });
}

void Masonry::fillWall(const Cell& cell, Vec3 from, Vec3 to) {
    constexpr Vec3 inset(0.12f, 0, -0.12f);
    // Where stones may be missing, the filling ends a whole course lower, or it would stand up in
    // the gaps. A top of 2 with a coping of 0.2 and courses of 0.6 gives 1.08, or 1.68 if none are
    // missing. Low walls may get no filling.
    const float fallen = cell.tile->missing > 0 ? stonesOf(*cell.tile).y : 0;
    const float top = cell.top - copingOf(cell) - fallen - 0.12f;
    if (top > cell.level)
        addCore(*cell.tile, from + inset + axis::up * cell.level, to - inset + axis::up * top);
}

/// Two piers, and between them a ring of stones where one walks away from the camera. Seen from the
/// side it would only hide who goes through.
void Masonry::buildArch(const Cell& cell, Vec3 middle, bool across, float width, float thickness) {
    constexpr float ring = 0.42f, pier = 0.55f;
    const PlanTile& look = *cell.tile;
    const Vec3 way = across ? axis::right : axis::forward;
    // The ring is a half circle if the height allows, else a flatter one. A width of 2 and a
    // height of 3 give a rise of 1, so the piers are 2 high, in three courses.
    const float height = look.standsHigh(), rise = std::min(width * 0.5f, height * 0.5f);
    const float spring = height - rise, half = width * 0.5f;
    const int courses = std::max(1, int(std::lround(spring / 0.6f)));
    for (float side : {-1.0f, 1.0f}) {
        // The piers stand mostly outside the opening and reach 0.15 into it, which gives the ring
        // something to rest on.
        const Vec3 foot = middle + way * side * (half + pier * 0.5f - 0.15f);
        const float course = spring / float(courses);
        for (int i = 0; i < courses; ++i)
            addStone(look, foot + axis::up * (float(i) + 0.5f) * course,
                     sized(across, pier, course - joint * 0.5f, thickness + 0.16f));
        addStone(look, foot + axis::up * (spring + 0.08f),
                 sized(across, pier + 0.2f, 0.2f, thickness + 0.34f), 1.18f);
    }
    if (!across) return;

    // `| 1` makes the number odd, so that one stone is the key in the middle: half 1 and rise 1
    // give 6, hence 7.
    const int stones = std::max(3, int(std::lround((half + rise) * 1.6f / 0.55f)) | 1);
    for (int i = 0; i < stones; ++i) {
        const float angle = 3.1415927f * (float(i) + 0.5f) / float(stones);
        const Vec2 at(-std::cos(angle) * (half + ring * 0.5f - 0.1f),
                      std::sin(angle) * (rise + ring * 0.5f));
        // The direction of the curve at this angle, found by deriving (-cos * half, sin * rise).
        // At the key it is level, so the key doesn't lean.
        const Vec2 tangent = unit(Vec2(std::sin(angle) * half, std::cos(angle) * rise));
        const bool isKey = i == stones / 2;
        const float length = 3.1415927f * 0.5f * (half + rise) * 1.12f / float(stones);
        const float lean = glm::degrees(std::atan2(tangent.y, tangent.x));
        addStone(look, middle + way * at.x + axis::up * (spring + 0.15f + at.y),
                 sized(across, length - joint, ring + (isKey ? 0.22f : 0),
                       thickness + (isKey ? 0.12f : 0)),
                 isKey ? 1.2f : 1, turnAbout(axis::forward, lean));
    }
}

void Masonry::buildStair(const PlanCells::Stair& stair) {
    constexpr float usualRise = 0.24f;
    const Cell& cell = cells.at(stair.column, stair.row);
    if (cell.isWild()) return;
    const float rise = stair.to - stair.from;
    // A climb of 1.5 gives 6 steps of 0.25. There is at least one, so the divisions below can't be
    // by zero.
    const int steps = std::max(1, int(std::lround(rise / usualRise)));
    const Vec3 extent = Vec3(stair.columns, 0, stair.rows) * size;
    const Vec3 up(stair.up.x, 0, -stair.up.y);
    const Vec3 middle = corner(stair.column, stair.row) + Vec3(extent.x, 0, -extent.z) * 0.5f;
    const float length = glm::dot(extent, glm::abs(up)), tread = length / float(steps);
    const Vec3 foot = middle - up * length * 0.5f;
    for (int i = 0; i < steps; ++i) {
        // The slope on which one walks goes through the middle of each tread.
        const float top = (float(i) + 0.5f) * rise / float(steps);
        const Vec3 width = extent - glm::abs(up) * length;
        // `width` has kept just the measure across the climb, so the sum is that measure. Steps
        // are split into pieces about 2 wide.
        const int pieces = std::max(1, int(std::lround((width.x + width.z) / 2)));
        const Vec3 side = width / float(pieces);
        for (int piece = 0; piece < pieces; ++piece) {
            // Each step is a solid block from 0.3 below the foot of the stair up to its own tread.
            // The treads overlap by 0.06, so that no gap shows between them.
            const Vec3 centre = foot + up * (float(i) + 0.5f) * tread +
                                side * (float(piece) + 0.5f - float(pieces) * 0.5f) +
                                axis::up * (stair.from + top * 0.5f - 0.15f);
            addStone(*cell.tile, centre,
                     side * 0.98f + glm::abs(up) * (tread + 0.06f) + axis::up * (top + 0.3f),
                     1.08f);
        }
    }
}

void Masonry::buildRailing(int column, int row) {
    constexpr float post = 0.2f, rail = 0.1f;
    const Cell& cell = cells.at(column, row);
    const PlanTile& look = *cell.tile;
    const float height = look.standsHigh();
    const Vec3 foot = Vec3(column, 0, -row) * size + axis::up * cell.level;
    addStone(look, foot + axis::up * height * 0.5f, Vec3(post, height, post));
    addStone(look, foot + axis::up * height, Vec3(post + 0.08f, 0.1f, post + 0.08f), 1.2f);
    for (const auto& [right, near] : {std::pair(1, 0), {0, 1}, {-1, 0}, {0, -1}}) {
        const Cell& next = cells.at(column + right, row + near);
        const bool isRailing = next.is(Form::railing);
        // Between two posts the rail is added by the left or the far one, or it would be there
        // twice. Walls add none, so rails to them are built in all four directions.
        if ((!isRailing && !next.is(Form::wall)) || (isRailing && right + near < 0)) continue;
        // To a wall it is 0.5 of a cell up to its edge; the 0.6 lets the rail end inside the
        // stones.
        const Vec3 way = Vec3(right, 0, -near) * size * (isRailing ? 1.0f : 0.6f);
        for (float share : {0.45f, 0.85f})
            addStone(look, foot + way * 0.5f + axis::up * height * share,
                     glm::abs(way) + Vec3(right ? 0 : rail, rail * 1.4f, near ? 0 : rail), 0.95f);
    }
}

void Masonry::fillWater() {
    cells.forEachRectangle(
        [&](const Cell& cell) { return cell.is(Form::water); },
        [&](int c, int r, int c2, int r2) { return cells.at(c, r).tile == cells.at(c2, r2).tile; },
        [&](const Cell& cell, int column, int row, int columns, int rows) {
            const Vec3 extent = Vec3(columns, 0, -rows) * size;
            MeshData surface = shapes::plane({extent.x, -extent.z});
            // This has to stay the same height as the top of the box in LevelPlan::addFall(), or
            // one would get wet above or below the surface that is seen.
            const float level = cell.level + cell.tile->depth - PlanTile::waterBelowGround;
            surface.transform(
                glm::translate(Mat4(1), corner(column, row) + extent * 0.5f + axis::up * level));
            surface.paint(Colour::white);
            meshOf(Material::find("water")).add(surface);
        });
}
