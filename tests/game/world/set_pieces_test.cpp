/*
 * Places set pieces around a hero who stands at home, then strikes them or turns their keys and
 * compares positions, health, models and keys. Most objects come from templates through place, and
 * blows go through strike, which varies only the kind of damage. The waits between are part of
 * each test: some objects must first appear, fall, roll or finish an intro. Keys are assigned
 * after spawning but before the next step, so that a component starts with them.
 */
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/light.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/rooms/fire_lamp.h"
#include "game/world/objects/doors/crow_soul_charge.h"
#include "game/world/objects/doors/iron_gate.h"
#include "game/world/objects/doors/moon_door.h"
#include "game/world/objects/elevators/elevator.h"
#include "game/world/objects/set_pieces/chandelier_drop.h"
#include "game/world/objects/set_pieces/possessed_object.h"
#include "game/world/objects/set_pieces/smash_cube.h"
#include "game/world/objects/set_pieces/smash_shell.h"
#include "game/world/objects/traps/eye_laser.h"
#include "game/world/objects/traps/trap_laser.h"
#include "game/world/objects/truth/truth_door.h"
#include "game/world/plan/set_up.h"
#include "game/world/signals/base_lock.h"
#include "tests/game/actors/player_level.h"

namespace {

using Damage = Damageable::DamageType;

class SetPieces : public PlayerLevel {
protected:
    SetPieces() {
        // The hero gets 20 steps at his new place before a test adds anything, and offsets passed
        // to place count from there.
        player->SetPosition(home);
        world.steps(20);
    }
    static SceneObject& place(const char* name, Vec3 fromHome) {
        // The spawned object is dereferenced at once, so the name has to be one that can be found.
        return *spawn(templates::find(name), home + fromHome);
    }
    // The blow comes from home and lands at the struck object's own position, so things placed
    // ahead of the hero are hit away from him. The result is dropped; a test that needs it calls
    // ReceiveDamage itself.
    static void strike(Damageable& struck, Damage type) {
        struck.ReceiveDamage({.damage = 5,
                              .poise = 5,
                              .from = home,
                              .at = struck.object().position(),
                              .type = type});
    }
};

}  // namespace

TEST_F(SetPieces, CrackedBlocksGiveWayToExplosionsAlone) {
    // Held as a Ref because the block is destroyed during the test and the last line asks whether
    // it is gone.
    const Ref<SmashCube> block = place("fortress/cracked_block", {0, 0, 5}).get<SmashCube>();
    world.steps(2);
    strike(*block, Damage::Standard);
    strike(*block, Damage::Fire);
    // Shows that the block still stands after both other blows: the ray starts 1 above home and
    // meets it about 5 ahead.
    EXPECT_TRUE(physics::ray(home + axis::up, axis::forward, 10));
    strike(*block, Damage::Explosion);
    EXPECT_TRUE(block->key->IsUnlocked());
    // No step has run since the explosion, so the way must be free at once although the object
    // itself lives on for a while. Only the World layer is asked, so things on other layers do not
    // stop the ray.
    EXPECT_FALSE(physics::ray(home + axis::up, axis::forward, 10, LayerMask::of({"World"})));
    world.steps(60);
    EXPECT_FALSE(block) << "its pieces are gone, too";
}

TEST_F(SetPieces, AnIronBallThatLiesBesideTheIceGoesBackToItsPlace) {
    SceneObject& ball = place("fortress/shell", {0, 0, 6});
    world.steps(150);  // it has appeared
    strike(*ball.get<Damageable>(), Damage::Standard);
    world.steps(100);
    // Taken 100 steps after the blow, when the ball has come to rest. It must still lie there
    // after 100 more, and be back at its place 150 steps later.
    const Vec3 rest = ball.position();
    EXPECT_GT(distance(rest, home + Vec3(0, 0, 6)), 1) << "a blow moves it";
    world.steps(100);
    EXPECT_LT(distance(ball.position(), rest), 0.5f) << "one can still strike it again";
    world.steps(150);
    EXPECT_LT(distance(ball.position(), home + Vec3(0, 0, 6)), 0.5f);
}

