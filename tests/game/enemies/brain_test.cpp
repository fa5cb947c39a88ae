// What all enemies share: what they see, how they find their way, who wakes whom.
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/physics/body.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_master.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/ai_patrol.h"
#include "game/ai/ai_sibling.h"
#include "game/ai/ai_wanderer.h"
#include "game/ai/combat_control.h"
#include "game/ai/combat_engager.h"
#include "game/ai/game_node.h"
#include "game/rooms/game_room.h"
#include "tests/game/enemies/enemy_world.h"

using State = AI_Brain::AIState;

namespace {

/// Counts who wakes it.
class Sleeper : public AI_Brain {
public:
    int woken = 0;
    int steps = 0;
    // Answers isLeaping(), by which a pause decides whether the body is held in the air.
    bool leaps = false;
    void WakeSibling() override { ++woken; }
    bool isLeaping() const override { return leaps; }
    // Doesn't call the brain's own step, so the count shows just whether steps reach this
    // component at all.
    void onStep() override { ++steps; }
};
COMPONENT(Sleeper, AI_Brain)

/// Looks at a place in every step, as brains do.
class Onlooker : public Component {
public:
    // Far outside the range of 10 that the test sets, so at first the requests have no effect.
    Vec3 place{0, 0, 100};
    void onStep() override { object().get<AILookAtIK>()->LookAt(place, 1); }
};
COMPONENT(Onlooker, Component)

Sleeper& makeSleeper(Vec3 place = Vec3(0)) {
    SceneObject& object = createObject("Sleeper");
    object.setPosition(place);
    // Health and animator come before the brain, so they are there when it is added.
    object.add<DamageableCharacter>();
    object.add<Animator>();
    return object.add<Sleeper>();
}

}  // namespace

// The player is placed by distance and by angle from straight ahead. Within 7 he is noticed from
// behind and through a wall, at 9 no longer. Farther off he must be in view, within visionDistance
// and not hidden. The view ends between 45 and 50 degrees to the side, although the call says 60.
TEST(Brain, SeesWhatIsInViewAndNoticesWhatIsClose) {
    struct Case {
        const char* what;
        float away, angle;
        bool isWalled, isSeen;
    };
    EnemyWorld world;
    Sleeper& brain = makeSleeper();
    brain.eyeLine = {0, 1, 0};
    brain.visionDistance = 20;
    // Reaches up to 3 and so covers the eyes at 1. It stands at 5, between the brain and a player
    // who is 7 or 15 ahead.
    SceneObject& wall = world.block({0, 0, 5}, {20, 6, 0.2f});
    for (const Case& one :
         {Case{"close behind", 7, 180, false, true}, Case{"close behind a wall", 7, 0, true, true},
          Case{"farther behind", 9, 180, false, false}, Case{"ahead", 15, 0, false, true},
          Case{"ahead behind a wall", 15, 0, true, false},
          Case{"at the edge of the view", 15, 45, false, true},
          Case{"beside it", 15, 50, false, false}, Case{"too far", 21, 0, false, false}}) {
        wall.setOn(one.isWalled);
        world.player->setPosition(turnAbout(axis::up, one.angle) * Vec3(0, 0, one.away));
        EXPECT_EQ(brain.CanSeePlayer(60, false), one.isSeen) << one.what;
    }
    // The last case has left the player 21 away, out of sight. Asked without an angle, the brain
    // goes by the room, so giving it another room changes the answer. Knowing where he is beats
    // distance and room, and a player who has just arrived beats even that.
    EXPECT_TRUE(brain.CanSeePlayer(false)) << "knows that he is somewhere in the room";
    brain.SetRoom(&world.make<GameRoom>("Elsewhere"));
    EXPECT_FALSE(brain.CanSeePlayer(false));
    brain.SetAlwaysKnowWherePlayerIs(true);
    EXPECT_TRUE(brain.CanSeePlayer(60, false));
    PlayerGlobal::instance->SetJustArrived();
    EXPECT_FALSE(brain.CanSeePlayer(60, false) || brain.CanSeePlayer(false)) << "not at once";
}

// SetState tells whether it changed anything. The state the brain already has is refused, an
// attack can't break into an interruption, and nothing follows Dead.
TEST(Brain, NobodyComesBackFromTheDead) {
    EnemyWorld world;
    Sleeper& brain = makeSleeper();
    world.steps(1);
    EXPECT_FALSE(brain.SetState(State::Idle)) << "is idle";
    EXPECT_TRUE(brain.SetState(State::Interrupt));
    brain.StartAttack();
    EXPECT_EQ(brain.state, State::Interrupt);
    EXPECT_TRUE(brain.SetState(State::Dead));
    EXPECT_FALSE(brain.SetState(State::Idle));
}

