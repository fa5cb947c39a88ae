/*
 * Turns a plan of letters into scene objects when this object joins the world. build() reads the
 * fields into one PlanCells and hands it to the steps that place marked things, add colliders, add
 * meshes and equip the rooms, in that order. Places are in this object's space, with columns along
 * +x and rows along -z; corner() and extent() turn cells into boxes there. What is felt is simpler
 * than what is seen: like cells share one box, and a stair is a tilted slab. ground() reads the
 * plan afresh, so it doesn't depend on build().
 */
#include "game/world/plan/level_plan.h"

#include "game/input_camera/camera/camera_limits.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/rooms/game_room.h"
#include "game/rooms/sound_areas.h"
#include "game/world/objects/falls/damage_plane.h"
#include "game/world/objects/water/water_area.h"
#include "game/world/plan/earthwork.h"
#include "game/world/plan/masonry.h"
#include "game/world/plan/undergrowth.h"

COMPONENT(LevelPlan, Component, FIELDS(legend, rows, rooms, marks, cellSize, foot))

namespace {

using Form = PlanTile::Form;

constexpr float thickness = 1;  // of the ground
// Nobody gets over a wall or railing, however low; shots fly over it.
constexpr float guard = 3;

/// Floors are known by it.
std::string nameOf(const Material& material) { return material ? material.name() : "stone"; }

}  // namespace

// `built` is set before build() runs, so joining again, even from within build(), adds nothing
// twice. Marked things would otherwise be moved a second time.
void LevelPlan::joinWorld() {
    if (!std::exchange(built, true)) build();
}

PlanCells LevelPlan::read() const {
    auto lettersOf = [](const auto& named) {
        std::string letters;
        for (const auto& [letter, thing] : named) letters += letter;
        return letters;
    };
    return {rows, legend, lettersOf(rooms), lettersOf(marks), cellSize, path()};
}

std::vector<Vec3> LevelPlan::ground() const {
    const PlanCells cells = read();
    std::vector<Vec3> places;
    cells.forEachCell([&](int column, int row) {
        const Cell& cell = cells.at(column, row);
        if (!cell.is(PlanTile::Form::ground) && !cell.is(PlanTile::Form::stair)) return;
        // heightAt() counts in cells from the plan's far left corner, but this object stands in
        // the middle of the first cell. The middle of cell [3, 2] is thus asked for at (3.5, 2.5)
        // and, with cells of 2, stands at x 6, z -4.
        const float height = cells.heightAt(cell, Vec2(column, row) + 0.5f);
        places.push_back(
            object().pointToWorld({float(column) * cellSize, height, float(-row) * cellSize}));
    });
    return places;
}

void LevelPlan::build() {
    const PlanCells cells = read();

    placeMarked(cells);
    addColliders(cells);
    addMeshes(cells, object(), foot);
    for (const auto& [letter, room] : rooms) {
        if (!room || room->outSideRoom || letter.size() != 1) continue;
        coverRoom(*room, cells, letter[0]);
        if (!room->object().get<Collider>()) addTriggers(*room, cells, letter[0]);
    }
}

void LevelPlan::placeMarked(const PlanCells& cells) {
    for (const auto& [letter, thing] : marks) {
        const auto middle = letter.size() == 1 ? cells.middleOf(letter[0]) : std::nullopt;
        if (!middle) {
            logError(path(), ": no row has the letter \"", letter, "\" of marks");
            continue;
        }
        if (const auto tile = legend.tiles.find(letter[0]);
            tile != legend.tiles.end() && tile->second.form == PlanTile::Form::ground)
            logError(path(), ": the letter \"", letter, "\" of marks is ground in the legend, too");
        // Tested after the errors, so that wrong letters are reported for empty references, too.
        if (!thing) continue;
        const Vec3 place(middle->x * cellSize, middle->y, -middle->z * cellSize);
        const SceneObject* parent = thing->parent();
        const Vec3 world = object().pointToWorld(place);
        // The place is brought into the space of the parent, if there is one, and added to the
        // position that the thing has already. A second run would shift it again.
        thing->setLocalPosition(thing->localPosition() +
                                (parent ? parent->pointToLocal(world) : world));
    }
}

