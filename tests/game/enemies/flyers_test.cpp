/*
 * Lets flying and crawling enemies loose on the player and follows them through their states until
 * they bite, return or fall, and checks what takes an enemy's place when chance replaces him.
 * Enemies come from their templates, and within() steps the world until the awaited state or a
 * deadline. Most tests put the player in god mode, so that he lasts as long as they watch.
 */
#include "engine/render/line_renderer.h"
#include "game/ai/ai_sibling.h"
#include "game/enemies/accessories/enemy_randomizer.h"
#include "game/enemies/crawlers/ai_slug_hands.h"
#include "game/enemies/flyers/ai_bat.h"
#include "game/enemies/flyers/ai_drone.h"
#include "game/world/signals/kill_key.h"
#include "tests/game/enemies/foes.h"

TEST_F(Foes, ABatFluttersToThePlayerAndBites) {
    const int before = player->GetHealth();
    auto& bat = meet<AI_Bat>("enemies/bat", {0, 0, 7});
    // Ends as soon as his health drops, so the bat is still in its attack and a second bite has
    // had no time.
    EXPECT_TRUE(within(20, [&] { return player->GetHealth() < before; }));
    EXPECT_EQ(bat.state, State::Attack);
    EXPECT_EQ(player->GetHealth(), before - 1) << "once a bite";
}

TEST_F(Foes, ABatWithoutSiblingsComesAllTheSame) {
    player->SetGodMode(true);
    const auto bat =
        spawn(templates::find("enemies/bat"), player->object().position() + Vec3(0, 0, 7));
    // Off before its first step, so the sibling is gone by the time the bat starts.
    bat->setOn(false);
    bat->get<AI_Sibling>()->destroy();
    world.frames(1);
    bat->setOn(true);
    EXPECT_TRUE(within(5, [&] { return bat->get<AI_Bat>()->state == State::Chase; }));
}

TEST_F(Foes, ABatWakesThoseBesideIt) {
    player->SetGodMode(true);
    auto& far = meet<AI_Bat>("enemies/bat", {0, 0, 40});
    const auto near =
        spawn(templates::find("enemies/bat"), player->object().position() + Vec3(0, 0, 7));
    // Only the near bat knows the other, which at 40 has to be woken by it.
    near->get<AI_Sibling>()->siblingList = {far.object().get<AI_Sibling>()};
    EXPECT_TRUE(within(5, [&] { return far.state == State::Chase; }));
}

TEST_F(Foes, ABatStaysBelowTheCeiling) {
    player->SetGodMode(true);
    const Vec3 here = player->object().position() + Vec3(20, 0, 20);
    block("Ceiling", here + Vec3(0, 3, 0), {30, 0.4f, 30});
    const auto bat = spawn(templates::find("enemies/bat"), here);
    bat->get<AI_Bat>()->SetState(State::Chase);
    // On top of the ceiling, which spans 2.8 to 3.2, so the chase pulls the bat up against its
    // underside.
    player->object().setPosition(here + Vec3(0, 3.2f, 0));
    float highest = here.y;
    for (int i = 0; i < 100; ++i) {
        world.steps(1);
        highest = std::max(highest, bat->position().y);
    }
    EXPECT_LT(highest, here.y + 2.8f);
}

TEST_F(Foes, ADroneFiresItsVolleyAndComesBackToItsMaster) {
    player->SetGodMode(true);
    SceneObject& master = createObject("Master");
    master.setPosition(player->object().position() + Vec3(0, 1.2f, 8));
    auto& drone = meet<AI_Drone>("enemies/drone", {2, 1.2f, 8});
    drone.master = &master;
    // The drone starts at just this place beside its master and has to come back to it.
    drone.startOffset = {2, 0, 0};
    drone.SetState(State::Shoot);
    ASSERT_TRUE(within(4, [&] { return drone.state == State::DecideAttack; }));
    EXPECT_TRUE(within(4, [&] { return drone.state == State::Idle; }));
    EXPECT_TRUE(within(4, [&] {
        return distance(drone.object().position(), master.position() + drone.startOffset) < 0.3f;
    }));
}

TEST_F(Foes, ASlugDropsAtTheEdgeAndBeginsAnew) {
    player->SetGodMode(true);
    const Vec3 edge = player->object().position() + Vec3(20, 6, 20);
    // The ledge's top is level with edge and runs 4 to either side of it, so the slug starts at -2
    // and must pass 3.5 before it drops.
    block("Ledge", edge - Vec3(0, 0.5f, 0), {4, 1, 8});
    const auto object = spawn(templates::find("enemies/slug_hands"), edge + Vec3(0, 0, -2));
    world.steps(1);
    auto& slug = *object->get<AI_SlugHands>();
    ASSERT_TRUE(within(2, [&] { return slug.state == State::Idle; }));
    EXPECT_TRUE(within(9, [&] { return slug.state == State::Jump; }));
    EXPECT_GT(object->position().z, edge.z + 3.5f);
    // The colons reach the global function, which the fixture's member of the same name hides.
    EXPECT_GE(::world().all<SlugSpike>().size(), 2u);
    ASSERT_TRUE(within(4, [&] { return slug.state == State::Idle; }));
    EXPECT_LT(object->position().z, edge.z);
}

TEST_F(Foes, ARandomizerHandsThePlacesInAKeyOver) {
    auto& old = meet<AI_Brain>("enemies/grunt", {0, 0, 30});
    auto& key = createObject("Key").add<KillKey>([&](KillKey& it) { it.enemies = {&old}; });
    // The reference is dead once he is replaced; a Ref can still be asked.
    const Ref<AI_Brain> gone = &old;
    createObject("Chance").add<EnemyRandomizer>([](EnemyRandomizer& it) {
        // With weights 1 and 0 the outcome is certain.
        it.enemyPrefabList = {{templates::find("enemies/bat"), 1},
                              {templates::find("enemies/slime"), 0}};
    });
    world.steps(3);
    EXPECT_FALSE(gone);
    ASSERT_TRUE(key.enemies.front());
    EXPECT_TRUE(key.enemies.front()->object().get<AI_Bat>());
    // The exchange must not pass for a kill.
    EXPECT_FALSE(key.active);
}