TEST(Brain, APauseGivesBackWhatItHasTaken) {
    EnemyWorld world;
    Sleeper &awake = makeSleeper(), &off = makeSleeper();
    world.steps(1);
    // Not 1, so that Resume must give back the speed it found and can't just set the usual one.
    awake.anim->speed = 0.7f;
    // Off before the pause began, so Resume has no right to switch it on.
    off.setEnabled(false);
    AI_Brain::Pause();
    const Sleeper& late = makeSleeper();
    const int before = awake.steps;
    world.steps(5);
    EXPECT_EQ(awake.steps, before);
    EXPECT_EQ(awake.anim->speed, 0);
    EXPECT_EQ(late.steps, 0) << "came during the pause";
    // Dying during the pause must not cost the animator its speed: it is given back below all the
    // same.
    awake.SetState(State::Dead);
    AI_Brain::Resume();
    world.steps(1);
    EXPECT_EQ(awake.steps, before + 1);
    EXPECT_EQ(awake.anim->speed, 0.7f);
    EXPECT_EQ(late.steps, 1);
    EXPECT_FALSE(off.isEnabled());
}

TEST(Brain, WhoLeapsStaysInTheAirDuringAPause) {
    EnemyWorld world;
    for (const bool leaps : {true, false}) {
        Sleeper& brain = makeSleeper({0, 20, 0});
        brain.object().add<Body>();
        brain.leaps = leaps;
        world.steps(1);
        AI_Brain::Pause();
        world.steps(20);
        // Compares with the flag itself, so one line covers both: who leaps stays above 19.9, the
        // other falls on while his brain rests.
        EXPECT_EQ(brain.object().position().y > 19.9f, leaps);
        AI_Brain::Resume();
        world.steps(20);
        // After the pause both fall, so the one who was held has got his body back.
        EXPECT_LT(brain.object().position().y, 19.5f);
        brain.object().destroyNow();
    }
}

TEST(Brain, RestsFarFromThePlayerButAPauseHolds) {
    EnemyWorld world;
    Sleeper& brain = makeSleeper({0, 0, 10});
    // The brain stands at 10. A player at 0 is 10 away and wakes it; at -10 he is exactly 20 away,
    // which is already too far.
    brain.object().add<RangedActivation>([](auto& it) { it.activationRange = 20; });
    const auto isAwakeAt = [&](float z) {
        world.player->setPosition({0, 0, z});
        world.steps(1);
        return brain.isEnabled();
    };
    EXPECT_TRUE(isAwakeAt(0));
    EXPECT_FALSE(isAwakeAt(-10));
    AI_Brain::Pause();
    // He is near again, but the pause outweighs the range. Only after Resume does his nearness
    // count.
    EXPECT_FALSE(isAwakeAt(0));
    AI_Brain::Resume();
    EXPECT_TRUE(isAwakeAt(0));
}

TEST(Brain, TheBattleLastsAsLongAsSomebodyFights) {
    EnemyWorld world;
    CombatControl& control = world.make<CombatControl>("Control");
    const auto fighter = [&] { return &world.make<CombatEngager>("Fighter"); };
    CombatEngager *calmed = fighter(), *killed = fighter(), *gone = fighter(), *asleep = fighter();
    world.steps(1);
    for (CombatEngager* one : {calmed, killed, gone, asleep}) one->Engage();
    // Engaging twice must not enter him twice, or the count would be 5.
    asleep->Engage();
    EXPECT_EQ(control.aiList.size(), 4u);
    // Four ways out of the fight: calmed, killed, destroyed and switched off. The list has to
    // forget each of them.
    calmed->Disengage();
    killed->object().send("OnDeath");
    gone->object().destroy();
    asleep->object().setOn(false);
    world.steps(1);
    // Asked while he is off, this doesn't enter him. He is back as soon as his object is on,
    // without a step between.
    asleep->Engage();
    EXPECT_EQ(control.aiList.size(), 0u);
    asleep->object().setOn(true);
    EXPECT_EQ(control.aiList.size(), 1u) << "goes on";
}

TEST(Brain, ABattleIsWonWhenTheLastOneFalls) {
    EnemyWorld world;
    world.add<Audio>(Audio::Output::silent, "test");
    world.make<CombatControl>("Control");
    // Each call brings a new fighter, who is the only one engaged, so his Disengage ends the
    // battle. Both healths are set before that, because the result is judged at that moment.
    const auto resultWhen = [&](float foesHealth, float playersHealth) {
        auto& foe = world.make<CombatEngager>("Fighter");
        foe.object().add<Damageable>();
        world.steps(1);
        foe.Engage();
        foe.object().get<Damageable>()->SetHealth(foesHealth);
        world.health->SetHealth(playersHealth);
        foe.Disengage();
        return std::string(audio::state("BattleResult"));
    };
    EXPECT_EQ(resultWhen(0, 1), "Won");
    EXPECT_EQ(resultWhen(1, 1), "Left");
    // Comes last, since the player doesn't live again afterwards.
    EXPECT_EQ(resultWhen(0, 0), "Left");
}

