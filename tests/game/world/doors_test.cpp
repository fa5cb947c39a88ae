/*
 * Runs doors, gates and similar scenery through their opening and closing over simulated time.
 * Most are driven by the fixture's shared key: a test builds the door, lets it see the key locked,
 * unlocks it, and checks positions, colliders and posted sounds at chosen moments between the
 * stages of the movement. Many then build a second door while the key is still unlocked, which
 * stands for a later visit and must reach its end state without the show. The save and the day or
 * night setting are global, so doors in the same test share them.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/player/player_input_control.h"
#include "game/core/game_save.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/places/button_prompt_area.h"
#include "game/rooms/light_night.h"
#include "game/world/objects/doors/ancient_door.h"
#include "game/world/objects/doors/arena_doors.h"
#include "game/world/objects/doors/door_glows.h"
#include "game/world/objects/doors/door_lock.h"
#include "game/world/objects/doors/iron_gate.h"
#include "game/world/objects/doors/moon_door.h"
#include "game/world/objects/doors/race_doors.h"
#include "game/world/objects/doors/sliding_doors.h"
#include "game/world/objects/doors/spike_door.h"
#include "game/world/objects/truth/truth_door.h"
#include "game/world/objects/truth/truth_tablet_spawner.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

class GatesAndDoors : public testing::Test {
protected:
    GatesAndDoors() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world.add<Physics>();
        // Keeps the names of posted sounds in the order they come, so tests can check both how
        // often and in what sequence they are heard.
        audio::posted.join(
            &key, [this](std::string_view name, SceneObject*) { heard.emplace_back(name); });
    }

    // Rounds to the nearest step, since plain truncation could lose a step when the division lands
    // just below a whole number.
    void seconds(float time) { world.steps(int(std::lround(time / Clock::stepTime))); }
    // Counts since the start of the test, so a sound from an earlier door is still included when a
    // later one is checked.
    auto hearings(std::string_view name) const { return std::ranges::count(heard, name); }
    static SceneObject& part(SceneObject& parent, const char* name = "Part") {
        return createObject(name, &parent);
    }
    BaseKey& addKey(std::string_view id) {
        return world.make<BaseKey>("Key", [&](BaseKey& made) { made.uniqueId = std::string(id); });
    }
    /// Its moving part has the lock, which watches `key`.
    template <class Door>
    Door& addDoor(const std::function<void(Door&)>& prepare = {}) {
        SceneObject& object = createObject("Door");
        // Each call points `moving` at the newest door's part, so height() no longer tells of
        // doors made before.
        moving = &part(object);
        moving->add<DoorLock>([&](DoorLock& lock) { lock.key = {&key}; });
        return object.add<Door>([&](Door& made) {
            made.doorEndPos = {0, -3, 0};
            made.blocker = &part(object);
            made.blocker->setLayer("World");
            // Calling an empty std::function would throw, and the default argument is empty.
            if (prepare) prepare(made);
        });
    }
    float height() const { return moving->localPosition().y; }

    MemoryStore store;
    TestWorld world;
    // Must stay below `world`: members are initialised in order of declaration, and addKey()
    // builds the key in that world.
    BaseKey& key = addKey("won");
    Ref<SceneObject> moving;
    std::vector<std::string> heard;
};

}  // namespace

TEST_F(GatesAndDoors, AKillDoorShutsThePlayerInUntilTheFightIsWon) {
    BaseKey& start = addKey("fight");
    KillDoor& door = addDoor<KillDoor>([&](KillDoor& made) {
        made.lockOnLoad = true;
        made.startKey = &start;
        made.unlockDelay = 0.5f;
    });
    // With lockOnLoad the door still stands open at first, 3 down, and shuts only when the start
    // key unlocks.
    seconds(0.5f);
    EXPECT_NEAR(height(), -3, 0.01f);
    start.Unlock();
    seconds(1.2f);
    EXPECT_NEAR(height(), 0, 0.01f);
    EXPECT_EQ(door.blocker->layer(), layers::find("World"));
    key.Unlock();
    seconds(1.4f);
    EXPECT_NEAR(height(), 0, 0.01f) << "half a second, and one more, before it moves";
    seconds(1.4f);
    EXPECT_NEAR(height(), -3, 0.01f);
    // The blocker changes layer with the door: "World" while it is shut, "EnemyBlocker" once it is
    // open.
    EXPECT_EQ(door.blocker->layer(), layers::find("EnemyBlocker"));

    // In a later visit both keys are unlocked from the start; or he wins before he has come in.
    const auto staysOpen = [&] {
        // Looks after every single step, so that a door which shuts briefly and opens again is
        // caught too. A failed ASSERT leaves only this lambda, not the whole test.
        for (int i = 0; i < 150; ++i) {
            world.steps(1);
            ASSERT_NEAR(height(), -3, 0.01f) << "step " << i;
        }
    };
    const auto leaveOpen = [&](KillDoor& made) {
        made.lockOnLoad = true;
        made.startKey = &start;
    };
    addDoor<KillDoor>(leaveOpen);
    staysOpen();
    // Second case: both keys are locked when the door is made, and the fight is won while the
    // start key is still locked. The door must then never shut.
    key.Lock();
    start.Lock();
    addDoor<KillDoor>(leaveOpen);
    world.steps(2);
    key.Unlock();
    staysOpen();
}

TEST_F(GatesAndDoors, ATimedDoorTurnsRoundHalfWay) {
    addDoor<DoorTimed>();
    seconds(0.1f);
    EXPECT_NEAR(height(), 0, 0.01f);
    key.Unlock();
    seconds(0.5f);
    const float halfWay = height();
    EXPECT_LT(halfWay, -0.5f);
    key.Lock();
    world.steps(3);
    // Three steps after the reversal the door may have moved at most half a unit of its 3 unit
    // travel; starting the closing from an end position would show up as a larger change.
    EXPECT_NEAR(height(), halfWay, 0.5f) << "no jump";
    seconds(1.5f);
    EXPECT_NEAR(height(), 0, 0.01f) << "and it stays shut";
}

TEST_F(GatesAndDoors, SpikesDropOnceTheirKeyHasBeenUnlockedForLongEnough) {
    // Without a lock trigger the spikes stand raised from the beginning; with one they stay down
    // until it unlocks.
    const auto add = [&](BaseKey* trigger) -> SpikeDoor& {
        return world.make<SpikeDoor>("Spikes", [&](SpikeDoor& made) {
            made.object().add<BoxCollider>();
            made.spikes = {&part(made.object())};
            made.unlockedPoints = {{0, -2, 0}};
            made.lockTrigger = trigger;
            made.unlockTrigger = &key;
            made.unlockTime = 0.4f;
        });
    };
    const auto barrier = [](const SpikeDoor& one) {
        return one.object().get<BoxCollider>()->isEnabled();
    };
    BaseKey& trap = addKey("trap");
    SpikeDoor &raised = add(nullptr), &waiting = add(&trap);
    world.steps(2);
    EXPECT_TRUE(barrier(raised));
    EXPECT_FALSE(barrier(waiting));
    // Spikes that are up from the start make no sound; only the raising by the trap does.
    EXPECT_EQ(hearings("SpikeDoorRaise"), 0);
    trap.Unlock();
    world.steps(2);
    EXPECT_TRUE(barrier(waiting));
    EXPECT_EQ(hearings("SpikeDoorRaise"), 1);

    for (int i = 0; i < 2; ++i) {  // what flickers adds up
        key.Unlock();
        // The needed 0.4 seconds are summed over both rounds. After the first there are 0.3, so
        // the barrier holds; the second makes 0.6 and it drops, as the locked time between doesn't
        // reset the sum.
        seconds(0.3f);
        EXPECT_EQ(barrier(raised), i == 0);
        key.Lock();
        world.steps(2);
    }
    seconds(1);
    EXPECT_FALSE(barrier(raised)) << "never again";
    // The key has been locked again for a second by now, and the spikes still lie at their
    // unlocked point.
    EXPECT_NEAR(raised.spikes[0]->localPosition().y, -2, 0.01f);
}

TEST_F(GatesAndDoors, AnIronGateLosesItsPadlockThenItsSpikesThenItGoes) {
    const auto add = [&](bool withLock) -> IronGate& {
        return world.make<IronGate>("Gate", [&](IronGate& made) {
            part(made.object()).add<IronSpike>();
            made.key = {&key};
            // The end position counts downwards: a y of 2 here takes the gate to -2.
            made.endPos = {0, 2, 0};
            if (withLock) made.mainLock = &world.make<IronLock>("Padlock");
        });
    };
    IronGate& gate = add(true);
    // A separate reference, to see later whether the padlock's object has been destroyed.
    Ref<IronLock> padlock = gate.mainLock;
    // The gate has to run with its key locked first. One that finds the key unlocked at the start
    // is removed without any show, as the last part of the test checks.
    seconds(0.2f);
    key.Unlock();
    seconds(0.5f);
    // Compares the whole list, so neither the spikes nor the drop may have begun half a second in.
    EXPECT_EQ(heard, std::vector<std::string>{"IronGateLockBreak"});
    seconds(1);
    EXPECT_EQ(hearings("IronGateSpikeShuffle"), 1);
    EXPECT_NEAR(gate.object().position().y, 0, 0.01f);
    seconds(2);
    EXPECT_EQ(hearings("IronGateDrop"), 1);
    EXPECT_NEAR(gate.object().position().y, -2, 0.01f);
    EXPECT_FALSE(padlock);
    key.Lock();
    world.steps(2);
    key.Unlock();
    seconds(0.5f);
    EXPECT_EQ(hearings("IronGateSpikeShuffle"), 1) << "it goes once";

    const Ref<IronGate> later = &add(true);
    // Taken before the world runs, because the gate it is read from is gone two steps later.
    padlock = later->mainLock;
    world.steps(2);
    EXPECT_FALSE(later);
    EXPECT_FALSE(padlock);
}

TEST_F(GatesAndDoors, ALeverCanBePulledOnceItIsFree) {
    BaseKey& free = addKey("free");
    IronPullSwitch& lever = world.make<IronPullSwitch>("Lever", [&](IronPullSwitch& made) {
        // The lever's object carries both a lock, which watches `free`, and a key of its own,
        // which the pull unlocks.
        made.object().add<BaseLock>([&](BaseLock& lock) { lock.key = {&free}; });
        made.object().add<BaseKey>([](BaseKey& own) { own.uniqueId = "lever"; });
    });
    BaseKey& pulled = *lever.object().get<BaseKey>();
    world.steps(2);
    // A pull while the lock holds is lost, not remembered: even two seconds later the lever's key
    // is locked, and freeing the lever needs a new pull.
    lever.Trigger();
    seconds(2);
    EXPECT_FALSE(pulled.IsUnlocked());
    free.Unlock();
    world.steps(2);
    lever.Trigger();
    world.steps(2);
    EXPECT_FALSE(pulled.IsUnlocked()) << "a moment later";
    seconds(1.1f);
    EXPECT_TRUE(pulled.IsUnlocked());
}

TEST_F(GatesAndDoors, AMoonDoorIsThereAtNightWhileThePlayerIsNear) {
    SceneObject& player = world.make<SphereCollider>("Player").object();
    player.tag = "Player";
    // Without this he would fall out of the door's zone while the seconds pass.
    player.add<Body>().useGravity = false;
    MoonDoor& door = world.make<MoonDoor>("Door", [&](MoonDoor& made) {
        made.object().add<BoxCollider>([](BoxCollider& near) {
            near.isTrigger = true;
            // The zone reaches 2 units to each side of the door, so the player at the origin is
            // near and at x 20 he is away.
            near.size = {4, 4, 4};
        });
        made.wall = &part(made.object(), "Wall");
    });
    seconds(1.2f);
    // He is near already, so only the daylight keeps the door hidden.
    EXPECT_EQ(door.alpha, 0) << "by day";
    LightNight::nightTime = true;
    seconds(1.2f);
    EXPECT_NEAR(door.alpha, 1, 0.01f);
    player.setPosition({20, 0, 0});
    seconds(1);
    EXPECT_EQ(door.alpha, 0);
    EXPECT_EQ(hearings("MoonDoorDisappear"), 1);

    player.setPosition({0, 0, 0});
    seconds(1.2f);
    EXPECT_TRUE(door.wall->isOn());
    // Using the door while it is there takes away its wall, which is a different thing from the
    // door fading.
    door.Trigger();
    seconds(1);
    EXPECT_FALSE(door.wall->isOn());
}

TEST_F(GatesAndDoors, ARaceIsWonByPassingAllGatesInTime) {
    SceneObject& race = createObject("Race");
    std::vector<RaceDoor*> gates;
    for (int i = 0; i < 3; ++i) gates.push_back(&part(race, "Gate").add<RaceDoor>());
    BaseKey& won = race.add<BaseKey>([](BaseKey& made) { made.uniqueId = "race"; });
    // The control comes after the gates and the key, so all of them exist on the race object when
    // it is added.
    race.add<RaceDoorControl>([](RaceDoorControl& made) { made.maxTime = 3; });
    Collider& runner = world.make<SphereCollider>("Runner");
    const auto pass = [&](int gate) {
        // Calls the trigger handler directly, so the runner never has to move through the gates.
        gates[std::size_t(gate)]->onTriggerEnter(runner);
        seconds(0.5f);
    };
    const auto gatesShown = [&] {
        return std::ranges::count_if(gates,
                                     [](const RaceDoor* one) { return one->object().isOn(); });
    };
    seconds(1.2f);
    EXPECT_EQ(gatesShown(), 1);
    pass(0);
    pass(1);
    EXPECT_GE(gatesShown(), 2);
    // Four seconds exceed the limit of 3, so the race falls back to showing its one starting gate
    // and nothing is won.
    seconds(4);  // too late for the third
    EXPECT_EQ(gatesShown(), 1);
    EXPECT_FALSE(won.IsUnlocked());

    // Three gates at half a second each take 1.5 seconds, within the limit.
    for (int i = 0; i < 3; ++i) pass(i);
    EXPECT_TRUE(won.IsUnlocked());
    seconds(4);
    EXPECT_EQ(gatesShown(), 0) << "it isn't run again";
    SceneObject& later = createObject("Later");
    const RaceDoor& first = part(later, "Gate").add<RaceDoor>();
    // The same saved id as the race already won, so even the first gate stays hidden here.
    later.add<BaseKey>([](BaseKey& made) { made.uniqueId = "race"; });
    later.add<RaceDoorControl>();
    world.steps(2);
    EXPECT_FALSE(first.object().isOn());
}

TEST_F(GatesAndDoors, TheAncientDoorOpensByDayOnceItsFlagIsSet) {
    const auto add = [&]() -> OpeningDoor& {
        return world.make<OpeningDoor>("Door", [&](OpeningDoor& made) {
            made.key = {&key};
            made.openKeyId = "may_open";
            made.unlockKeyId = "was_unlocked";
            made.waitsForDayId = "waits";
            made.frontTrigger = &part(made.object()).add<BoxCollider>();
            made.backCollider = &part(made.object()).add<BoxCollider>();
            made.prompt = &part(made.object()).add<ButtonPromptArea>();
        });
    };
    GameSave& save = *GameSave::currentSave;
    OpeningDoor& door = add();
    world.steps(2);
    key.Unlock();
    world.steps(3);
    // That the lock was undone is saved separately from opening: the door also needs the flag
    // under openKeyId, which is not set yet.
    EXPECT_TRUE(save.IsKeyUnlocked("was_unlocked"));
    EXPECT_FALSE(door.opened);
    EXPECT_FALSE(door.frontTrigger->isEnabled());
    const Ref<SceneObject> prompt = &door.prompt->object();
    EXPECT_TRUE(prompt->isOn()) << "whoever tries it is told why it is shut";
    save.SetKeyState("may_open", true);
    world.steps(2);
    EXPECT_TRUE(door.opened);
    EXPECT_FALSE(prompt->isOn());
    EXPECT_TRUE(door.frontTrigger->isEnabled());
    // Only one side is active at a time: going behind the door switches the front trigger off and
    // the back collider on.
    door.SetBehind(true);
    EXPECT_FALSE(door.frontTrigger->isEnabled());
    EXPECT_TRUE(door.backCollider->isEnabled());
    EXPECT_EQ(hearings("AncientDoorOpen"), 1);

    // Key and flag both allow the second door to open, so night is the only thing that holds it,
    // and it saves that it is waiting.
    LightNight::nightTime = true;
    const OpeningDoor& atNight = add();
    world.steps(3);
    EXPECT_FALSE(atNight.opened);
    EXPECT_TRUE(save.IsKeyUnlocked("waits"));
    LightNight::nightTime = false;
    world.steps(2);
    EXPECT_TRUE(atNight.opened) << "at daybreak, not at the next visit";
    EXPECT_FALSE(save.IsKeyUnlocked("waits"));

    // The waiting flag is left over from a visit at night; a new door made by day must clear it.
    save.SetKeyState("waits", true);
    add();
    world.steps(2);
    EXPECT_FALSE(save.IsKeyUnlocked("waits")) << "he comes back after the night";
}

TEST_F(GatesAndDoors, ASecretWallSlidesBackThenAside) {
    const auto add = [&]() -> SecretWallDoor& {
        return world.make<SecretWallDoor>("Wall", [&](SecretWallDoor& made) {
            made.key = {&key};
            made.object().add<BoxCollider>();
            // The nodes are made without a parent, not below the wall, so they don't move along
            // with it.
            made.node1 = &createObject("Back");
            made.node1->setPosition({0, 0, 1});
            made.node2 = &createObject("Aside");
            made.node2->setPosition({2, 0, 1});
        });
    };
    const SecretWallDoor& wall = add();
    const auto stops = [](const SecretWallDoor& one) {
        return one.object().get<BoxCollider>()->isEnabled();
    };
    world.steps(2);
    key.Unlock();
    seconds(0.9f);
    // Still on the first leg, towards z 1: x hasn't changed and the wall still blocks. By 2.2
    // seconds it has done the second leg to x 2 and its collider is off.
    EXPECT_TRUE(stops(wall));
    EXPECT_EQ(wall.object().position().x, 0);
    seconds(1.3f);
    EXPECT_FALSE(stops(wall));
    EXPECT_NEAR(wall.object().position().x, 2, 0.01f);
    const SecretWallDoor& later = add();
    // One step is enough for a wall whose key is already unlocked to be at its end, and it adds no
    // second sound.
    world.steps(1);
    EXPECT_FALSE(stops(later));
    EXPECT_NEAR(later.object().position().x, 2, 0.01f);
    EXPECT_EQ(hearings("MansionSecretOpen"), 1);
}

TEST_F(GatesAndDoors, AGlowTellsLateInTheGameOfWhatIsLeftBehindADoor) {
    const auto glows = [&] {
        // A new glow for each question, so every answer comes from a fresh look at the save.
        const DoorSecretGlow& glow = world.make<DoorSecretGlow>("Glow", [](DoorSecretGlow& made) {
            made.keysToCheck = {"shrine"};
            made.seedsToCheck = {"seed_1"};
        });
        world.steps(2);
        return glow.object().isOn();
    };
    GameSave& save = *GameSave::currentSave;
    // Both the key and the seed are still outstanding here, so it can only be the unset
    // "c_loddead" that keeps the glow off.
    EXPECT_FALSE(glows());
    save.SetKeyState("c_loddead", true);
    save.SetKeyState("shrine", true);
    EXPECT_TRUE(glows());
    // A seed's id is looked up with "drop_" in front. With the shrine's flag set as well, nothing
    // is left and the glow goes off.
    save.SetKeyState("drop_seed_1", true);
    EXPECT_FALSE(glows());
}

TEST_F(GatesAndDoors, AWallOfLightFormsForTheFightAndThenLetsThrough) {
    BaseKey& start = addKey("start");
    DissolveDoor& veil = world.make<DissolveDoor>("Veil", [&](DissolveDoor& made) {
        made.object().add<BoxCollider>();
        made.startKey = &start;
        made.endKey = &key;
    });
    const auto stops = [&] { return veil.object().get<BoxCollider>()->isEnabled(); };
    seconds(0.1f);
    EXPECT_FALSE(stops());
    start.Unlock();
    seconds(1.1f);
    EXPECT_TRUE(stops());
    // An exact comparison: after 1.1 seconds the timer has stopped at 1 and not run past it.
    EXPECT_EQ(veil.timer, 1);
    key.Unlock();
    seconds(2.2f);
    EXPECT_FALSE(stops());
}

TEST_F(GatesAndDoors, ASlidingDoorClosesAgainAndSoundsOnlyTheFirstTime) {
    SlidingDoor& door = world.make<SlidingDoor>("Door", [&](SlidingDoor& made) {
        made.key = {&key};
        made.leftDoor = &part(made.object());
        made.rightDoor = &part(made.object());
    });
    world.steps(1);
    for (int i = 0; i < 2; ++i) {
        key.Unlock();
        seconds(1.1f);
        // Measures the gap between the two halves, which start at the same place and end 2 units
        // apart.
        EXPECT_NEAR(door.rightDoor->localPosition().x - door.leftDoor->localPosition().x, 2, 0.01f);
        key.Lock();
        seconds(1.1f);
        EXPECT_NEAR(door.rightDoor->localPosition().x, 0, 0.01f);
    }
    // The door has opened twice by now, but only the first opening is heard.
    EXPECT_EQ(hearings("PotDoorOpen"), 1);
}

TEST_F(GatesAndDoors, ATruthDoorWaitsForThePlayerAndHoldsHimWhileItOpens) {
    SceneObject& player = createObject("Player");
    // Far enough to be out of range; at x 10, further down, he is within it.
    player.setPosition({60, 0, 0});
    const Ref<PlayerInputControl> input = &player.add<PlayerInputControl>();
    makePlayer(player);
    const auto add = [&]() -> TruthDoor& {
        return world.make<TruthDoor>("Door", [&](TruthDoor& made) {
            made.key = {&key};
            made.needsPlayerInRange = true;
            made.inRangeCamFocus = &part(made.object()).add<CameraFocusObject>();
        });
    };
    TruthDoor& door = add();
    world.steps(2);
    key.Unlock();
    seconds(1);
    // The unlocked key alone does nothing: the door neither opens nor takes the controls while he
    // is away.
    EXPECT_EQ(door.openTween, 0);
    EXPECT_FALSE(input->inputPaused);
    player.setPosition({10, 0, 0});
    seconds(0.5f);
    // Half a second in, the opening is under way and holds him; after 1.5 seconds it is complete
    // and lets go.
    EXPECT_TRUE(input->inputPaused);
    seconds(1);
    EXPECT_EQ(door.openTween, 1);
    EXPECT_FALSE(input->inputPaused);

    TruthDoor& later = add();
    world.steps(2);
    // He is still in range, yet a door found unlocked is open at once and doesn't pause him.
    EXPECT_EQ(later.openTween, 1);
    EXPECT_FALSE(input->inputPaused);
}

TEST_F(GatesAndDoors, ATabletAppearsOnceAndLiesThereInLaterVisits) {
    SceneObject& tablet = createObject("Tablet");
    // Returns a reference that can become empty, since the spawner removes itself when it is done.
    const auto add = [&]() -> Ref<TruthTabletSpawner> {
        return &world.make<TruthTabletSpawner>("Spawner", [&](TruthTabletSpawner& made) {
            made.key = {&key};
            made.spawnedId = "appeared";
            made.templateToSpawn = &tablet;
            made.maxTime = 1;
        });
    };
    const Ref<TruthTabletSpawner> first = add();
    world.steps(2);
    key.Unlock();
    // Brackets the show's length of 1 second: at 0.8 the spawner is still there without a flash,
    // at 1.2 it has flashed, spawned and gone.
    seconds(0.8f);
    EXPECT_TRUE(first);
    EXPECT_EQ(hearings("TruthTabletAppearFlash"), 0);
    seconds(0.4f);
    EXPECT_FALSE(first);
    EXPECT_EQ(hearings("TruthTabletAppearFlash"), 1);
    EXPECT_EQ(world.log.count("Spawn Tablet"), 1);

    const Ref<TruthTabletSpawner> later = add();
    seconds(0.1f);
    EXPECT_FALSE(later);
    // The tablet itself is spawned again in the later visit; only the show is left out.
    EXPECT_EQ(world.log.count("Spawn Tablet"), 2);
    EXPECT_EQ(hearings("TruthTabletAppearFlash"), 1) << "without a show";
}
