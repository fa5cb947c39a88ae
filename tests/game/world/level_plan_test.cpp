/*
 * Checks how a plan of letters becomes a level: its ground, walls, stairs, pits, plants, rooms,
 * placed objects and error messages. A test may first fill rooms and marks, then calls draw, which
 * hands them to a new plan together with the rows and a shared legend. The result is examined from
 * outside, with rays for what one can stand on, with the drawn triangles for what one can see,
 * with a path for where one can walk, and with the log for complaints. Columns run along x and
 * rows along negative z, with the middle of a cell on whole multiples of the cell size.
 */
#include "game/world/plan/level_plan.h"

#include <gtest/gtest.h>

#include "engine/core/record_reader.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/falls/damage_plane.h"
#include "tests/support/test_world.h"

namespace {

class Plan : public testing::Test {
protected:
    void draw(const std::vector<std::string>& rows, float cellSize = 1) {
        std::string error;
        // A letter with an empty entry is plain ground at height 0. Levels are heights in world
        // units, so T lies at 2 and d at -6.
        const Json legend = Json::parse(R"({
            "#": {"form": "wall"}, ".": {}, "T": {"level": 2, "material": "moss"}, "=": {"form": "stair"},
            "A": {"form": "arch"}, "r": {"form": "railing"}, "o": {"form": "pit", "depth": 4},
            "w": {"wild": true}, "/": {"wild": true, "form": "stair"}, "b": {"wild": true, "form": "wall"},
            "W": {"wild": true, "level": 2, "plants": [{"mesh": {"shape": "box"}, "material": "grass", "density": 2}]},
            "h": {"form": "wall", "height": 0.6, "stones": [0, 0], "coping": 0, "material": "hedge"}, "d": {"level": -6}})",
                                        error);
        // Leaves draw alone when the legend is malformed. Such a check needs a function that
        // returns void, so draw can't hand back the plan.
        ASSERT_EQ(error, "");
        RecordReader reader("plan");
        // The fields are filled in this callback so that the plan has them before it builds
        // anything.
        world.make<LevelPlan>("Plan", [&](LevelPlan& plan) {
            reader.read("legend", legend, plan.legend);
            plan.rows = rows;
            plan.rooms = this->rooms;
            plan.marks = marks;
            plan.cellSize = cellSize;
        });
    }
    /// What one hits who falls from above.
    physics::Hit below(float column, float row) {
        // Starts at 9, above the highest wall top of 5, and reaches down to -21, below the deepest
        // pit. The layer keeps guards and damage volumes on other layers from being taken for
        // ground. Column and row are world units here, not cells, which matters once cellSize
        // isn't 1.
        const auto hit = physics::ray({column, 9, -row}, -axis::up, 30, LayerMask::of({"World"}));
        EXPECT_TRUE(hit);
        return hit.value_or(physics::Hit{});
    }

    Plan() {
        world.add<Physics>();
        world.add<Navigation>();
    }
    TestWorld world;
    // Have to be filled before draw, which copies them into the plan. The key is the letter in the
    // rows.
    NamedValues<Ref<GameRoom>> rooms;
    NamedValues<Ref<SceneObject>> marks;
};

TEST_F(Plan, HasTheHeightsThatItsLettersSay) {
    draw({"#####",  //
          "#TTT#",  //
          "#.==#",  //
          "#.==#",  //
          "#.==#",  //
          "#o..A",  //
          "#####"});
    EXPECT_NEAR(below(1, 1).point.y, 2, 0.01);
    EXPECT_EQ(below(1, 1).collider->object().name, "moss");
    EXPECT_NEAR(below(1, 3).point.y, 0, 0.01);
    EXPECT_EQ(below(1, 3).collider->object().name, "stone");
    // The stair covers rows 2 to 4, from 1.5 to 4.5, and climbs from 0 to the 2 of T. Row 3 is its
    // middle, hence 1.
    EXPECT_NEAR(below(2.5f, 3).point.y, 1, 0.01) << "half up the stair";
    EXPECT_NEAR(below(1, 5).point.y, -4, 0.01);
    // A wall is 3 high. This one stands beside a pit at -4 and ground at 0 and counts from the 0;
    // the next one stands beside T and reaches 2 + 3 = 5.
    EXPECT_NEAR(below(0, 5).point.y, 3, 0.01);
    EXPECT_NEAR(below(1, 0).point.y, 5, 0.01) << "a wall stands on the highest ground beside it";
    for (const Vec3& place : world.all<LevelPlan>().front()->ground())
        EXPECT_NEAR(place.y, below(place.x, -place.z).point.y, 0.01) << "where one can stand";
    EXPECT_TRUE(world.log.errors().empty());
}

