/*
 * Puts slimes, sludges and the pipes that release them into a running world and judges them by the
 * player's health, the state of the enemies and the lists and counts the pipes keep. A test meets
 * or spawns its enemies, sets up what they depend on (a wave, a key, prefabs), lets time pass and
 * then looks at the result. Where only the enemies matter, the player is in god mode; where a blow
 * is to be felt, his health is read before the enemy appears.
 */
#include "engine/physics/body.h"
#include "game/battles/enemy_wave.h"
#include "game/core/base_key.h"
#include "game/enemies/slimes/ai_slime.h"
#include "game/enemies/slimes/ai_sludge_brain.h"
#include "game/enemies/slimes/slime_spawn.h"
#include "game/enemies/slimes/sludge_spawner.h"
#include "tests/game/enemies/foes.h"

namespace {

// Collects the brains of one type that still live, passing over those in the world whose IsAlive
// is already false. A test that kills an enemy can therefore count what came out of it without
// counting the dead one too.
template <class Brain>
std::vector<Ref<Brain>> living() {
    std::vector<Ref<Brain>> found;
    for (Brain* one : world().all<Brain>())
        if (one->IsAlive()) found.emplace_back(one);
    return found;
}

}  // namespace

TEST_F(Foes, ASlimeStrikesAfterSomeHopsAndOncePerAttack) {
    auto& slime = meet<AI_Slime>("enemies/slime", {0, 0, 4});
    const int before = player->GetHealth();
    // The wait ends with the first loss of health, so the next check sees what one strike has
    // cost: exactly one point.
    EXPECT_TRUE(within(12, [&] { return player->GetHealth() < before; }));
    EXPECT_EQ(player->GetHealth(), before - 1);
    EXPECT_EQ(slime.state, State::Attack);
}

TEST_F(Foes, ASlimesHalvesBelongToItsBattle) {
    player->SetGodMode(true);
    SceneObject& place = createObject("Wave");
    auto& wave = place.add<EnemyWave>();
    auto& slime = meet<AI_Slime>("enemies/slimes/large", {0, 0, 12});
    // Slime and wave are told of each other, and this before the blow, so that the halves can take
    // over the bond when the large one dies.
    slime.SetWave(&wave);
    wave.AddBrain(slime);
    // The wave is told to end while the slime is still alive. That it hasn't finished further down
    // then rests on the two halves that live on.
    wave.ManuallyEndWave();
    world.steps(2);
    hit(slime, 100);
    world.steps(5);
    const auto halves = living<AI_Slime>();
    ASSERT_EQ(halves.size(), 2u);
    EXPECT_FALSE(wave.HasFinished());
    EXPECT_EQ(halves[0]->size, AI_Slime::SlimeSize::Medium);
    EXPECT_FALSE(hit(*halves[0], 100)) << "not by the same blow";
    EXPECT_TRUE(within(3, [&] { return halves[0]->state == State::Patrol; })) << "it has landed";
}

TEST_F(Foes, APipeOnlyLetsSlimesOutForWhichThereIsRoom) {
    player->SetGodMode(true);
    SceneObject& place = createObject("Pipe");
    place.setPosition(player->object().position() + Vec3(0, 1, 30));
    // A large slime lies under the pipe's object before the pipe itself is added. It is the one
    // entry expected in the list while the key is still locked.
    spawn(templates::find("enemies/slimes/large"), place.position() + Vec3(5, 0, 0), noTurn,
          &place);
    auto& lever = createObject("Lever").add<BaseKey>();
    auto& pipe = place.add<SlimeSpawn>([&](SlimeSpawn& it) {
        it.key = {&lever};
        it.slime1Prefab = templates::find("enemies/slimes/small");
        it.slime2Prefab = templates::find("enemies/slime");
        it.slime4Prefab = templates::find("enemies/slimes/large");
        // The limit counts amounts and not bodies: the large slime takes 4 of the 5, which leaves
        // room for a small one of amount 1. Hence a count of 5 with a list of two.
        it.maxSlimeCount = 5;
        it.minTimeBetweenSpawn = it.maxTimeBetweenSpawn = 0.1f;
    });
    world.frames(20, Clock::stepTime);
    EXPECT_EQ(pipe.slimeList.size(), 1u) << "it is shut";
    lever.Unlock();
    world.frames(50, Clock::stepTime);
    EXPECT_EQ(pipe.currentSlimeCount, 5);
    ASSERT_EQ(pipe.slimeList.size(), 2u);
    EXPECT_EQ(pipe.slimeList.back()->slimeAmount, 1);
}

