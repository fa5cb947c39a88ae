/*
 * Strikes targets, or sets visitors on a plate, and checks the key that answers. For struck
 * targets, add puts the component on an object that already has a BaseKey, and the result of
 * strike tells whether the blow was accepted. Some effects show at once, while resets, rings and
 * plates need steps, which count as 0.02 s each. The rules differ by kind: which damage counts,
 * whether a second blow does, and when the key closes again.
 */
#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/world/objects/targets/blob_switch.h"
#include "game/world/objects/targets/hit_signal.h"
#include "game/world/objects/targets/pressure_plate.h"
#include "game/world/objects/targets/target_keys.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

using Damage = Damageable::DamageType;

class Targets : public testing::Test {
protected:
    Targets() { GameSave::currentSave = std::make_shared<GameSave>("slot1"); }

    template <class Kind>
    Kind& add() {
        SceneObject& target = createObject("Target");
        // The key goes on first, so the target finds one on its own object when it is added.
        target.add<BaseKey>();
        return target.add<Kind>();
    }
    static bool strike(Damageable& target, Damage type = Damage::Standard) {
        return target.ReceiveDamage({.type = type});
    }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(Targets, StayOnTurnOffOrPulse) {
    auto& once = add<HitKey>();
    auto& toggle = add<HitKeyToggle>();
    auto& pulse = add<HitKeyInstant>();
    world.steps(1);
    // The casts give the list a single element type. Both kinds refuse a laser and accept a
    // standard blow, while the toggle below accepts a laser too.
    for (HitKey* one : {static_cast<HitKey*>(&once), static_cast<HitKey*>(&pulse)}) {
        EXPECT_FALSE(strike(*one, Damage::Laser));
        EXPECT_TRUE(strike(*one));
        EXPECT_TRUE(one->IsUnlocked());
    }
    // Already on, so there is nothing left to accept; the toggle takes a second blow and turns off
    // with it.
    EXPECT_FALSE(strike(once));
    EXPECT_TRUE(strike(toggle, Damage::Laser));
    EXPECT_TRUE(toggle.IsUnlocked());
    // Time enough for the pulse to close by itself, while the plain key stays open.
    world.steps(10);
    EXPECT_TRUE(once.IsUnlocked());
    EXPECT_TRUE(pulse.IsLocked());
    EXPECT_TRUE(strike(toggle));
    EXPECT_TRUE(toggle.IsLocked());
}

TEST_F(Targets, OfAPairTheOneStruckLastIsOn) {
    auto &left = add<TargetFlip>(), &right = add<TargetFlip>();
    left.otherKey = &right;
    right.otherKey = &left;
    world.steps(1);
    strike(left);
    // Lets the first blow take full effect, so that the second has to take the light away from a
    // target that is really on.
    world.steps(5);
    strike(right);
    world.steps(5);
    EXPECT_TRUE(left.IsLocked());
    EXPECT_TRUE(right.IsUnlocked());
    // This partner has no BaseKey on its object, and the blow must still be accepted.
    left.otherKey = &world.make<TargetFlip>("Keyless");
    EXPECT_TRUE(strike(left));
}

TEST_F(Targets, ShowHowMuchOfTheirTimeIsOver) {
    auto& target = add<TargetKey>();
    target.resetTime = 2;
    for (int i = 0; i < 4; ++i) target.rings.push_back(&world.make<MeshRenderer>("Ring"));
    const auto lit = [&] {
        return std::count_if(target.rings.begin(), target.rings.end(),
                             [](const Ref<MeshRenderer>& ring) { return ring->isEnabled(); });
    };
    world.steps(1);
    EXPECT_EQ(lit(), 4);
    strike(target);
    world.steps(2);
    EXPECT_EQ(lit(), 0);
    // Now 57 steps or 1.14 s of the 2 s are over. Four rings return at one per half second, so
    // 1.14 / 0.5 gives 2 full ones. After 50 more it is 2.14 s: the rings are complete and the key
    // is closed.
    world.steps(55);
    EXPECT_EQ(lit(), 2);
    EXPECT_TRUE(target.IsUnlocked());
    world.steps(50);
    EXPECT_EQ(lit(), 4);
    EXPECT_TRUE(target.IsLocked());
}

TEST_F(Targets, BlobsCountOnlyWhatThePlayerCouldSee) {
    world.add<Physics>();
    makePlayer().object().setPosition({0, -1, -5});
    auto& blob = add<BlobSwitch>();
    blob.object().add<SphereCollider>();
    SceneObject& wall = createObject("Wall");
    // Stands between the blow's origin at z = -5 and the blob at 0, so the first blow must not
    // count.
    wall.setPosition({0, 0, -2});
    wall.add<BoxCollider>();
    world.steps(1);
    const auto isOnAfterBlow = [&] {
        blob.ReceiveDamage({.from = {0, 0, -5}, .at = Vec3(0)});
        return blob.key->IsUnlocked();
    };
    EXPECT_FALSE(isOnAfterBlow());
    // Removed at once, because the second blow follows without a step between.
    wall.destroyNow();
    EXPECT_TRUE(isOnAfterBlow());
}

TEST_F(Targets, SignalsTellOfEveryHitAndNeverDie) {
    auto& sensor = add<HitSignal>();
    sensor.target = &sensor.object();
    // The message goes to the sensor's own object, where the BaseKey answers it.
    sensor.message = "Unlock";
    const auto* key = sensor.object().get<BaseKey>();
    world.steps(1);
    for (const Damage type : {Damage::Standard, Damage::Laser, Damage::Fire}) {
        // Closed again before each blow, so every kind of damage must send a message of its own;
        // an open key left from the last round would prove nothing.
        sensor.object().get<BaseKey>()->Lock();
        strike(sensor, type);
        EXPECT_TRUE(key->IsUnlocked());
        EXPECT_TRUE(sensor.IsAlive());
    }
}

TEST_F(Targets, APlateIsDownWhileSomethingStandsOnIt) {
    world.add<Physics>();
    SceneObject& room = createObject("Room");
    // A child of the room, so switching the room off and on takes the plate with it.
    SceneObject& slab = createObject("Plate", &room);
    slab.add<BoxCollider>([](BoxCollider& box) { box.isTrigger = true; });
    const auto& plate = slab.add<PressurePlate>([](auto& made) { made.resetTime = 0.5f; });
    const auto stand = [](float x) -> SceneObject& {
        SceneObject& one = createObject("Visitor");
        one.setPosition({x, 0, 0});
        one.add<SphereCollider>();
        // Kinematic, so that a visitor stays exactly where he was put.
        one.add<Body>([](Body& body) { body.isKinematic = true; });
        return one;
    };
    world.steps(2);
    EXPECT_TRUE(plate.IsLocked());
    SceneObject &first = stand(0.4f), &second = stand(-0.4f);
    world.steps(2);
    EXPECT_TRUE(plate.IsUnlocked());
    first.destroy();
    // That is 1.2 s, longer than the reset time of 0.5 s, so only the second visitor can be
    // holding the plate down.
    world.steps(60);
    EXPECT_TRUE(plate.IsUnlocked());
    room.setOn(false);
    world.steps(2);
    room.setOn(true);
    world.steps(20);
    EXPECT_TRUE(plate.IsUnlocked()) << "he still stands there";
    // He does not move; only his layer changes, and that alone must end his weight on the plate.
    second.setLayer("Corpses");  // he dies on it
    world.steps(3);
    EXPECT_TRUE(plate.IsLocked());
}

TEST_F(Targets, APlateThatWasSavedWhilePressedComesUpAgain) {
    world.add<Physics>();
    SceneObject& slab = createObject("Plate");
    slab.add<BoxCollider>([](BoxCollider& box) { box.isTrigger = true; });
    // Saved as pressed before the plate exists, so it starts down with nobody on it and has to
    // notice that by itself.
    GameSave::GetSaveData()->SetKeyState("plate", true);
    const auto& plate = slab.add<PressurePlate>([](auto& made) { made.uniqueId = "plate"; });
    world.steps(4);
    EXPECT_TRUE(plate.IsLocked());
}