/// The highest triangle that is drawn at a place.
float seenAt(Vec3 place) {
    // Lower than anything these plans draw, so a place without a triangle fails the comparison by
    // far.
    float highest = -100;
    for (SceneObject& root : scenes::active().roots())
        for (const MeshRenderer* part : root.getAllInChildren<MeshRenderer>()) {
            // Plants are left out, as they would cover a hole in the ground below them.
            if (part->materials[0].name() == "grass") continue;
            const MeshData& mesh = part->mesh.data();
            for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
                Vec2 from[3];
                float height[3];
                for (std::size_t k = 0; k < 3; ++k) {
                    const Vec3 point =
                        part->object().pointToWorld(mesh.points[mesh.corners[i + k]]);
                    // Shifts the corners so that the place becomes the origin; the areas below are
                    // then taken around it.
                    from[k] = Vec2(point.x, point.z) - Vec2(place.x, place.z);
                    height[k] = point.y;
                }
                auto area = [](Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; };
                const float all = area(from[1] - from[0], from[2] - from[0]);
                // Each corner's share is the area of the triangle that the place forms with the
                // other two corners, divided by the whole. For corners (0, 0), (2, 0), (0, 2) and
                // the place (0.5, 0.5) that is 2/4, 1/4 and 1/4. Dividing by the signed whole
                // makes the order of the corners irrelevant, and a negative share means that the
                // place lies outside.
                const Vec3 share =
                    Vec3(area(from[1], from[2]), area(from[2], from[0]), area(from[0], from[1])) /
                    all;
                if (std::min({share.x, share.y, share.z}) >= 0)
                    highest =
                        std::max(highest, glm::dot(share, Vec3(height[0], height[1], height[2])));
            }
        }
    return highest;
}

TEST_F(Plan, WildGroundHasNoHoles) {
    draw({"bbbbbbbb",  //
          "bWWWWTTb",  //
          "bWWWWWWb",  //
          "bww//wwb",  //
          "bww//w.b",  //
          "bwowww.b",  //
          "bbbbbbbb"});
    // Starts at 0.6, just inside the outer ring of walls that ends at 0.5. Steps of 0.23 don't fit
    // evenly into a cell, so the samples fall on different spots from cell to cell. What is drawn
    // may be higher than the ground one stands on, but hardly lower.
    for (float row = 0.6f; row < 5.5f; row += 0.23f)
        for (float column = 0.6f; column < 6.5f; column += 0.23f)
            EXPECT_GT(seenAt({column, 0, -row}), below(column, row).point.y - 0.15f)
                << "at " << column << ", " << row;
}

TEST_F(Plan, LetsNobodyOut) {
    draw({"TTo#",  //
          "TTo.",  //
          "....",  //
          "...#"});
    EXPECT_GT(seenAt({3, 0, 0}), 2) << "beside a pit in high ground";
    // Runs along row 3 at a height of 4, above the top of the wall at its end, so what stops it
    // has to be the unseen guard.
    const auto stopped = physics::ray({0, 4, -3}, axis::right, 9);
    ASSERT_TRUE(stopped) << "who leaps from up there";
    EXPECT_EQ(stopped->collider->object().name, "Guard");

    // Starts 20 below the plan and far to the right of its four columns, so the damage volume has
    // to reach well beyond the level.
    const auto caught = physics::ray({20, -20, 0}, -axis::up, 30, LayerMask::of({"Volumes"}));
    ASSERT_TRUE(caught) << "who left it";
    EXPECT_TRUE(caught->collider->object().get<DamagePlane>());
}

TEST_F(Plan, LetsGrowWhatItsLettersSay) {
    draw({"wwwwwwwwwwww", "wwWWWWWWWWww", "wwWWWWWWWWww"});
    int grown = 0;
    for (SceneObject& root : scenes::active().roots())
        for (const MeshRenderer* part : root.getAllInChildren<MeshRenderer>()) {
            if (part->materials[0].name() != "grass") continue;
            const Bounds bounds = part->bounds();
            EXPECT_NEAR(bounds.centre().y, 2, 0.2f) << "on its ground";
            EXPECT_GT(bounds.min.x, 0.5f);
            // The plants are boxes with 24 points, four on each of six faces, so the points of a
            // part tell how many it holds. Sixteen cells of W with density 2 should give about 32,
            // and the limits leave room for chance.
            grown += int(part->mesh.data().points.size() / 24);
        }
    EXPECT_GT(grown, 20);
    EXPECT_LT(grown, 45) << "two on each unit";
}

TEST_F(Plan, LeadsAroundWallsAndOverStairs) {
    draw({"TTTT#....",  //
          "rrr=#....",  //
          "...=#.##.",  //
          "......#.."},
         2);
    // Needed after draw, so that paths are sought on the new level.
    navigation::rebuild();
    NavPath way;
    const Vec3 goal{14, 0, -6};
    auto& asker = world.make<LevelPlan>("Asker");
    // The answer comes through the callback during the steps that follow, so way must not be read
    // before them.
    navigation::findPath(asker, {0, 2, 0}, goal, [&](const NavPath& path) { way = path; });
    world.steps(2);
    ASSERT_FALSE(way.failed);
    EXPECT_LT(distance(way.points.back(), goal), 0.6f);
    EXPECT_GT(way.length, 25) << "straight through the walls it would be 15";
}

