#pragma once
#include "engine/core/record_reader.h"
#include "game/world/plan/plan_cells.h"

class GameRoom;

/// Makes the still parts of a level from a plan that is drawn with letters: ground, walls, stairs,
/// arches, railings, pits and water, as they are seen and as they are felt. docs/levels.md shows how.
///
/// The letter in column c of row r, both counted from 0, stands at [c, 0, -r] from this object.
class LevelPlan : public Component {
public:
    // Set by the scene.
    PlanLegend legend;
    std::vector<std::string> rows;  // the first one is the farthest; a space is nothing
    /// Letters that name the rooms in which they stand, up to their walls and arches.
    NamedValues<Ref<GameRoom>> rooms;
    /// Letters that name what stands there, in the middle if there are several. Its own position counts
    /// from that place.
    NamedValues<Ref<SceneObject>> marks;
    float cellSize = 1;
    float foot = 2.5f;  // how far the outer sides of the ground reach down

    /// Where one can stand: the middle of each cell of ground, in the world.
    std::vector<Vec3> ground() const;

protected:
    /// Before any hook of the game, so that rays, paths and the level's floors know it.
    void joinWorld() override;

private:
    using Cell = PlanCells::Cell;

    PlanCells read() const;
    void build();
    void placeMarked(const PlanCells& cells);
    void addMeshes(const PlanCells& cells, SceneObject& parent, float foot);
    void addColliders(const PlanCells& cells);
    void addBox(const std::string& part, std::string_view layer, Vec3 from, Vec3 extent);
    void addRamp(const PlanCells& cells, const PlanCells::Stair& stair);
    void addCatch(const PlanCells& cells, float bottom);
    void addCameraWalls(const PlanCells& cells, float height);
    SceneObject& water();
    void addFall(const Cell& cell, Vec3 from, Vec3 extent);
    void coverRoom(GameRoom& room, const PlanCells& cells, char letter);
    void addTriggers(GameRoom& room, const PlanCells& cells, char letter);
    /// The far left corner of a cell, and how far some cells reach from there.
    Vec3 corner(int column, int row, float level) const;
    Vec3 extent(int columns, int rows, float height) const;

    bool built = false;
};