TEST_F(SetPieces, AnIronBallRollsOverGroundThatHardlyLeans) {
    SceneObject& ball = place("fortress/shell", {0, 0, 6});
    const SceneObject& ground = block("Ground", home - axis::up, {9, 1, 9});
    world.steps(150);  // it has appeared
    strike(*ball.get<Damageable>(), Damage::Standard);
    const auto way = [&] { return ball.get<CharacterMovementControl>()->GetVelocity(); };
    // Read right after the blow without a step between, so the blow has to set the velocity
    // directly. If it were zero, the last comparison would fail.
    const Vec3 before = way();
    // The normal leans very slightly against the motion: at a speed of 10 it would be 0.01 to 1,
    // about half a degree from upright.
    const ContactPoint contact{ball.position(), unit(axis::up - before * 0.001f)};
    // The collision is handed over directly instead of waiting for physics to report one, which
    // gives the test exactly this normal.
    ball.get<SmashShell>()->onCollisionEnter({.own = *ball.get<Collider>(),
                                              .other = *ground.get<Collider>(),
                                              .otherBody = nullptr,
                                              .contacts = {&contact, 1},
                                              .relativeVelocity = before});
    // The product is positive only if the ball still moves in its former general direction; a
    // bounce would make it negative and a stop zero.
    EXPECT_GT(dot(before, way()), 0);
}

TEST_F(SetPieces, AnIronBallThatStaysOnTheIceGoesBackLater) {
    // Enters stone as ice in this level, before the ground and the ball are made.
    world.make<EnvironmentMeshControl>("Level", [](EnvironmentMeshControl& level) {
        level.materials = {{Material::find("stone"), "Ice", "Ice"}};
    });
    block("stone", home + Vec3(6, -0.4f, -10), {10, 1, 40});
    SceneObject& ball = place("fortress/shell", {6, 0.2f, 6});
    world.steps(150);
    strike(*ball.get<Damageable>(), Damage::Standard);
    // In the test on plain ground the ball was back 350 steps after the blow. Here it must still
    // be away after 800, and home again within 1000 more.
    world.steps(800);
    const Vec3 rest = ball.position();
    EXPECT_GT(distance(rest, home + Vec3(6, 0, 6)), 1) << "there is time for the next blow";
    world.steps(1000);
    EXPECT_LT(distance(ball.position(), home + Vec3(6, 0, 6)), 0.5f);
}

TEST_F(SetPieces, PossessedThingsFlyAtTheHeroOnceForEachSignal) {
    SceneObject& anvil = place("fortress/anvil", {0, 0, 6});
    BaseKey& key = world.make<BaseKey>("Key");
    anvil.get<BaseLock>()->key = {&key};
    world.steps(60);
    EXPECT_NEAR(anvil.position().z, home.z + 6, 0.1f);
    key.Unlock();
    world.steps(100);
    EXPECT_LT(anvil.position().z, home.z + 4);
    // One hit so far. The key stays open during the next 150 steps, and health must not fall
    // again, since only a new signal may start another flight.
    EXPECT_EQ(player->GetHealth(), 2);
    world.steps(150);
    EXPECT_EQ(player->GetHealth(), 2);
}

TEST_F(SetPieces, AChandelierFallsAtTheFirstBlow) {
    auto* lamp = place("fortress/chandelier", {0, 5, 5}).get<ChandelierDrop>();
    world.steps(2);
    const float hung = lamp->standardModel->position().y;
    strike(*lamp, Damage::Arrow);
    // The first blow has already loosed the lamp, so a second is refused even before a step has
    // run.
    EXPECT_FALSE(
        lamp->ReceiveDamage({.damage = 5, .poise = 5, .from = home, .type = Damage::Arrow}));
    world.steps(20);
    EXPECT_LT(lamp->standardModel->position().y, hung);
    world.steps(30);
    // At the end of the fall the models change places: the hanging one goes off and the dropped
    // one comes on.
    EXPECT_FALSE(lamp->standardModel->isOn());
    EXPECT_TRUE(lamp->droppedModel->isOn());
}

TEST_F(SetPieces, WhatMayBeMissingKeepsNothingOff) {
    SceneObject &here = createObject("Here"), &below = createObject("Below");
    auto& elevator = world.make<Elevator>("Elevator", [&](Elevator& made) {
        made.bottom = &below;
        made.callDownKey = &world.make<BaseKey>("Call");
    });
    auto& lamp = world.make<ChandelierDrop>("Lamp", [&](ChandelierDrop& made) {
        // One object serves as both models and both end points, so whatever is done to one of them
        // shows in the others.
        made.standardModel = made.droppedModel = made.endPos = made.lightEndPos = &here;
        made.lightSource = &here.add<Light>();
    });
    auto& possessed = world.make<PossessedObject>("Chair", [&](PossessedObject& made) {
        made.object().add<Body>();
        made.shakeRoot = &here;
    });
    auto& furnace = world.make<FireFurnace>("Furnace");
    // Kept as a Ref and left out of the list below, because a gate without a lock is expected to
    // vanish.
    const Ref<Component> gate = &world.make<IronGate>("Gate");
    const Component* things[] = {&elevator,
                                 &lamp,
                                 &possessed,
                                 &furnace,
                                 &world.make<TruthDoor>("Door"),
                                 &world.make<MoonDoor>("Moon")};
    world.steps(2);
    // Each of these calls sets a thing going, so that gaps are met while it works and not only at
    // its start.
    elevator.callDownKey->Unlock();
    strike(lamp, Damage::Standard);
    possessed.BecomePossessed();
    furnace.TurnOn(false);
    world.steps(60);
    for (const Component* one : things) EXPECT_TRUE(one->isEnabled()) << one->type().name;
    EXPECT_FALSE(gate) << "nothing locks it";
    EXPECT_GT(elevator.elevatorTween, 0);
    // Both models are the same object here, so it ends up on only if the standard model is
    // switched off before the dropped one is switched on.
    EXPECT_TRUE(lamp.droppedModel->isOn());
}

