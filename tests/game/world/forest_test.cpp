/*
 * Checks the forest's spirits, which follow the player in a dance, and the things that depend on
 * them or stand near them. Spirits are spawned from a template at an offset from home; those near
 * the player join the controller's congaList, and parade keys, an achievement and a checkpoint
 * react to them. An attack scatters the dance. The other tests cover the beetle that lifts the
 * player and the horns that vanish with a saved flag. Since the spirits need time to notice,
 * follow or calm down, the steps between the checks are part of what is tested.
 */
#include "game/core/base_key.h"
#include "game/core/save_key.h"
#include "game/places/door_trigger.h"
#include "game/platform/achievement_control.h"
#include "game/world/objects/forest_spirits/forest_spirit.h"
#include "game/world/objects/forest_spirits/forest_spirit_boss.h"
#include "game/world/objects/forest_spirits/forest_spirit_controller.h"
#include "game/world/objects/forest_spirits/parade_key.h"
#include "game/world/objects/set_pieces/forest_buggy.h"
#include "game/world/objects/set_pieces/forest_marks.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = ForestSpirit::SpiritState;

class TheForest : public PlayerLevel {
protected:
    TheForest() { player->SetPosition(home); }
    ForestSpirit& spirit(Vec3 fromPlayer) {
        // The offset counts from home, where the constructor puts the player, and not from where
        // he stands now. A test that moves him has to allow for that, as the checkpoint test does:
        // it puts both at 6 along z.
        return *spawn(templates::find("forest/spirit"), home + fromPlayer)->get<ForestSpirit>();
    }
    // Made before the constructor's body and so before any spirit that a test spawns; the base
    // class has set up the world by then.
    ForestSpiritController& forest = createObject("Forest").add<ForestSpiritController>();
};

}  // namespace

TEST_F(TheForest, SpiritsDanceAfterThePlayerUntilHeSwings) {
    std::vector<ForestSpirit*> spirits;
    // These are at most about 4.5 away from the player and join him; the one at 25 is out of reach
    // and has to stay idle.
    for (const float x : {-2.0f, 0.0f, 2.0f}) spirits.push_back(&spirit({x, 0, 4}));
    ForestSpirit& far = spirit({0, 0, 25});
    world.steps(30);
    EXPECT_EQ(forest.congaList.size(), 3);
    EXPECT_EQ(far.state, State::Idle);

    hands.setStick(Stick::left, {1, 0});
    world.steps(150);
    hands.setStick(Stick::left, {0, 0});
    // He stands still for a while so that the dancers can catch up before their distance is
    // measured.
    world.steps(100);
    for (const ForestSpirit* one : spirits) {
        EXPECT_EQ(one->state, State::Conga);
        EXPECT_LT(distance(one->object().position(), player->object().position()), 10);
    }

    hands.press("Attack");
    world.steps(20);
    EXPECT_TRUE(forest.congaList.empty());
    for (const ForestSpirit* one : spirits) EXPECT_EQ(one->state, State::Feared);
    world.steps(400);
    // Pins only that the fright ends, not which state comes after it.
    for (const ForestSpirit* one : spirits) EXPECT_NE(one->state, State::Feared);
}

TEST_F(TheForest, AParadeIsComplete_UntilTheDancersTakeFright) {
    SceneObject& gate = createObject("Gate");
    gate.setPosition(home + Vec3(0, 0, 3));
    // Two keys on one gate watch the same dance. With two dancers the key that asks for 2 opens
    // and the one that asks for 3 doesn't, so the count is a threshold that has to be reached.
    auto& few = gate.add<ParadeKey>([](auto& made) { made.requiredCount = 2; });
    auto& many = gate.add<ParadeKey>([](auto& made) { made.requiredCount = 3; });
    for (const float x : {-2.0f, 2.0f}) spirit({x, 0, 4});
    world.steps(30);
    EXPECT_TRUE(few.IsUnlocked());
    EXPECT_TRUE(many.IsLocked());
    hands.press("Attack");
    world.steps(20);
    // The key follows the dance and locks again when it breaks up; it doesn't stay open for good.
    EXPECT_TRUE(few.IsLocked());
}

TEST_F(TheForest, ASpiritThatLosesThePlayerStaysBehind) {
    ForestSpirit& one = spirit({0, 0, 4});
    world.steps(30);
    ASSERT_EQ(one.state, State::Conga);
    // The wall stands at 2 along z, between the spirit in front and the player, who is moved to 4
    // behind home. It is 40 wide, so there is no short way around it.
    block("Wall", home + Vec3(0, 3, 2), {40, 6, 0.5f});
    player->SetPosition(home - Vec3(0, 0, 4));
    world.steps(80);
    // Being cut off has to last before the spirit gives up: after 80 steps it still dances, after
    // 140 it no longer does.
    EXPECT_EQ(one.state, State::Conga);
    world.steps(60);
    EXPECT_EQ(one.state, State::Idle);
}

