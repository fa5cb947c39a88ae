/*
 * Plays the fight in the boss's complete arena, with its entrance trigger, missiles and anchor,
 * and checks the fist attacks, the leap, the volleys, the laser and the death. The player starts
 * 40 units away, so nothing happens until a test unlocks the trigger or moves him close. The tests
 * then wait for state changes and place the player anew where an attack needs him. To keep volley
 * and laser apart they write the boss's counters and timers directly. Parts that leave the
 * hierarchy during the laser have to be looked up before it starts.
 */
#include "game/bosses/redeemer/redeemer.h"

#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/bosses/redeemer/redeemer_corpse.h"
#include "game/bosses/redeemer/redeemer_laser.h"
#include "game/bosses/redeemer/redeemer_missile.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "game/weapons/inventory.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = AI_Brain::AIState;

class TheRedeemer : public PlayerLevel {
protected:
    TheRedeemer() {
        chance().seed(5);
        world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
        arena = spawn(templates::find("bosses/redeemer"), home);
        boss = arena->child("Redeemer")->get<Redeemer>();
        boss->object().get<BaseKey>()->uniqueId = "example_redeemer";
        stand({0, 0, -40});
        world.steps(5);
    }
    void stand(Vec3 fromHome) const { player->object().setPosition(home + fromHome); }
    void begin() const { boss->enterTrigger->Unlock(); }
    // The share is of full health, not of what is left: two calls with 0.4 ask for 80 percent in
    // all, and 1 is enough to kill from any health. Clearing the invulnerability lets blows in
    // quick succession count.
    void hurt(float share) const {
        auto& health = *boss->object().get<Damageable>();
        health.SetInvul(0);
        health.ReceiveDamage(
            {.damage = health.maxHealth * share, .poise = 0, .from = home, .force = 0});
    }
    // True at once if the state already holds. To see several attacks one by one, a caller has to
    // wait for another state between them.
    bool comesTo(State state) {
        for (int i = 0; i < 1500 && boss->state != state; ++i) world.steps(1);
        return boss->state == state;
    }
    // The path leads through the hips, so it finds the spine only while it hangs there. During the
    // laser the spine has no parent; tests that need it then take a Ref beforehand.
    SceneObject& body() const { return *arena->child("Redeemer/Hips/Spine"); }
    static bool isUnlocked(const char* key) { return GameSave::GetSaveData()->IsKeyUnlocked(key); }

    Ref<SceneObject> arena;
    Ref<Redeemer> boss;
};

}  // namespace

TEST_F(TheRedeemer, SweepsTwiceThenSpinsAndHurtsWhoStandsBeforeIt) {
    world.steps(100);
    EXPECT_EQ(boss->state, State::Idle) << "nobody has come in";
    const int before = player->GetHealth();
    // The count is 1 and 2 for the two sweeps and back at 0 for the spin, after which the round
    // would start again.
    for (const int sweeps : {1, 2, 0}) {
        stand({0, 0, 2});
        ASSERT_TRUE(comesTo(State::Attack));
        EXPECT_EQ(boss->count, sweeps);
        ASSERT_TRUE(comesTo(State::Chase));
        // Only the first sweep is checked for harm. God mode follows it, so the remaining two
        // attacks can't end the test early.
        if (sweeps == 1) {
            EXPECT_LT(player->GetHealth(), before);
            player->SetGodMode(true);
        }
    }
}

