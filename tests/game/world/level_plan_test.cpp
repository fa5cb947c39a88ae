#include "game/world/plan/level_plan.h"

#include <gtest/gtest.h>

#include "engine/core/record_reader.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/game_room.h"
#include "tests/support/test_world.h"

namespace {

class Plan : public testing::Test {
protected:
    void draw(const std::vector<std::string>& rows, float cellSize = 1) {
        std::string error;
        const Json legend = Json::parse(R"({
            "#": {"form": "wall"}, ".": {}, "T": {"level": 2, "material": "moss"}, "=": {"form": "stair"},
            "A": {"form": "arch"}, "r": {"form": "railing"}, "o": {"form": "pit", "depth": 4}, "b": {"level": -6}})",
                                        error);
        ASSERT_EQ(error, "");
        RecordReader reader("plan");
        world.make<LevelPlan>("Plan", [&](LevelPlan& plan) {
            reader.read("legend", legend, plan.legend);
            plan.rows = rows;
            plan.rooms = this->rooms;
            plan.cellSize = cellSize;
        });
    }
    /// What one hits who falls from above.
    physics::Hit below(float column, float row) {
        const auto hit = physics::ray({column, 9, -row}, -axis::up, 30);
        EXPECT_TRUE(hit);
        return hit.value_or(physics::Hit{});
    }

    Plan() {
        world.add<Physics>();
        world.add<Navigation>();
    }
    TestWorld world;
    NamedValues<Ref<GameRoom>> rooms;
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
    EXPECT_NEAR(below(2.5f, 3).point.y, 1, 0.01) << "half up the stair";
    EXPECT_NEAR(below(1, 5).point.y, -4, 0.01);
    EXPECT_NEAR(below(0, 5).point.y, 3, 0.01);
    EXPECT_NEAR(below(1, 0).point.y, 5, 0.01) << "a wall stands on the highest ground beside it";
    EXPECT_TRUE(world.log.errors().empty());
}

TEST_F(Plan, LeadsAroundWallsAndOverStairs) {
    draw({"TTTT#....",  //
          "rrr=#....",  //
          "...=#.##.",  //
          "......#.."},
         2);
    navigation::rebuild();
    NavPath way;
    const Vec3 goal{14, 0, -6};
    auto& asker = world.make<LevelPlan>("Asker");
    navigation::findPath(asker, {0, 2, 0}, goal, [&](const NavPath& path) { way = path; });
    world.steps(2);
    ASSERT_FALSE(way.failed);
    EXPECT_LT(distance(way.points.back(), goal), 0.6f);
    EXPECT_GT(way.length, 25) << "straight through the walls it would be 15";
}

TEST_F(Plan, DrawsWallsAsHighAsTheyMayBe) {
    auto topOf = [&](const std::vector<std::string>& rows) {
        draw(rows);
        const auto drawn = world.all<MeshRenderer>();
        return drawn.empty() ? -100 : drawn.back()->bounds().max.y;
    };
    EXPECT_NEAR(topOf({"###", "...", "   "}), 3, 0.1);
    EXPECT_NEAR(topOf({"...", "###", "..."}), 1, 0.1) << "so that it hides nobody behind it";
    EXPECT_NEAR(topOf({"###", "bbb"}), -3, 0.1);
}

TEST_F(Plan, GivesARoomItsTriggersAndItsRoof) {
    auto& hut = world.make<GameRoom>("Hut");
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

TEST_F(Plan, SaysWhereItDoesNotKnowALetter) {
    draw({"...", ".x."});
    EXPECT_EQ(world.log.errors(),
              std::vector<std::string>{
                  R"(Plan (LevelPlan): the legend lacks the letter "x" of row 1, column 1)"});
    EXPECT_NEAR(below(0, 1).point.y, 0, 0.01) << "all the rest stands";
}

}  // namespace
