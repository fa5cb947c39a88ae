/*
 * Checks what volumes below the floor do to whoever gets into them: cost health, kill, drown or
 * push. Each test puts a component on a trigger box through volume(), brings it together with the
 * player or an enemy and runs the world for some steps before it looks. The step counts matter,
 * since a fall is judged at several moments: while the player is caught, when he is back at home,
 * and once he can collide again.
 */
#include "engine/physics/body.h"
#include "game/actors/damageable_character.h"
#include "game/actors/movement/moving_platform.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/world/objects/falls/damage_plane.h"
#include "game/world/objects/water/water_area.h"
#include "game/world/objects/water/water_locks.h"
#include "tests/game/actors/player_level.h"

namespace {

/// The hero, and a volume far below the floor beside it.
class Falls : public PlayerLevel {
protected:
    Falls() {
        player->SetPosition(home);
        world.steps(20);
    }
    template <class Kind>
    Kind& volume() {
        SceneObject& object = createObject("Volume");
        object.setPosition(pit);
        object.setLayer("Volumes");
        // The box reaches 10 to each side of pit and 2 up and down, so it fills the heights from
        // -12 to -8 and holds enemies that stand 4 away along z.
        object.add<BoxCollider>([](BoxCollider& box) {
            box.size = {20, 4, 20};
            box.isTrigger = true;
        });
        return object.add<Kind>();
    }
    static DamageableCharacter& enemy(Vec3 fromPit) {
        // Subtracting home turns the place into an offset from home, which is what target is
        // given.
        DamageableCharacter& one = target(pit + fromPit - home);
        // Without gravity it stays in the volume instead of dropping through it.
        one.object().add<Body>([](Body& body) { body.useGravity = false; });
        return one;
    }
    static constexpr Vec3 pit{300, -10, 50};
};

}  // namespace

TEST_F(Falls, CostOneHealthAndLeadBackToSafeGround) {
    volume<DamagePlane>();
    volume<DamagePlane>();  // only one of them catches him
    const DamageableCharacter& walker = enemy({0, 0, 4});
    player->SetPosition(pit);
    world.steps(5);
    EXPECT_FALSE(walker.IsAlive());
    EXPECT_FALSE(player->CanCollide());
    world.steps(20);
    // Both planes fill the same space, so a second charge would leave him with less than 2.
    EXPECT_EQ(player->GetHealth(), 2);
    EXPECT_LT(distance(player->object().position(), home), 0.5f);
    world.steps(100);
    EXPECT_TRUE(player->CanCollide());
    EXPECT_EQ(player->GetHealth(), 2);
}

TEST_F(Falls, EndWithTheLevel) {
    SceneObject& plane = volume<DamagePlane>().object();
    player->SetPosition(pit);
    world.steps(5);
    ASSERT_FALSE(player->CanCollide());
    // The plane goes while the player is still caught, so its end has to give him back his
    // collisions.
    plane.destroy();
    world.steps(5);
    EXPECT_TRUE(player->CanCollide());
}

TEST_F(Falls, SpareRaftsAndWhoRidesThem) {
    volume<DamagePlane>();
    SceneObject& raft = block("Raft", pit + axis::up * 2.0f, {8, 1, 8});
    raft.tag = "MovingPlatform";
    raft.add<Body>([](Body& body) { body.isKinematic = true; });
    raft.add<MovingPlatform>();
    const Damageable& planks = raft.add<Damageable>();
    player->SetPosition(pit + axis::up * 2.5f);
    world.steps(20);
    for (int i = 0; i < 60; ++i) {
        // Sixty steps of 0.05 lower the raft by 3, from 2 above pit to 1 below it, and carry its
        // rider into the volume.
        raft.setPosition(raft.position() - axis::up * 0.05f);
        world.steps(1);
    }
    // Proves that he did get down into the volume; otherwise the two checks below would hold
    // without any plane.
    EXPECT_LT(player->object().position().y, pit.y + 2);
    EXPECT_TRUE(player->CanCollide());
    EXPECT_FALSE(planks.JustGotHit());
}

TEST_F(Falls, OutOfTheLevelAreTheLast) {
    volume<KillPlane>();
    player->SetPosition(pit);
    world.steps(5);
    EXPECT_FALSE(player->IsAlive());
}

TEST_F(Falls, IntoWaterDrownWhoeverCantSwim) {
    volume<WaterArea>();
    DamageableCharacter &walker = enemy({0, 0, 4}), &swimmer = enemy({0, 0, -4});
    // The two differ in this alone, so it is what keeps the swimmer at 100.
    swimmer.ignoreDamage = {Damageable::DamageType::Drown};
    player->SetPosition(pit);
    world.steps(50);
    EXPECT_FALSE(walker.IsAlive());
    EXPECT_EQ(swimmer.currentHealth, 100);
    EXPECT_TRUE(player->IsDrowning());
    EXPECT_EQ(player->GetHealth(), 2);
    world.steps(50);
    EXPECT_LT(distance(player->object().position(), home), 0.5f);
}

TEST_F(Falls, CurrentsCarryHimUntilTheirKeysAreUnlocked) {
    BaseKey& valve = world.make<BaseKey>("Valve");
    WaterPusher& current = volume<WaterPusher>();
    current.key = {&valve};
    // volume() places its box at pit, but this one has to lie where the player swims.
    current.object().setPosition(home);
    hands.setStick(Stick::left, {0, 1});
    const auto drift = [&] {
        // Starting from home again makes both measurements comparable; the stick stays pushed
        // forward through both.
        player->SetPosition(home);
        world.steps(20);
        return player->object().position().z - home.z;
    };
    EXPECT_LT(drift(), -1) << "however he swims";
    valve.Unlock();
    world.steps(10);
    EXPECT_GT(drift(), 1);
}
