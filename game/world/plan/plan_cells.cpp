/*
 * Turns a plan's rows of letters into a grid of cells with tiles, heights, rooms and stairs. The
 * constructor does it in passes that share the one grid: letters become tiles and rooms, ground
 * levels spread to what stands beside them, stairs take their ends from those levels, and walls
 * are cut down for the camera. Cells point into the legend instead of copying its tiles, so the
 * legend has to outlive the grid. From a finished grid, coverOf makes a second one that holds a
 * room's roof and upper walls.
 */
#include "game/world/plan/plan_cells.h"

RECORD(PlanPlant, FIELDS(mesh, material, density, sizes, variety, lean, shadows))
RECORD(PlanTile, FIELDS(form, material, colour, stones, bevel, variety, uneven, missing, wild, soil,
                        plants, level, height, depth, coping))

void FieldTraits<PlanLegend>::read(PlanLegend& field, const Json& from, FieldSource& source) {
    if (!from.isTable()) return source.wrong("a table of letters", from);
    for (const auto& [letter, tile] : from.table()) {
        source.enter(letter);
        // A space means that nothing is there, so it can't name a tile. Size counts bytes, so a
        // letter that takes several in UTF-8 is refused too.
        if (letter.size() == 1 && letter != " ")
            FieldTraits<PlanTile>::read(field.tiles[letter[0]], tile, source);
        else
            source.wrong("a single plain letter as its name", tile);
        source.leave();
    }
}

// Gives the letters alone, in the map's order, without their tiles.
void FieldTraits<PlanLegend>::print(const PlanLegend& field, std::string& to) {
    for (const auto& [letter, tile] : field.tiles) to += letter;
}

PlanCells::PlanCells(const std::vector<std::string>& rows, const PlanLegend& legend,
                     const std::string& rooms, const std::string& marks, float size,
                     std::string path)
    : path(std::move(path)) {
    // The order matters: heights need the tiles, stairs need the levels of the ground at their
    // ends, and the lowering of walls needs both the heights and the rooms.
    readLetters(rows, legend, rooms, marks);
    placeOnGround();
    findStairs();
    lowerWallsBeforeGround(size);
}

const PlanCells::Cell& PlanCells::at(int column, int row) const {
    // The shared empty cell has no tile, so it is neither open nor a wall. Loops over neighbours
    // and walks along a line rely on this to stop at the plan's edge; cell() has no such check.
    static const Cell nothing;
    const bool isInside = column >= 0 && column < columnCount && row >= 0 && row < rowCount;
    return isInside ? cells[std::size_t(row * columnCount + column)] : nothing;
}

void PlanCells::readLetters(const std::vector<std::string>& rows, const PlanLegend& legend,
                            const std::string& rooms, const std::string& marks) {
    rowCount = int(rows.size());
    // Rows may differ in length. What a short one lacks at its end stays an empty cell.
    for (const std::string& row : rows) columnCount = std::max(columnCount, int(row.size()));
    cells.resize(std::size_t(columnCount * rowCount));
    // These wait until all rows are read, as the ground to the right of them or nearer isn't known
    // before.
    std::vector<std::pair<int, int>> onGround;
    for (int row = 0; row < rowCount; ++row)
        for (int column = 0; column < int(rows[std::size_t(row)].size()); ++column) {
            const char letter = rows[std::size_t(row)][std::size_t(column)];
            cell(column, row).letter = letter;
            const auto known = legend.tiles.find(letter);
            // The legend goes first: a letter it has gets its own tile and starts no room, even if
            // it is among the rooms.
            if (known != legend.tiles.end())
                cell(column, row).tile = &known->second;
            else if (rooms.find(letter) != rooms.npos || marks.find(letter) != marks.npos)
                onGround.push_back({column, row});
            else if (letter != ' ')
                logError(path, ": the legend lacks the letter \"", std::string(1, letter),
                         "\" of row ", row, ", column ", column);
        }
    // A cell that gets ground here counts as ground for those after it, so in ".AB" B can take
    // over what A got from the dot. All of them need their tiles before the first room is filled,
    // or the filling would stop at them.
    for (const auto& [column, row] : onGround) cell(column, row).tile = groundBeside(column, row);
    for (const auto& [column, row] : onGround)
        if (const char letter = at(column, row).letter; rooms.find(letter) != rooms.npos)
            fillRoom(column, row, letter);
}

