/*
 * Exercises keys whose locked state is worked out from something else: other keys, saved flags and
 * counts, elapsed time, a trigger zone, or the death of a group. Each test builds its objects in a
 * test world, changes an input, then advances the world by a number of steps, since the result
 * shows up only once the world has run. Saved state lives in the global current save, which the
 * fixture replaces for each test. Making a second object with the same saved id stands for a later
 * visit.
 */
#include "game/world/signals/derived_keys.h"

#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/player/damageable_player.h"
#include "game/ai/ai_brain.h"
#include "game/ai/ai_master.h"
#include "game/core/game_save.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/world/signals/kill_key.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

class DerivedKeys : public testing::Test {
protected:
    // Gives each test its own save object, so a flag set by one can't unlock a key in another.
    DerivedKeys() { GameSave::currentSave = std::make_shared<GameSave>("slot1"); }
    GameSave& save() { return *GameSave::currentSave; }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(DerivedKeys, CombineFlagsAndKeys) {
    BaseKey& lever = world.make<BaseKey>("Lever");
    const auto combine = [&](bool any) -> CombinedKey& {
        return world.make<CombinedKey>("Both", [&](CombinedKey& made) {
            made.keys = {"torch"};
            // The null entry has to be skipped: if it counted as a locked key, the all-mode key
            // could never unlock below.
            made.realKeys = {nullptr, &lever};
            made.orMode = any;
        });
    };
    CombinedKey &any = combine(true), &all = combine(false);
    world.steps(1);
    EXPECT_FALSE(any.IsUnlocked());
    lever.Unlock();
    world.steps(1);
    EXPECT_TRUE(any.IsUnlocked());
    EXPECT_FALSE(all.IsUnlocked());
    save().SetKeyState("torch", true);
    world.steps(1);
    EXPECT_TRUE(all.IsUnlocked());
    // Once met, the condition is not taken back, even though the lever is locked again.
    lever.Lock();
    world.steps(1);
    EXPECT_TRUE(all.IsUnlocked()) << "it stays so";
}

TEST_F(DerivedKeys, CountWhatTheRecordHas) {
    save().SetCountKey("shards", 1);
    CounterKey& key = world.make<CounterKey>("Counter", [](CounterKey& made) {
        made.uniqueId = "shards";
        // The empty id must add nothing. The sum goes from 1 saved shard to 2 by the increase, and
        // to the required 3 only with the gift.
        made.otherKeys = {"", "gift"};
        made.requiredCount = 3;
        made.updateEachFrame = true;
    });
    key.IncreaseAndWriteKey();
    world.steps(1);
    EXPECT_EQ(key.currentCount, 2);
    EXPECT_FALSE(key.IsUnlocked());
    save().SetKeyState("gift", true);
    world.steps(1);
    EXPECT_TRUE(key.IsUnlocked());
    EXPECT_FALSE(save().IsKeyUnlocked("shards")) << "it's no flag";
}

TEST_F(DerivedKeys, ARowOfLightsFillsAndDrainsInOrder) {
    SceneObject& row = createObject("Row");
    std::vector<KeyTimer*> lights;
    for (int i = 0; i < 3; ++i) lights.push_back(&createObject("Light", &row).add<KeyTimer>());
    // The first light follows itself, so no outside key drives it and the Unlock call below starts
    // the run.
    lights[0]->targetKey = lights[0];
    // Added last, when the three lights already exist as children of the row.
    row.add<KeyLightChain>();
    const auto lit = [&] {
        std::string now;
        for (const KeyTimer* light : lights) now += light->IsUnlocked() ? '*' : '.';
        return now;
    };
    world.steps(5);
    EXPECT_EQ(lit(), "...");
    lights[0]->Unlock();
    const char* expected[] = {"*..", "**.", "***", ".**", "..*", "..."};
    for (const char* one : expected) {
        // Samples fall 30, 82, 134, 186, 238 and 290 steps after the unlock, well inside each
        // state rather than at a change. The pointer comparison only picks out the first round.
        world.steps(one == expected[0] ? 30 : 52);
        EXPECT_EQ(lit(), one);
    }
}

TEST_F(DerivedKeys, ALightThatWasLeftFullDrainsUnlessItsKeyIsStillUnlocked) {
    BaseKey &off = world.make<BaseKey>("Off"), &on = world.make<BaseKey>("On");
    on.Unlock();
    const auto leftFull = [&](const char* id, BaseKey& follows) -> KeyTimer& {
        // The flag is saved before the key is made, so the key starts out unlocked as if left so
        // in an earlier visit.
        save().SetKeyState(id, true);
        return world.make<KeyTimer>(id, [&](KeyTimer& made) {
            made.uniqueId = id;
            made.targetKey = &follows;
        });
    };
    const KeyTimer &drains = leftFull("boiler", off), &stays = leftFull("forge", on);
    // Draining takes time: still unlocked at 30 steps, locked by 60, and the saved flag goes with
    // it.
    world.steps(30);
    EXPECT_TRUE(drains.IsUnlocked());
    world.steps(30);
    EXPECT_FALSE(drains.IsUnlocked());
    EXPECT_FALSE(save().IsKeyUnlocked("boiler"));
    EXPECT_TRUE(stays.IsUnlocked());
}

TEST_F(DerivedKeys, ToggleWhileTheirStartKeyIsUnlocked) {
    BaseKey& start = world.make<BaseKey>();
    TimedToggleKey& key =
        world.make<TimedToggleKey>("Toggle", [&](TimedToggleKey& made) { made.startKey = &start; });
    world.steps(60);
    EXPECT_FALSE(key.IsUnlocked());
    start.Unlock();
    // The toggling counts from the start key's unlock, not from the 60 idle steps before: unlocked
    // at 52 steps, locked again at 102.
    world.steps(52);
    EXPECT_TRUE(key.IsUnlocked());
    world.steps(50);
    EXPECT_FALSE(key.IsUnlocked());
}

TEST_F(DerivedKeys, FollowThePlayerThroughATrigger) {
    world.add<Physics>();
    SceneObject& zone = createObject("Zone");
    zone.add<BoxCollider>([](BoxCollider& box) { box.isTrigger = true; });
    auto& key = zone.add<PlayerAreaTriggerKey>([](auto& made) { made.lockOnLeave = true; });
    SceneObject& visitor = createObject("Visitor");
    visitor.add<SphereCollider>();
    visitor.add<Body>([](Body& body) { body.isKinematic = true; });
    world.steps(2);
    EXPECT_FALSE(key.IsUnlocked()) << "he isn't the player";
    // He leaves before he gets the tag, so that coming back is a new entry into the zone.
    visitor.setPosition({9, 0, 0});
    world.steps(2);
    visitor.tag = "Player";
    visitor.setPosition({});
    world.steps(2);
    EXPECT_TRUE(key.IsUnlocked());
    visitor.setPosition({9, 0, 0});
    world.steps(2);
    EXPECT_FALSE(key.IsUnlocked());

    key.lockOnDamage = true;
    auto& health = visitor.add<DamageablePlayer>();
    makePlayer(visitor);
    visitor.setPosition({});
    world.steps(2);
    EXPECT_TRUE(key.IsUnlocked());
    // One point of damage is enough, while he stays inside the zone.
    health.SetHealth(health.GetCurrentHealth() - 1);
    world.steps(1);
    EXPECT_FALSE(key.IsUnlocked());

    key.lockOnEnter = true;
    key.Unlock();
    visitor.setPosition({9, 0, 0});
    world.steps(2);
    // Leaving has locked the key, as lockOnLeave is still set. It is unlocked again here so that
    // the check below can only be met by the entry.
    key.Unlock();
    visitor.setPosition({});
    world.steps(2);
    EXPECT_FALSE(key.IsUnlocked());
}

TEST_F(DerivedKeys, ADeadGroupUnlocksAndStaysAway) {
    SceneObject& padlock = createObject("Padlock");
    // The template's first child is the broken look, off at first; broken() counts the copies
    // where it is on.
    createObject("Broken", &padlock).setOn(false);
    std::vector<Ref<AI_Brain>> enemies;
    for (int i = 0; i < 5; ++i) {
        Damageable& body = world.make<Damageable>("Enemy");
        enemies.push_back(&body.object().add<AI_Brain>());
    }
    const auto addKey = [&]() -> KillKey& {
        return world.make<KillKey>("Key", [&](KillKey& made) {
            made.uniqueId = "group";
            made.enemies = enemies;
            made.dontRespawnEnemies = true;
            made.delay = 0.5f;
            made.lockTemplate = &padlock;
            made.gridColumns = 3;
        });
    };
    KillKey& key = addKey();
    world.steps(1);
    const auto place = [&](int lock) { return key.object().child(lock)->localPosition(); };
    // Five locks in three columns make rows of three and two. Index 2 ends the first row at z
    // -0.5; index 3 starts the second at z 0.25, half a unit higher, as fits rows that are each
    // centred.
    EXPECT_EQ(place(2), Vec3(0, 0.75f, -0.5f));
    EXPECT_EQ(place(3), Vec3(0, 1.25f, 0.25f));
    const auto broken = [&] {
        int count = 0;
        for (const SceneObject& lock : key.object().children()) count += lock.child(0)->isOn();
        return count;
    };
    // An enemy counts as dead either way, whether its object is gone or its health is 0.
    enemies[0]->object().destroy();
    enemies[3]->object().get<Damageable>()->SetHealth(0);
    world.steps(3);
    EXPECT_EQ(broken(), 2);
    // The first enemy's reference is empty by now. The fourth is hit a second time and must not be
    // counted twice.
    for (const Ref<AI_Brain>& enemy : enemies)
        if (enemy) enemy->object().get<Damageable>()->SetHealth(0);
    world.steps(20);
    EXPECT_FALSE(key.IsUnlocked());
    // The flag is saved at once, while the key itself waits out its delay of 0.5 seconds, which
    // ends between 20 and 30 steps.
    EXPECT_EQ(save().saveData.boolKeys, std::vector<std::string>{"group"})
        << "also for who loses the game now";
    world.steps(10);
    EXPECT_TRUE(key.IsUnlocked());
    EXPECT_EQ(broken(), 5);

    // The visit that lets them return comes first, because the other one switches the enemies off
    // for good.
    for (const bool comeBack : {true, false}) {  // the next visits
        addKey().dontRespawnEnemies = !comeBack;
        world.steps(1);
        EXPECT_EQ(enemies[1]->object().isOn(), comeBack);
    }
    world.make<CameraMovementControl>("Rig");
    AI_Master::CheckAll();
    EXPECT_FALSE(enemies[1]->object().isOn()) << "nor does the camera wake him";
}

TEST_F(DerivedKeys, ACounterChoosesAnObject) {
    SceneObject &none = createObject("None"), &one = createObject("One");
    save().SetCountKey("plants", 1);
    const auto& shown = world.make<KeyCountActivator>("Plants", [&](KeyCountActivator& made) {
        made.countKeyId = "plants";
        made.objects = {&none, &one};
    });
    EXPECT_FALSE(none.isOn());
    EXPECT_TRUE(one.isOn());
    save().SetCountKey("plants", 2);
    // Switching the object off and on makes it read the count anew. A count of 2 is past the last
    // index of 1, so the object shown before goes off.
    shown.object().setOn(false);
    shown.object().setOn(true);
    EXPECT_FALSE(one.isOn());
}
