/*
 * Puts signal components beside a key, changes the key's state and checks what follows: objects
 * switched, animators driven, messages sent, copies spawned, weather changed. The fixture supplies
 * a new save, a lamp that is off and a locked key, and most tests build their component through
 * lock, which wires it to that key. World frames or steps run between a change and most
 * expectations, because that is when the components react. The order of making and unlocking
 * matters, since several components treat a key that was already open differently from one that
 * opens before their eyes.
 */
#include "game/world/signals/relay_locks.h"

#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/core/button_target.h"
#include "game/core/game_save.h"
#include "game/story/cutscenes/cutscene_helpers.h"
#include "game/world/signals/collectable_key.h"
#include "game/world/signals/passing_weather.h"
#include "game/world/signals/signal_utilities.h"
#include "tests/game/core/memory_store.h"

namespace {

/// A lamp that starts off, and a key.
class RelayLocks : public testing::Test {
protected:
    // The members are built before this body runs, so the lamp can be switched off here, and the
    // key has already been made when currentSave is replaced.
    RelayLocks() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        lamp.setOn(false);
    }

    // Sets the key before prepare runs, so a test only fills in what is special to its component
    // and could still replace the key.
    template <class Lock, class Prepare>
    Lock& lock(Prepare prepare) {
        return world.make<Lock>("Lock", [&](Lock& made) {
            made.key = {&key};
            prepare(made);
        });
    }

    // Members are built in this order and destroyed in reverse: key is made through world, so
    // world has to stay above it, and world is gone before store is.
    MemoryStore store;
    TestWorld world;
    SceneObject& lamp = createObject("Lamp");
    BaseKey& key = world.make<BaseKey>("Key", [](BaseKey& k) { k.uniqueId = "lit"; });
};

}  // namespace

TEST_F(RelayLocks, SwitchObjectsWhenTheKeysAreUnlocked) {
    lock<ActivationLock>([&](ActivationLock& made) {
        // The null entry comes first on purpose: a gap in the list must not keep the lamp behind
        // it from being switched.
        made.objectList = {nullptr, &lamp};
        made.turnOn = true;
    });
    world.frames(2);
    EXPECT_FALSE(lamp.isOn());
    key.Unlock();
    world.frames(1);
    EXPECT_TRUE(lamp.isOn());
    key.Lock();
    world.frames(1);
    EXPECT_TRUE(lamp.isOn()) << "nothing is taken back";
}

TEST_F(RelayLocks, CanSwitchOnlyAtTheStart) {
    // Takes the base type DecisionLock, so the same preparation fits ActivationLock as well.
    const auto onLoad = [&](DecisionLock& made) {
        made.objectList = {&lamp};
        made.turnOn = made.onLoadOnly = true;
    };
    lock<DecisionLock>(onLoad);
    world.frames(1);
    key.Unlock();
    world.frames(2);
    EXPECT_FALSE(lamp.isOn());
    // The key is open by now, so this lock meets it unlocked at its start and switches the lamp.
    // The one above started with a locked key and had to ignore the later unlocking.
    lock<ActivationLock>(onLoad);
    world.frames(1);
    EXPECT_TRUE(lamp.isOn());
}

TEST_F(RelayLocks, ShowWhatBecameWetOnceItCounts) {
    WetDryTester& test = world.make<WetDryTester>("Test", [&](WetDryTester& made) {
        made.unlockKeyId = "rain";
        made.wetKey = &key;
        made.wetObject = &lamp;
    });
    key.Unlock();
    world.steps(1);
    EXPECT_FALSE(lamp.isOn());
    // Now the saved "rain" state holds, but the wet key is closed before the next step. The lamp
    // must wait until both hold at once; the unlocking made before the rain does not count
    // afterwards.
    GameSave::currentSave->SetKeyState("rain", true);
    key.Lock();
    world.steps(1);
    EXPECT_FALSE(lamp.isOn());
    key.Unlock();
    world.steps(1);
    EXPECT_TRUE(lamp.isOn());
    // Once it has shown its object the tester has nothing left to watch and is disabled.
    EXPECT_FALSE(test.isEnabled());
}