TEST(Pathfinder, AsksAnewWhenTheGoalHasMovedOrThereWasNoWay) {
    EnemyWorld world;
    world.block({0, 1, 5}, {30, 2, 1});
    // Its top is at 20.5 with no way up, so a path to it has to fail.
    SceneObject& island = world.block({0, 20, 0}, {5, 1, 5});
    navigation::rebuild();
    auto& finder = world.make<AI_Pathfinder>("Walker");
    world.steps(1);
    // Tells whether MoveToPoint asked for a new path. That is read before the step, in which the
    // answer arrives.
    const auto goTo = [&](Vec3 goal) {
        finder.MoveToPoint(goal, 1);
        const bool asks = finder.IsCreatingPath();
        world.steps(1);
        return asks;
    };
    EXPECT_FALSE(goTo({0.9f, 0, 0})) << "is there";
    EXPECT_TRUE(goTo({0, 0, 9}));
    EXPECT_TRUE(finder.HasPath());
    // Measured from the goal of the last request: 0.8 is within the reach of 1 and keeps the path,
    // 1.1 asks again.
    EXPECT_FALSE(goTo({0.8f, 0, 9}));
    EXPECT_TRUE(goTo({1.1f, 0, 9}));
    EXPECT_TRUE(goTo(island.position() + axis::up * 0.5f));
    EXPECT_TRUE(finder.PathFailed());
    // The goal hasn't moved, but a failed path isn't kept as an answer.
    EXPECT_TRUE(goTo(island.position() + axis::up * 0.5f));
    // The wall reaches 15 to either side, so the way around has two legs of over 15 each. That is
    // more than 12, though the goal is only 9 away.
    finder.maxPathLength = 12;
    EXPECT_TRUE(goTo({0, 0, 9})) << "around the wall it is farther";
    EXPECT_TRUE(finder.PathFailed());
    finder.maxPathLength = 150;
    EXPECT_TRUE(goTo({0, 0, 40}));
    // With the goal 40 away, a shift of 3 is let pass and one of 5 is not.
    EXPECT_FALSE(goTo({3, 0, 40})) << "from afar that is the same way";
    EXPECT_TRUE(goTo({5, 0, 40}));
    // Switched off, he gets no answer that could be used, and asks again later.
    finder.MoveToPoint({0, 0, 9}, 1);
    finder.object().setOn(false);
    world.steps(1);
    finder.object().setOn(true);
    // The same goal as in the request that was dropped; without a new one he would wait for an
    // answer that never comes.
    EXPECT_TRUE(goTo({0, 0, 9}));
    EXPECT_TRUE(finder.HasPath());
}

// Without loop the round turns back at its ends, with loop it jumps from the last place to the
// first, and a single place follows itself. The places are offsets from where the walker starts,
// hence the 30 in his position.
TEST(Patrol, GoesItsRound) {
    struct Case {
        int count;
        bool loop;
        std::vector<int> round;
    };
    EnemyWorld world;
    for (const Case& one : {Case{3, false, {0, 1, 2, 1, 0, 1, 2}}, Case{3, true, {0, 1, 2, 0, 1}},
                            Case{1, false, {0, 0, 0}}}) {
        SceneObject& walker = createObject("Walker");
        walker.setPosition({0, 0, 30});
        auto& patrol = walker.add<AI_Patrol>([&](AI_Patrol& p) {
            for (int i = 0; i < one.count; ++i) p.nodes.push_back({float(i) * 5, 0, 0});
            p.loop = one.loop;
            // Only place 1 has a wait. Place 2 has no entry, and there he must go on at once.
            p.waitTimes = {0, 1};
        });
        world.steps(1);
        std::vector<int> round;
        for (std::size_t i = 0; i < one.round.size(); ++i) {
            round.push_back(patrol.currentNode);
            walker.setPosition({float(patrol.currentNode) * 5, 0, 30});
            patrol.FollowPatrolRoute();
            EXPECT_EQ(patrol.IsPaused(), round.back() == 1);
            // 51 steps outlast the wait of 1; otherwise he would still be paused at the next turn.
            world.steps(patrol.IsPaused() ? 51 : 1);
        }
        EXPECT_EQ(round, one.round);
    }
}

