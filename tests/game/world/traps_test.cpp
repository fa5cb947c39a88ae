/*
 * Runs traps against a hero standing at home and checks when they are active, when they hurt and
 * how they stop. The trap helper builds guns and lasers aimed through him, so waiting is enough to
 * be hit, and health falling from 3 to 2 means exactly one hit. Times are counted in steps of 0.02
 * s, and many checks sit just before and just after a change, such as the end of a laser's
 * warning.
 */
#include "engine/physics/body.h"
#include "game/actors/bullet.h"
#include "game/core/base_key.h"
#include "game/world/objects/traps/laser_mounts.h"
#include "game/world/objects/traps/single_spike.h"
#include "game/world/objects/traps/spike_trap.h"
#include "game/world/objects/traps/trap_laser.h"
#include "game/world/objects/traps/trap_shoot.h"
#include "game/world/objects/traps/turn_trap.h"
#include "tests/game/actors/player_level.h"

namespace {

class Traps : public PlayerLevel {
protected:
    Traps() {
        player->SetPosition(home);
        world.steps(20);
    }
    /// Its forward axis leads through the hero.
    template <class Kind>
    static Kind& trap() {
        SceneObject& object = createObject("Trap");
        object.setPosition(home + Vec3(0, 0.8f, -4));
        // Both children are made before the component is added, so a trap that looks for them by
        // name at its start finds them.
        createObject("Beam", &object);
        createObject("Charge", &object);
        return object.add<Kind>();
    }
    BaseKey& key(const char* name) { return world.make<BaseKey>(name); }
};

}  // namespace

TEST_F(Traps, RunFromTheirStartKeyToTheirEndKey) {
    Trap& trap = world.make<Trap>("Trap");
    BaseKey &start = key("Start"), &end = key("End");
    trap.startKey = &start;
    trap.endKey = &end;
    world.steps(2);
    EXPECT_FALSE(trap.IsActive());
    start.Unlock();
    world.steps(2);
    EXPECT_TRUE(trap.IsActive());
    // The start key is left open: the end key has to stop the trap all the same.
    end.Unlock();
    world.steps(2);
    EXPECT_FALSE(trap.IsActive());
}

TEST_F(Traps, GunsFireOneSalvoForEachSignal) {
    TrapShoot& gun = trap<TrapShoot>();
    BaseKey& start = key("Start");
    gun.startKey = &start;
    gun.shootNumber = 3;
    gun.timeBetweenShots = 0.1f;
    gun.maxDelayTime = 0.5f;
    start.Unlock();
    // These 20 steps are 0.4 s, still inside the delay of 0.5 s. Three shots 0.1 s apart are then
    // long over by step 120, so the count also shows that firing stops.
    world.steps(20);
    EXPECT_EQ(gun.shotCount, 0);
    world.steps(100);
    EXPECT_EQ(gun.shotCount, 3);
    start.Lock();
    world.steps(2);
    start.Unlock();
    world.steps(50);
    // It must read 3 and not 6: the count does not add up over salvos.
    EXPECT_EQ(gun.shotCount, 3);
}

TEST_F(Traps, LasersWarnBeforeTheyBurn) {
    TrapLaser& laser = trap<TrapLaser>();
    laser.nonBurster = true;
    world.steps(45);
    EXPECT_TRUE(laser.laserOnline);
    EXPECT_FALSE(laser.IsLaserFiring());
    EXPECT_EQ(player->GetHealth(), 3);
    // The warning ends somewhere between step 45 and step 55; other tests here wait 55 steps to be
    // sure of a burning beam.
    world.steps(10);
    EXPECT_TRUE(laser.IsLaserFiring());
    EXPECT_EQ(player->GetHealth(), 2);
}

TEST_F(Traps, BeamsAreAsThickAsTheyLook) {
    block("Wall", home + Vec3(0, 1, 8), {8, 4, 1});
    const struct {
        float beside;
        int health;
    } cases[] = {{0.65f, 3}, {0.4f, 2}};  // from his middle; a ray would pass at his waist
    // The miss has to come first, as health is not restored between the cases: 3 after the beam at
    // 0.65, then 2 after the one at 0.4.
    for (const auto& one : cases) {
        TrapLaser& laser = trap<TrapLaser>();
        laser.object().setPosition(laser.object().position() + axis::right * one.beside);
        laser.nonBurster = true;
        world.steps(55);
        EXPECT_EQ(player->GetHealth(), one.health) << one.beside;
        // Otherwise the first beam would still be burning during the second case.
        laser.object().destroy();
    }
}

