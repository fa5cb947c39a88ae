/*
 * Plays out fights with a boss in a walled room and checks whom her attacks hurt, how they follow
 * each other and how she dies. The fixture builds the room, the boss and the player's place; a
 * test then wakes her or sets her state by hand, and comesTo steps the world until she reaches the
 * state it waits for. Boss, player and world carry on between waits, so the order of the waits is
 * part of what is tested. A step is 0.02 s.
 */
#include "game/bosses/yeti/betty.h"

#include "game/actors/damageable.h"
#include "game/bosses/yeti/icicle.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = AI_Brain::AIState;

class Yeti : public PlayerLevel {
protected:
    Yeti() {
        constexpr float wall = 17;
        // A fixed seed repeats the same random choices in each run, so the waits below don't
        // depend on luck.
        chance().seed(3);
        world.make<Globals>("Manager").solidLayersIncHookshot = LayerMask::of({"World"});
        for (float side : {-wall, wall}) {
            block("Wall", home + axis::right * side, {1, 12, 2 * wall});
            block("Wall", home + axis::forward * side, {2 * wall, 12, 1});
        }
        SceneObject& centre = createObject("Centre");
        centre.setPosition(home);
        yeti = spawn(templates::find("bosses/yeti"), home)->get<Betty>();
        // Her key gets a known name before the world steps on, so the last test can ask the save
        // for it once she is dead.
        yeti->object().get<BaseKey>()->uniqueId = "c_yetidead";
        yeti->roomCentre = &centre;
        stand({0, 0, 7});
        world.steps(5);
    }
    void stand(Vec3 fromHome) const { player->object().setPosition(home + fromHome); }
    void hurt(float share) const {
        auto& health = *yeti->object().get<Damageable>();
        // Invulnerability is lifted first, since she sleeps with it and the blow would be lost.
        // Damage is a share of her full health: hurt(0.5f) and then hurt(0.3f) ask for 80% of it
        // together.
        health.SetInvul(0);
        health.ReceiveDamage(
            {.damage = health.maxHealth * share, .poise = 0, .from = home, .force = 0});
    }
    /// Whether she gets there within half a minute. The player may run from her all the while.
    bool comesTo(State state, bool whileHeRuns = false) {
        // The state is looked at before the first step, so no time passes if she is already there.
        // 1500 steps of 0.02 s make the 30 s.
        for (int i = 0; i < 1500 && yeti->state != state; ++i) {
            // He is put on the other side of the centre from her, so at least 15 away: if she is 4
            // to the right, he stands at -15, which makes 19. Her leaps, of about 12, can't reach
            // him.
            if (whileHeRuns) stand({yeti->object().position().x > home.x ? -15.0f : 15.0f, 0, 0});
            world.steps(1);
        }
        return yeti->state == state;
    }
    float fromCentre() const { return distance(flat(yeti->object().position()), flat(home)); }

    Ref<Betty> yeti;
};

}  // namespace

TEST_F(Yeti, SleepsUntilALockWakesHerAndHurtsWhoStandsStill) {
    const int before = player->GetHealth();
    world.steps(200);
    EXPECT_EQ(yeti->state, State::Idle);
    EXPECT_TRUE(yeti->dmg->IsInvul()) << "nobody shoots her from outside";
    yeti->object().send("DoActivateTrigger");
    world.steps(400);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(Yeti, AfterALeapSheRollsThriceFromWallToWall) {
    player->SetGodMode(true);
    yeti->DoActivateTrigger();
    ASSERT_TRUE(comesTo(State::JumpSlam));
    for (int i = 0; i < 1500 && yeti->attackBlockCounter < 3; ++i) world.steps(1);
    yeti->attackBlockCounter = 1;  // of three more leaps
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(comesTo(State::MegaDash)) << "roll " << i;
        // One roll is a dash, a stun at the wall and a wait nearer the centre. The distance is
        // taken in both states, because she has to be far out at the wall and back within her
        // bounds before the next roll.
        ASSERT_TRUE(comesTo(State::Stunned)) << "roll " << i;
        EXPECT_GT(fromCentre(), 10) << "only a wall stops her";
        ASSERT_TRUE(comesTo(State::Wait)) << "roll " << i;
        EXPECT_LE(fromCentre(), yeti->roomSizeCollisions + 0.1f);
        EXPECT_FALSE(yeti->isInAir);
    }
    EXPECT_EQ(yeti->rollCount, 0);
}