TEST_F(RelayLocks, ABlendEndsInTheAnimatorsNumber) {
    world.add<Animation>();
    SceneObject& gate = *spawn(templates::find("hero"));
    Animator& animator = gate.add<Animator>([](Animator& a) { a.data = "figure"; });
    const Ref<AnimationLock> still = &gate.add<AnimationLock>([&](AnimationLock& made) {
        made.key = {&key};
        made.unlockTrigger = "speed";
        made.transitionTime = 2;
    });
    world.steps(1);
    key.Unlock();
    // At 0.02 s a step, 50 steps are 1 s of the 2 s blend, hence a value of 0.5. The next 55 bring
    // it to 2.1 s, just past the end.
    world.steps(50);
    EXPECT_NEAR(animator.getFloat("speed"), 0.5f, 0.02f);
    world.steps(55);
    // The Ref turns false when its component is gone: the lock removes itself after the blend and
    // leaves the number at its final value.
    EXPECT_FALSE(still);
    EXPECT_GE(animator.getFloat("speed"), 1);
}

TEST_F(RelayLocks, AnAnimatorIsAtOnceInTheStateOfWhatWasOpenBefore) {
    world.add<Animation>();
    // Opened before the eye exists, so its lock has no change to see and must put the animator
    // into "Awake" at its start.
    key.Unlock();
    SceneObject& eye = *spawn(templates::find("bosses/truth_eye"));
    eye.add<AnimationLock>([&](AnimationLock& made) {
        made.key = {&key};
        made.openState = "Awake";
    });
    world.frames(2);
    EXPECT_TRUE(eye.get<Animator>()->isPlaying("Awake", 1));
}

TEST_F(RelayLocks, SendWhatOthersAnswerByName) {
    ButtonTarget &worked = world.make<ButtonTarget>(), &called = world.make<ButtonTarget>();
    lock<KeyButtonTrigger>([&](KeyButtonTrigger& made) { made.target = &worked; });
    lock<MessageTrigger>([&](MessageTrigger& made) {
        made.target = &called.object();
        made.message = "Trigger";
    });
    lock<TriggerLock>([&](TriggerLock& made) { made.receiveSignal = {&called.object()}; });
    world.frames(1);
    key.Unlock();
    world.frames(2);
    EXPECT_TRUE(worked.IsTriggered());
    EXPECT_TRUE(called.IsTriggered());
    // Exactly one error is wanted. None would mean that TriggerLock sent nothing, and a second
    // that another message missed its receiver.
    EXPECT_EQ(world.log.errors().size(), 1u) << "nobody waits for DoActivateTrigger";
}

TEST_F(RelayLocks, SendLaterButNeverForAnEarlierVisit) {
    ButtonTarget &now = world.make<ButtonTarget>(), &again = world.make<ButtonTarget>();
    const auto tell = [&](ButtonTarget& target) {
        lock<DelayedTrigger>([&](DelayedTrigger& made) {
            made.target = &target.object();
            made.delayTime = 0.5f;
        });
        // This step lets the trigger start before the key changes. So the first one sees the key
        // locked and then opened, while the second finds it open already and takes that for an
        // earlier visit.
        world.steps(1);
    };
    tell(now);
    key.Unlock();
    tell(again);
    // With the step inside tell, 21 steps or 0.42 s have passed since the unlocking, short of the
    // 0.5 s delay. After 40 more it is 1.22 s.
    world.steps(20);
    EXPECT_FALSE(now.IsTriggered());
    world.steps(40);
    EXPECT_TRUE(now.IsTriggered());
    EXPECT_FALSE(again.IsTriggered());
}

TEST_F(RelayLocks, SendLaterForAKeyThatNoVisitRemembers) {
    ButtonTarget& target = world.make<ButtonTarget>();
    key.uniqueId.clear();
    lock<DelayedTrigger>([&](DelayedTrigger& made) {
        made.target = &target.object();
        made.delayTime = 0.1f;
    });
    world.steps(10);
    EXPECT_FALSE(target.IsTriggered());
    key.Unlock();
    // Ten steps are 0.2 s, twice the delay.
    world.steps(10);
    EXPECT_TRUE(target.IsTriggered());
}