/// A house has high walls and a roof until somebody comes in.
void LevelPlan::coverRoom(GameRoom& room, const PlanCells& cells, char letter) {
    // The cover hangs below the plan, not below the room, and is made by the same addMeshes() from
    // cells of its own. It gets no colliders, so the walls feel the same with and without it.
    SceneObject& cover = createObject("Cover", &object());
    addMeshes(cells.coverOf(letter), cover, 0);
    room.voidHiders.push_back(&cover);
}

// One trigger box for each rectangle of cells with the room's letter. Cells of different levels
// may share one, as the height is fixed: from 10 below the plan's zero to 10 above it.
void LevelPlan::addTriggers(GameRoom& room, const PlanCells& cells, char letter) {
    room.object().setLayer("Volumes");
    cells.forEachRectangle(
        [&](const Cell& cell) { return cell.room == letter; },
        [](int, int, int, int) { return true; },
        [&](const Cell&, int column, int row, int columns, int rows) {
            constexpr float below = 10, height = 20;
            const Vec3 middle = corner(column, row, -below) + extent(columns, rows, height) * 0.5f;
            room.object().add<BoxCollider>([&](BoxCollider& box) {
                box.centre = room.object().pointToLocal(object().pointToWorld(middle));
                box.size = glm::abs(extent(columns, rows, height));
                box.isTrigger = true;
            });
        });
}

// Serves the plan and the covers. `foot` hides the member of that name, as a cover passes 0. Each
// mesh becomes a child named after its material; those of Masonry and Earthwork are in the plan's
// space already, hence no shift.
void LevelPlan::addMeshes(const PlanCells& cells, SceneObject& parent, float foot) {
    auto show = [&](const Material& material, const MeshData& data, Vec3 place, bool shadows) {
        SceneObject& part = createObject(material.name(), &parent);
        part.setLocalPosition(place);
        part.add<MeshRenderer>([&](MeshRenderer& renderer) {
            renderer.mesh = Mesh::make(data);
            renderer.setMaterial(material);
            if (!shadows) renderer.shadowCasting = ShadowCasting::off;
        });
    };
    Masonry masonry(cells, cellSize, foot);
    masonry.build();
    for (const auto& [material, data] : masonry.meshes())
        show(material, data, Vec3(0), material.name() != "water");
    Earthwork earthwork(cells, cellSize, foot);
    earthwork.build();
    for (const auto& [material, data] : earthwork.meshes()) show(material, data, Vec3(0), true);
    Undergrowth undergrowth(cells, cellSize);
    undergrowth.grow();
    for (const Undergrowth::Patch& patch : undergrowth.patches())
        show(patch.material, patch.mesh, patch.place, patch.shadows);
}

// --- What is felt

Vec3 LevelPlan::corner(int column, int row, float level) const {
    // The middle of a cell lies at whole multiples of cellSize, its corner half a cell to the left
    // and beyond. With cells of 2, [3, 2] has its middle at x 6, z -4 and this corner at x 5, z
    // -3.
    return {(float(column) - 0.5f) * cellSize, level, (0.5f - float(row)) * cellSize};
}

// The depth is negative because rows go towards -z: corner plus extent is the near right corner,
// corner plus half of it the middle. Sizes of colliders need glm::abs.
Vec3 LevelPlan::extent(int columns, int rows, float height) const {
    return {float(columns) * cellSize, height, -float(rows) * cellSize};
}

// Boxes of one name share one object at the plan's origin, so they can be given in the plan's
// space. The layer is set just when that object is made: a name has to come with the same layer
// each time. Mesh parts are named after materials as well, hence the look for a collider.
void LevelPlan::addBox(const std::string& part, std::string_view layer, Vec3 from, Vec3 extent) {
    SceneObject* holder = nullptr;
    for (SceneObject& child : object().children())
        if (child.name == part && child.get<Collider>()) holder = &child;
    if (!holder) {
        holder = &createObject(part, &object());
        holder->setLayer(layer);
    }
    holder->add<BoxCollider>([&](BoxCollider& box) {
        box.centre = from + extent * 0.5f;
        box.size = glm::abs(extent);
    });
}