TEST_F(Plan, DrawsWallsAsHighAsTheyMayBe) {
    auto topOf = [&](const std::vector<std::string>& rows) {
        draw(rows);
        // Earlier plans stay in the world, so the check relies on the list ending with the wall
        // that was drawn last.
        const auto drawn = world.all<MeshRenderer>();
        return drawn.empty() ? -100 : drawn.back()->bounds().max.y;
    };
    // Nothing lies behind this wall, so it keeps its full 3. With ground behind, it is drawn 1
    // high, and 0.5 if there is also nothing in front; a blank is no ground at all.
    EXPECT_NEAR(topOf({"###", "...", "   "}), 3, 0.1);
    EXPECT_NEAR(topOf({"...", "###", "..."}), 1, 0.1) << "so that it hides nobody behind it";
    EXPECT_NEAR(topOf({"...", "###", "   "}), 0.5, 0.1) << "nor his feet at the rim";
    // The wall stands on ground at -6, and 3 more make -3.
    EXPECT_NEAR(topOf({"###", "ddd"}), -3, 0.1);
}

TEST_F(Plan, DrawsAHedgeWithoutSeams) {
    auto pointsOf = [&](const std::vector<std::string>& rows) {
        draw(rows);
        std::size_t points = 0;  // of the last one drawn
        for (const MeshRenderer* part : world.all<MeshRenderer>())
            if (part->materials[0].name() == "hedge") points = part->mesh.data().points.size();
        return points;
    };
    const std::size_t one = pointsOf({"...", ".h.", "..."});
    EXPECT_GT(one, 0u);
    // Six cells need no more points than one, so the hedge is a single body and not a row of
    // blocks with faces between them.
    EXPECT_EQ(pointsOf({".....", ".hhh.", ".hhh.", "....."}), one) << "however thick it is";
}

TEST_F(Plan, GivesARoomItsTriggersAndItsRoof) {
    auto& hut = world.make<GameRoom>("Hut");
    // H isn't in the legend; it marks the room by standing in one of its cells. The room takes in
    // the cell beside it up to the walls, and the door.
    rooms = {{"H", &hut}};
    draw({"......",  //
          ".####.",  //
          ".#.H#.",  //
          ".##A#.",  //
          "......"});
    EXPECT_TRUE(hut.PointInsideRoom({2, 1, -2}));
    EXPECT_TRUE(hut.PointInsideRoom({3, 1, -3})) << "its door";
    EXPECT_FALSE(hut.PointInsideRoom({3, 1, -4}));
    EXPECT_FALSE(hut.PointInsideRoom({5, 1, -2}));
    EXPECT_NEAR(below(3, 2).point.y, 0, 0.01) << "the ground goes on below the letter";
    ASSERT_EQ(hut.voidHiders.size(), 1);
    EXPECT_GT(hut.voidHiders[0]->getAllInChildren<MeshRenderer>().size(), 0);
    EXPECT_TRUE(world.log.errors().empty());
}

TEST_F(Plan, PutsThingsWhereTheirLettersStand) {
    SceneObject& yard = createObject("Yard");
    yard.setPosition({5, 0, 5});
    SceneObject &gate = createObject("Gate"), &bell = createObject("Bell", &yard),
                &lost = createObject("Lost");
    // The height of 1 is kept as a distance above the ground, while the place across it comes from
    // the letter.
    bell.setLocalPosition({0, 1, 0});
    marks = {{"G", &gate}, {"B", &bell}, {"x", &lost}};
    draw({"TTTTT",  //
          "TTBTT",  //
          ".....",  //
          ".GG.."},
         2);
    // G stands in columns 1 and 2 of row 3. With cells of 2 that is x 2 and 4, in the middle 3,
    // and z -6.
    EXPECT_NEAR(distance(gate.position(), {3, 0, -6}), 0, 0.001f) << "in the middle of its letters";
    // Column 2 in row 1 gives x 4 and z -2, and ground at 2 plus 1 gives 3. The place holds in the
    // world, although the yard that the bell belongs to stands elsewhere.
    EXPECT_NEAR(distance(bell.position(), {4, 3, -2}), 0, 0.001f) << "one above its ground";
    EXPECT_NEAR(below(4, 2).point.y, 2, 0.01) << "the ground goes on below the letter";
    EXPECT_EQ(world.log.errors(),
              std::vector<std::string>{R"(Plan (LevelPlan): no row has the letter "x" of marks)"});
}

TEST_F(Plan, SaysWhichMarkChangesTheGround) {
    // Both letters are in the legend, yet the one complaint is about T, which is ground; a mark on
    // a wall letter is accepted.
    marks = {{"T", &createObject("Tree")}, {"#", &createObject("Banner")}};
    draw({"...", ".T#"});
    EXPECT_EQ(world.log.errors(),
              std::vector<std::string>{
                  R"(Plan (LevelPlan): the letter "T" of marks is ground in the legend, too)"});
}

TEST_F(Plan, SaysWhereItDoesNotKnowALetter) {
    draw({"...", ".x."});
    EXPECT_EQ(world.log.errors(),
              std::vector<std::string>{
                  R"(Plan (LevelPlan): the legend lacks the letter "x" of row 1, column 1)"});
    EXPECT_NEAR(below(0, 1).point.y, 0, 0.01) << "all the rest stands";
}

}  // namespace
