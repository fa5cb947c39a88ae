/*
 * Follows the flower boss through his round: he dashes between the walls, rises on his tentacles,
 * falls when they are hit, and at the end dies by his head. The fixture builds the yard and tests
 * wait with reaches until he comes to a state, as the length of a dash isn't fixed. Two further
 * tests look at the hunting root and the bush on their own.
 */
#include "game/bosses/flower_boss/flower_boss.h"

#include <gtest/gtest.h>

#include "game/actors/bullet.h"
#include "game/bosses/flower_boss/grow_bush.h"
#include "game/bosses/flower_boss/root_attack.h"
#include "game/bosses/flower_boss/vine_tentacle.h"
#include "tests/game/enemies/enemy_world.h"

namespace {

using AIState = AI_Brain::AIState;

/// The player stands at the southern edge of a walled yard, the boss in its middle.
class TheFlowerBoss : public testing::Test {
protected:
    TheFlowerBoss() {
        for (const float side : {-1.0f, 1.0f}) {
            world.block({side * 15, 4, 0}, {1, 8, 30});
            world.block({0, 4, side * 15}, {30, 8, 1});
        }
        // Has to come after the walls, so that the paths take them into account, and before the
        // boss who walks on them.
        navigation::rebuild();
        world.player->setPosition({0, 0, -9});
        boss = &world.enemy<FlowerBoss>({0, 0, 0}, "bosses/flower_boss");
        boss->roomCenter = &centre;
        boss->trackers = {&centre};
    }
    bool reaches(AIState state) {
        // The Ref is tested first, as he may have died while the test waits.
        return world.within(25, [&] { return boss && boss->state == state; });
    }
    static void strike(Damageable& target, float damage) {
        // Blows follow each other quickly here, and invulnerability left by the last one would
        // swallow the next.
        target.SetInvul(0);
        const Vec3 place = target.object().position();
        target.ReceiveDamage(
            {.damage = damage, .poise = 0, .from = place + axis::up, .at = place, .force = 0});
    }
    void strike(float damage) { strike(*boss->object().get<Damageable>(), damage); }
    std::vector<VineTentacle*> tentacles() {
        return boss->object().getAllInChildren<VineTentacle>();
    }

    EnemyWorld world;
    SceneObject& centre = createObject("Centre");
    Ref<FlowerBoss> boss;
};

}  // namespace

TEST_F(TheFlowerBoss, HangsOnHisTentaclesUntilEachIsHit) {
    ASSERT_TRUE(reaches(AIState::Dash));
    ASSERT_TRUE(reaches(AIState::Attack));
    // Hits all of them while he is still low. This must not bring him down yet, so he stays in
    // Attack.
    for (VineTentacle* one : tentacles())
        strike(*one->object().getInChildren<TentacleSegment>(), 1);
    world.steps(1);
    EXPECT_EQ(boss->state, AIState::Attack) << "one stroke is enough for all before he has risen";
    // Only above this height is he really up, and from then on each tentacle needs its own stroke.
    ASSERT_TRUE(world.within(3, [&] { return boss->object().position().y > 7; }));
    EXPECT_TRUE(world.within(1, [&] { return !world.all<RootAttack>().empty(); })) << "below him";

    for (VineTentacle* one : tentacles()) {
        const auto links = one->object().getAllInChildren<TentacleSegment>();
        EXPECT_LT(links.back()->object().position().y, 2) << "the sword has to reach it";
        // Asked before each stroke, so he must hold on until the last tentacle is hit; only then
        // does he fall into SwordSlam.
        EXPECT_EQ(boss->state, AIState::Attack);
        strike(*one->object().getInChildren<TentacleSegment>(), 1);
        EXPECT_TRUE(one->IsInjured());
        world.steps(5);
    }
    EXPECT_EQ(boss->state, AIState::SwordSlam);
    ASSERT_TRUE(reaches(AIState::PrepDash));
    EXPECT_LT(boss->object().position().y, 0.5f);
}

