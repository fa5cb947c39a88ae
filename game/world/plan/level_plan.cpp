#include "game/world/plan/level_plan.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/world/plan/masonry.h"

COMPONENT(LevelPlan, Component, FIELDS(legend, rows, cellSize, foot))

namespace {

using Cell = PlanCells::Cell;
using Form = PlanTile::Form;

constexpr float thickness = 1;  // of the ground
// Nobody gets over a wall or railing, however low; shots fly over it.
constexpr float guard = 3;

/// Floors are known by it.
std::string nameOf(const Material& material) { return material ? material.name() : "stone"; }

}  // namespace

void LevelPlan::joinWorld() {
    if (!std::exchange(built, true)) build();
}

void LevelPlan::build() {
    const PlanCells cells(rows, legend, cellSize, path());
    Masonry masonry(cells, cellSize, foot);
    masonry.build();
    for (const auto& [material, data] : masonry.meshes())
        partOf(nameOf(material), "World").add<MeshRenderer>([&](MeshRenderer& renderer) {
            renderer.mesh = Mesh::make(data);
            renderer.setMaterial(material);
            if (material.name() == "water") renderer.shadowCasting = ShadowCasting::off;
        });
    addColliders(cells);
}

SceneObject& LevelPlan::partOf(const std::string& name, std::string_view layer) {
    for (SceneObject& child : object().children())
        if (child.name == name && child.layer() == layers::find(layer)) return child;
    SceneObject& part = createObject(name, &object());
    part.setLayer(layer);
    return part;
}

void LevelPlan::addBox(SceneObject& to, Vec3 from, Vec3 extent) {
    to.add<BoxCollider>([&](BoxCollider& box) {
        box.centre = from + extent * 0.5f;
        box.size = glm::abs(extent);
    });
}

void LevelPlan::addColliders(const PlanCells& cells) {
    auto place = [&](int column, int row, float level) {
        return Vec3((float(column) - 0.5f) * cellSize, level, (0.5f - float(row)) * cellSize);
    };
    auto extent = [&](int columns, int rows, float height) {
        return Vec3(float(columns) * cellSize, height, -float(rows) * cellSize);
    };
    float lowest = 0;
    for (int row = 0; row < cells.height(); ++row)
        for (int column = 0; column < cells.width(); ++column)
            lowest = std::min(lowest, cells.at(column, row).level);
    const float bottom = lowest - thickness;

    cells.forEachRectangle([](const Cell& cell) { return cell.isOpen(); },
                           [&](int c, int r, int c2, int r2) {
                               const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
                               return a.level == b.level && a.floor->material == b.floor->material;
                           },
                           [&](const Cell& cell, int column, int row, int columns, int rows) {
                               addBox(partOf(nameOf(cell.floor->material), "World"),
                                      place(column, row, bottom),
                                      extent(columns, rows, cell.level - bottom));
                           });
    cells.forEachRectangle(
        [](const Cell& cell) { return cell.is(Form::wall); },
        [&](int c, int r, int c2, int r2) {
            const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
            return a.tile == b.tile && a.level == b.level && a.highestBeside == b.highestBeside;
        },
        [&](const Cell& cell, int column, int row, int columns, int rows) {
            const float height = cell.tile->standsHigh(), top = cell.highestBeside + height;
            addBox(partOf(nameOf(cell.tile->material), "World"), place(column, row, bottom),
                   extent(columns, rows, top - bottom));
            if (height < guard)
                addBox(partOf("Guard", "NoArrows"), place(column, row, top),
                       extent(columns, rows, guard - height));
        });
    for (bool across : {true, false})
        cells.forEachRun(
            across, [&](int c, int r) { return cells.at(c, r).is(Form::railing); },
            [&](int c, int r, int c2, int r2) {
                return cells.at(c, r).level == cells.at(c2, r2).level;
            },
            [&](const PlanCells::Run& run) {
                constexpr float breadth = 0.3f;
                const Cell& cell = cells.at(run.column, run.row);
                Vec3 from = place(run.column, run.row, cell.level);
                Vec3 size = extent(run.columns(), run.rows(), guard);
                const float inset = (cellSize - breadth) * 0.5f;
                from += across ? Vec3(0, 0, -inset) : Vec3(inset, 0, 0);
                (across ? size.z : size.x) = across ? -breadth : breadth;
                // A single one may belong to a line of the other way.
                auto isRailing = [&](int step) {
                    return cells.at(run.column + (across ? 0 : step), run.row + (across ? step : 0))
                        .is(Form::railing);
                };
                if (run.count > 1 || (!isRailing(-1) && !isRailing(1)))
                    addBox(partOf("Guard", "NoArrows"), from, size);
            });
    for (const PlanCells::Stair& stair : cells.stairs()) {
        const Vec3 size = extent(stair.columns, stair.rows, 0);
        const Vec3 up(stair.up.x, 0, -stair.up.y);
        const float length = glm::dot(glm::abs(size), glm::abs(up)), rise = stair.to - stair.from;
        const Vec3 slope = up * length + axis::up * rise;
        const Material& material = cells.at(stair.column, stair.row).tile->material;
        SceneObject& ramp = createObject(nameOf(material), &object());
        ramp.setLayer("World");
        ramp.setLocalPosition(place(stair.column, stair.row, (stair.from + stair.to) * 0.5f) +
                              size * 0.5f);
        ramp.setLocalRotation(lookAlong(slope));
        ramp.add<BoxCollider>([&](BoxCollider& box) {
            const float width = glm::dot(glm::abs(size), Vec3(1) - glm::abs(up) - axis::up);
            box.size = {width, thickness, glm::length(slope)};
            box.centre = -axis::up * thickness * 0.5f;
        });
    }
}
