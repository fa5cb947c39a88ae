/*
 * Checks the things that deal damage or push: explosions, slams, swings, enemy weapons and pulses.
 * The fixture places posts that count the hits they get, and each test sets a hitter among them,
 * runs a number of steps and compares the counts. A post tagged "Player" stands for the player,
 * since several hitters treat him differently from the rest. As a step is 0.02 seconds, an effect
 * that strikes on each step gives a count that also tells how long it lasted.
 */
#include <gtest/gtest.h>

#include "engine/render/light.h"
#include "game/actors/hitters/explosion.h"
#include "game/actors/hitters/pulse_pusher.h"
#include "game/actors/hitters/slam_impact.h"
#include "game/actors/hitters/weapon_hitboxes.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/input_camera/camera/post_process_cam.h"
#include "game/rooms/game_room.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

using DamageType = Damageable::DamageType;

namespace {

/// Counts the hits it takes.
class Post : public Damageable {
public:
    int hits = 0;
    bool wasPlayersBomb = false;
    // Doesn't call the base class, so a post loses no health here and can be hit again and again.
    // The bomb mark is copied during the hit because it is gone again afterwards, as the explosion
    // test checks.
    bool ReceiveDamage(const Hit&) override {
        wasPlayersBomb = playerBombPrep;
        return ++hits;
    }
};
COMPONENT(Post, Damageable)

class Hitters : public testing::Test {
protected:
    Post& post(Vec3 place, const char* tag = "") {
        SceneObject& object = world.ball("Post", place);
        object.add<BoxCollider>();  // a second collider doesn't count twice
        object.tag = tag;
        return object.add<Post>();
    }
    PhysicsWorld world;
};

}  // namespace

TEST_F(Hitters, AnExplosionSparesWhomItShouldAndHurtsSomeFartherAway) {
    // With radii of 3 and 7, the near post at 2 units is inside both, while the two at 6 units are
    // inside the larger one alone. Of these, just the one with useLargeExplosionRadius may be
    // hurt.
    Post &near = post({2, 0, 0}), &far = post({6, 0, 0}), &large = post({0, 0, 6});
    Post& player = post({-2, 0, 0}, "Player");
    large.useLargeExplosionRadius = true;
    const auto explode = [&](bool hurtsPlayer) {
        // Held by a Ref, which turns false when the explosion is destroyed; a plain reference
        // would dangle in the last check.
        const Ref<Explosion> blast = &world.make<Explosion>("Blast", [&](Explosion& one) {
            one.damageRadius = 3;
            one.enemyOnlyDamageRadius = 7;
            one.layerMask = one.enemyLayerMask = LayerMask::all();
            one.canDamagePlayer = hurtsPlayer;
            one.playerBomb = true;
        });
        // The blast lasts about a second: it is still there after 49 steps and gone after 52.
        world.steps(49);
        EXPECT_TRUE(blast);
        world.steps(3);
        EXPECT_FALSE(blast);
    };
    explode(false);
    EXPECT_EQ(near.hits, 1);
    EXPECT_TRUE(near.wasPlayersBomb);
    EXPECT_FALSE(near.playerBombPrep);
    EXPECT_EQ(far.hits, 0);
    EXPECT_EQ(large.hits, 1);
    EXPECT_EQ(player.hits, 0);
    explode(true);
    EXPECT_EQ(player.hits, 1);
}

TEST_F(Hitters, TheRoomIsBrightAgainAfterAFlash) {
    world.make<PostProcessCam_Explode>();
    GameRoom& room = world.make<GameRoom>("Room");
    Light& lamp = createObject("Lamp", &room.object()).add<Light>();
    Light& dead = createObject("Dead lamp", &room.object()).add<Light>();
    // Switched off before the room is activated. It must stay dark when the flash ends, so the
    // lights may not simply all be turned on again.
    dead.setEnabled(false);
    room.ActivateRoom();
    // One pooled blast serves both rounds, so explode() switches it on before each.
    Explosion& blast =
        world.make<Explosion>("Blast", [](Explosion& one) { one.postProcess = one.pooled = true; });
    const auto explode = [&] {
        blast.object().setOn(true);
        blast.ForceExplode();
        EXPECT_FALSE(lamp.isEnabled());
    };
    for (const bool endsEarly : {false, true}) {
        explode();
        world.steps(5);
        EXPECT_FALSE(lamp.isEnabled());
        // Ends the flash early by switching the blast off; the lamp must be back at once, without
        // a step in between. Left alone, the flash is over after 5 + 7 = 12 steps.
        if (endsEarly)
            blast.object().setOn(false);
        else
            world.steps(7);
        EXPECT_TRUE(lamp.isEnabled());
        EXPECT_FALSE(dead.isEnabled());
    }
}

