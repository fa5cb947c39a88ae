/*
 * Throws, smashes and lobs pots in a world without gravity, and checks what breaks and which keys
 * open in consequence. Smashed urns are counted by group id in a static list, while solved puzzles
 * are found again through the current GameSave; second objects with the same id show what is
 * remembered. That a pot is gone is read from a Ref that turns false, or from SMASH in the log.
 */
#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/game_save.h"
#include "game/world/objects/pots/broken_heal_pot.h"
#include "game/world/objects/pots/hurl_pot.h"
#include "game/world/objects/pots/pot_chess.h"
#include "game/world/objects/pots/pot_key.h"
#include "game/world/objects/pots/pot_smash_counter_key.h"
#include "tests/game/core/memory_store.h"

namespace {

class Pots : public testing::Test {
protected:
    Pots() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        // The list is static and would carry smashed urns from one test into the next.
        PotKey::smashList.clear();
        world.add<Physics>();
        physics::setGravity(Vec3(0));
    }

    static PotKey& addUrn(float x) {
        const Ref<SceneObject> urn = spawn(templates::find("urn"), {x, 0, 0});
        urn->get<PotKey>()->keyId = "urns";
        return *urn->get<PotKey>();
    }
    static void strike(Pot& pot) {
        const Vec3 place = pot.object().position();
        pot.ReceiveDamage({.from = place - axis::right, .at = place});
    }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(Pots, BreakWhenTheyAreThrownAtSomething) {
    SceneObject& wall = createObject("Wall");
    wall.setPosition({5, 0, 0});
    wall.add<BoxCollider>();
    const Ref<Pot> pot = &addUrn(0);
    world.steps(1);
    // The wall is at 5. A throw at speed 10 leaves the pot whole, one at 20 breaks it.
    pot->ThrowPot({10, 0, 0});
    world.steps(40);
    EXPECT_TRUE(pot) << "too slow";
    pot->object().setPosition({0, 0, 0});
    pot->ResetPosition();
    pot->ThrowPot({20, 0, 0});
    world.steps(20);
    EXPECT_FALSE(pot);
    EXPECT_EQ(world.log.count("SMASH"), 1);
}

TEST_F(Pots, OpenTheirKeyOnceAllAreSmashedAndNoneIsWholeAgain) {
    SceneObject& row = createObject("Row");
    const auto& counter = row.add<PotSmashCounterKey>([](auto& made) { made.uniqueId = "urns"; });
    for (int i = 0; i < 2; ++i) createObject("Icon", &row).add<PotCounterIcon>();
    PotKey& first = addUrn(0);
    addUrn(5);
    world.steps(1);
    strike(first);
    world.steps(50);
    EXPECT_EQ(PotKey::GetSmashCount("urns"), 1);
    // An urn smashed without the rest of its group comes back in time, and the count drops with
    // it.
    world.steps(5 * 50);
    EXPECT_EQ(PotKey::GetSmashCount("urns"), 0) << "it is whole again";

    // The urn that came back stands at 0 again but is now last in the list, so both are looked up
    // afresh instead of using first.
    const std::vector<PotKey*> both = world.all<PotKey>();
    ASSERT_EQ(both.size(), 2);
    for (PotKey* one : both) strike(*one);
    EXPECT_EQ(both.back()->object().position(), Vec3(0));
    world.steps(1);
    EXPECT_TRUE(counter.IsUnlocked());
    world.steps(6 * 50);
    EXPECT_TRUE(world.all<PotKey>().empty()) << "the group is done";
    // A finished group answers 100 and not the 2 urns that were smashed.
    EXPECT_EQ(PotKey::GetSmashCount("urns"), 100);

    PotKey::smashList.clear();  // as when a save is loaded
    SceneObject& later = createObject("Later");
    const PotCounterIcon& icon = createObject("Icon", &later).add<PotCounterIcon>();
    later.add<PotSmashCounterKey>([](auto& made) { made.uniqueId = "urns"; });
    world.steps(2);
    // Only the record still knows that the group is done, and that is enough to light the icon
    // without another smash.
    EXPECT_TRUE(icon.unlocked);
}

TEST_F(Pots, OfABoardMustBeSmashedInOrder) {
    SceneObject& board = createObject("Board");
    board.add<BaseKey>([](BaseKey& key) { key.uniqueId = "tomb"; });
    auto& chess = board.add<PotChess>([&](PotChess& made) {
        for (int i = 0; i < 4; ++i) {
            SceneObject& square = createObject("Square", &board);
            square.setPosition({float(i) * 3, 0, 0});
            made.potPositions.push_back(&square);
        }
        made.secretIdList = {2, 0, 3};
    });
    world.steps(1);
    const auto smash = [&](int square) -> BrokenHealPot& {
        auto& broken =
            world.make<BrokenHealPot>("Broken", [](auto& made) { made.canHeal = false; });
        // The pot lies half a unit off the centre of its square and must still count for it:
        // square 2 is at x = 6, its pot at 6.5.
        broken.Init("basic_pot", {float(square) * 3 + 0.5f, 0, 0}, noTurn);
        broken.SetChessBoard(&chess);
        return broken;
    };
    smash(2);
    smash(0);
    // Square 3 was due here. The wrong one ends the attempt, lets the pot heal, and the order has
    // to begin again from 2.
    const BrokenHealPot& wrong = smash(1);
    EXPECT_FALSE(chess.open_);
    EXPECT_TRUE(wrong.canHeal) << "the attempt is over";
    for (int square : {2, 0, 3}) smash(square);
    EXPECT_TRUE(chess.open_);

    SceneObject& later = createObject("Later");
    later.add<BaseKey>([](BaseKey& key) { key.uniqueId = "tomb"; });
    const PotChess& solved = later.add<PotChess>();
    // Without a key there is nothing to tell this board that it was solved before, so it stays
    // enabled.
    const PotChess& forgetful = world.make<PotChess>("Forgetful");
    world.steps(1);
    EXPECT_TRUE(solved.open_) << "it doesn't open again";
    EXPECT_TRUE(forgetful.isEnabled()) << "without a key it opens each time";
}

TEST_F(Pots, LandWhereTheyAreLobbed) {
    SceneObject& lobbed = createObject("Lobbed");
    auto& flight = lobbed.add<HurlPot>([](HurlPot& made) { made.timeInAir = 0.5f; });
    SceneObject& pot = createObject("Pot", &lobbed);
    const Ref<Pot> carried = &pot.add<Pot>();
    // The world's gravity is zero here, so the arc doesn't come from it. The pot is above 2 after
    // 20 steps and has landed by step 30.
    flight.ThrowAt({8, 0, 0});
    world.steps(20);
    ASSERT_TRUE(carried);
    EXPECT_GT(pot.position().y, 2);
    world.steps(10);
    EXPECT_FALSE(carried);
    EXPECT_EQ(world.log.count("SMASH"), 1);
}
