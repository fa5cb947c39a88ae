#pragma once
#include <map>
#include <optional>

#include "engine/engine.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

/// What grows all over a letter's ground, as grass does. Nobody runs into it.
struct PlanPlant {
    Mesh mesh;
    Material material;
    float density = 1;       // so many on each square unit
    Vec2 sizes{0.8f, 1.2f};  // from the smallest to the largest
    float variety = 0.15f;   // one is lighter or darker than the next by up to this part
    float lean = 4;          // degrees at most
    bool shadows = false;
};

/// What a letter of a level's plan stands for. Lengths are in units of the world.
struct PlanTile {
    enum class Form { ground, stair, wall, arch, railing, pit, water };
    Form form = Form::ground;

    Material material;  // names the floor for steps and sounds; none: stone
    Colour colour{0.46f, 0.49f, 0.47f};
    Vec2 stones{-1};       // length and breadth, of walls height; 0: one piece; -1: as usual
    float bevel = 0.06f;   // of their edges
    float variety = 0.1f;  // one is lighter or darker than the next by up to this part
    float uneven = 0.15f;  // they lie askew
    float missing = 0;     // this part of a wall's uppermost stones has fallen
    bool wild = false;  // earth without masonry: its edges wander, and colours run into each other
    Colour soil{0.33f, 0.27f, 0.22f};  // of the sides of wild ground
    std::vector<PlanPlant> plants;

    float level = 0;       // of ground; all else stands on the ground beside it
    float height = -1;     // of walls, arches and railings; -1: as usual
    float depth = 3;       // of pits and water
    float coping = 0.22f;  // thickness of the stones on top of a wall

    static constexpr float waterBelowGround = 0.3f;
    float standsHigh() const { return height >= 0 ? height : form == Form::railing ? 1.1f : 3; }
};
ENUM_NAMES(PlanTile::Form, "ground", "stair", "wall", "arch", "railing", "pit", "water")

/// {"#": {"form": "wall"}, …}. What a template says of a letter stays unless the scene changes it.
struct PlanLegend {
    std::map<char, PlanTile> tiles;
};
template <>
struct FieldTraits<PlanLegend> {
    static void read(PlanLegend& field, const Json& from, FieldSource& source);
    static void print(const PlanLegend& field, std::string& to);
};

/// The letters of a plan as places with their heights. Columns count from the left, rows from the
/// far end, both from 0.
class PlanCells {
public:
    using Form = PlanTile::Form;
    struct Cell {
        const PlanTile* tile = nullptr;   // none: nothing is there
        const PlanTile* floor = nullptr;  // the ground that is seen there; none below walls
        float level = 0;                  // on which one stands, or a wall begins
        float top = 0;                    // of the wall as it is drawn
        float fullTop = 0;                // as it is seen while nobody is behind it
        float highestBeside = 0;          // ground beside a wall
        char letter = ' ';                // as the plan has it
        char room = 0;                    // its letter; 0: outside
        int stair = -1;                   // its place in stairs()
        bool is(Form form) const { return tile && tile->form == form; }
        bool isOpen() const { return tile && tile->form != Form::wall; }
        /// What one sees from above: of walls themselves, of railings and arches the ground.
        const PlanTile* look() const { return isOpen() && floor ? floor : tile; }
        bool isWild() const { return tile && look()->wild; }
    };
    struct Stair {
        int column = 0, row = 0, columns = 1, rows = 1;
        Vec2 up{0};  // columns and rows towards its upper end
        float from = 0, to = 0;
    };

    /// `rooms`: the letters that stand inside of rooms and name them. `marks`: those that name what
    /// stands there.
    PlanCells(const std::vector<std::string>& rows, const PlanLegend& legend,
              const std::string& rooms, const std::string& marks, float size, std::string path);
    /// What hides a room from outside: the upper parts of its walls, and a roof.
    PlanCells coverOf(char room) const;

    int width() const { return columnCount; }
    int height() const { return rowCount; }
    /// The column, the height of the ground and the row in the middle of a letter's cells; none where
    /// no row has it.
    std::optional<Vec3> middleOf(char letter) const;
    /// An empty one outside the plan.
    const Cell& at(int column, int row) const;
    const std::vector<Stair>& stairs() const { return stairList; }
    /// Of what is seen of a cell at a place, which is given in columns and rows from the plan's far
    /// left corner.
    float heightAt(const Cell& cell, Vec2 place) const;

