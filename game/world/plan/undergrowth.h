#pragma once
#include "game/world/plan/plan_cells.h"

/// Lets grow what the letters of a plan say: PlanTile::plants. All that is alike and near each other
/// becomes one mesh, which stands at the height of its ground.
class Undergrowth {
public:
    Undergrowth(const PlanCells& cells, float size) : cells(cells), size(size) {}

    void grow();

    struct Patch {
        Material material;
        bool shadows = false;
        Vec3 place{0};  // its corner, from the plan's first letter
        MeshData mesh;
    };
    const std::vector<Patch>& patches() const { return made; }

private:
    using Cell = PlanCells::Cell;
    void grow(const PlanTile& tile, const PlanPlant& plant);
    MeshData& patchAt(const PlanPlant& plant, Vec3 place, Vec3& corner);

    const PlanCells& cells;
    float size;
    std::vector<Patch> made;
};