void LevelPlan::addColliders(const PlanCells& cells) {
    // One bottom for all boxes, so that no gap opens between neighbours of different height. Both
    // values start at 0: open ground at 0 and 2 and a lowest cell at -3 give a bottom of -4 and a
    // highest of 2.
    float bottom = 0, highest = 0;
    cells.forEachCell([&](int column, int row) {
        const Cell& cell = cells.at(column, row);
        bottom = std::min(bottom, cell.level - thickness);
        if (cell.isOpen()) highest = std::max(highest, cell.level);
    });

    cells.forEachRectangle([](const Cell& cell) { return cell.isOpen(); },
                           [&](int c, int r, int c2, int r2) {
                               const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
                               return a.level == b.level && a.floor->material == b.floor->material;
                           },
                           [&](const Cell& cell, int column, int row, int columns, int rows) {
                               addBox(nameOf(cell.floor->material), "World",
                                      corner(column, row, bottom),
                                      extent(columns, rows, cell.level - bottom));
                           });
    cells.forEachRectangle(
        [](const Cell& cell) { return cell.is(Form::wall); },
        [&](int c, int r, int c2, int r2) {
            const Cell &a = cells.at(c, r), &b = cells.at(c2, r2);
            return a.tile == b.tile && a.highestBeside == b.highestBeside;
        },
        [&](const Cell& cell, int column, int row, int columns, int rows) {
            const float height = cell.tile->standsHigh(), top = cell.highestBeside + height;
            addBox(nameOf(cell.tile->material), "World", corner(column, row, bottom),
                   extent(columns, rows, top - bottom));
            // Who leaps or rolls from higher ground doesn't get onto it, either.
            if (const float rest = highest + guard - top; rest > 0)
                addBox("Guard", "NoArrows", corner(column, row, top), extent(columns, rows, rest));
        });
    // Lines to the right come first, then those that lead from far to near. A corner belongs to
    // one of each and gets both boxes. So does a post that stands alone: its two boxes cross.
    for (bool across : {true, false})
        cells.forEachRun(
            across, [&](int c, int r) { return cells.at(c, r).is(Form::railing); },
            [&](int c, int r, int c2, int r2) {
                return cells.at(c, r).level == cells.at(c2, r2).level;
            },
            [&](const PlanCells::Run& run) {
                // A single one may belong to a line of the other way.
                auto isRailing = [&](int step) {
                    return cells.at(run.column + (across ? 0 : step), run.row + (across ? step : 0))
                        .is(Form::railing);
                };
                if (run.count == 1 && (isRailing(-1) || isRailing(1))) return;
                constexpr float breadth = 0.3f;
                // With cells of 1 this leaves 0.35 on both sides of the strip. Its depth stays
                // negative, as in extent(), so `from` remains the far left corner.
                const float inset = (cellSize - breadth) * 0.5f;
                Vec3 from = corner(run.column, run.row, cells.at(run.column, run.row).level);
                Vec3 size = extent(run.columns(), run.rows(), guard);
                from += across ? Vec3(0, 0, -inset) : Vec3(inset, 0, 0);
                (across ? size.z : size.x) = across ? -breadth : breadth;
                addBox("Guard", "NoArrows", from, size);
            });
    // Ramps are named after materials, too, but are moved and turned. addBox() would take one for
    // its shared object, so its calls have to come before this.
    for (const PlanCells::Stair& stair : cells.stairs()) addRamp(cells, stair);
    addCatch(cells, bottom);
    addCameraWalls(cells, highest / 2);
    for (Form form : {Form::pit, Form::water})
        cells.forEachRectangle([&](const Cell& cell) { return cell.is(form); },
                               [&](int c, int r, int c2, int r2) {
                                   return cells.at(c, r).level == cells.at(c2, r2).level;
                               },
                               [&](const Cell& cell, int column, int row, int columns, int rows) {
                                   addFall(cell, corner(column, row, cell.level),
                                           extent(columns, rows, 0));
                               });
}

/// Holds all of it: it is heard from where it is nearest.
SceneObject& LevelPlan::water() {
    constexpr const char* name = "Water";
    if (SceneObject* made = object().child(name)) return *made;
    SceneObject& made = createObject(name, &object());
    made.add<SoundArea>([](SoundArea& area) { area.id = "WaterLaps"; });
    return made;
}

/// Who falls in is back on safe ground, and in no pit for good.
void LevelPlan::addFall(const Cell& cell, Vec3 from, Vec3 extent) {
    const bool isWater = cell.is(Form::water);
    SceneObject& fall = createObject(isWater ? "Deep" : "Bottom", isWater ? &water() : &object());
    fall.setLayer(isWater ? "Water" : "Volumes");
    // The box of water reaches up to the surface; that of a pit fills just the lowest 0.4 of the
    // depth, so that one falls some way first. A pit 5 deep gets a box 2 high.
    extent.y = isWater ? cell.tile->depth - PlanTile::waterBelowGround : cell.tile->depth * 0.4f;
    // Drops and what floats ask the object where the surface is.
    fall.setLocalPosition(from + extent * Vec3(0.5f, 1, 0.5f));
    fall.add<BoxCollider>([&](BoxCollider& box) {
        box.centre.y = extent.y * -0.5f;
        box.size = glm::abs(extent);
        box.isTrigger = true;
    });
    isWater ? void(fall.add<WaterArea>()) : void(fall.add<DamagePlane>());
}

