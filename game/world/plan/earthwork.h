#pragma once
#include <map>
#include <tuple>

#include "game/world/plan/plan_cells.h"

/// Builds the wild parts of a plan: ground, slopes and banks without a straight line. Its grid is
/// twice as fine as the plan's, so that edges can wander and corners are round. Seen from above,
/// edges only reach outwards: what stands at the height of the letters stays covered.
class Earthwork {
public:
    /// `foot`: how far the outer sides reach down.
    Earthwork(const PlanCells& cells, float size, float foot)
        : cells(cells), size(size), foot(foot) {}

    void build();
    const std::vector<std::pair<Material, MeshData>>& meshes() const { return made; }

private:
    using Cell = PlanCells::Cell;
    using Form = PlanTile::Form;

    /// Where up to four half cells meet; counted from the far left corner of the plan.
    struct Corner {
        int right = 0, near = 0;
    };
    /// How a corner lies at the edge of ground of one height.
    struct Edge {
        Vec3 shift{0};
        Vec3 outwards{0};  // none: it is no edge
    };
    /// What a side looks like below one corner.
    struct Column {
        Vec3 top;
        float drop;
        Edge edge;
        Colour colour;  // of what grows above
        Vec3 at(float down, float out) const {
            constexpr float intoGround = 0.15f;
            return top + edge.shift + edge.outwards * out -
                   axis::up * std::min(down, drop + intoGround);
        }
    };
    const Cell& halfCell(int right, int near) const { return cells.at(right >> 1, near >> 1); }
    /// Of nothing: far below.
    float heightAt(const Cell& cell, Corner corner) const;
    Vec3 placeOf(Corner corner, float height) const;
    /// Each is asked for by all that meet there.
    const Edge& edgeAt(Corner corner, float height);
    Edge findEdge(Corner corner, float height);
    Vec3 wanderAt(Corner corner, float height);
    Colour colourAt(Corner corner, const Cell& cell, float height) const;

    MeshData& meshOf(const Material& material);
    bool isOpen(const Cell& cell, Corner farLeft);
    void buildHalf(const Cell& cell, Corner farLeft);
    void spread(const Cell& cell, Corner farLeft, int halves);
    void buildSide(const Cell& cell, Corner from, Corner to, const Cell& beside);
    static void addLip(MeshData& side, const Column& column, int row);
    static void addRock(MeshData& side, const Column& column, int row, Colour soil);

    const PlanCells& cells;
    float size;
    float foot;
    std::vector<std::pair<Material, MeshData>> made;
    std::map<std::tuple<int, int, float>, Edge> edges;  // by corner and height
};
