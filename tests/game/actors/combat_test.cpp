/*
 * Checks how a shot picks something to fly to, how a Damageable takes hits, healing and poison,
 * and how battle music, sound events and play time behave. The homing tests share a fixture that
 * sets thin posts around the origin; its chosen() asks GameTools for a direction and learns from a
 * flag on the target which post was picked. The other tests build a world of their own and drive
 * it with steps(). Fifty steps make one second, so one step is 0.02 seconds, and the step counts
 * below are times in that measure.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "game/actors/bullet.h"
#include "game/actors/damageable.h"
#include "game/actors/game_tools.h"
#include "game/ai/combat_control.h"
#include "game/ai/combat_engager.h"
#include "game/core/game_time_tracker.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

using DamageType = Damageable::DamageType;

// --- What a shot flies to

namespace {

/// Remembers that a shot flies to it.
class Target : public Damageable {
public:
    bool isHomedOn = false;
    void IsBeingHomedOn(Bullet*) override { isHomedOn = true; }
};
COMPONENT(Target, Damageable)

class Homing : public testing::Test {
protected:
    static constexpr float fan = 16;  // degrees: the rays stand 2 degrees apart

    /// A thin post, seen from the origin at an angle to the forward axis.
    Damageable& post(float distance, float degrees) {
        SceneObject& object =
            world.box("Post", turnAbout(axis::up, degrees) * Vec3(0, 0, distance), {0.2f, 1, 0.2f});
        Damageable& target = object.add<Target>();
        // A Damageable takes no hits before its first step, so the post gets one before it is
        // queried.
        world.steps(1);
        return target;
    }
    // Returns the post that was homed on, or null if the shot keeps its way. The flag is cleared
    // as it is read, so that one query's pick can't be taken for the next one's.
    const Damageable* chosen(const Damageable* ignore = nullptr) {
        const Vec3 way = GameTools::GetHomingVector(&bullet, axis::forward, LayerMask::all(), fan,
                                                    50, DamageType::Arrow, 0, ignore);
        for (Target* target : world.all<Target>()) {
            if (!std::exchange(target->isHomedOn, false)) continue;
            // 0.9999 is the cosine of about 0.8 degrees, so the direction of a neighbouring ray, 2
            // degrees off, would not pass.
            EXPECT_GT(glm::dot(way, unit(target->object().position())), 0.9999f);
            return target;
        }
        EXPECT_EQ(way, axis::forward);
        return nullptr;
    }

    PhysicsWorld world;
    Bullet& bullet = world.make<Bullet>("Shot");
};

}  // namespace

TEST_F(Homing, TheFirstTargetCountsUnlessAnotherIsClearlyNearer) {
    const Damageable& first = post(10, 2);
    EXPECT_EQ(chosen(), &first);
    // At 7 against 10 units the newcomer is nearer, but not by enough to win. Moved in to 5 units
    // along the same line, it does.
    Damageable& other = post(7, -6);
    EXPECT_EQ(chosen(), &first);
    other.object().setPosition(unit(other.object().position()) * 5.0f);
    EXPECT_EQ(chosen(), &other);
    EXPECT_EQ(chosen(&other), &first);
}

TEST_F(Homing, OnlyWhatCanBeHitIsATarget) {
    Damageable& target = post(10, 4);
    Body& body = giveBody(target.object(), false);
    const auto isTarget = [&] { return chosen() == &target; };
    // Sends the target sideways, at a right angle to the line from the origin, so the whole speed
    // counts as crossing. The limit lies between 11.9 and 13.
    const auto moves = [&](float speed) {
        body.setVelocity(turnAbout(axis::up, 90) * unit(target.object().position()) * speed);
    };
    EXPECT_TRUE(isTarget());
    moves(11.9f);
    EXPECT_TRUE(isTarget());
    moves(13);
    EXPECT_FALSE(isTarget()) << "crosses too fast";
    // Each obstacle is taken away before the next is tried, so a refusal has one cause.
    moves(0);
    target.homingTarget = false;
    EXPECT_FALSE(isTarget());
    target.homingTarget = true;
    // Arrow is the type that chosen() asks for. Ignoring Fire instead, as below, leaves the post a
    // target.
    target.ignoreDamage = {DamageType::Arrow};
    EXPECT_FALSE(isTarget());
    target.ignoreDamage = {DamageType::Fire};
    EXPECT_TRUE(isTarget());
    target.SetHealth(0);
    EXPECT_FALSE(isTarget());
}

TEST_F(Homing, TheFineFanAlsoLooksStraightAhead) {
    Damageable& ahead = post(10, 0);
    EXPECT_EQ(chosen(), nullptr) << "the shot flies there anyway";
    const auto found = [&](const Damageable* ignore) {
        return GameTools::GetHomingObject(Vec3(0), axis::forward, LayerMask::all(), fan, 50, 0,
                                          ignore);
    };
    // GetHomingObject reports a post without health too, unlike the vector query above.
    ahead.SetHealth(0);
    EXPECT_EQ(found(nullptr), &ahead);
    // It stands exactly behind the first one, so an ignored post must not block the ray either.
    Damageable& behind = post(20, 0);
    EXPECT_EQ(found(&ahead), &behind);
}

// --- Being hit

TEST(Damageable, TakesHitsOnceItHasStarted) {
    TestWorld world;
    Damageable& target = world.make<Damageable>("Target", [](Damageable& d) { d.maxHealth = 4; });
    const auto hit = [&] { return target.ReceiveDamage({.poise = 0}); };
    // Before the first step the hit is refused; the same hit counts after it.
    EXPECT_FALSE(hit());
    world.steps(1);
    EXPECT_TRUE(hit());
    EXPECT_TRUE(target.JustGotHit());
    // Eleven steps are 0.22 seconds, by which time the hit is no longer recent.
    world.steps(11);
    EXPECT_FALSE(target.JustGotHit());

    target.applyHealthChange(-3);
    // Healing stops at maxHealth: ten more points still give 4. In the same way, taking 5 from 4
    // below gives 0 and not -1.
    target.AddHealth(10);
    EXPECT_EQ(target.GetCurrentHealth(), 4);
    target.applyHealthChange(-5);
    EXPECT_EQ(target.GetCurrentHealth(), 0);
    EXPECT_TRUE(target.IsInvul());
}

TEST(Damageable, PoisonStrikesAfterItsTimeAndFadesSlowly) {
    TestWorld world;
    Damageable& target = world.make<Damageable>();
    world.steps(1);
    int strikes = 0;
    // 205 steps are 4.1 seconds, enough for two strikes two seconds apart with a little poison
    // left over. ApplyPoisonTick returns whether it struck, so the sum counts the strikes.
    for (int i = 0; i < 205; ++i) {
        strikes += target.ApplyPoisonTick(2, {});
        world.steps(1);
    }
    EXPECT_EQ(strikes, 2);
    const float left = target.poisonStack;
    EXPECT_GT(left, 0);
    // Without new poison the stack falls by 0.01 a step, half of what a step lasts. Fifty more
    // steps would take off 0.5, more than is left, and it must stop at exactly 0.
    world.steps(1);
    EXPECT_NEAR(target.poisonStack, left - 0.01f, 1e-4f);
    world.steps(50);
    EXPECT_EQ(target.poisonStack, 0);
}

// --- Sound and time

TEST(BattleMusic, PlaysWhileSomebodyFights) {
    TestWorld world;
    world.add<Audio>(Audio::Output::silent);
    CombatControl& control = world.make<CombatControl>();
    CombatEngager &a = world.make<CombatEngager>("A"), &b = world.make<CombatEngager>("B");
    control.EnterCombat(a);
    // Entering twice counts once: a single LeaveCombat for each fighter ends the battle below.
    control.EnterCombat(a);
    control.EnterCombat(b);
    EXPECT_EQ(audio::state("BattleState"), "Battle");
    control.LeaveCombat(a);
    EXPECT_EQ(audio::state("BattleState"), "Battle");
    control.LeaveCombat(b);
    EXPECT_EQ(audio::state("BattleState"), "NoBattle");

    control.EnterCombat(a);
    control.EnterCombat(b);
    a.object().destroy();  // without leaving
    // The step lets the destruction take effect. A fighter who vanished must not keep the music
    // going once the last living one leaves.
    world.steps(1);
    control.LeaveCombat(b);
    EXPECT_EQ(audio::state("BattleState"), "NoBattle");
}

TEST(Sounds, ComeFromThePlayerElseFromTheGameManager) {
    // The bullet merely lends the listener an object to be joined to. Each posted event is noted
    // with the object it sounds from.
    TestWorld world;
    std::vector<std::string> heard;
    audio::posted.join(&world.make<Bullet>("Ear").object(),
                       [&](std::string_view event, SceneObject* on) {
                           heard.push_back(text::join(event, " on ", on ? on->name : "nothing"));
                       });
    SoundEngine::Event("a");
    world.make<Globals>("Manager");
    SoundEngine::Event("b");
    SceneObject& player = makePlayer().object();
    SoundEngine::Event("c");
    // An empty name posts nothing, so five calls leave four entries.
    SoundEngine::Event("");
    // Destroyed at once, since no step runs before the next event, which must already fall back to
    // the manager.
    player.destroyNow();
    SoundEngine::Event("d");
    EXPECT_EQ(heard, (std::vector<std::string>{"a on nothing", "b on Manager", "c on Player",
                                               "d on Manager"}));
}

TEST(PlayTime, StandsStillInAPause) {
    TestWorld world;
    GameTimeTracker& time = world.make<GameTimeTracker>();
    time.SetTime(100);
    world.steps(50);
    // The pause begins right after a wait and has to outlast it: the next 50 steps are a full
    // second, and none of it may be added to the 101.
    GameTools::Wait(0.1f);
    GameTools::SetGameTimeScale(0);
    world.steps(50);
    EXPECT_NEAR(time.GetTime(), 101, 1e-3f);

    GameTools::SetGameTimeScale(1);
    // Near 600,000 a single-precision float moves in strides of 0.0625, so adding 0.02 at a time
    // to one would change nothing. The exact result shows that the steps aren't lost that way.
    time.SetTime(600'000);  // a week
    world.steps(50);
    EXPECT_EQ(time.GetTime(), 600'001);
}