    /// Covers all cells that `wanted` accepts with rectangles of cells that are `alike`, which gets
    /// the columns and rows of two of them.
    template <class Wanted, class Alike, class Visit>
    void forEachRectangle(Wanted wanted, Alike alike, Visit visit) const;

    /// Cells in a line, from left to right or from far to near.
    struct Run {
        bool across = true;
        int column = 0, row = 0, count = 1;
        int columns() const { return across ? count : 1; }
        int rows() const { return across ? 1 : count; }
    };
    /// The longest lines in one of the two ways of cells that `wanted` accepts and that are `alike`;
    /// both get columns and rows.
    template <class Wanted, class Alike, class Visit>
    void forEachRun(bool across, Wanted wanted, Alike alike, Visit visit) const;

    template <class Visit>
    void forEachCell(Visit visit) const {
        for (int row = 0; row < rowCount; ++row)
            for (int column = 0; column < columnCount; ++column) visit(column, row);
    }

private:
    PlanCells() = default;
    Cell& cell(int column, int row) { return cells[std::size_t(row * columnCount + column)]; }
    void readLetters(const std::vector<std::string>& rows, const PlanLegend& legend,
                     const std::string& rooms, const std::string& marks);
    const PlanTile* groundBeside(int column, int row) const;
    void fillRoom(int column, int row, char room);
    bool isBesideRoom(int column, int row, char room) const;
    void placeOnGround();
    bool takeGroundFromBeside(int column, int row, const std::vector<char>& placed);
    void findStairs();
    void measureStair(Stair stair);
    std::optional<float> levelAlong(int column, int row, int columns, int rows) const;
    bool isRim(int column, int row) const;
    void lowerWallsBeforeGround(float size);

    std::string path;
    int columnCount = 0, rowCount = 0;
    std::vector<Cell> cells;
    std::vector<Stair> stairList;
    std::shared_ptr<PlanTile> wall, roof;  // of a cover
};

/// What chance decides at a place, the same at every start.
Random chanceAt(Vec3 place);
Colour shaded(Colour colour, float by);

template <class Wanted, class Alike, class Visit>
void PlanCells::forEachRectangle(Wanted wanted, Alike alike, Visit visit) const {
    std::vector<char> done(cells.size(), 0);
    for (int row = 0; row < rowCount; ++row)
        for (int column = 0; column < columnCount; ++column) {
            const Cell& first = at(column, row);
            auto fits = [&](int c, int r) {
                return c < columnCount && r < rowCount && !done[std::size_t(r * columnCount + c)] &&
                       wanted(at(c, r)) && alike(column, row, c, r);
            };
            if (!fits(column, row)) continue;
            int columns = 1, rows = 1;
            while (fits(column + columns, row)) ++columns;
            auto rowFits = [&](int r) {
                for (int c = column; c < column + columns; ++c)
                    if (!fits(c, r)) return false;
                return true;
            };
            while (rowFits(row + rows)) ++rows;
            for (int r = row; r < row + rows; ++r)
                for (int c = column; c < column + columns; ++c)
                    done[std::size_t(r * columnCount + c)] = 1;
            visit(first, column, row, columns, rows);
        }
}

template <class Wanted, class Alike, class Visit>
void PlanCells::forEachRun(bool across, Wanted wanted, Alike alike, Visit visit) const {
    const int lines = across ? rowCount : columnCount, most = across ? columnCount : rowCount;
    for (int line = 0; line < lines; ++line)
        for (int i = 0, end = 0; i < most; i = end) {
            end = i + 1;
            const int column = across ? i : line, row = across ? line : i;
            if (!wanted(column, row)) continue;
            auto joins = [&](int next) {
                const int c = across ? next : line, r = across ? line : next;
                return wanted(c, r) && alike(column, row, c, r);
            };
            while (end < most && joins(end)) ++end;
            visit(Run{across, column, row, end - i});
        }
}