TEST_F(Traps, WhoRollsAlongABeamIsHurtOnce) {
    TrapLaser& laser = trap<TrapLaser>();
    laser.nonBurster = true;
    // Close to the end of the warning, so that the hero is rolling along the beam when it burns.
    // He stays within it for many steps and must still lose only one health.
    world.steps(48);
    hands.setStick(Stick::left, {0, 1});
    world.steps(2);
    hands.tap("Dodge");
    world.steps(25);
    EXPECT_TRUE(laser.IsLaserFiring());
    EXPECT_EQ(player->GetHealth(), 2);
}

TEST_F(Traps, ALaserThatIsSwitchedOffGoesOnWhereItWas) {
    TrapLaser& laser = trap<TrapLaser>();
    laser.nonBurster = true;
    world.steps(55);
    laser.object().setOn(false);
    world.steps(5);
    laser.object().setOn(true);
    // Asked without a step after switching on, so the laser must have kept its state and may not
    // begin its warning anew.
    EXPECT_TRUE(laser.IsLaserFiring());
}

TEST_F(Traps, BurstsEndByThemselves) {
    TrapLaser& laser = trap<TrapLaser>();
    world.steps(2);
    EXPECT_FALSE(laser.laserOnline) << "it waits to be told";
    // The two times add up to 0.6 s. After 15 steps, 0.3 s, the beam burns, and after 40 steps,
    // 0.8 s, it must be out.
    laser.Burst(0.4f, 0.2f);
    world.steps(15);
    EXPECT_TRUE(laser.IsLaserFiring());
    world.steps(25);
    EXPECT_FALSE(laser.laserOnline);
}

TEST_F(Traps, ARingOfLasersGoesOutWithItsLastSwitch) {
    SceneObject& object = createObject("Ring");
    BaseKey& solved = object.add<BaseKey>();
    SceneObject& lens = createObject("Lens", &object);
    lens.add<TrapLaser>();
    BaseKey &first = key("First"), &second = key("Second");
    RotatorLaser& ring = object.add<RotatorLaser>([&](RotatorLaser& made) {
        made.linkedSwitches = {&first, &second};
        made.maxSpeed = 80;
    });
    first.Unlock();
    world.steps(2);
    // One of two switches is open, so the ring turns at half of 80.
    EXPECT_EQ(ring.speed, 40);
    second.Unlock();
    world.steps(2);
    EXPECT_TRUE(solved.IsUnlocked());
    EXPECT_FALSE(lens.isOn());
    // The lens goes dark at once, but the ring is given time to run down to a standstill.
    world.steps(160);
    EXPECT_EQ(ring.speed, 0);
}

TEST_F(Traps, SpikesHurtWhoStepsOntoThemNotWhoStandsThere) {
    SceneObject& object = createObject("Spikes");
    object.setPosition(home - Vec3(1, 0, 1));
    object.add<SpikeTrap>([](SpikeTrap& field) {
        field.spikeTemplate = templates::find("fortress/spike")->get<SingleSpike>();
        field.xSize = field.zSize = 3;
        // Far longer than the 49 steps of this test, about 1 s, so no second round of spikes
        // disturbs the result.
        field.repeatTime = 10;
    });
    world.steps(45);
    EXPECT_EQ(player->GetHealth(), 3);
    // Takes him off the field, so that his return counts as stepping onto the spikes.
    player->SetPosition(home + Vec3(4, 0, 0));
    world.steps(2);
    player->SetPosition(home);
    world.steps(2);
    EXPECT_EQ(player->GetHealth(), 2);
}

TEST_F(Traps, ABladeThatWasStoppedOnItsWayGoesOnFromThere) {
    SceneObject& object = createObject("Blade");
    object.add<Body>([](Body& body) { body.isKinematic = true; });
    TurnTrap& blade = object.add<TurnTrap>([](TurnTrap& made) { made.timePerRotation = 1; });
    world.steps(2);
    blade.StartTrap();
    world.steps(20);
    blade.StopTrap();
    world.steps(5);
    const float stopped = object.eulerAngles().y;
    // Must clearly exceed the tolerance of 6 below, or a blade that began again at 0 could pass
    // for one that went on.
    EXPECT_GT(stopped, 10);
    blade.StartTrap();
    world.steps(2);
    EXPECT_NEAR(object.eulerAngles().y, stopped, 6);
}
