/*
 * Follows the jumpers through their round of throwing, leaping, landing and catching, and tests
 * the boomerang by itself as well. The fixture lays four nodes around the player and makes a step
 * before a jumper is met. The jumper's state and its boomerActive flag carry the round: a
 * boomerang on its way keeps the flag set, and one that returns during a leap is dealt with after
 * the landing. Some tests take the boomerang away, so that harm can come from the landing alone.
 */
#include "game/ai/game_node.h"
#include "game/enemies/jumpers/ai_jumper.h"
#include "game/enemies/jumpers/ai_jumper_big.h"
#include "game/enemies/jumpers/boomerang.h"
#include "tests/game/enemies/foes.h"

class Jumpers : public Foes {
protected:
    Jumpers() {
        player->SetGodMode(true);
        for (const Vec3& place : {Vec3(0, 0, 6), Vec3(6, 0, 0), Vec3(-6, 0, 0), Vec3(0, 0, -6)})
            world.make<GameNode>("Node").object().setPosition(player->object().position() + place);
        world.steps(1);
    }
};

TEST_F(Jumpers, HeThrowsLeapsAwayAndCatchesWhatHeHasThrown) {
    auto& jumper = meet<AI_Jumper>("enemies/jumper", {0, 0, 10});
    ASSERT_TRUE(within(5, [&] { return jumper.boomerActive; }));
    const Vec3 before = jumper.object().position();
    ASSERT_TRUE(within(2, [&] { return jumper.state == State::Jump; }));
    EXPECT_FALSE(hit(jumper, 5)) << "nothing reaches him in the air";
    ASSERT_TRUE(within(2, [&] { return jumper.state != State::Jump; }));
    EXPECT_GT(distance(before, jumper.object().position()), 3.5f);
    EXPECT_TRUE(hit(jumper, 1)) << "on the ground it does";
    ASSERT_TRUE(within(8, [&] { return !jumper.boomerActive; }));
    // The leading :: calls the global function, because the fixture's own member named world hides
    // it here.
    EXPECT_EQ(::world().all<Boomerang>().size(), 0u);
    EXPECT_TRUE(within(6, [&] { return jumper.boomerActive; })) << "and throws again";
}

TEST_F(Jumpers, WhatComesBackWhileHeLeapsWaitsForHisLanding) {
    auto& jumper = meet<AI_Jumper>("enemies/jumper", {0, 0, 6});
    ASSERT_TRUE(within(6, [&] { return jumper.state == State::Jump; }));
    // The throw is feigned while he is in the air: the flag is set and the return reported by
    // hand. It must stay set until he lands in Slam.
    jumper.boomerActive = true;
    jumper.MSG_BoomReturn();
    EXPECT_TRUE(jumper.boomerActive);
    ASSERT_TRUE(within(2, [&] { return jumper.state == State::Slam; }));
    EXPECT_FALSE(jumper.boomerActive);
    EXPECT_TRUE(within(3, [&] { return jumper.state == State::PrepShoot; }));
}

