#pragma once
#include "engine/render/mesh.h"
#include "game/world/plan/plan_cells.h"

/// Builds what a plan's cells look like: pavements, walls of courses with broken tops, arches,
/// stairs, railings, and the sides of all that ends over a drop. What is wild isn't built. Everything of one material goes
/// into one mesh. What chance decides hangs on the place, so a changed letter changes nothing else.
class Masonry {
public:
    /// `foot`: how far the outer sides reach down.
    Masonry(const PlanCells& cells, float size, float foot)
        : cells(cells), size(size), foot(foot) {}

    void build();
    const std::vector<std::pair<Material, MeshData>>& meshes() const { return made; }

private:
    using Cell = PlanCells::Cell;
    using Form = PlanTile::Form;
    using Run = PlanCells::Run;

    MeshData& meshOf(const Material& material);
    void addStone(const PlanTile& look, Vec3 centre, Vec3 stoneSize, float shade = 1,
                  Quat turn = noTurn);
    /// The dark inside behind the joints.
    void addCore(const PlanTile& look, Vec3 from, Vec3 to, float shade = 0.4f);

    void pave();
    void layBed(const Cell& cell, int column, int row, int columns, int rows);
    void layStones(const Cell& cell, Vec3 from, Vec3 to);
    void spreadGround(const Cell& cell, int column, int row, int columns, int rows);
    void buildSides();
    void buildSide(const Run& run, Vec3 outwards, float bottom, bool isHole);
    void buildWalls();
    /// None above the wall's last course.
    std::optional<float> courseTop(const Cell& cell, int course) const;
    /// Cuts a line of cells into stones: gets the middle of each, on height 0, and its length.
    template <class Visit>
    void forEachStone(const Run& run, float length, float shift, Visit visit) const;
    bool runsAcross(int column, int row, int course) const;
    bool isHidden(int column, int row, int course) const;
    void layCourse(const Run& run, int course);
    void layCoping(const Run& run);
    void fillWall(const Cell& cell, Vec3 from, Vec3 to);
    void buildArch(const Cell& cell, Vec3 middle, bool across, float width, float thickness);
    void buildStair(const PlanCells::Stair& stair);
    void buildRailing(int column, int row);
    void fillWater();

    /// The far left corner of a cell, on height 0.
    Vec3 corner(int column, int row) const {
        return Vec3(float(column) - 0.5f, 0, 0.5f - float(row)) * size;
    }

    const PlanCells& cells;
    float size;
    float foot;
    std::vector<std::pair<Material, MeshData>> made;
};
