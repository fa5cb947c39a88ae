/*
 * Plays the fight against the forest boss in a running world. The fixture walls in an arena ahead
 * of the player and spawns her in its middle, where she idles until a test moves the player close.
 * From then on the tests step the world, read her state and deal blows straight to her health or
 * to her vines. Her defeat is kept in the current save, which a second boss spawned later reads.
 * The last test needs no fight and spins a flower base alone.
 */
#include "game/bosses/forest_mother/forest_mother.h"

#include "engine/animation/animator.h"
#include "game/actors/damageable_character.h"
#include "game/bosses/forest_mother/damageable_vine.h"
#include "game/bosses/forest_mother/flower_base.h"
#include "game/bosses/forest_mother/object_ring.h"
#include "game/core/game_save.h"
#include "tests/game/actors/player_level.h"

namespace {

using AIState = AI_Brain::AIState;

class TheForestMother : public PlayerLevel {
protected:
    // The arena has to be placed before add() runs, because the boss is spawned at its position.
    TheForestMother() {
        arena.setPosition(player->object().position() + Vec3(0, 0, 40));
        for (const float side : {-1.0f, 1.0f}) {
            block("Wall", arena.position() + Vec3(side * 12, 4, 0), {1, 8, 24});
            block("Wall", arena.position() + Vec3(0, 4, side * 12), {24, 8, 1});
        }
        player->SetGodMode(true);
        mother = add();
    }
    // The centre and the door are handed over before the first step, then ten steps let her start.
    // StaysBeaten calls this again to bring a second boss into the same arena.
    Ref<ForestMother> add() {
        const Ref<SceneObject> made =
            spawn(templates::find("bosses/forest_mother"), arena.position());
        auto* brain = made->get<ForestMother>();
        brain->centre = &arena;
        brain->endDoor = &door;
        world.steps(10);
        return brain;
    }
    void comeNear() { player->SetPosition(arena.position() + Vec3(0, 0, -7)); }
    // Invulnerability is cleared first, so several blows in a row without a step between them all
    // reach the target.
    static void strike(Damageable& target, float damage = 4) {
        target.SetInvul(0);
        const Vec3 place = target.object().position();
        target.ReceiveDamage(
            {.damage = damage, .poise = 0, .from = place + axis::up, .at = place, .force = 0});
    }
    Damageable& health() const { return *mother->object().get<Damageable>(); }

    SceneObject& arena = createObject("Arena");
    SceneObject& door = createObject("Door");
    Ref<ForestMother> mother;
};

}  // namespace

TEST_F(TheForestMother, SleepsUnhurtUntilThePlayerComes) {
    strike(health());
    world.steps(50);
    EXPECT_EQ(health().GetCurrentHealthPercent(), 1);
    EXPECT_EQ(mother->state, AIState::Idle);
    comeNear();
    world.steps(10);
    EXPECT_EQ(mother->state, AIState::SlamLeft);
    strike(health());
    EXPECT_LT(health().GetCurrentHealthPercent(), 1);
}

TEST_F(TheForestMother, GoesThroughAllHerAttacksAndBackToTheMiddle) {
    constexpr AIState order[] = {AIState::SlamLeft,  AIState::SlamRight, AIState::SlamLeft,
                                 AIState::SlamRight, AIState::JumpSlam,  AIState::DecideAttack,
                                 AIState::PrepDash,  AIState::Dash,      AIState::PrepAttack,
                                 AIState::BackStep,  AIState::BeingBorn, AIState::Defend};
    comeNear();
    for (const AIState expected : order) {
        // Other states may come between two expected ones. Neighbours in the list differ, so each
        // wait needs a real change of state.
        for (int i = 0; i < 1000 && mother->state != expected; ++i) world.steps(1);
        ASSERT_EQ(mother->state, expected);
    }
    EXPECT_LT(length(flat(mother->object().position() - arena.position())), 2);
}

TEST_F(TheForestMother, FallsWhenTwoOfHerVinesAreBroken) {
    comeNear();
    world.steps(10);
    DamageableVine& first = *mother->vines[0];
    DamageableVine& second = *mother->vines[1];
    for (int i = 0; i < 10; ++i) strike(first);
    EXPECT_FALSE(first.broken) << "she doesn't stand on it";

    // The same blows that did nothing while she stood begin to count after this call.
    mother->OffFloor();
    // Blows are counted, not their damage. With 3 points the vine must be whole after 0, 1 and 2
    // blows and broken after the third.
    for (int i = 0; i < int(first.maxVineHP); ++i) {
        EXPECT_FALSE(first.broken);
        strike(first);
    }
    EXPECT_TRUE(first.broken);
    // Blows on a vine that is already broken must not pass for the second broken vine.
    for (int i = 0; i < 10; ++i) strike(first);
    EXPECT_EQ(mother->state, AIState::Defend) << "it is broken already";
    for (int i = 0; i < int(second.maxVineHP); ++i) strike(second);
    EXPECT_EQ(mother->state, AIState::Feared);
    DamageableVine& third = *mother->vines[2];
    for (int i = 0; i < int(third.maxVineHP); ++i) strike(third);
    world.steps(60);
    EXPECT_EQ(mother->state, AIState::SlamLeft);
    EXPECT_FALSE(first.broken);
    EXPECT_TRUE(first.IsAlive());
}

TEST_F(TheForestMother, StaysBeaten) {
    // Switched off beforehand, so that the door being on at the end can only come from the second
    // boss, who finds the key in the save.
    door.setOn(false);
    comeNear();
    world.steps(10);
    strike(health(), 1000);
    // Read before another step passes, so the key must be stored by the blow itself, and just
    // once.
    const auto& stored = GameSave::currentSave->saveData.boolKeys;  // before her last scene
    EXPECT_EQ(std::ranges::count(stored, "bosskill_forestmother"), 1);
    world.steps(5);
    EXPECT_FALSE(mother->object().isOn());
    EXPECT_FALSE(door.isOn());
    EXPECT_FALSE(add()->object().isOn());
    EXPECT_TRUE(door.isOn());
}

TEST(FlowerBase, ComesToRestWhereItIsToldTo) {
    TestWorld world;
    auto& base = world.make<FlowerBase>("Base");
    // One start lies below the resting range of 45 to 60 and two lie beyond it.
    for (const float from : {10.0f, 200.0f, 300.0f}) {
        base.angle = from;
        base.EndSpin(true);
        world.steps(600);
        EXPECT_GE(base.angle, 45) << from;
        EXPECT_LE(base.angle, 60) << from;
    }
}
