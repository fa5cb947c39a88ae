/*
 * Fires shots at targets, bumpers, lamps and along the ground in a small physics world. A test
 * gets its shot from the fixture, which makes it weightless and gives it a speed of 20, and then
 * sends it off with Shoot. At that speed a shot covers 0.4 in one step, so step counts can be read
 * as distances: 5 steps are 2 units. A Ref is held where a shot may destroy itself, so that the
 * test can still ask whether it exists.
 */
#include <gtest/gtest.h>

#include "game/actors/bullet.h"
#include "game/actors/bumper.h"
#include "game/core/globals.h"
#include "game/core/scripts/switching.h"
#include "game/rooms/fire_lamp.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

namespace {

/// Says what it thinks of a hit.
class Straw : public Damageable {
public:
    // This is also the answer the shot gets: a refused hit isn't counted here, and the shot is
    // expected to fly on to the next target.
    bool accepts = true;
    int hits = 0;
    bool ReceiveDamage(const Hit&) override {
        hits += accepts;
        return accepts;
    }
};
COMPONENT(Straw, Damageable)

/// Bounces off whatever it touches, as shots with their own contacts may.
class Ricochet : public Bullet {
    // Does nothing, so that touching the wall doesn't end the shot before the bumper can turn it
    // round.
    void destroySelf(const Collision&) override {}
};
COMPONENT(Ricochet, Bullet)

class Shots : public testing::Test {
protected:
    Shots() {
        // Only "World" counts as solid here. The boxes made by ground are put on that layer, while
        // targets and bumpers are not.
        world.make<Globals>("Globals",
                            [](Globals& all) { all.solidLayers = LayerMask::of({"World"}); });
    }
    template <class T = Bullet, class Prepare>
    T& shot(Vec3 place, Prepare prepare) {
        SceneObject& object = world.ball("Shot", place, 0.1f);
        object.setLayer("EnemyBullets");
        object.add<Body>([](Body& body) { body.useGravity = false; });
        return object.add<T>([&](T& one) {
            one.shootSpeed = 20;
            // Runs after the speed is set, so a test can override it.
            prepare(one);
        });
    }
    Bullet& shot(Vec3 place) {
        return shot(place, [](Bullet&) {});
    }
    Straw& target(Vec3 place) { return world.box("Target", place, {1, 2, 1}).add<Straw>(); }
    void ground(Vec3 place, Vec3 size) { world.box("Ground", place, size).setLayer("World"); }

    PhysicsWorld world;
};

}  // namespace

TEST_F(Shots, KeepTheirHeightAboveTheGroundAndOverPits) {
    ground({0, -0.5f, 0}, {4, 1, 10});    // to z = 5
    ground({0, -0.1f, 7.5f}, {4, 1, 5});  // a step up by 0.4
    // The first ground has its top at 0 and the step at 0.4. A shot keeps 1 above them, so it is
    // expected at 1 and then at 1.4, although it starts at 0.8.
    const SceneObject& flying = shot({0, 0.8f, 0}).object();
    flying.get<Bullet>()->Shoot(axis::forward, 1);
    world.steps(5);
    EXPECT_NEAR(flying.position().y, 1, 0.01f);
    EXPECT_NEAR(flying.position().z, 2, 0.01f);
    world.steps(15);
    EXPECT_NEAR(flying.position().y, 1.4f, 0.01f);
    // After 40 steps it has gone 16 units, well past the ground's end at z = 10, and must not
    // drop.
    world.steps(20);
    EXPECT_NEAR(flying.position().y, 1.4f, 0.01f) << "past the ground's end";
}

TEST_F(Shots, SinkToThePlayersHeight) {
    makePlayer();
    Bullet& sinking = shot({0, 4, 5}, [](Bullet& one) {
        one.fall = true;
        one.fallSpeed = 0.5f;
    });
    sinking.Shoot(axis::forward, 1);
    // It sinks from 4 towards 1: halfway down after 25 steps, and resting there after 100 instead
    // of sinking on.
    world.steps(25);
    EXPECT_NEAR(sinking.object().position().y, 2.5f, 0.1f);
    world.steps(75);
    EXPECT_NEAR(sinking.object().position().y, 1, 0.1f);
}

TEST_F(Shots, HurtTheFirstWhoAcceptsThem) {
    Straw &refuses = target({0, 0, 2}), &players = target({0, 0, 4}), &first = target({0, 0, 6}),
          &last = target({0, 0, 8});
    refuses.accepts = false;
    players.playerDamageOnly = true;
    // The enemy's shot passes the one who refuses and the one whom only the player can hurt, and
    // ends at first. The player's shot already ends at players. So both count one hit and last
    // counts none.
    for (const bool isFromPlayer : {false, true}) {
        const Ref<Bullet> one =
            &shot({0, 0, 0}, [&](Bullet& made) { made.isFromPlayer = isFromPlayer; });
        const Ref<SceneObject> object = &one->object();
        one->Shoot(axis::forward, 1);
        world.steps(30);
        // The Bullet goes at the hit, but its object stays for a while and is gone 50 steps later.
        EXPECT_FALSE(one);
        EXPECT_TRUE(object) << "until its effects are over";
        world.steps(50);
        EXPECT_FALSE(object);
    }
    EXPECT_EQ(refuses.hits, 0);
    EXPECT_EQ(players.hits, 1);
    EXPECT_EQ(first.hits, 1);
    EXPECT_EQ(last.hits, 0);
}

