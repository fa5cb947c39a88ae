// The grunt as levels have him: template, clips and brain together.
#include <gtest/gtest.h>

#include "engine/animation/animated_field.h"
#include "engine/animation/animator.h"
#include "game/actors/corpses/ragdoll_control.h"
#include "game/ai/ai_sibling.h"
#include "game/enemies/fighters/ai_grunt.h"
#include "tests/game/enemies/enemy_world.h"

using State = AI_Brain::AIState;

namespace {

/// One who comes to fight, without the leaps and hops that chance brings.
AI_Grunt& hunter(EnemyWorld& world, Vec3 place) {
    AI_Grunt& grunt = world.enemy<AI_Grunt>(place);
    grunt.SetAlwaysKnowWherePlayerIs(true);
    // These moves are switched off by zeros. A test that wants one of them sets its field again
    // after this call.
    grunt.jumpAttackRange = grunt.chanceToDoRunningAttack = 0;
    grunt.backstepChanceAfterAttack = grunt.backstepChanceAfterStun = 0;
    grunt.canChangeMind = false;
    return grunt;
}

}  // namespace

TEST(Grunt, ComesAndStrikesAtAnyFrameRate) {
    for (const int rate : {20, 60, 144}) {
        SCOPED_TRACE(rate);
        EnemyWorld world;
        AI_Grunt& grunt = world.enemy<AI_Grunt>({0, 0, 12});
        grunt.object().setRotation(fromEuler({0, 180, 0}));
        grunt.maxSlowTimer = grunt.maxCanAttackTimer = 0;  // at once
        grunt.jumpAttackRange = grunt.chanceToDoRunningAttack = 0;
        grunt.canChangeMind = false;
        float time = 0;
        // The condition keeps the time too: it adds one frame whenever it is asked, so it relies
        // on being asked once a frame. At a rate of 20, 48 calls make 2.4 seconds; at 144 it takes
        // about 346.
        const auto isHurt = [&] {
            time += 1.0f / float(rate);
            return world.health->currentHealth < 1000;
        };
        EXPECT_TRUE(world.within(5, isHurt, rate));
        // The same limits hold for the three rates, so a brain that counted frames instead of time
        // would miss them.
        EXPECT_NEAR(time, 2.4f, 0.15f);
    }
}

TEST(Grunt, HisStepsAreAsLongAsTheWay) {
    struct Sum {
        float way = 0, slide = 0;
        int count = 0;
    };
    EnemyWorld world;
    // Eighty units between them leave a long run in which to gather steps.
    world.player->setPosition({0, 0, -40});
    AI_Grunt& grunt = hunter(world, {0, 0, 40});
    // The keys are views and do not own the clip names, so those must live as long as the map.
    std::map<std::string_view, Sum> sums;
    world.steps(5);
    grunt.slowTimer = 2;
    std::vector<SceneObject*> feet;
    std::vector<Vec3> were;
    for (const char* name : {"FootL", "FootR"}) {
        feet.push_back(findBelow(grunt.object(), name));
        were.push_back(feet.back()->position());
    }
    Vec3 was = grunt.object().position();
    for (int i = 0; i < 1500; ++i) {
        world.steps(1);
        // std::exchange hands back the old place while storing the new one, so move is the way of
        // this one step.
        const Vec3 move = grunt.object().position() - std::exchange(was, grunt.object().position());
        // The foot on the ground is the one that stays behind.
        float slide = 1;
        // A foot's own way is measured along the direction of the body. A planted foot gives about
        // 0 and a swinging one more, so the smaller of the two is the slide.
        for (std::size_t k = 0; k < 2; ++k)
            slide = std::min(slide, glm::dot(feet[k]->position() - were[k], unit(move)));
        for (std::size_t k = 0; k < 2; ++k) were[k] = feet[k]->position();
        const bool isAtPace = glm::length(move) > 0.03f && !grunt.anim->isInTransition();
        // Steps that are too slow, blend two clips or belong to an attack would spoil the
        // comparison. The places above are updated before this line, so that a skipped step does
        // not add its way to the next.
        if (!isAtPace || grunt.state == State::Attack) continue;
        Sum& sum = sums[grunt.anim->currentState()];
        sum.way += glm::length(move);
        sum.slide += slide;
        ++sum.count;
    }
    for (const char* name : {"Move", "Fight", "Strafe"}) {
        EXPECT_GT(sums[name].count, 50) << name;
        // Sliding forwards and backwards cancels out in the sum, so it is the average that must
        // stay below a fifth of the way.
        EXPECT_LT(std::abs(sums[name].slide), 0.2f * sums[name].way) << name;
    }
}

