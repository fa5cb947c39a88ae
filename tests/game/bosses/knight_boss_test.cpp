/*
 * A boss is put through his fight in his arena, and his choice of blows, his laser, his journeys
 * and his death are checked. The fixture spawns the arena and takes him from its children, and the
 * player is placed at offsets from the point where the arena stands. Most waiting goes through one
 * helper that steps the world until he reaches a state. Setting his laser timer to zero sends him
 * to the laser without the blows that usually come first. The fight has to be started by a call,
 * and before that nothing hurts him.
 */
#include "game/bosses/knight/knight_boss.h"

#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/bosses/knight/knight_damageable.h"
#include "game/bosses/knight/laser_beam.h"
#include "game/core/game_config.h"
#include "game/core/globals.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = AI_Brain::AIState;

class GiantKnight : public PlayerLevel {
protected:
    // The player begins thirty units off to the side, and tests that need him closer move him
    // before the fight starts.
    GiantKnight() {
        world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
        arena = spawn(templates::find("bosses/knight_boss"), home);
        knight = arena->child("Knight")->get<KnightBoss>();
        stand({0, 0, -30});
        world.steps(5);
    }
    void stand(Vec3 fromHome) const { player->object().setPosition(home + fromHome); }
    // Returns at once, without a step, if he is already in the state. To wait for his next visit
    // to it, wait for some other state first. After 1500 steps it gives up and returns false, so
    // the result has to be checked.
    bool comesTo(State state) {
        for (int i = 0; i < 1500 && knight->state != state; ++i) world.steps(1);
        return knight->state == state;
    }
    Ref<SceneObject> arena;
    Ref<KnightBoss> knight;
};

}  // namespace

TEST_F(GiantKnight, LightsUpWhenHitUnlessThePlayerHasSwitchedThatOff) {
    knight->StartFight();
    const Drawable& skin = *knight->object().get<KnightDamageable>()->flashMaterial[0];
    for (const bool mayFlash : {true, false}) {
        GameConfig::gameConfig.flashing = mayFlash;
        // 1.2 seconds let the glow of the blow before fade, so that the value read next is the one
        // at rest.
        world.frames(60, 0.02f);
        const float before = skin.properties.number("_Glow");
        knight->dmg->ReceiveDamage({.from = home});
        world.frames(1, 0.02f);
        EXPECT_EQ(skin.properties.number("_Glow") > before * 2, mayFlash);
    }
    // The setting is shared beyond this test, so it is put back for the tests that follow.
    GameConfig::gameConfig.flashing = true;
}

TEST_F(GiantKnight, NothingHurtsHimBeforeHisFight) {
    EXPECT_TRUE(knight->dmg->IsInvul());
    EXPECT_TRUE(knight->dmg->IsInvulExp());
    knight->StartFight();
    world.steps(20);
    EXPECT_FALSE(knight->dmg->IsInvul());
}

TEST_F(GiantKnight, ChoosesHisBlowByWhereThePlayerStands) {
    player->SetGodMode(true);
    struct Case {
        Vec3 place;  // he looks along +x
        State blow;
    };
    // With his face along +x, -z is at his right hand and +z at his left. So a player at (0, 0,
    // -6) has to draw SlamRight.
    for (const Case& one : {Case{{6, 0, 0}, State::Slam}, Case{{0, 0, -6}, State::SlamRight},
                            Case{{0, 0, 6}, State::SlamLeft}}) {
        // He turns and moves as he fights, so each case puts him back to the same pose.
        knight->object().setPose(home, turnAbout(axis::up, 90));
        stand(one.place);
        if (!knight->startedFight) knight->StartFight();
        // The counter leaves zero when he picks a blow, and his state is read in that very step.
        // It is set back below, or the next case would not wait at all.
        for (int i = 0; i < 500 && knight->punchCounter == 0; ++i) world.steps(1);
        EXPECT_EQ(knight->state, one.blow);
        knight->punchCounter = 0;
        ASSERT_TRUE(comesTo(State::DecideAttack));
    }
}

TEST_F(GiantKnight, HisFistsHitWhoeverStandsBeforeHim) {
    for (const float away : {1.8f, 4.0f, 7.0f}) {
        knight->object().setPose(home, turnAbout(axis::up, 90));
        stand({away, 0, 0});
        if (!knight->startedFight) knight->StartFight();
        ASSERT_TRUE(comesTo(State::Slam));
        // Healed as the slam begins, so that wounds from earlier rounds don't count as a hit of
        // this one.
        player->HealToFull();
        // DecideAttack comes after the blow, so by then the whole slam has had its chance to hit.
        ASSERT_TRUE(comesTo(State::DecideAttack));
        world.steps(5);
        EXPECT_LT(player->GetHealth(), 3) << away;
        world.steps(100);
    }
}