TEST_F(Hitters, ASlamHurtsThePlayerAloneOrEverybody) {
    for (const bool playerOnly : {true, false}) {
        Post &player = post({1, 0, 0}, "Player"), &other = post({-1, 0, 0});
        PlayerGlobal& global = makePlayer(player.object());
        SceneObject& ring = createObject("Ring");
        // A radius of 2 takes in both posts, which stand one unit to either side.
        ring.add<SphereCollider>([](SphereCollider& sphere) {
            sphere.isTrigger = true;
            sphere.radius = 2;
        });
        SlamImpact& slam =
            ring.add<SlamImpact>([&](SlamImpact& one) { one.playerOnly = playerOnly; });
        slam.AoeDamageCast(2, 3);
        // The cast itself strikes the other post at once and leaves out the player, whose hits
        // come in the steps that follow.
        EXPECT_EQ(player.hits, 0);
        EXPECT_EQ(other.hits, 1);
        world.steps(20);
        EXPECT_EQ(player.hits, 5) << "for a tenth of a second";
        // Five steps of 0.02 seconds give five hits. If everybody is hurt, the other post gets
        // them on top of the one from the cast, 1 + 5 = 6.
        EXPECT_EQ(other.hits, playerOnly ? 1 : 6);
        // Both rounds share one world, so the first round's objects have to go, and a step has to
        // pass, before new posts take the same places.
        global.object().destroy();
        other.object().destroy();
        ring.destroy();
        world.steps(1);
    }
}

TEST_F(Hitters, ASwingHitsWhoStandsInItsArc) {
    Post &ahead = post({0, 0, 2}), &behind = post({0, 0, -2});
    SphereHitbox& swing = world.make<SphereHitbox>("Swing", [](SphereHitbox& box) {
        box.radius = 3;
        box.arc = 90;
    });
    // 0.04 seconds are two steps, hence two hits. The post behind is within the radius too, and
    // only the arc spares it.
    swing.Check(0.04f);
    world.steps(10);
    EXPECT_EQ(ahead.hits, 2);
    EXPECT_EQ(behind.hits, 0);
}

TEST_F(Hitters, EnemyWeaponsHurtOnlyThePlayer) {
    // The two stand almost in the same place, so it is not the distance that spares the other one.
    Post &player = post({0, 0, 0.5f}, "Player"), &other = post({0, 0, 0.6f});
    WeaponBox& box = world.make<WeaponBox>("Box", [](WeaponBox& one) {
        one.size = Vec3(1);
        one.layers = LayerMask::all();
    });
    EXPECT_TRUE(box.CheckHit());
    box.TryDamagePlayer({});
    EXPECT_EQ(player.hits, 1);
    EXPECT_EQ(world.make<WeaponHitbox>().CheckHitPlayer(), 1);
    EXPECT_EQ(player.hits, 2);

    MovingHitbox& limb =
        world.make<MovingHitbox>("Hand", [](MovingHitbox& one) { one.fixedCheck = true; });
    world.steps(10);
    EXPECT_EQ(player.hits, 2) << "no attack yet";
    limb.canDamage = true;
    // The first hit comes soon after the attack begins and the next about 100 steps later: 99
    // steps hold one, 109 hold two.
    world.steps(99);
    EXPECT_EQ(player.hits, 3);
    world.steps(10);
    EXPECT_EQ(player.hits, 4) << "once in two seconds";
    EXPECT_EQ(other.hits, 0);
}

TEST_F(Hitters, APulsePushesThePlayerAwayButNotThroughWalls) {
    SceneObject& player = post({1, 0, 0}, "Player").object();
    player.add<CharacterMovementControl>();
    PulsePusher& pusher = world.make<PulsePusher>("Pusher", [](PulsePusher& one) {
        one.maxRadius = 3;
        one.falloff = Curve::constant(1);
    });
    // All sixty are within the pulse's reach; the player must still be found among so many
    // colliders.
    for (int i = 0; i < 60; ++i) world.box("Stone", {0, -1, 0}, {1, 1, 1});  // nearer than he
    world.steps(5);
    EXPECT_EQ(player.position().x, 1);
    pusher.SetPulse(true);
    world.steps(5);
    const float pushed = player.position().x;
    EXPECT_GT(pushed, 1.3f);
    // The wall stands just beyond him on the World layer. He must not move at all, not even by
    // part of a push.
    world.box("Wall", {pushed + 0.15f, 0, 0}, {0.1f, 2, 2}).setLayer("World");
    world.steps(5);
    EXPECT_EQ(player.position().x, pushed);
    // At the very centre the way from the pusher to him has no length, and normalising it would
    // give no usable direction. His position must stay exactly as it was.
    player.setPosition(Vec3(0));
    world.steps(5);
    EXPECT_EQ(player.position(), Vec3(0)) << "nowhere to push him from the very centre";
}