TEST(Grunt, AStaggerHoldsHimForItsTimeAndNoLonger) {
    EnemyWorld world;
    AI_Grunt& grunt = hunter(world, {0, 0, 10});
    world.steps(20);
    grunt.object().send("Stagger");
    world.steps(40);
    // In the middle of the stagger a second one, a hit and a call to fight all arrive, and not one
    // of them may free him. SetState must refuse as well.
    grunt.object().send("Stagger");
    grunt.object().send("GetHit");
    grunt.BecomeHostile();
    EXPECT_FALSE(grunt.SetState(State::Idle));
    world.steps(40);
    // Forty steps after the second stagger he is free again.
    EXPECT_NE(grunt.state, State::Interrupt);
    grunt.object().send("Stagger");
    // Death must win over a stagger that is still running, and the end of that stagger must not
    // bring him back during the hundred steps that follow.
    grunt.object().send("OnDeath");
    EXPECT_EQ(grunt.state, State::Dead);
    world.steps(100);
    EXPECT_EQ(grunt.state, State::Dead);
    EXPECT_FALSE(grunt.IsInCombat());
}

TEST(Grunt, LeapsToStrikeWhereThePlayerStandsButNotThroughWalls) {
    EnemyWorld world;
    AI_Grunt& grunt = hunter(world, {0, 0, 7});
    grunt.jumpAttackRange = 6;
    grunt.jumpAttackChance = 1;
    // The wall stands at 4, between the player at 0 and the grunt at 7.
    SceneObject& wall = world.block({0, 0, 4}, {30, 8, 0.5f});
    world.steps(2);
    // BecomeHostile chooses the move at once, so the state can be read without a step. Calling it
    // again with the wall switched off changes nothing but the view.
    grunt.BecomeHostile();
    EXPECT_NE(grunt.state, State::Jump);
    wall.setOn(false);
    grunt.BecomeHostile();
    EXPECT_EQ(grunt.state, State::Jump);
    float highest = 0;
    EXPECT_TRUE(world.within(3, [&] {
        highest = std::max(highest, grunt.object().position().y);
        return world.health->currentHealth < 1000;
    }));
    EXPECT_NEAR(highest, grunt.jumpHeight, 0.3f);
    EXPECT_NEAR(grunt.object().position().z, 2, 0.3f) << "in front of him, not on him";
    // With the chance still at 1 he might leap again, and the wait for the end of the jump could
    // miss it.
    grunt.jumpAttackChance = 0;
    EXPECT_TRUE(world.within(2, [&] { return grunt.state != State::Jump; }));
}

TEST(Grunt, LeapsNoFartherThanHeCan) {
    EnemyWorld world;
    AI_Grunt& grunt = hunter(world, {0, 0, 7});
    grunt.jumpAttackRange = 6;
    grunt.jumpAttackChance = 1;
    ASSERT_TRUE(world.within(1, [&] { return grunt.state == State::Jump; }));
    // The player is moved away after the take-off, so the target is farther than the leap can
    // reach.
    world.player->setPosition({0, 0, -20});
    grunt.jumpAttackChance = 0;
    EXPECT_TRUE(world.within(3, [&] { return grunt.state != State::Jump; }));
    // From 7 he gets as far as his range of 6 allows, which is 1.
    EXPECT_NEAR(grunt.object().position().z, 1, 0.3f);
}

TEST(Grunt, OneAfterTheOtherWindsUp) {
    EnemyWorld world;
    std::vector<AI_Grunt*> group;
    for (float x : {-4.0f, 0.0f, 4.0f}) group.push_back(&hunter(world, {x, 0, 8}));
    int blows = 0;
    std::vector<bool> was(3);
    for (int i = 0; i < 1500; ++i) {
        world.steps(1);
        int windingUp = 0;
        for (std::size_t k = 0; k < 3; ++k) {
            // One who is in Attack but whose timer still runs is waiting for his turn and does not
            // count as winding up.
            const bool strikes = group[k]->state == State::Attack && group[k]->attackTimer <= 0;
            windingUp += strikes;
            // Only the step in which a blow begins is counted; the later steps of the same blow
            // find was[k] already set.
            blows += strikes && !was[k];
            was[k] = strikes;
        }
        ASSERT_LE(windingUp, 1);
    }
    EXPECT_GT(blows, 15);
}

TEST(Grunt, WhoIsSwitchedOffInABlowDoesNotKeepTheOthersFromTheirs) {
    EnemyWorld world;
    AI_Grunt &drowning = hunter(world, {-2, 0, 6}), &other = hunter(world, {2, 0, 6});
    ASSERT_TRUE(world.within(10, [&] { return drowning.state == State::Attack; }));
    // His brain is switched off in the middle of the attack, without a death or a change of state
    // asked for by the test. The turn he holds must be given up all the same.
    drowning.setEnabled(false);
    EXPECT_TRUE(world.within(10, [&] { return other.state == State::Attack; }));
}

