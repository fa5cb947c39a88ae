/*
 * Turns the plants that a plan's tiles ask for into merged meshes. The open grow finds the looks
 * in use and hands their plants to the private one, which lays a grid of its own over the whole
 * plan and keeps the points that fall on cells of that look. Each plant is then added to the patch
 * that patchAt picks, in coordinates from that patch's corner.
 */
#include "game/world/plan/undergrowth.h"

#include <set>

void Undergrowth::grow() {
    std::set<const PlanTile*> grown;
    for (int row = 0; row < cells.height(); ++row)
        for (int column = 0; column < cells.width(); ++column) {
            const Cell& cell = cells.at(column, row);
            // One look may fill many cells, but the private grow covers the whole plan, so a
            // second call would double its plants.
            if (!cell.tile || !grown.insert(cell.look()).second) continue;
            for (const PlanPlant& plant : cell.look()->plants) grow(*cell.look(), plant);
        }
}

/// Spread evenly, and then moved by chance: no two stand in each other.
void Undergrowth::grow(const PlanTile& tile, const PlanPlant& plant) {
    if (plant.density <= 0 || !plant.mesh) return;
    // A density of 4 at size 2 gives 1 / 2 / 2 = 0.25 cells, which is half a unit: four plants to
    // a square unit.
    const float distance = 1 / std::sqrt(plant.density) / size;  // in cells
    const int rows = int(float(cells.height()) / distance) + 1;
    const int columns = int(float(cells.width()) / distance) + 1;
    const float kind = float(&plant - tile.plants.data()) * 7;  // each kind has places of its own
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            Random chance = chanceAt({float(column), kind, float(row)});
            const Vec2 at = (Vec2(column, row) + Vec2(chance.value(), chance.value())) * distance;
            const Cell& cell = cells.at(int(at.x), int(at.y));
            if (!cell.tile || cell.look() != &tile) continue;
            // Cell centres lie at whole multiples of size, and rows run towards negative z: (2.5,
            // 1.5) at size 4 gives x 8 and z -4.
            const Vec3 place((at.x - 0.5f) * size, cells.heightAt(cell, at), (0.5f - at.y) * size);

            Vec3 corner;
            MeshData& patch = patchAt(plant, place, corner);
            MeshData one = plant.mesh.data();
            const Quat turn = turnAbout(axis::up, chance.range(0.0f, 360.0f)) *
                              turnAbout(axis::right, chance.range(-plant.lean, plant.lean));
            const Vec3 scale(chance.range(plant.sizes.x, plant.sizes.y));
            one.transform(glm::translate(Mat4(1), place - corner) * glm::mat4_cast(turn) *
                          glm::scale(Mat4(1), scale));
            const float shade = 1 + chance.range(-1.0f, 1.0f) * plant.variety;
            // Shading changes existing colours, so a mesh without any gets white first.
            if (one.colours.empty()) one.paint(Colour::white);
            for (Colour& colour : one.colours) colour = shaded(colour, shade);
            patch.add(one);
        }
}

// The reference holds until the next push_back to made, so the plant must be added before another
// patch is asked for.
MeshData& Undergrowth::patchAt(const PlanPlant& plant, Vec3 place, Vec3& corner) {
    constexpr float breadth = 12;  // what the camera doesn't see isn't drawn
    constexpr float rise = 0.5f;   // slopes are cut into steps
    // The 0.01 keeps a height a hair below a step from falling to the one under it: 0.4999 gives
    // floor(1.0098) * 0.5 = 0.5.
    corner = {std::floor(place.x / breadth) * breadth, std::floor(place.y / rise + 0.01f) * rise,
              std::floor(place.z / breadth) * breadth};
    for (Patch& patch : made)
        if (patch.material == plant.material && patch.shadows == plant.shadows &&
            patch.place == corner)
            return patch.mesh;
    made.push_back({plant.material, plant.shadows, corner, MeshData()});
    return made.back().mesh;
}