TEST_F(Yeti, HerRollHurtsWhomSheTouchesAndNobodyBesideHer) {
    constexpr float touched = 1.7f, beside = 2.3f, ahead = 5;
    yeti->active = true;
    for (const float aside : {beside, touched, 0.0f}) {
        yeti->object().setPosition(home);
        stand({0, 0, ahead});
        // The roll begins while he stands straight ahead, and he steps aside only afterwards. So
        // she passes him at the distance under test, 2.3, 1.7 or 0, instead of turning towards
        // him.
        yeti->SetState(State::MegaDash);
        stand({aside, 0, ahead});
        player->HealToFull();
        player->object().get<Damageable>()->SetInvul(0);
        const int before = player->GetHealth();
        for (int i = 0; i < 100 && yeti->state == State::MegaDash; ++i) world.steps(1);
        EXPECT_EQ(player->GetHealth() < before, aside < beside) << aside;
        ASSERT_TRUE(comesTo(State::Wait));  // back on her feet
    }
}

TEST_F(Yeti, RoarsWhenNobodyIsInReachForTheSecondTimeInARow) {
    player->SetGodMode(true);
    yeti->DoActivateTrigger();
    EXPECT_TRUE(comesTo(State::JumpSlam, true));
    // Taken as the leap begins and compared once she decides again, so the distance covers the
    // whole leap.
    const Vec3 start = yeti->object().position();
    EXPECT_TRUE(comesTo(State::DecideAttack, true));
    EXPECT_LE(distance(start, yeti->object().position()), 12.1f) << "no leap is longer";
    EXPECT_TRUE(comesTo(State::PrepAttack, true));
}

TEST_F(Yeti, HurtSheThrowsSnowAndBadlyHurtSheBringsDownTheIce) {
    player->SetGodMode(true);
    yeti->DoActivateTrigger();
    hurt(0.5f);
    ASSERT_TRUE(comesTo(State::Throw, true));
    ASSERT_TRUE(comesTo(State::Wait));
    world.steps(25);
    EXPECT_TRUE(world.find("Snowball")) << "it flies on";
    EXPECT_FALSE(world.find("Icicle"));

    // With the half from before, a fifth of her health is left, which brings the ice; half alone
    // brought only snow.
    hurt(0.3f);
    yeti->attackBlockCounter = 0;
    ASSERT_TRUE(comesTo(State::Defend));
    EXPECT_LT(fromCentre(), 0.5f) << "she drums in the middle";
    world.steps(100);
    const auto ice = world.findAll("Icicle");
    ASSERT_GE(ice.size(), 2U);
    for (const SceneObject* one : ice)
        EXPECT_LE(distance(flat(one->position()), flat(home)), yeti->roomSize + 0.1f);
    yeti->attackBlockCounter = yeti->rollCount = 0;
    EXPECT_TRUE(comesTo(State::DecideAttack)) << "and goes on, whatever came before";
}

TEST_F(Yeti, KilledInHerSleepSheStartsNoFight) {
    // The blow must come before the wake-up call, with a few steps between for her death to take
    // effect.
    hurt(1);
    world.steps(5);
    yeti->DoActivateTrigger();
    EXPECT_FALSE(yeti->active) << "nor its music";
}

TEST_F(Yeti, HerEndIsRememberedAndHerSoulLeavesHer) {
    player->SetGodMode(true);
    yeti->DoActivateTrigger();
    world.steps(60);
    // Ice has to be there before the blow, or finding none afterwards would prove nothing.
    world.make<Icicle>();
    hurt(1);
    world.steps(5);
    EXPECT_EQ(yeti->state, State::Dead);
    EXPECT_TRUE(world.all<Icicle>().empty()) << "nobody dies who has just won";
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("c_yetidead"));
    world.steps(700);
    EXPECT_FALSE(yeti->object().isOn());
}
