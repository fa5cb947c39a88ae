/*
 * Fights samurai and swans in a running world and follows their attacks by state, by attackCount
 * and by the slashes they send out. Most checks wait for one state after another, so the order of
 * the waits is itself part of what is tested. Health is watched where a blow has to land or must
 * not, and a flying slash is also tried without a swordsman.
 */
#include "engine/animation/animator.h"
#include "game/enemies/swordsmen/ai_samurai.h"
#include "game/enemies/swordsmen/ai_swan.h"
#include "game/enemies/swordsmen/slash_bullet.h"
#include "tests/game/enemies/foes.h"

TEST_F(Foes, ASamuraiStepsBackAfterTwoRoundsAndSendsOutThreeSlashes) {
    player->SetGodMode(true);
    auto& samurai = meet<AI_Samurai>("enemies/samurai", {0, 0, 3}, 0);
    // A cooldown far longer than the waits below keeps a dash from breaking into the two rounds.
    samurai.dashCooldown = 100;
    ASSERT_TRUE(within(10, [&] { return samurai.state == State::BackStep; }));
    // Two rounds of three blows make 6. The count is back at 0 once the slam has begun.
    EXPECT_EQ(samurai.attackCount, 6);
    ASSERT_TRUE(within(4, [&] { return samurai.state == State::SwordSlam; }));
    world.frames(1, Clock::stepTime);
    // The leading colons name the free function, since plain world is the fixture's own member
    // here.
    EXPECT_EQ(::world().all<SlashBullet>().size(), 3u);
    EXPECT_EQ(samurai.attackCount, 0);
}

TEST_F(Foes, ASamuraisBlowLandsWhereHisBladeIs) {
    const int before = player->GetHealth();
    auto& samurai = meet<AI_Samurai>("enemies/samurai", {0, 0, 3}, 0);
    EXPECT_TRUE(within(2, [&] { return player->GetHealth() < before; }));
    EXPECT_EQ(samurai.attackCount, 1);
}

TEST_F(Foes, ASamuraisThirdBlowLeavesHimOpenAndHurtsNobody) {
    auto& samurai = meet<AI_Samurai>("enemies/samurai", {0, 0, 3}, 0);
    auto& health = *player->object().get<Damageable>();
    const Vec3 place = player->object().position();
    // Counts the frames with lost health by the attackCount they fell in. There are slots for 0 to
    // 3, so nothing may be written once the count has reached 4.
    int struck[4] = {};
    for (int i = 0; i < 300 && samurai.attackCount < 4; ++i) {
        // Place, health and invulnerability are put back before each frame. Otherwise an earlier
        // blow could push him out of reach or shield him, and a later one would go unnoticed.
        player->object().setPosition(place);
        health.HealToFull();
        health.SetInvul(0);
        world.frames(1, Clock::stepTime);
        // The count is asked again because the frame just run may have raised it to 4, which would
        // be past the end of struck.
        if (health.currentHealth < health.maxHealth && samurai.attackCount < 4)
            ++struck[samurai.attackCount];
    }
    EXPECT_GT(struck[1], 0);
    EXPECT_GT(struck[2], 0);
    EXPECT_EQ(struck[3], 0);
}

TEST_F(Foes, AFlyingSlashCutsThroughWhomItHurtsAndBreaksOnAWall) {
    const int before = player->GetHealth();
    const Vec3 here = player->object().position();
    // The slash starts 4 in front of the player and flies towards -z. It meets him at 0, has to
    // get beyond -2 and then finds the wall, whose near face is at -5.5.
    block("Wall", here + Vec3(0, 2, -6), {6, 4, 1});
    // The Ref turns false when the slash is destroyed, which is how the last wait notices that it
    // has broken.
    const Ref<SceneObject> slash =
        spawn(templates::find("enemies/swordsmen/flying_slash"), here + Vec3(0, 1, 4));
    world.steps(1);
    slash->get<SlashBullet>()->Shoot({0, 0, -1}, 1);
    ASSERT_TRUE(within(1, [&] { return player->GetHealth() < before; }));
    EXPECT_TRUE(within(1, [&] { return slash && slash->position().z < here.z - 2; }));
    EXPECT_TRUE(within(1, [&] { return !slash; }));
}

TEST_F(Foes, ASwanCutsFromAlternatingSidesAndLeapsBackInBetween) {
    player->SetGodMode(true);
    auto& swan = meet<AI_Swan>("enemies/swan", {0, 0, 4});
    std::vector<float> sides;
    std::size_t slashes = 0;
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(within(6, [&] { return swan.state == State::PrepAttack; }));
        // The side is read while he prepares, before the leap back and the cut that follow in the
        // same round.
        sides.push_back(swan.anim->getFloat("side"));
        ASSERT_TRUE(within(4, [&] { return swan.state == State::BackStep; }));
        ASSERT_TRUE(within(4, [&] { return swan.state == State::Attack; }));
        slashes += ::world().all<SlashBullet>().size();
    }
    EXPECT_EQ(sides, (std::vector<float>{1, -1}));
    // Three slashes for each of the two rounds are the least that is accepted.
    EXPECT_GE(slashes, 6u);
}

TEST_F(Foes, ASwanWhoIsShotFromAfarComes) {
    player->SetGodMode(true);
    auto& swan = meet<AI_Swan>("enemies/swan", {0, 0, 16});
    // He must not have noticed the player by himself, or his coming would prove nothing about the
    // shot.
    ASSERT_EQ(swan.state, State::Idle);
    hit(swan, 4);
    EXPECT_TRUE(within(6, [&] { return swan.playerDistance() < swan.attackRange; }));
}

TEST_F(Foes, ASwanWhoIsStaggeredInHisCutStrikesAgain) {
    player->SetGodMode(true);
    auto& swan = meet<AI_Swan>("enemies/swan", {0, 0, 4});
    ASSERT_TRUE(within(4, [&] { return swan.state == State::PrepAttack; }));
    // The state changes within the call itself, so it is checked without a step in between.
    swan.Stagger();
    EXPECT_EQ(swan.state, State::Interrupt);
    EXPECT_TRUE(within(5, [&] { return swan.state == State::Attack; }));
}