TEST_F(TheForest, ASpiritThatHasFallenComesBackToWhereItLives) {
    SceneObject& one = spirit({0, 0, 25}).object();
    world.steps(20);
    // Taken after the spirit has settled, so that the comparison is with where it really stood and
    // not with its spawn point.
    const Vec3 before = one.position();
    one.setPosition(before - axis::up * 9.0f);
    world.steps(5);
    EXPECT_LT(distance(one.position(), before), 1);
}

TEST_F(TheForest, TenDancersAreAFeat) {
    const auto isKnown = [] { return GameSave::GetSaveData()->IsKeyUnlocked("ach_conga"); };
    for (int i = 0; i < 9; ++i) spirit({float(i) - 4, 0, 3});
    world.steps(30);
    EXPECT_EQ(forest.congaList.size(), 9);
    EXPECT_FALSE(isKnown());
    // The tenth dancer is added alone, after nine have been shown not to be enough, which pins the
    // threshold exactly.
    spirit({0, 0, 4});
    world.steps(30);
    EXPECT_TRUE(isKnown());
}

TEST_F(TheForest, ABeetleBringsThePlayerUpAndLeavesOnceHeStepsOnAgain) {
    const Vec3 rest = home + Vec3(0, 40, 0);  // far above the floor
    SceneObject& start = createObject("Start");
    start.setPosition(rest + axis::up * 1.9f);
    SceneObject& rope = createObject("Rope");
    rope.setPosition(rest + axis::up * 30.0f);
    SceneObject& holder = createObject("Holder");
    // The holder is off while the beetle is spawned below it, so the beetle doesn't start before
    // its door and its two ends are set. Turning the holder on further down starts it.
    holder.setOn(false);
    const Ref<SceneObject> made = spawn(templates::find("forest/buggy"), rest, noTurn, &holder);
    auto& beetle = *made->get<ForestBuggy>();
    beetle.doorId = "beetle";
    beetle.start = &start;
    beetle.ropeStart = &rope;
    holder.setOn(true);
    // The door has the same name as the beetle's doorId; that is how the arrival is handed to this
    // beetle.
    ArrivalPlace::takePlayerIn({.door = "beetle"});
    world.steps(5);
    EXPECT_LT(player->object().position().y, rest.y - 15);
    world.steps(500);
    EXPECT_FALSE(beetle.isMoving);
    EXPECT_NEAR(player->object().position().y, rest.y, 0.4f);

    world.steps(100);
    EXPECT_FALSE(beetle.isMoving) << "he hasn't stepped off yet";
    // Standing on it doesn't start it again. He has to be away for some steps and then come back,
    // so that his arrival is noticed anew.
    player->SetPosition(home);
    world.steps(10);
    player->SetPosition(rest + axis::up * 0.1f);
    world.steps(10);
    EXPECT_TRUE(beetle.isMoving);
}

TEST_F(TheForest, TheCheckpointLetsOnlySpiritsPass) {
    const Ref<SceneObject> made = spawn(templates::find("forest/checkpoint"), home + Vec3(0, 0, 6));
    const auto shows = [&](const char* sign) { return made->child(sign)->isOn(); };
    player->SetPosition(home + Vec3(0, 0, 6));
    world.steps(5);
    EXPECT_TRUE(shows("Cross"));
    spirit({0, 0, 6});
    world.steps(5);
    EXPECT_TRUE(shows("Tick"));
    EXPECT_FALSE(shows("Cross"));
    EXPECT_TRUE(GameSave::GetSaveData()->IsKeyUnlocked("ach_tsa"));
    world.steps(60);
    EXPECT_FALSE(shows("Tick"));
}

TEST_F(TheForest, AHornIsGoneOnceItsFlagIsSet) {
    const auto horn = [] {
        const Ref<SceneObject> made = spawn(templates::find("forest/horn"), home);
        // The id is set right after spawning, before a step lets the horn look it up.
        made->get<ForestHorn>()->keyId.assign("forest_west");
        return made;
    };
    const Ref<SceneObject> first = horn();
    world.steps(5);
    EXPECT_TRUE(first->get<Drawable>()->isEnabled());
    GameSave::GetSaveData()->SetKeyState("forest_west", true);
    world.steps(2);
    // A horn that sees its flag being set only hides, and its object can still be asked. One that
    // starts with the flag set, as below, removes itself altogether.
    EXPECT_FALSE(first->get<Drawable>()->isEnabled());
    const Ref<SceneObject> later = horn();
    world.steps(2);
    EXPECT_FALSE(later);
}