TEST_F(Jumpers, WhoStandsWhereOneComesDownIsHurt) {
    player->SetGodMode(false);
    world.steps(60);  // who has just come is safe
    const int before = player->GetHealth();
    auto& jumper = meet<AI_Jumper>("enemies/jumper", {0, 0, 0.8f});
    // Without a boomerang to throw, lost health must come from his coming down 0.8 units away.
    jumper.boomerangPrefab = nullptr;
    jumper.SetState(State::Slam);
    world.steps(10);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(Jumpers, ABoomerangTurnsBackAtAWallAndVanishesWithoutItsThrower) {
    const Vec3 here = player->object().position() + Vec3(0, 1.2f, 10);
    SceneObject& thrower = createObject("Thrower");
    thrower.setPosition(here);
    block("Wall", here + Vec3(0, 0, 6), {6, 4, 1});
    const auto thrown = spawn(templates::find("enemies/jumpers/boomerang"), here);
    auto& boomerang = *thrown->get<Boomerang>();
    boomerang.Throw(thrower, here + axis::forward, 0);
    float farthest = 0;
    ASSERT_TRUE(within(2, [&] {
        farthest = std::max(farthest, thrown->position().z - here.z);
        return boomerang.phase == Boomerang::BoomerangePhase::Returning;
    }));
    // The wall's centre is 6 away and it is 1 thick, so its near face is at 5.5 and the boomerang
    // must turn before that.
    EXPECT_LT(farthest, 5.5f);
    // The thrower has to be gone at once, while the boomerang is still on its way back to it.
    thrower.destroyNow();
    EXPECT_TRUE(within(2, [&] { return !thrown; }));
}

TEST_F(Jumpers, TheBigOneSlamsWhoeverStandsBesideHim) {
    player->SetGodMode(false);
    const int before = player->GetHealth();
    auto& jumper = meet<AI_JumperBig>("enemies/jumper_big", {0, 0, 6});
    jumper.boomerangPrefab = nullptr;  // it would hurt him, too
    jumper.StartFight();
    EXPECT_EQ(jumper.state, State::PrepJump);
    ASSERT_TRUE(within(2, [&] { return jumper.state == State::JumpSlam; }));
    ASSERT_TRUE(within(3, [&] { return jumper.state == State::PrepShoot; }));
    ASSERT_TRUE(within(8, [&] {
        // The player is set beside him while he stands idle or shoots, so that the slam finds
        // somebody in reach.
        if (jumper.state == State::Idle || jumper.state == State::Shoot)
            player->object().setPosition(jumper.object().position() + Vec3(0, 0, -1.8f));
        return player->GetHealth() < before;
    }));
}

TEST_F(Jumpers, WhoStepsBackFromADuelIsExpected) {
    auto& jumper = meet<AI_JumperBig>("enemies/jumper_big", {0, 0, 6});
    // With both distances at 0 he does not notice the player by himself, so that the fight begins
    // with StartFight and he must later take it up again without them.
    jumper.visionDistance = jumper.baseCombatTriggerDistance = 0;  // he wakes when it begins
    jumper.StartFight();
    player->SetPosition(jumper.object().position() + Vec3(40, 0, 0));
    ASSERT_TRUE(within(12, [&] { return jumper.state == State::Idle; }));
    // Another second shows that he stays idle while the player is away, so what wakes him below is
    // the return to 4 units.
    world.steps(50);
    EXPECT_EQ(jumper.state, State::Idle);
    player->SetPosition(jumper.object().position() + Vec3(4, 0, 0));
    EXPECT_TRUE(within(1, [&] { return jumper.state != State::Idle; }));
}

TEST_F(Jumpers, OneWhoHasLostSightOfThePlayerAnswersAShot) {
    auto& jumper = meet<AI_Jumperold>("enemies/jumper_old", {0, 0, 6});
    ASSERT_TRUE(within(2, [&] { return jumper.IsInCombat(); }));
    player->SetPosition(jumper.object().position() + Vec3(40, 0, 0));
    ASSERT_TRUE(within(12, [&] { return jumper.state == State::Idle; }));
    // The player comes back to 20 units, still too far to be noticed. The idle state is asserted
    // again, so that the blow is what rouses him.
    player->SetPosition(jumper.object().position() + Vec3(20, 0, 0));
    world.steps(50);
    ASSERT_EQ(jumper.state, State::Idle) << "that is too far for him to see";
    hit(jumper, 1);
    EXPECT_NE(jumper.state, State::Idle);
}

TEST_F(Jumpers, WhoShootsTheBigOneFromAfarIsThrownAt) {
    auto& jumper = meet<AI_JumperBig>("enemies/jumper_big", {0, 0, 20});
    hit(jumper, 1);
    EXPECT_TRUE(within(2, [&] { return jumper.state == State::Shoot; }));
}
