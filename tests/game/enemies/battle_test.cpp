/*
 * Plays battles from the key that sets them off to the victory that is written into the save. The
 * fixture builds a battle as an object with waves below it, its own key and the component under
 * test. A test then unlocks the shared trigger, lets the world step, kills whoever has come and
 * asks the save whether the battle's id is unlocked. Progress lives in the static current save, so
 * a second battle with the same id within one test finds the first one's victory.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "game/actors/corpses/ragdoll_control.h"
#include "game/actors/game_tools.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/ai/ai_brain.h"
#include "game/battles/enemy_spawner.h"
#include "game/battles/enemy_wave.h"
#include "game/battles/enemy_wave_controller.h"
#include "game/battles/hanging_start.h"
#include "game/core/game_save.h"
#include "game/effects/spawn_effect.h"
#include "tests/game/core/memory_store.h"
#include "tests/game/enemies/enemy_world.h"

namespace {

class Battles : public testing::Test {
protected:
    // The body runs once all members exist, so the world can make the trigger. The save is static
    // and would carry won ids from test to test, hence a new one each time.
    Battles() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        trigger = &world.make<BaseKey>("Trigger");
    }

    // Makes one child for each enemy and adds the wave itself last, when its places exist. With
    // count 3 and mayBeLeft 1 the next wave may start after the second kill, when one enemy still
    // lives.
    EnemyWave& wave(SceneObject& battle, int count, int mayBeLeft = 0) {
        SceneObject& object = createObject("Wave", &battle);
        for (int i = 0; i < count; ++i)
            createObject("Place", &object).add<WaveEnemy>([&](WaveEnemy& enemy) {
                enemy.enemyTemplate = grunt;
            });
        // It hangs two levels below the wave, and the counts in the tests hold only if such a
        // place is passed over.
        createObject("Aside", &createObject("Folder", &object)).add<WaveEnemy>();  // doesn't count
        return object.add<EnemyWave>([&](EnemyWave& wave) {
            wave.spawnDelay = 0;
            wave.nextWaveKillThreshold = mayBeLeft;
        });
    }
    template <class T>
    T& battle(std::string id, const std::function<void(SceneObject&)>& fill, float delay = 0) {
        // Waves and the battle's own key are put on the object before the component that works
        // with them. That own key carries the id that a victory unlocks, while the trigger is only
        // what the battle waits for.
        SceneObject& object = createObject("Battle");
        fill(object);
        object.add<BaseKey>([&](BaseKey& key) { key.uniqueId = id; });
        return object.add<T>([&](T& it) {
            it.key = {trigger};
            it.startDelayTime = delay;
        });
    }
    /// Those who live.
    std::vector<AI_Brain*> enemies() {
        std::vector<AI_Brain*> all;
        // The dead may still be in the world for a while, so being found isn't enough.
        for (AI_Brain* brain : world.all<AI_Brain>())
            if (brain->IsAlive()) all.push_back(brain);
        return all;
    }
    void kill(int count) {
        // The list is taken once, before the first one dies, so the indices don't shift under the
        // loop. At least count enemies have to be alive.
        const auto all = enemies();
        for (int i = 0; i < count; ++i) all[std::size_t(i)]->dmg->SetHealth(0);
    }
    static bool isWon(std::string_view id) { return GameSave::currentSave->IsKeyUnlocked(id); }

    // Stands before the world, so it is made earlier and outlives it.
    MemoryStore store;
    EnemyWorld world;
    Ref<SceneObject> grunt = templates::find("enemies/grunt");
    Ref<BaseKey> trigger;
};

}  // namespace

TEST_F(Battles, WavesFollowOneAnotherAndTheVictoryIsRemembered) {
    const auto fill = [&](SceneObject& object) {
        wave(object, 3, 1);
        wave(object, 2);
    };
    auto& fight = battle<EnemyWaveController>("example_battle", fill);
    // Time starts at a fifth of its speed and is back at 1 when the curve ends. Three steps after
    // the victory it is still below half, and 120 frames of 0.02, 2.4 seconds, outlast it.
    fight.timeSlowdown = Curve({{0, 0.2f}, {1, 1}});
    fight.dissolveCorpses = true;
    world.steps(100);
    EXPECT_EQ(enemies().size(), 0u);
    trigger->Unlock();
    world.steps(60);
    ASSERT_EQ(enemies().size(), 3u);
    EXPECT_TRUE(enemies()[0]->alwaysKnowWherePlayerIs);
    EXPECT_FALSE(enemies()[0]->cullAtRange);
    EXPECT_TRUE(RagdollControl::dissolveCorpses);
    kill(1);
    world.steps(60);
    // Two are alive and only one may be left, so the second wave still holds back.
    EXPECT_EQ(enemies().size(), 2u);
    kill(1);
    world.steps(60);
    EXPECT_EQ(enemies().size(), 3u) << "one is left of the first wave";
    EXPECT_FALSE(isWon("example_battle"));
    // The survivor of the first wave has to fall too: one of the three is his.
    kill(3);
    world.steps(3);
    EXPECT_TRUE(isWon("example_battle"));
    EXPECT_LT(Clock::timeScale(), 0.5f);
    world.frames(120, 0.02);
    EXPECT_EQ(Clock::timeScale(), 1);
    EXPECT_FALSE(RagdollControl::dissolveCorpses);

    // The trigger is still unlocked, so only the remembered victory can keep this battle from
    // starting.
    auto& again = battle<EnemyWaveController>("example_battle", fill);
    world.steps(200);
    EXPECT_FALSE(again.object().isOnInScene());
    EXPECT_EQ(enemies().size(), 0u);
    EXPECT_EQ(Clock::timeScale(), 1);

    auto& repeated = battle<EnemyWaveController>("example_battle", fill);
    // Set before the first step, so the battle already knows it when it looks at the save.
    repeated.repeatBattle = repeated.dissolveCorpses = true;
    world.steps(100);
    EXPECT_EQ(enemies().size(), 3u);
}

// The flag is static and outlives the battle that set it, so a battle destroyed in the middle has
// to take it back.
TEST_F(Battles, CorpsesStayAgainWhenABattleIsLeft) {
    auto& fight = battle<EnemyWaveController>("example_battle",
                                              [&](SceneObject& object) { wave(object, 1); });
    fight.dissolveCorpses = true;
    trigger->Unlock();
    world.steps(5);
    EXPECT_TRUE(RagdollControl::dissolveCorpses);
    fight.object().destroy();
    world.steps(1);
    EXPECT_FALSE(RagdollControl::dissolveCorpses);
}

TEST_F(Battles, WhoJoinsAWaveCounts) {
    EnemyWave* first = nullptr;
    // The callback runs inside battle(), so the pointer is set before the next line.
    battle<EnemyWaveController>("example_battle",
                                [&](SceneObject& object) { first = &wave(object, 1); });
    trigger->Unlock();
    world.steps(60);
    const Ref<SceneObject> half = spawn(grunt, Vec3(0));
    first->AddBrain(*half->get<AI_Brain>());
    // Relies on the wave's own enemy being first in the list; the one who joined then keeps the
    // battle open.
    enemies()[0]->dmg->SetHealth(0);
    world.steps(10);
    EXPECT_FALSE(isWon("example_battle"));
    // He is destroyed without being killed, and the wave must not wait for him any longer.
    half->destroy();
    world.steps(3);
    EXPECT_TRUE(isWon("example_battle"));
}

TEST_F(Battles, ASpawnerThatStartsAtLoadWaitsForItsDelay) {
    // Set before the spawner exists and without Unlock(), so the spawner has to look at the key's
    // state itself.
    trigger->active = true;
    battle<EnemySpawner>(
        "example_ambush", [&](SceneObject& object) { wave(object, 2); }, 0.5f);
    world.steps(20);
    EXPECT_FALSE(isWon("example_ambush"));
    world.steps(70);
    ASSERT_EQ(enemies().size(), 2u);
    kill(2);
    world.steps(3);
    EXPECT_TRUE(isWon("example_ambush"));
    battle<EnemySpawner>("example_ambush", [&](SceneObject& object) { wave(object, 2); });
    world.steps(100);
    EXPECT_EQ(enemies().size(), 0u) << "only once";
}

TEST_F(Battles, ARepeatedOneEndsWithItsEndKey) {
    BaseKey& end = world.make<BaseKey>("End");
    auto& spawner =
        battle<EnemySpawnerRepeat>("example_ambush", [&](SceneObject& object) { wave(object, 1); });
    spawner.endKey = &end;
    trigger->Unlock();
    for (int i = 0; i < 3; ++i) {
        world.steps(70);
        ASSERT_EQ(enemies().size(), 1u);
        // Unlocked while the third enemy lives, so his death closes the last round. The 200 steps
        // below would be enough for a fourth, as each round gets only 70.
        if (i == 2) end.Unlock();
        kill(1);
    }
    world.steps(200);
    EXPECT_EQ(enemies().size(), 0u);
    EXPECT_TRUE(isWon("example_ambush"));
}

// The counter is an index into the list: at 1 it picks the second battle, the one with two
// enemies. Winning raises it to 2.
TEST_F(Battles, ASelectionStartsTheNextOneThatIsNotWon) {
    constexpr const char* counter = "example_ambush";
    GameSave::currentSave->AddToCountKey(counter, 1);
    std::vector<Ref<SceneObject>> waiting;
    for (const int size : {1, 2, 3}) {
        SceneObject& object = createObject("Battle");
        // Switched off before anything is added, so the battles rest until the selection turns one
        // on.
        object.setOn(false);
        wave(object, size);
        object.add<BaseKey>();
        object.add<EnemyWaveController>();
        waiting.push_back(&object);
    }
    // The return type has to be spelled out, or the lambda would return the object by value.
    const auto select = [&]() -> SceneObject& {
        SceneObject& object = createObject("Selection");
        object.add<BaseKey>([](BaseKey& key) {
            key.uniqueId = "example_battle";
            key.saveGameOnChange = true;
        });
        object.add<GrimaceFightSelection>([&](GrimaceFightSelection& selection) {
            selection.key = {trigger};
            selection.countKeyId = counter;
            selection.waves = waiting;
        });
        return object;
    };
    select();
    world.steps(2);
    trigger->Unlock();
    world.steps(60);
    ASSERT_EQ(enemies().size(), 2u);
    EXPECT_FALSE(isWon("example_battle"));
    kill(2);
    world.steps(3);
    EXPECT_TRUE(isWon("example_battle"));
    EXPECT_EQ(GameSave::currentSave->GetCountKey(counter), 2);
    // A second save on the same slot reads what was stored, so this shows that the raised count
    // has left memory.
    GameSave stored("slot1");
    stored.Load(true);
    EXPECT_EQ(stored.GetCountKey(counter), 2) << "who quits now gets the next battle for free";
    // Held as a Ref, which can still be asked after the object is gone.
    const Ref<SceneObject> later = &select();
    world.steps(2);
    EXPECT_FALSE(later) << "it was won here";
}

TEST_F(Battles, WhoHangsWakesWhereHeLands) {
    // The blow comes first because the trigger stays unlocked once used: in the other order the
    // second hanger would be let go at once.
    for (const bool isStruck : {true, false}) {
        const Ref<SceneObject> hanger = spawn(grunt, Vec3(0, 2, 20));
        SceneObject& landing = createObject("Landing");
        landing.setPosition({2, 0, 18});
        AI_Brain& brain = *hanger->get<AI_Brain>();
        hanger->add<HangingStart>([&](HangingStart& hanging) {
            hanging.key = {trigger};
            hanging.reactivate = {&brain, hanger->get<CharacterMovementControl>()};
            hanging.targetSpawnPoint = &landing;
            hanging.wakesInFight = true;
            hanging.jumpTween = Curve({{0, 0}, {0.5f, 0.2f}, {1, 0}});
        });
        world.frame(0.3);
        world.steps(50);
        EXPECT_LT(distance(hanger->position(), {0, 2, 20}), 0.01f);
        EXPECT_TRUE(brain.anim->isPlaying("Hang"));
        if (isStruck)
            hanger->get<Damageable>()->ReceiveDamage({.from = {0, 2, 15}});
        else
            trigger->Unlock();
        AI_Brain::Pause();  // he is let go by what the player holds up
        world.steps(50);
        EXPECT_FALSE(brain.isEnabled());
        EXPECT_LT(distance(hanger->position(), {0, 2, 20}), 0.01f);
        AI_Brain::Resume();
        // After 15 steps he is still above 1.2 on his way from 2 down to 0, and the brain stays
        // off. After 31 he has landed and thinks again.
        world.steps(15);
        EXPECT_FALSE(brain.isEnabled());
        EXPECT_GT(hanger->position().y, 1.2f);
        world.steps(16);
        EXPECT_TRUE(brain.isEnabled());
        EXPECT_TRUE(brain.IsInCombat());
        EXPECT_LT(distance(hanger->position(), landing.position()), 0.5f);
        EXPECT_FALSE(hanger->get<Body>()->isKinematic);
        hanger->destroyNow();
    }
}

TEST_F(Battles, TheirSignEndsAMomentAfterTheEnemyHasCome) {
    const Ref<SceneObject> sign = spawn(templates::find("effects/spawn_sign"), Vec3(0));
    // Left alone, the sign outlasts these 50 steps. Its end counts from DidSpawnEnemy: still there
    // after 30 steps, gone after 70.
    world.steps(50);
    sign->get<SpawnEffect>()->DidSpawnEnemy();
    world.steps(30);
    EXPECT_TRUE(sign);
    world.steps(40);
    EXPECT_FALSE(sign);
}