TEST_F(SetPieces, AnEyeWakesLooksAndDies) {
    SceneObject& object = place("fortress/eye", {0, 0, 6});
    auto* eye = object.get<EyeLaser>();
    auto* laser = object.getInChildren<TrapLaser>();
    BaseKey &start = world.make<BaseKey>("Start"), &end = world.make<BaseKey>("End");
    eye->startKey = &start;
    eye->endKey = &end;
    world.steps(60);
    EXPECT_FALSE(laser->laserOnline);
    start.Unlock();
    world.steps(60);
    EXPECT_TRUE(laser->laserOnline);
    player->SetPosition(home + Vec3(6, 0, 6));
    world.steps(300);
    // The hero now stands 6 to the side at the eye's own depth, so the eye must look along x. A
    // value above 0.9 allows about 26 degrees of error.
    EXPECT_GT(eye->eyeBone->forward().x, 0.9f);
    start.Lock();
    world.steps(5);
    EXPECT_FALSE(laser->laserOnline);
    start.Unlock();  // before its lids are shut
    world.steps(60);
    EXPECT_TRUE(laser->laserOnline);
    end.Unlock();
    world.steps(120);
    // The start key is still open, so it is the end key that puts the laser out, and it wins over
    // the start key.
    EXPECT_FALSE(laser->laserOnline);
    EXPECT_LT(eye->eyeBone->position().y, 1) << "it has fallen apart";
}

TEST_F(SetPieces, AGhostCrowDashesToTheEndAlsoWhenThePlayerHasRunAlong) {
    BaseKey& isNear = world.make<BaseKey>("Near");
    SceneObject& object = place("doors/ghost_crow", {0, 0, 6});
    auto* crow = object.get<CrowSoulCharge>();
    crow->key = {&isNear};
    world.steps(2);
    isNear.Unlock();
    // Waits for the intro to end, but for no more than 200 steps, so that a stuck intro cannot
    // hang the test.
    for (int i = 0; i < 200 && crow->introTween < 1; ++i) world.steps(1);
    // Closing the key after the intro must not call the dash back; the crow's own key, a different
    // one, has to open at its end.
    isNear.Lock();
    world.steps(60);
    EXPECT_TRUE(object.get<BaseKey>()->IsUnlocked());
}

TEST_F(SetPieces, AChainHangsAndCanBeHungAnew) {
    SceneObject& hook = createObject("Hook");
    hook.setPosition(home + axis::up * 6.0f);
    Body& fixed = hook.add<Body>([](Body& made) { made.isKinematic = true; });
    SceneObject& chain = createObject("Chain");
    SceneObject& link = createObject("Link", &chain);
    SceneObject& weight = createObject("Weight", &link);
    // Lays the chain out almost level. Turned by 80 degrees, two links of length 1 reach only 2 ×
    // cos 80°, about 0.35, below the hook, while hanging straight they reach 2. The limit of 1.5
    // below therefore shows that the chain really fell.
    const auto lay = [&] {
        chain.setPose(hook.position(), fromEuler({0, 0, 80}));
        for (SceneObject* below : {&link, &weight}) {
            below->setLocalPosition(-axis::up);
            below->setLocalRotation(Quat(1, 0, 0, 0));
        }
    };
    lay();
    auto& tentacle = chain.add<Tentacle>([&](Tentacle& made) { made.rootBody = &fixed; });
    for (const char* time : {"first", "second"}) {
        world.steps(200);
        EXPECT_LT(weight.position().y, hook.position().y - 1.5f) << time;
        // The links may swing but not stretch: their distance stays at the 1 they were laid out
        // with.
        EXPECT_NEAR(distance(weight.position(), link.position()), 1, 0.1f) << time;
        lay();
        // Rebuilds the chain from the pose just laid, and the second round then makes the same
        // checks on it.
        tentacle.Generate();
    }
}