TEST(Wanderer, StaysWhereHeBelongs) {
    EnemyWorld world;
    world.player->setPosition({0, 0, -40});
    AI_Wanderer& grunt = world.enemy<AI_Wanderer>({0, 0, 10});
    grunt.maxWanderLimit = 3;
    float farthest = 0;
    for (int i = 0; i < 3000; ++i) {
        world.steps(1);
        // Looked at in every step, since the last position alone would hide a trip too far. The
        // bounds below ask that he moves at all and strays at most half a unit past his limit of
        // 3.
        farthest = std::max(farthest, distance(grunt.object().position(), grunt.spawnPoint));
    }
    EXPECT_GT(farthest, 0.5f);
    EXPECT_LT(farthest, 3.5f);
}

TEST(Siblings, WakeOneAnotherOnceEach) {
    EnemyWorld world;
    std::vector<Sleeper*> group;
    for (int i = 0; i < 4; ++i) group.push_back(&makeSleeper());
    std::vector<Ref<AI_Sibling>> all(3);  // places that were left empty
    for (Sleeper* one : group) all.push_back(&one->object().add<AI_Sibling>());
    // A loop of its own: each list is a copy, so all siblings have to be in it first. Everyone's
    // list names himself as well.
    for (Sleeper* one : group) one->object().get<AI_Sibling>()->siblingList = all;
    const auto woken = [&] {
        int sum = 0;
        for (const Sleeper* one : group) sum += one->woken;
        return sum;
    };
    world.steps(1);
    group[0]->object().get<AI_Sibling>()->WakeSiblings();
    // The first one is woken between the 49th and the 51st step, not at once and not together with
    // the others.
    world.steps(49);
    EXPECT_EQ(woken(), 0);
    world.steps(2);
    EXPECT_EQ(woken(), 1);
    world.steps(500);
    EXPECT_EQ(group[0]->woken, 0) << "was awake";
    // Those who are woken have the same list, yet nobody may be woken a second time.
    for (int i = 1; i < 4; ++i) EXPECT_EQ(group[std::size_t(i)]->woken, 1);
}

TEST(GameNodes, ArePlacesForOneAtATime) {
    EnemyWorld world;
    std::vector<GameNode*> nodes;
    for (float x : {3.0f, -3.0f, 8.0f}) {
        nodes.push_back(&world.make<GameNode>("Node"));
        nodes.back()->object().setPosition({x, 0, 0});
    }
    const Vec3 here(0);
    EXPECT_EQ(GameNode::GrabClosestNode(here, 10), nodes[0]) << "the first of equals";
    EXPECT_EQ(GameNode::GrabFurthestNode(here, 8), nodes[0]) << "one at 8 is not within 8";
    // The node at 8 is nearest to 9 but is the one to be left out.
    EXPECT_EQ(GameNode::GrabClosestNodeToNear(here, {9, 0, 0}, 9, nodes[2]), nodes[0]);
    nodes[1]->Lock();
    // The last argument locks the node that is taken, which is why the next call finds none and
    // gives back the place it started from.
    EXPECT_EQ(GameNode::GrabPosition(here, 5, true), Vec3(3, 0, 0));
    EXPECT_EQ(GameNode::GrabPosition(here, 5, true), here) << "none is left";
    nodes[1]->Unlock();
    // Both nodes are equally near, but the one at 3 is still locked.
    EXPECT_EQ(GameNode::GrabClosestPosition(here, 5), Vec3(-3, 0, 0));
    world.steps(251);
    EXPECT_EQ(GameNode::GrabNode(here, 5, false) != nullptr, true) << "free again";
}

TEST(Look, FadesWhenNobodyAsksAnyMore) {
    for (const int rate : {30, 50, 144}) {
        SCOPED_TRACE(rate);
        EnemyWorld world;
        auto& look = world.make<Onlooker>("Onlooker").object().add<AILookAtIK>([](AILookAtIK& l) {
            l.range = 10;
        });
        world.steps(1);
        const Vec3 before = look.GetLookTarget()->position();
        look.LookAt({0, 0, 10}, 1);
        // Both this request and the onlooker's, 100 away, must leave the target where it was.
        EXPECT_EQ(look.GetLookTarget()->position(), before) << "out of range";
        look.object().get<Onlooker>()->place = {0, 1, 9};
        // Five seconds at any rate, 150 frames or 720. Requests come in steps while the look is
        // drawn in frames, so it must not fade in frames that bring no request.
        world.frames(5 * rate, 1.0 / rate);
        EXPECT_LT(distance(look.GetLookTarget()->position(), {0, 1, 9}), 0.1f);
        EXPECT_GT(look.lookWeight, 0.9f);
        look.object().get<Onlooker>()->setEnabled(false);
        // One second and three frames after the last request nothing may be left, not even a small
        // rest.
        world.frames(rate + 3, 1.0 / rate);
        EXPECT_EQ(look.lookWeight, 0);
    }
}