TEST_F(TheFlowerBoss, MeetsFiveWallsOnceHeIsHalfDead) {
    for (const int walls : {1, 5}) {
        ASSERT_TRUE(reaches(AIState::Dash));
        // Forgets what was logged before, so that only the walls met in this dash are counted.
        world.log.forget();
        ASSERT_TRUE(reaches(AIState::PrepAttack));
        EXPECT_EQ(world.log.count("Collision 2"), walls);
        // Takes 55 of 100 parts, which leaves him below half, so the second round expects five
        // walls instead of one.
        strike(boss->dmg->maxHealth * 0.55f);
        boss->Engage();
    }
}

TEST_F(TheFlowerBoss, GetsOffAPlantOntoWhichADashHasCarriedHim) {
    spawn(templates::find("heal_plant"), {9, 0, 9});
    ASSERT_TRUE(reaches(AIState::Dash));
    // Puts him on top of the plant by hand, a little off its middle, where a dash might leave him.
    // He must still find his way to the attack.
    boss->object().setPosition({9.2f, 1, 9});
    boss->SetState(AIState::PrepAttack);
    EXPECT_TRUE(reaches(AIState::Attack));
}

TEST_F(TheFlowerBoss, DiesOnlyOfAHitOnTheHead) {
    ASSERT_TRUE(reaches(AIState::Attack));
    world.steps(50);
    // The head is switched off at first, so the search has to include what is off.
    auto* head = boss->object().getInChildren<WeakSpot>(true);
    ASSERT_TRUE(head);
    EXPECT_FALSE(head->object().isOn());
    strike(*tentacles()[0]->object().getInChildren<TentacleSegment>(), 1);
    EXPECT_TRUE(tentacles()[0]->IsInjured());
    // Far more than he has, yet it only brings on the last stand, in which the injured tentacle is
    // whole again.
    strike(1000);
    ASSERT_TRUE(reaches(AIState::LastStand2)) << "his tentacles dig themselves in once more";
    EXPECT_FALSE(tentacles()[0]->IsInjured());
    strike(1000);
    world.steps(100);
    ASSERT_TRUE(boss);
    EXPECT_TRUE(head->object().isOn());
    ASSERT_FALSE(world.all<RootAttack>().empty());
    // Even a hit without damage kills here: what counts is that the head was struck.
    strike(*head, 0);
    world.steps(60);
    // The roots must be gone while he is still falling, or they could hurt a player who has
    // already won.
    EXPECT_TRUE(world.all<RootAttack>().empty()) << "who wins with his last heart lives";
    ASSERT_TRUE(boss) << "he takes his time to fall";
    world.steps(90);
    EXPECT_FALSE(boss);
}

TEST(RootAttack, HuntsThePlayerAndFiresThreeShots) {
    EnemyWorld world;
    world.player->setPosition({0, 0, 12});
    const Ref<SceneObject> root = spawn(templates::find("bosses/hunting_root"), Vec3(0));
    std::size_t most = 0, stands = 0;
    EXPECT_TRUE(world.within(10, [&] {
        stands += root && root->get<RootAttack>()->state == RootAttack::State::Raised;
        std::size_t shots = 0;
        for (const SceneObject& one : world.player->scene()->roots())
            shots += one.name == "RootShot";
        // Shots may be gone again before the last step, so the highest number seen at once is
        // kept.
        most = std::max(most, shots);
        return !root;
    }));
    EXPECT_EQ(most, 3);
    EXPECT_GE(stands, 99) << "steps in which one sees it coming";
}

TEST(GrowBush, IsGoneAfterItsBossWhetherCutOrNot) {
    EnemyWorld world;
    const Ref<SceneObject> whole = spawn(templates::find("bosses/grow_bush"), Vec3(3, 0, 0));
    const Ref<SceneObject> cut = spawn(templates::find("bosses/grow_bush"), Vec3(6, 0, 0));
    world.steps(80);
    EXPECT_GT(whole->localScale().x, 1);
    cut->get<GrowBush>()->Cut();
    // Both are told to go in the same moment. They still stand after 90 steps and are gone after
    // 110, so having been cut makes no difference.
    for (const Ref<SceneObject>& one : {whole, cut}) one->get<GrowBush>()->DestroySelf();
    world.steps(90);
    EXPECT_TRUE(whole && cut);
    world.steps(20);
    EXPECT_FALSE(whole || cut);
}
