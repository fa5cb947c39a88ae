#pragma once
#include "game/world/plan/plan_cells.h"

/// Makes the still parts of a level from a plan that is drawn with letters: ground, walls, stairs,
/// arches, railings, pits and water, as they are seen and as they are felt. docs/levels.md shows how.
///
/// The letter in column c of row r, both counted from 0, stands at [c, 0, -r] from this object.
class LevelPlan : public Component {
public:
    // Set by the scene.
    PlanLegend legend;
    std::vector<std::string> rows;  // the first one is the farthest; a space is nothing
    float cellSize = 1;
    float foot = 2.5f;  // how far the outer sides of the ground reach down

protected:
    /// Before any hook of the game, so that rays, paths and the level's floors know it.
    void joinWorld() override;

private:
    void build();
    void addColliders(const PlanCells& cells);
    /// The child of this name and layer, made at first use.
    SceneObject& partOf(const std::string& name, std::string_view layer);
    void addBox(SceneObject& to, Vec3 from, Vec3 extent);

    bool built = false;
};
