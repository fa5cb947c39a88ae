#include "game/world/plan/plan_cells.h"

RECORD(PlanTile, FIELDS(form, material, colour, stones, bevel, variety, uneven, missing, level,
                        height, depth, coping))

void FieldTraits<PlanLegend>::read(PlanLegend& field, const Json& from, FieldSource& source) {
    if (!from.isTable()) return source.wrong("a table of letters", from);
    for (const auto& [letter, tile] : from.table()) {
        source.enter(letter);
        if (letter.size() == 1 && letter != " ")
            FieldTraits<PlanTile>::read(field.tiles[letter[0]], tile, source);
        else
            source.wrong("a single plain letter as its name", tile);
        source.leave();
    }
}

void FieldTraits<PlanLegend>::print(const PlanLegend& field, std::string& to) {
    for (const auto& [letter, tile] : field.tiles) to += letter;
}

PlanCells::PlanCells(const std::vector<std::string>& rows, const PlanLegend& legend, float size,
                     std::string path)
    : path(std::move(path)) {
    readLetters(rows, legend);
    placeOnGround();
    findStairs();
    lowerWallsBeforeGround(size);
}

const PlanCells::Cell& PlanCells::at(int column, int row) const {
    static const Cell nothing;
    const bool isInside = column >= 0 && column < columnCount && row >= 0 && row < rowCount;
    return isInside ? cells[std::size_t(row * columnCount + column)] : nothing;
}

void PlanCells::readLetters(const std::vector<std::string>& rows, const PlanLegend& legend) {
    rowCount = int(rows.size());
    for (const std::string& row : rows) columnCount = std::max(columnCount, int(row.size()));
    cells.resize(std::size_t(columnCount * rowCount));
    for (int row = 0; row < rowCount; ++row)
        for (int column = 0; column < int(rows[std::size_t(row)].size()); ++column) {
            const char letter = rows[std::size_t(row)][std::size_t(column)];
            const auto known = legend.tiles.find(letter);
            if (known != legend.tiles.end())
                cell(column, row).tile = &known->second;
            else if (letter != ' ')
                logError(path, ": the legend lacks the letter \"", std::string(1, letter),
                         "\" of row ", row, ", column ", column);
        }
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
    for (bool changed = true; std::exchange(changed, false);) {
        const std::vector<char> before = placed;
        for (int row = 0; row < rowCount; ++row)
            for (int column = 0; column < columnCount; ++column) {
                Cell& one = cell(column, row);
                const auto index = std::size_t(row * columnCount + column);
                if (!one.tile || placed[index]) continue;
                for (int r = row - 1; r <= row + 1; ++r)
                    for (int c = column - 1; c <= column + 1; ++c) {
                        const Cell& beside = at(c, r);
                        const bool isCorner = r != row && c != column;
                        if (!beside.tile || !before[std::size_t(r * columnCount + c)]) continue;
                        if (isCorner && one.isOpen()) continue;
                        const bool isFirst = !placed[index];
                        placed[index] = 1;
                        if (isFirst || beside.level < one.level) one.level = beside.level;
                        if (isFirst || beside.highestBeside > one.highestBeside) {
                            one.highestBeside = beside.highestBeside;
                            one.floor = beside.floor;
                        }
                    }
                changed |= placed[index] != 0;
            }
    }
    for (Cell& one : cells) {
        if (!one.tile || one.is(Form::ground)) continue;
        if (one.is(Form::wall)) {
            one.top = one.highestBeside + one.tile->standsHigh();
            continue;
        }
        one.level = one.highestBeside;
        if (one.is(Form::pit) || one.is(Form::water)) one.level -= one.tile->depth;
        if (!one.is(Form::arch) && !one.is(Form::railing)) one.floor = one.tile;
    }
}

// --- Stairs lead from the ground at one end to that at the other

void PlanCells::findStairs() {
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
    auto lead = [&](std::optional<float> start, std::optional<float> end, Vec2 way) {
        if (!start || !end || *start == *end) return false;
        const bool isUp = *end > *start;
        stair.up = isUp ? way : -way;
        stair.from = std::min(*start, *end);
        stair.to = std::max(*start, *end);
        return true;
    };
    if (!lead(near, far, {0, -1}) && !lead(left, right, {1, 0}))
        return logError(path, ": the stair of row ", row, ", column ", column,
                        " needs ground of one height at its foot, of another at its head");
    for (int r = row; r < row + rows; ++r)
        for (int c = column; c < column + columns; ++c) cell(c, r).level = stair.from;
    stairList.push_back(stair);
}

/// The camera looks down from the near side at 45 degrees. So that a wall hides nobody, it is drawn
/// no higher than a chest above the ground behind it; that counts for what comes from farther
/// behind accordingly later.
void PlanCells::lowerWallsBeforeGround(float size) {
    constexpr float chest = 1;
    for (int row = 0; row < rowCount; ++row)
        for (int column = 0; column < columnCount; ++column) {
            Cell& wall = cell(column, row);
            if (!wall.is(Form::wall)) continue;
            for (int behind = 1; float(behind) * size < wall.tile->standsHigh(); ++behind) {
                const Cell& other = at(column, row - behind);
                if (!other.isOpen()) continue;
                const float ground = other.floor == other.tile ? other.highestBeside : other.level;
                wall.top = std::min(wall.top, ground + chest + float(behind - 1) * size);
                break;
            }
        }
}