TEST_F(RelayLocks, SpawnOnceInAVisit) {
    CollectableKey& original = world.make<CollectableKey>();
    lock<SpawnOnUnlock>([&](SpawnOnUnlock& made) {
        made.templateToSpawn = &original.object();
        made.keyId = "key_of_the_tower";
        made.object().setPosition({1, 2, 3});
    });
    key.Unlock();
    for (int i = 0; i < 4; ++i) {
        world.frames(1);
        // The four frames see the key open, closed, open and closed, as i = 0 and i = 2 lock it
        // and i = 1 unlocks it. That makes two openings, yet one copy is allowed. The unlocking at
        // i = 3 comes after the last frame.
        i % 2 ? key.Unlock() : key.Lock();
    }
    int copies = 0;
    // The template is itself a live object among the roots, so it has to be left out of the count.
    // A copy takes its id and position from the spawner.
    for (const SceneObject& one : scenes::active().roots())
        if (const auto* made = one.get<CollectableKey>(); made && made != &original) {
            ++copies;
            EXPECT_EQ(made->keyId, "key_of_the_tower");
            EXPECT_EQ(one.position(), Vec3(1, 2, 3));
        }
    EXPECT_EQ(copies, 1);
}

TEST_F(RelayLocks, AnActivatorCountsFrames) {
    world.make<ObjectActivator>("Activator", [&](ObjectActivator& made) {
        made.objects = {&lamp};
        made.framesToWait = 3;
    });
    world.frames(2);
    EXPECT_FALSE(lamp.isOn());
    world.frames(1);
    EXPECT_TRUE(lamp.isOn());
}

TEST_F(RelayLocks, KeysOfAKindAreCounted) {
    EXPECT_FALSE(CollectableKey::UseKey(KeyType::Forest));
    CollectableKey& forest = world.make<CollectableKey>("Key", [](CollectableKey& made) {
        made.keyId = "key_forest";
        made.keyType = KeyType::Forest;
    });
    world.steps(1);
    forest.Trigger();
    world.steps(70);
    // Trigger only starts the jump. The key is counted and saved when it ends, between step 70 and
    // step 80.
    EXPECT_EQ(CollectableKey::KeyCount(KeyType::Forest), 0) << "it still jumps";
    world.steps(10);
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("key_forest"));
    // The first call spends the only key, so the second must fail just as the call at the top did
    // with none collected.
    EXPECT_TRUE(CollectableKey::UseKey(KeyType::Forest));
    EXPECT_FALSE(CollectableKey::UseKey(KeyType::Forest));
}

TEST_F(RelayLocks, AStormDrawsUpAndAwayWithinSeconds) {
    Light& sun = createObject("Sun").add<Light>([](Light& light) { light.intensity = 2; });
    // The sun's 2 and this rate of 100 are the values the weather works between: the clear sky
    // must return to 2, and the full storm must reach 100.
    const ParticleSystem& rain =
        lamp.add<ParticleSystem>([](ParticleSystem& made) { made.rate = 100; });
    lock<PassingWeather>([&](PassingWeather& made) {
        made.weather = &lamp;
        made.darkens = {&sun};
        made.changeTime = 2;
    });
    // Each row is about one second of the two-second change: the light falls by 1 and the rate
    // grows by 50. The fourth row checks that both stay at their limits, and the lamp, which
    // carries the rain, goes off only when the change back is complete.
    const struct {
        bool comes;
        float light, drops;
        bool on;
    } seconds[] = {{false, 2, 0, false}, {true, 1, 50, true},  {true, 0, 100, true},
                   {true, 0, 100, true}, {false, 1, 50, true}, {false, 2, 0, false}};
    for (const auto& second : seconds) {
        second.comes ? key.Unlock() : key.Lock();
        world.frames(61);
        EXPECT_NEAR(sun.intensity, second.light, 0.05f);
        EXPECT_NEAR(rain.rate, second.drops, 2);
        EXPECT_EQ(lamp.isOn(), second.on);
    }
}