TEST_F(Foes, AnotherPipeLetsItsListOutOneByOneAndIsEmptyThen) {
    player->SetGodMode(true);
    SceneObject& place = createObject("Pipe");
    place.setPosition(player->object().position() + Vec3(0, 1, 30));
    auto& lever = createObject("Lever").add<BaseKey>();
    auto& pipe = place.add<SlimeSpawnFixed>([&](SlimeSpawnFixed& it) {
        it.key = {&lever};
        // The order matters: entries come out from the front, and index ends at 2, one past the
        // last of the two.
        it.slimeList = {templates::find("enemies/slime"), templates::find("enemies/slimes/small")};
        it.minTimeBetweenSpawn = it.maxTimeBetweenSpawn = 0.2f;
    });
    world.frames(20, Clock::stepTime);
    EXPECT_EQ(living<AI_Slime>().size(), 0u);
    lever.Unlock();
    world.frames(3, Clock::stepTime);
    EXPECT_EQ(living<AI_Slime>().size(), 1u) << "the first one comes at once";
    world.frames(60, Clock::stepTime);
    EXPECT_EQ(living<AI_Slime>().size(), 2u);
    EXPECT_EQ(pipe.index, 2);
}

TEST_F(Foes, ASludgeDropsOnThePlayerAndBurstsIntoThree) {
    const int before = player->GetHealth();
    auto& sludge = meet<AI_SludgeBrain>("enemies/sludge", {0, 0, 5});
    EXPECT_TRUE(within(8, [&] { return player->GetHealth() < before; }));
    // God mode has to wait until here, as the drop above is recognised by the health it takes.
    player->SetGodMode(true);
    hit(sludge, 100);
    world.steps(2);
    const auto pieces = living<AI_SludgeBrain>();
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_TRUE(within(4, [&] { return pieces[0]->state != State::Idle; })) << "it looks for him";
}

TEST_F(Foes, ASludgesTouchAloneIsHarmless) {
    const int before = player->GetHealth();
    auto& sludge = meet<AI_SludgeBrain>("enemies/sludge", {0, 0, 1.2f});
    for (int i = 0; i < 40; ++i) {
        // The push changes its sign every two steps (i % 4 gives 0, 1 for -3 and 2, 3 for +3), so
        // the sludge is driven to and fro at close range instead of drifting off.
        sludge.object().get<Body>()->setVelocity({0, 0, i % 4 < 2 ? -3.0f : 3.0f});
        world.steps(1);
    }
    // Had a slam begun, a loss of health would say nothing about touching, so the test stops here
    // in that case.
    ASSERT_FALSE(sludge.doSlam);
    EXPECT_EQ(player->GetHealth(), before);
}

TEST_F(Foes, ASludgeThatIsShotFromAfarComes) {
    player->SetGodMode(true);
    // The start has to lie beyond visionDistance, or the condition below would hold before the
    // sludge had moved at all.
    auto& sludge = meet<AI_SludgeBrain>("enemies/sludge", {0, 0, 20});
    hit(sludge, 4);
    EXPECT_TRUE(within(10, [&] {
        return sludge.DistanceToPoint(player->object().position()) < sludge.visionDistance;
    }));
}

TEST_F(Foes, APipeOfSludgeKeepsItsNumber) {
    player->SetGodMode(true);
    SceneObject& place = createObject("Pipe");
    place.setPosition(player->object().position() + Vec3(0, 0, 30));
    auto& pipe = place.add<SludgeSpawner>([](SludgeSpawner& it) {
        it.sludgePrefab = templates::find("enemies/slimes/small_sludge");
        // The blob is made as a child of the pipe and switched off before the pipe begins its
        // work.
        it.blob = &createObject("Blob", &it.object());
        it.blob->setOn(false);
        it.timeToWait = 0.2f;
        it.maxSpawnCount = 2;
    });
    world.frames(300, Clock::stepTime);
    ASSERT_EQ(pipe.sludgeList.size(), 2u);
    // One of the two is struck down, and after a further wait the list is again to hold exactly
    // maxSpawnCount entries.
    hit(*pipe.sludgeList.front(), 100);
    world.frames(120, Clock::stepTime);
    EXPECT_EQ(pipe.sludgeList.size(), 2u);
}