/// Whoever leaves the plan comes back, too.
void LevelPlan::addCatch(const PlanCells& cells, float bottom) {
    // With the bottom of the plan's boxes at -1, the trigger reaches from -36 down to -51. It
    // sticks out by 25 on each side, for those who leap far beyond the edge.
    constexpr float below = 35, depth = 15, margin = 25;
    const Vec3 size = extent(cells.width(), cells.height(), 0);
    SceneObject& fall = createObject("Below", &object());
    fall.setLayer("Volumes");
    fall.setLocalPosition(corner(0, 0, bottom - below) + size * 0.5f);
    fall.add<BoxCollider>([&](BoxCollider& box) {
        box.centre.y = depth * -0.5f;
        box.size = glm::abs(size) + Vec3(margin * 2, depth, margin * 2);
        box.isTrigger = true;
    });
    fall.add<DamagePlane>();
}

/// The picture's middle stays some way inside the plan, so that little of it shows what lies beyond.
void LevelPlan::addCameraWalls(const PlanCells& cells, float height) {
    constexpr float acrossPicture = 14, alongPicture = 10;  // the picture is wide
    constexpr float holdsFor = 2;  // 16 and more beyond are the level's other plans
    const Vec3 size = glm::abs(extent(cells.width(), cells.height(), 0));
    const Vec3 middle = corner(0, 0, height) + extent(cells.width(), cells.height(), 0) * 0.5f;
    for (Vec3 inwards : {axis::right, -axis::right, axis::forward, -axis::forward}) {
        const bool isBeside = inwards.x != 0;
        const float toSide = (isBeside ? size.x : size.z) / 2;
        const float within = isBeside ? acrossPicture : alongPicture;
        SceneObject& wall = createObject("CameraWall", &object());
        // The plane stands `within` inside its edge, but not past the middle. In a plan 40 wide
        // the side planes are 6 from the middle and fall off over 14; in one 20 wide both stand in
        // the middle and fall off over 10, up to the edge again.
        wall.setLocalPosition(middle - inwards * std::max(toSide - within, 0.0f));
        wall.setLocalRotation(lookAlong(inwards));
        wall.add<CameraPlane>([&](CameraPlane& plane) {
            plane.size = isBeside ? size.z : size.x;
            plane.falloff = std::min(within, toSide);
            plane.curve = Curve({{0, 0, 1, 1}, {1, 0.5f, 0, 0}});  // half of it stays
            plane.hardCut = holdsFor;
            plane.tweenPower = 4;
        });
    }
}

/// One walks up a stair as on a slope.
void LevelPlan::addRamp(const PlanCells& cells, const PlanCells::Stair& stair) {
    const Vec3 size = extent(stair.columns, stair.rows, 0);
    // The sign changes because rows grow towards -z. Length goes along the climb, width across it:
    // three rows and two columns of size 1 that climb 1.5 to the far side give length 3, width 2
    // and a slope of (0, 1.5, 3).
    const Vec3 up(stair.up.x, 0, -stair.up.y);
    const float length = glm::dot(glm::abs(size), glm::abs(up));
    const float width = glm::dot(glm::abs(size), Vec3(1) - glm::abs(up));
    const Vec3 slope = up * length + axis::up * (stair.to - stair.from);

    SceneObject& ramp =
        createObject(nameOf(cells.at(stair.column, stair.row).tile->material), &object());
    ramp.setLayer("World");
    ramp.setLocalPosition(corner(stair.column, stair.row, (stair.from + stair.to) * 0.5f) +
                          size * 0.5f);
    ramp.setLocalRotation(lookAlong(slope));
    ramp.add<BoxCollider>([&](BoxCollider& box) {
        box.size = {width, thickness, glm::length(slope)};
        // Half the slab's height down its own tilted axis, so that its upper face, not its middle,
        // joins the two levels.
        box.centre = -axis::up * thickness * 0.5f;
    });
}