TEST_F(TheRedeemer, ReachesWhoStaysCloseBehindIt) {
    constexpr float clinging = 2.2f;
    begin();
    const int before = player->GetHealth();
    for (int i = 0; i < 1500 && player->GetHealth() == before; ++i) {
        // He is put back behind the boss on every step, 2.2 units along its current facing, so
        // turning alone never brings him in front of it.
        player->object().setPosition(boss->object().position() -
                                     boss->object().forward() * clinging);
        world.steps(1);
    }
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(TheRedeemer, WalksUpToWhoStandsWhereItsFistsDoNotReach) {
    begin();
    stand({0, 0, -10.5f});
    boss->object().setPose(home, lookAlong(axis::forward));
    const int before = player->GetHealth();
    world.steps(750);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(TheRedeemer, LeapsAtWhoIsFarAwayButNotWhileItFires) {
    player->SetGodMode(true);
    begin();
    boss->shooting = true;
    // The count climbs towards the size of the volley, so starting this far below keeps the volley
    // from ending by itself while the test needs it.
    boss->missileCount = -1000;
    world.steps(250);
    EXPECT_EQ(boss->state, State::Chase);
    boss->shooting = false;
    ASSERT_TRUE(comesTo(State::Jump));
    const Vec3 start = boss->object().position();
    ASSERT_TRUE(comesTo(State::Land));
    const Vec3 way = player->object().position() - start;
    // The leap covers 85 percent of the way to the player: from 40 units off it would land after
    // 34, give or take half a unit.
    EXPECT_NEAR(distance(start, boss->object().position()), glm::length(way) * 0.85f, 0.5f);
}

TEST_F(TheRedeemer, ComesApartForTheLaserThatEndsSoonAfterItHasHit) {
    const Colour ambience = surroundings().ambient;
    // Both parts are looked up while still joined, since the spine can't be found by its path once
    // it has come loose.
    const Ref<SceneObject> spine = &body(), hips = spine->parent();
    begin();
    boss->shooting = true;
    boss->missileCount = -1000;
    // Losing 40 percent makes the laser due, but the volley marked as running holds it back until
    // the flag is cleared.
    hurt(0.4f);
    world.steps(50);
    EXPECT_EQ(boss->state, State::Chase) << "its missiles come first";
    boss->shooting = false;
    ASSERT_TRUE(comesTo(State::Laser));
    EXPECT_LT(distance(boss->object().position(), arena->child("Anchor")->position()), 0.1f);
    EXPECT_EQ(spine->parent(), nullptr);
    stand({0, 0, -4});
    const int before = player->GetHealth();
    int steps = 0;
    for (; boss->state == State::Laser && steps < 1000; ++steps) world.steps(1);
    EXPECT_LT(player->GetHealth(), before);
    EXPECT_LT(steps, 350) << "else it holds it for eight seconds";
    world.steps(60);
    EXPECT_EQ(spine->parent(), hips.get());
    EXPECT_EQ(surroundings().ambient, ambience);
    EXPECT_TRUE(comesTo(State::Chase));
}

TEST_F(TheRedeemer, FiresAsManyMissilesAsItsHealthAsksForAtOnePace) {
    struct Case {
        float lostHealth;
        int missiles, framesASecond;
    };
    player->SetGodMode(true);
    begin();
    // The same boss goes through both cases, so the losses add up: 40 percent asks for 12 missiles
    // and 80 percent for 24. The frame rates differ to show that the pace follows time and not
    // frames.
    for (const Case& one : {Case{0.4f, 12, 20}, Case{0.4f, 24, 144}}) {
        hurt(one.lostHealth);
        // A long cooldown keeps the laser, which this loss of health would also bring on, from
        // taking the place of the volley.
        boss->laserCooldown = 1000;
        boss->canFireMissilesTimer = 0;
        for (int i = 0; i < 500 && !boss->shooting; ++i) world.steps(1);
        int frames = 0;
        for (; frames < 1000 && boss->shooting; ++frames) world.frames(1, 1.0 / one.framesASecond);
        EXPECT_EQ(boss->missileCount, one.missiles);
        // Twelve missiles have eleven gaps between them, hence the one less. Frames divided by the
        // frame rate give the seconds that the volley took.
        EXPECT_NEAR(float(frames) / float(one.framesASecond),
                    float(one.missiles - 1) * boss->timeBetweenMissiles, 0.1f);
    }
}

TEST_F(TheRedeemer, AMissileThrownAgainSoonAfterItsLandingFliesToItsEnd) {
    const Ref<SceneObject> missile = arena->child("Missiles/Missile");
    missile->setOn(true);
    // The second throw comes 25 steps after the first landing, while the missile is still
    // finishing that one. What is left of the first flight must not cut the second short, and only
    // after the last wait is the missile off.
    for (const float aside : {0, 10}) {
        const Vec3 target = home + axis::right * aside;
        missile->get<RedeemerMissile>()->ThrowAt(target);
        world.steps(95);
        EXPECT_LT(distance(missile->position(), target + axis::up), 0.1f);
        world.steps(25);
    }
    world.steps(100);
    EXPECT_FALSE(missile->isOn());
}

TEST_F(TheRedeemer, FlashesWhenItIsHitAndFallsWhereItStands) {
    const auto& head = *body().child("Head")->get<MeshRenderer>();
    // A copy is needed here, because the flash replaces the material in the renderer's own list.
    const Material metal = head.materials[0];
    begin();
    world.steps(20);
    hurt(0.1f);
    world.steps(1);
    EXPECT_NE(head.materials[0], metal);
    world.steps(30);
    EXPECT_EQ(head.materials[0], metal);

    const Vec3 place = body().position();
    const int souls = Inventory::instance->GetSoulCount();
    hurt(1);
    EXPECT_LT(distance(body().position(), place), 0.1f);
    EXPECT_EQ(Inventory::instance->GetSoulCount(), souls + 100);
}

TEST_F(TheRedeemer, KilledWhileItIsApartItLeavesAWholeCorpseThatDissolves) {
    const Colour ambience = surroundings().ambient;
    player->SetGodMode(true);
    const Ref<SceneObject> spine = &body();
    begin();
    hurt(0.4f);
    ASSERT_TRUE(comesTo(State::Laser));
    // The blow falls well into the laser, while the spine is apart. Dying then has to put it back
    // below the boss and restore the ambient light without a further step.
    world.steps(100);
    const Ref<SceneObject> missile = arena->child("Missiles/Missile");
    missile->setOn(true);
    hurt(1);
    EXPECT_EQ(boss->state, State::Dead);
    EXPECT_FALSE(missile->isOn()) << "it would still strike the winner";
    EXPECT_TRUE(spine->isBelow(boss->object()));
    EXPECT_EQ(surroundings().ambient, ambience);
    EXPECT_TRUE(isUnlocked("example_redeemer"));
    world.steps(110);
    EXPECT_FALSE(boss);
    EXPECT_FALSE(spine);
    // There are two keys: the boss's own is unlocked by the deadly blow, this one only in the 400
    // steps after the body has gone.
    EXPECT_FALSE(isUnlocked("redeemer_complete"));
    world.steps(400);
    EXPECT_TRUE(isUnlocked("redeemer_complete"));
}