TEST_F(Shots, CanBeFiredAgainWhenPooled) {
    Straw& victim = target({0, 0, 2});
    SceneObject& effect = world.make<TimedDelete>("Effect").object();
    effect.setOn(false);
    Bullet& pooled = shot({0, 0, 0}, [&](Bullet& one) {
        one.pooled = true;
        one.impactPrefab = &effect;
    });
    const auto fire = [&](int steps) {
        pooled.object().setOn(true);
        pooled.object().setPosition(Vec3(0));
        pooled.Shoot(axis::forward, 1);
        world.steps(steps);
    };
    fire(20);
    EXPECT_EQ(victim.hits, 1);
    // A pooled shot is switched off after its effects instead of being destroyed, so the same
    // object can fly again.
    EXPECT_TRUE(pooled.object().isOn());
    world.steps(50);
    EXPECT_FALSE(pooled.object().isOn());
    fire(20);
    EXPECT_EQ(victim.hits, 2);
    victim.object().destroy();
    // The second hit was a moment ago and its switching off is still due. It must not catch the
    // new flight, so this waits 60 steps, longer than the 50 that were enough above.
    fire(60);  // before it was switched off
    EXPECT_TRUE(pooled.object().isOn() && pooled.IsAlive());
}

TEST_F(Shots, BounceOffBumpersIfTheyGetThereAlive) {
    world.box("Wall", {0, 0, 3}, {4, 2, 1}).add<Bumper>();
    for (const bool bounces : {false, true}) {
        const Ref<Bullet> one =
            bounces ? &shot<Ricochet>({0, 0, 0}, [](Ricochet&) {}) : &shot({0, 0, 0});
        one->Shoot(unit(Vec3(0.3f, 0, 1)), 1);
        world.steps(15);
        EXPECT_EQ(one && one->IsAlive(), bounces);
        if (!bounces) continue;
        // The shot leaves with about 5.7 along x and 19.2 along z. A mirror turns only z round, so
        // the limits sit a little below those values.
        EXPECT_LT(one->GetVelocity().z, -15);
        EXPECT_GT(one->GetVelocity().x, 5);
    }
}

TEST_F(Shots, OfThePlayerBounceOffBumpers) {
    world.box("Mirror", {0, 0, 3}, {4, 2, 1}).add<Bumper>();
    // A plain Bullet is enough here: unlike the enemy's in the test before, the player's survives
    // the touch.
    const Ref<Bullet> one = &shot({0, 0, 0}, [](Bullet& arrow) { arrow.isFromPlayer = true; });
    one->Shoot(unit(Vec3(0.3f, 0, 1)), 1);
    world.steps(15);
    ASSERT_TRUE(one && one->IsAlive());
    EXPECT_LT(one->GetVelocity().z, -15);
}

TEST_F(Shots, ComeOutOfAPipeOnOneSide) {
    auto& pipe = world.box("Pipe", {0, 0, 3}, {2, 2, 2}).add<BumperSpecific>();
    // Both ways in lead to the same way out, so it doesn't matter from which end the shot comes.
    // The exit at 1.3 lies outside the box, which reaches to 1.
    pipe.direction = pipe.direction2 = axis::right;
    pipe.spawnPoint = pipe.spawnPoint2 = axis::right * 1.3f;
    for (const Vec3& from : {Vec3(0), Vec3(0, 0, 6)}) {
        const Ref<Bullet> one = &shot(from, [](Bullet& arrow) { arrow.isFromPlayer = true; });
        one->Shoot(unit(Vec3(0, 0, 3) - from), 1);
        // These 25 steps make 10 units: about 2 to the pipe and the rest away to the right, still
        // at the pipe's z.
        world.steps(25);
        ASSERT_TRUE(one && one->IsAlive());
        EXPECT_GT(one->object().position().x, 3);
        EXPECT_NEAR(one->object().position().z, 3, 0.1f);
    }
}

TEST_F(Shots, CarryFireFromLampToLamp) {
    std::vector<FireLamp*> lamps;
    for (const float z : {2.0f, 5.0f, 8.0f}) {
        // The lamps stand 0.8 beside the line of flight, in the order in which the shot passes
        // them.
        SceneObject& lamp = world.ball("Lamp", {0.8f, 0, z});
        lamp.setLayer("NoArrows");
        lamps.push_back(&lamp.add<FireLamp>());
    }
    // Only the middle one burns. The shot takes its fire there and brings it to the third, but has
    // passed the first before.
    lamps[1]->startLit = true;
    shot({0, 0, 0}).Shoot(axis::forward, 1);
    world.steps(40);
    EXPECT_FALSE(lamps[0]->IsOn()) << "it didn't burn yet";
    EXPECT_TRUE(lamps[2]->IsOn());
}