/// What goes on below a letter that isn't ground itself: that of most cells beside it.
const PlanTile* PlanCells::groundBeside(int column, int row) const {
    std::vector<const PlanTile*> beside;
    for (const auto& [right, near] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
        if (const Cell& one = at(column + right, row + near); one.is(Form::ground))
            beside.push_back(one.tile);
    // Tiles are counted by address, thus by letter. In a tie the first wins, in the order right,
    // left, near, far. Without any ground beside it the cell stays empty.
    const auto most = std::ranges::max_element(
        beside, {}, [&](const PlanTile* tile) { return std::ranges::count(beside, tile); });
    return most == beside.end() ? nullptr : *most;
}

std::optional<Vec3> PlanCells::middleOf(char letter) const {
    // The bounds start inside out, so a letter that no cell has leaves `to` at -1.
    Vec2 from{columnCount, rowCount}, to{-1};
    forEachCell([&](int column, int row) {
        if (at(column, row).letter != letter) return;
        from = glm::min(from, Vec2(column, row));
        to = glm::max(to, Vec2(column, row));
    });
    if (to.x < 0) return std::nullopt;
    // This is the middle of the box around the cells, which needn't have the letter itself. For
    // columns 2 and 3 it is 2.5: the height is read from cell 2, at place 3.0, since places count
    // from the plan's corner and not from the middle of its first cell.
    const Vec2 middle = (from + to) * 0.5f;
    return Vec3(middle.x, heightAt(at(int(middle.x), int(middle.y)), middle + 0.5f), middle.y);
}

/// A room reaches to its walls, and into its arches.
void PlanCells::fillRoom(int column, int row, char room) {
    std::vector<std::pair<int, int>> open{{column, row}};
    while (!open.empty()) {
        const auto [c, r] = open.back();
        open.pop_back();
        // Cells that have this room already are skipped, which ends the filling. Those of another
        // room are taken over, so an arch between two rooms belongs to the one filled last.
        if (!at(c, r).isOpen() || at(c, r).room == room) continue;
        cell(c, r).room = room;
        // An arch joins the room but doesn't pass it on, or the room would spread through the
        // doorway.
        if (at(c, r).is(Form::arch)) continue;
        for (const auto& [right, near] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
            open.push_back({c + right, r + near});
    }
}

bool PlanCells::isBesideRoom(int column, int row, char room) const {
    // Diagonal neighbours count as well, so that the walls at a room's corners belong to it.
    for (int r = row - 1; r <= row + 1; ++r)
        for (int c = column - 1; c <= column + 1; ++c)
            if (at(c, r).isOpen() && at(c, r).room == room) return true;
    return false;
}

PlanCells PlanCells::coverOf(char room) const {
    constexpr float ring = 0.45f, parapet = 0.45f;
    PlanCells cover;
    cover.columnCount = columnCount;
    cover.rowCount = rowCount;
    cover.cells.resize(cells.size());
    // Cells keep plain pointers to this tile and to the roof. Shared ownership keeps both in place
    // when the cover is moved or copied.
    cover.wall = std::make_shared<PlanTile>();

    std::optional<float> height;
    forEachCell([&](int column, int row) {
        const Cell& wall = at(column, row);
        if (!wall.is(Form::wall) || !isBesideRoom(column, row, room)) return;
        // The roof hangs on the lowest of the walls, so this also counts walls that need no upper
        // part.
        height = std::min(height.value_or(wall.fullTop), wall.fullTop);
        *cover.wall = *wall.tile;
        if (wall.top == wall.fullTop) return;
        Cell& part = cover.cell(column, row) = wall;
        // The part begins where the drawn wall ends: one drawn up to 1 with a full top of 3 gives
        // a piece from 1 to 3.
        part.level = wall.top;
        part.top = wall.fullTop;
    });
    if (!height) return cover;

    cover.roof = std::make_shared<PlanTile>(*cover.wall);
    cover.roof->form = Form::ground;
    cover.roof->colour = (cover.roof->colour * 0.55f).withAlpha(1);
    cover.roof->stones = {2, 1};
    // With the lowest wall at 3 the roof lies at 2.55, and the walls stand out above it.
    cover.roof->level = *height - parapet;
    forEachCell([&](int column, int row) {
        const Cell& inside = at(column, row);
        if (!inside.isOpen() || inside.room != room) return;
        Cell& part = cover.cell(column, row);
        if (!inside.is(Form::arch)) {
            part = {cover.roof.get(), cover.roof.get(), cover.roof->level};
            return;
        }
        // The wall goes on above its arches.
        int c = column, r = row;
        while (at(c, row).is(Form::arch)) --c;
        while (at(column, r).is(Form::arch)) --r;
        // The wall to the left of the arches is preferred. If there is none, the cell at their far
        // end is taken, and if that is no wall either, the lowest wall's height serves.
        const Cell& wall = at(c, row).is(Form::wall) ? at(c, row) : at(column, r);
        part.tile = cover.wall.get();
        part.level = inside.level + inside.tile->standsHigh() + ring;
        part.top = wall.is(Form::wall) ? wall.fullTop : *height;
        // An arch 2 high on level 0 gets wall from 2.45 up. One of 3 would start at 3.45, above a
        // wall of 3, and gets nothing.
        if (part.level >= part.top) part = {};
    });
    return cover;
}

/// All that is no ground itself stands on the highest ground beside it, and walls begin at the
/// lowest. What touches no ground takes its height from what does.
void PlanCells::placeOnGround() {
    std::vector<char> placed(cells.size(), 0);
    for (std::size_t i = 0; i < cells.size(); ++i)
        if (Cell& one = cells[i]; one.is(Form::ground)) {
            one.floor = one.tile;
            one.level = one.highestBeside = one.tile->level;
            placed[i] = 1;
        }
    // Walls come last: one beside a pit stands on the ground around that.
    for (bool walls : {false, true})
        for (bool changed = true; std::exchange(changed, false);) {
            // Each sweep reads only what was placed before it, so heights spread by one cell at a
            // time and don't depend on the order in which cells are visited. A sweep that places
            // nothing ends the loop.
            const std::vector<char> before = placed;
            forEachCell([&](int column, int row) {
                char& isPlaced = placed[std::size_t(row * columnCount + column)];
                const Cell& one = at(column, row);
                if (isPlaced || !one.tile || (!walls && one.is(Form::wall))) return;
                isPlaced = takeGroundFromBeside(column, row, before);
                changed |= isPlaced != 0;
            });
        }
    for (Cell& one : cells) {
        if (!one.tile || one.is(Form::ground)) continue;
        if (one.is(Form::wall)) {
            // Between ground at 0 and at 2, a wall of height 3 begins at 0 and ends at 5.
            one.top = one.highestBeside + one.tile->standsHigh();
            continue;
        }
        one.level = one.highestBeside;
        // The depth comes off only after all heights have spread. Otherwise a wall beside a pit
        // would begin at its bottom.
        if (one.is(Form::pit) || one.is(Form::water)) one.level -= one.tile->depth;
        const bool showsGround = one.is(Form::arch) || one.is(Form::railing);
        if (!one.floor || !showsGround) one.floor = one.tile;
    }
}

/// Corners count for walls only. False when nothing beside it is placed yet.
bool PlanCells::takeGroundFromBeside(int column, int row, const std::vector<char>& placed) {
    Cell& one = cell(column, row);
    bool found = false;
    for (int r = row - 1; r <= row + 1; ++r)
        for (int c = column - 1; c <= column + 1; ++c) {
            const Cell& beside = at(c, r);
            const bool isCorner = r != row && c != column;
            // The test for a tile also guards the index: cells outside the plan have none, so
            // `placed` is never read for them.
            if (!beside.tile || !placed[std::size_t(r * columnCount + c)]) continue;
            if (isCorner && one.isOpen()) continue;
            // The first neighbour sets both heights whatever they are. Compared with the initial
            // 0, ground at 2 would never become the lowest.
            const bool isFirst = !std::exchange(found, true);
            if (isFirst || beside.level < one.level) one.level = beside.level;
            if (!isFirst && beside.highestBeside <= one.highestBeside) continue;
            one.highestBeside = beside.highestBeside;
            one.floor = beside.floor;
        }
    return found;
}

// --- Stairs lead from the ground at one end to that at the other

void PlanCells::findStairs() {
    // Touching cells of one letter that fill a rectangle make a single stair, so two flights side
    // by side need different letters.
    std::vector<Stair> found;
    forEachRectangle(
        [](const Cell& one) { return one.is(Form::stair); },
        [&](int column, int row, int c, int r) { return at(column, row).tile == at(c, r).tile; },
        [&](const Cell&, int column, int row, int columns, int rows) {
            found.push_back({column, row, columns, rows});
        });
    for (const Stair& one : found) measureStair(one);
}

/// None where it isn't ground of one height.
std::optional<float> PlanCells::levelAlong(int column, int row, int columns, int rows) const {
    std::optional<float> level;
    for (int r = row; r < row + rows; ++r)
        for (int c = column; c < column + columns; ++c) {
            const Cell& one = at(c, r);
            // Arches count, so a stair may end in a doorway. Cells outside the plan are no ground
            // and give none.
            if (!one.is(Form::ground) && !one.is(Form::arch)) return std::nullopt;
            if (level && *level != one.level) return std::nullopt;
            level = one.level;
        }
    return level;
}

void PlanCells::measureStair(Stair stair) {
    const auto& [column, row, columns, rows, up, from, to] = stair;
    const auto near = levelAlong(column, row + rows, columns, 1);
    const auto far = levelAlong(column, row - 1, columns, 1);
    const auto left = levelAlong(column - 1, row, 1, rows);
    const auto right = levelAlong(column + columns, row, 1, rows);
    // `way` points from start to end and is turned round if the end is lower, so `up` always leads
    // uphill and `from` is the lower height.
    auto lead = [&](std::optional<float> start, std::optional<float> end, Vec2 way) {
        if (!start || !end || *start == *end) return false;
        const bool isUp = *end > *start;
        stair.up = isUp ? way : -way;
        stair.from = std::min(*start, *end);
        stair.to = std::max(*start, *end);
        return true;
    };
    // Near and far are tried first; left and right matter only if those don't fit. A stair that
    // fails keeps its flat level and no place in the list.
    if (!lead(near, far, {0, -1}) && !lead(left, right, {1, 0}))
        return logError(path, ": the stair of row ", row, ", column ", column,
                        " needs ground of one height at its foot, of another at its head");
    for (int r = row; r < row + rows; ++r)
        for (int c = column; c < column + columns; ++c) {
            cell(c, r).level = stair.from;
            cell(c, r).stair = int(stairList.size());
        }
    stairList.push_back(stair);
}

float PlanCells::heightAt(const Cell& cell, Vec2 place) const {
    if (cell.is(Form::wall)) return cell.top;
    if (cell.stair < 0) return cell.level;
    const Stair& stair = stairList[std::size_t(cell.stair)];
    const Vec2 extent(stair.columns, stair.rows);
    const Vec2 fromMiddle = place - Vec2(stair.column, stair.row) - extent * 0.5f;
    // On a stair of 4 rows from 0 to 2 that rises to the far side, a place 1 row from its far edge
    // is 1 row past the middle: 1/4 + 1/2 gives 0.75, so height 1.5.
    const float share = glm::dot(fromMiddle, stair.up) / glm::dot(extent, glm::abs(stair.up));
    return glm::mix(stair.from, stair.to, clamp01(share + 0.5f));
}

/// Nothing to walk on lies before it.
bool PlanCells::isRim(int column, int row) const {
    while (at(column, row).is(Form::wall)) ++row;
    // The walk ends outside the plan at the latest, so a wall in the nearest row is at the rim.
    return !at(column, row).isOpen();
}

/// The camera looks down from the near side at 45 degrees. So that a wall hides nobody, it is drawn
/// only as high as a chest above ground that lies directly behind it, and higher by the distance to
/// ground farther behind. At the level's rim, where no shot has to be seen to end at it, it is low
/// enough to show feet. While nobody is in the room there, it may be seen as a whole.
void PlanCells::lowerWallsBeforeGround(float size) {
    constexpr float chest = 1, knee = 0.5f;
    forEachCell([&](int column, int row) {
        Cell& wall = cell(column, row);
        if (!wall.is(Form::wall)) return;
        wall.fullTop = wall.top;
        const float most = isRim(column, row) ? knee : chest;
        bool isNearest = true;
        // Ground farther behind than the wall is high can't be hidden by it. With height 3 and
        // size 1 the cells 1 and 2 behind are looked at. `size` must be above 0, or this wouldn't
        // end.
        for (int behind = 1; float(behind) * size < wall.tile->standsHigh(); ++behind) {
            const Cell& other = at(column, row - behind);
            if (!other.isOpen()) continue;
            // At 45 degrees each unit of distance allows one more of height: ground at 0 two cells
            // behind, with size 1, allows 2 for an inner wall and 1.5 at the rim.
            const float limit = other.highestBeside + most + float(behind - 1) * size;
            if (std::exchange(isNearest, false)) wall.top = std::min(wall.top, limit);
            // Only ground outside of rooms limits the full top, so a wall with nothing but a room
            // behind it keeps its whole height there.
            if (!other.room) wall.fullTop = std::min(wall.fullTop, limit);
        }
    });
}

// --- Chance and colour

Random chanceAt(Vec3 place) {
    std::uint64_t seed = 1;
    // Places are rounded to sixteenths, so tiny errors of reckoning rarely change the outcome. The
    // offset keeps coordinates down to -6250 from going below zero, and the factor makes their
    // order count.
    for (int i = 0; i < 3; ++i)
        seed = seed * 1'000'003 + std::uint64_t(std::lround(place[i] * 16) + 100'000);
    return Random(seed);
}

// The alpha is put back, so that shading changes the lightness alone.
Colour shaded(Colour colour, float by) { return (colour * by).withAlpha(colour.a); }