TEST_F(GiantKnight, AfterFiveBlowsTheFarEndGetsHimAndHisLaser) {
    player->SetGodMode(true);
    const Colour ambience = surroundings().ambient;
    stand({6, 0, 0});
    knight->StartFight();
    ASSERT_TRUE(comesTo(State::Teleport));
    ASSERT_TRUE(comesTo(State::Laser));
    const Vec3 place = knight->object().position();
    EXPECT_LT(place.x, home.x - 5) << "the player stands at the other end";
    // The journey moves and shrinks him. At its end he has to stand at the old height and in full
    // size.
    EXPECT_NEAR(place.y, home.y, 0.01f);
    EXPECT_NEAR(knight->object().worldScale().x, 1, 0.01f);
    world.steps(100);
    EXPECT_NE(surroundings().ambient, ambience) << "the laser takes the light away";
    ASSERT_TRUE(comesTo(State::Chase));
    world.steps(100);
    EXPECT_EQ(surroundings().ambient, ambience);
}

TEST_F(GiantKnight, HisJourneyTakesAsLongAtEveryFrameRate) {
    // In seconds, 1.83 together. At 60 frames a second that is 110 frames, and the four frames of
    // leeway come to 0.07 seconds.
    constexpr double shrinks = 1.0 / 3, flies = 0.5, grows = 0.5, glows = 0.5;
    player->SetGodMode(true);
    knight->StartFight();
    for (double rate : {20.0, 60.0, 144.0}) {
        // In later rounds he is still at his laser here. Its timer is set to zero once he is back
        // in Chase, so that a new journey begins.
        ASSERT_TRUE(comesTo(State::Chase));
        knight->laserTimer = 0;
        ASSERT_TRUE(comesTo(State::TeleportOut));
        int frames = 0;
        // Counts from the step in which he sets out. A journey that doesn't end stops at a
        // thousand frames and fails the comparison.
        for (; knight->state != State::Laser && frames < 1000; ++frames) world.frames(1, 1 / rate);
        EXPECT_NEAR(frames / rate, shrinks + flies + grows + glows, 4 / rate) << rate;
    }
}

TEST_F(GiantKnight, TheLaserHurtsOnceAndGoesOut) {
    knight->StartFight();
    knight->laserTimer = 0;
    ASSERT_TRUE(comesTo(State::Laser));
    // Taken when the laser state begins, so the one point lost below belongs to the whole time of
    // the laser.
    const int before = player->GetHealth();
    ASSERT_TRUE(comesTo(State::Chase));
    EXPECT_EQ(player->GetHealth(), before - 1);
}

TEST_F(GiantKnight, NoDustAndNoSparksGatherInAPause) {
    player->SetGodMode(true);
    knight->object().setPose(home, turnAbout(axis::up, 90));
    stand({0, 0, -6});
    knight->StartFight();
    // Adds up the particles of all systems below the arena, so dust and sparks are counted alike.
    const auto particles = [&] {
        int count = 0;
        for (ParticleSystem* one : arena->getAllInChildren<ParticleSystem>()) count += one->count();
        return count;
    };
    for (const State blow : {State::SlamRight, State::Laser}) {
        if (blow == State::Laser) knight->laserTimer = 0;
        ASSERT_TRUE(comesTo(blow));
        int most = 0;
        for (int i = 0; i < 20; ++i) {
            world.steps(5);
            const int before = particles();
            Clock::setTimeScale(0);
            world.frames(5);
            // Time runs again before the assertion, which leaves the test when it fails. Otherwise
            // the clock would stay stopped.
            Clock::setTimeScale(1);
            ASSERT_EQ(particles(), before);
            most = std::max(most, before);
        }
        // Equal counts would mean nothing if there had been no particles at all.
        EXPECT_GT(most, 0);
    }
}

TEST_F(GiantKnight, KilledInHisCrossHeComesOutOfItAndLiesThere) {
    knight->StartFight();
    knight->laserTimer = 0;
    // Here he is in the middle of his journey, when he isn't yet back in his usual size and place.
    // The death has to undo that: he must be a child of the arena again, at full scale.
    ASSERT_TRUE(comesTo(State::TeleportIn));
    auto& health = *knight->object().get<KnightDamageable>();
    health.SetInvul(0);
    health.ReceiveDamage({.damage = 1000,
                          .poise = 0,
                          .from = home,
                          .type = Damageable::DamageType::FireDot,
                          .force = 0});
    world.steps(100);
    EXPECT_FALSE(knight->isEnabled());
    EXPECT_EQ(knight->object().parent(), arena.get());
    EXPECT_NEAR(knight->object().worldScale().x, 1, 0.01f);
}

TEST_F(GiantKnight, TheRingOfHisLaserGoesWithHim) {
    player->SetGodMode(true);
    knight->StartFight();
    knight->laserTimer = 0;
    ASSERT_TRUE(comesTo(State::Laser));
    world.steps(50);
    // The reference is kept beyond his death, so the ring has to shrink to zero and not be
    // destroyed.
    const SceneObject& ring = knight->aimTarget->object();
    EXPECT_GT(ring.localScale().x, 1) << "it tells where the laser burns";
    knight->dmg->SetInvul(0);
    knight->dmg->ReceiveDamage({.damage = 1000, .poise = 0, .from = home});
    world.steps(50);
    EXPECT_EQ(ring.localScale().x, 0);
}