TEST(Grunt, LetsADeadPlayerLie) {
    EnemyWorld world;
    AI_Grunt& grunt = hunter(world, {0, 0, 5});
    // This takes back what hunter has set, so that he can lose interest in the player.
    grunt.SetAlwaysKnowWherePlayerIs(false);
    grunt.BecomeHostile();
    world.steps(10);
    EXPECT_TRUE(grunt.IsInCombat());
    world.health->SetHealth(0);
    const auto isCalm = [&] { return grunt.state == State::Idle && !grunt.IsInCombat(); };
    EXPECT_TRUE(world.within(10, isCalm));
    // Calm must last: four more seconds may not wake him again.
    world.steps(200);
    EXPECT_TRUE(isCalm());
}

TEST(Grunt, ABlowWakesHimAndHisSiblings) {
    EnemyWorld world;
    world.player->setPosition({0, 0, -30});
    AI_Grunt &hit = world.enemy<AI_Grunt>({0, 0, 5}), &other = world.enemy<AI_Grunt>({8, 0, 5});
    AI_Sibling& second = other.object().add<AI_Sibling>();
    // The link goes one way, from the one who is hit to the other.
    hit.object().add<AI_Sibling>().siblingList = {&second};
    hit.canChangeMind = other.canChangeMind = false;
    world.steps(2);
    EXPECT_EQ(hit.state, State::Idle);
    hit.object().send("GetHit");
    EXPECT_EQ(hit.state, State::ChaseToAttack);
    // The sibling does not wake in the same moment but within the sixty steps that follow.
    EXPECT_EQ(other.state, State::Idle);
    world.steps(60);
    EXPECT_EQ(other.state, State::ChaseToAttack);
}

TEST(Grunt, ABadlyHurtOneMayLoseHisNerveButNotWhereCorpsesDissolve) {
    for (const bool isBattle : {false, true}) {
        EnemyWorld world;
        AI_Grunt& grunt = hunter(world, {0, 0, 5});
        world.steps(2);
        grunt.dmg->SetHealth(1);
        RagdollControl::dissolveCorpses = isBattle;
        int fled = 0;
        for (int i = 0; i < 40; ++i) {
            grunt.Stagger();
            grunt.EndStagger();
            fled += grunt.state == State::Feared;
        }
        // The flag is static and would otherwise stay set for whatever runs next.
        RagdollControl::dissolveCorpses = false;
        // With an even chance, forty staggers give about 20 flights, and 10 either way are allowed
        // for luck. In a battle the tolerance is 0, so not a single one may flee.
        EXPECT_NEAR(fled, isBattle ? 0 : 20, isBattle ? 0 : 10);
    }
}

TEST(Grunt, OnlyAStaggerEndsHisFear) {
    EnemyWorld world;
    AI_Grunt& grunt = hunter(world, {0, 0, 3});
    grunt.backstepChanceAfterAttack = 1;
    world.steps(2);
    EXPECT_TRUE(world.within(10, [&] { return grunt.state == State::BackStep; }));
    // Fear is sent during a backstep, so it has to take over from a move that is under way and
    // then outlast its end.
    grunt.object().send("Fear");
    world.steps(200);
    EXPECT_EQ(grunt.state, State::Feared);
    const SceneObject& sweat = *findBelow(grunt.object(), "Sweat");
    EXPECT_TRUE(sweat.isOnInScene());
    grunt.object().send("Stagger");
    world.steps(100);
    EXPECT_NE(grunt.state, State::Feared);
    EXPECT_FALSE(sweat.isOnInScene());
}

TEST(Grunt, MayRiseOutOfTheGroundBeforeHeHasStarted) {
    EnemyWorld world;
    world.player->setPosition({0, 0, -30});
    AI_Grunt& grunt = world.enemy<AI_Grunt>({0, 0, 5});
    // No step has been made yet, so this call reaches a grunt whose brain has not run.
    grunt.ZombieSpawn();
    world.steps(50);
    EXPECT_EQ(grunt.state, State::BeingBorn);
    // The delay is removed while he is still rising, so that he sets off as soon as he is out.
    grunt.maxSlowTimer = 0;
    grunt.canChangeMind = false;
    world.steps(60);
    EXPECT_EQ(grunt.state, State::ChaseToAttack);
    world.steps(60);
    EXPECT_NEAR(glm::length(flat(grunt.body->velocity())), grunt.movementSpeed, 0.1f);
    EXPECT_GT(grunt.movementSpeed, 5);
}
