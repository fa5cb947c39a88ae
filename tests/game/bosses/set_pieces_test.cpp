/*
 * Checks several independent pieces around the boss fights: a lift shaft opened by four keys, a
 * counter of sludge, the music states that follow the save, and two effects of the eye. Each test
 * builds a world of its own and mostly advances it in frames of 0.05 seconds, so a frame count
 * divided by 20 gives seconds.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/audio/audio.h"
#include "engine/render/line_renderer.h"
#include "game/bosses/truth/truth_eye.h"
#include "game/core/base_key.h"
#include "game/enemies/slimes/sludge_tracker.h"
#include "game/world/objects/elevators/elevator_unlocker.h"
#include "tests/game/bosses/boss_level.h"
#include "tests/support/test_world.h"

namespace {

class GreatElevator : public testing::Test {
protected:
    // The first keys are made active directly, before any frame runs, and so count as won on an
    // earlier visit. Keys opened later go through Unlock, which sets the grate moving.
    void build(int unlocked) {
        shaft = spawn(templates::find("fortress/great_elevator"));
        for (int i = 0; i < 4; ++i) {
            keys[i] = &world.make<BaseKey>("Key");
            keys[i]->active = i < unlocked;
            shaft->get<ElevatorUnlocker>()->keyList.push_back(keys[i]);
        }
        world.frames(2, 0.05f);
    }
    bool isOpen() const { return shaft->child("Cage")->isOn(); }
    float turn() const { return toEuler(shaft->child("Grate/Outer")->localRotation()).y; }

    TestWorld world;
    Ref<SceneObject> shaft;
    Ref<BaseKey> keys[4];
};

}  // namespace

TEST_F(GreatElevator, EachKeyTurnsTheGrateAndTheFourthOpensTheShaft) {
    build(1);
    EXPECT_FLOAT_EQ(turn(), 0);
    keys[1]->Unlock();
    keys[2]->Unlock();
    world.frames(120, 0.05f);
    // Two keys unlocked in the same frame give a single quarter turn, not 180 degrees. The 120
    // frames allow six seconds for it.
    EXPECT_NEAR(turn(), 90, 0.1f) << "two at once turn it once";
    EXPECT_FALSE(isOpen());

    keys[3]->Unlock();
    world.frames(110, 0.05f);
    // After 5.5 seconds the shaft is still shut; it has to open within the following six.
    EXPECT_FALSE(isOpen()) << "first the grate drops";
    world.frames(120, 0.05f);
    EXPECT_TRUE(isOpen());
    EXPECT_NEAR(shaft->child("Cage")->position().y, 0, 0.01f);
    EXPECT_LT(shaft->child("Grate")->position().y, -15);
}

TEST_F(GreatElevator, WhoComesBackFindsItOpen) {
    build(4);
    EXPECT_TRUE(isOpen());
    EXPECT_FALSE(shaft->child("Grate")->isOn());
}

TEST(SludgeTracker, TellsWhenTheLastPieceIsGone) {
    TestWorld world;
    auto& tracker = world.make<SludgeTracker>("Tracker");
    tracker.AddSludge();
    tracker.AddSludge();
    // Two pieces are added, but it takes a third removal to log the message. The tracker thus
    // speaks up at one removal more than there were additions.
    tracker.RemoveSludge();
    tracker.RemoveSludge();
    EXPECT_FALSE(world.log.has("SLUDGE BOSS BEAT"));
    tracker.RemoveSludge();
    EXPECT_TRUE(world.log.has("SLUDGE BOSS BEAT"));
}

TEST(LevelMusic, KnowsWhatHasBeenWonInThisSave) {
    const struct {
        const char *level, *won, *state, *before;
    } cases[] = {{"lvl_Crypt", "crypt_drain", "SewerLevelProgress", ""},
                 {"lvl_SilentServants", "upgraded_fire", "LevelProgress", "Start"}};
    for (const auto& one : cases)
        for (const bool isWon : {true, false}) {
            BossLevel level;
            level.world.add<Audio>(Audio::Output::silent);
            // The state is first set to the opposite of what is expected, so the test passes only
            // if opening the level really writes it. The key has to be in the save before that.
            audio::setState(one.state, isWon ? one.before : "PostBoss");  // of another journey
            GameSave::currentSave->SetKeyState(one.won, isWon);
            level.open(one.level);
            EXPECT_EQ(audio::state(one.state), isWon ? "PostBoss" : one.before) << one.level;
        }
}

TEST(LevelMusic, KnowsARiddleUntilItIsSolved) {
    for (const bool isSolved : {false, true}) {
        BossLevel level;
        level.world.add<Audio>(Audio::Output::silent);
        GameSave::currentSave->SetKeyState("silent_clock", isSolved);
        level.open("lvl_SilentServants");
        EXPECT_NE(audio::state("PuzzleState"), "PuzzleActive") << "he has only come in";
        PlayerGlobal::instance->SetPosition(level.world.find("ClockView")->position());
        level.world.steps(10);
        // Compares two truth values, so one line covers both runs: active if the riddle is
        // unsolved, and not active if it is solved.
        EXPECT_EQ(audio::state("PuzzleState") == "PuzzleActive", !isSolved);
    }
}

TEST(TruthEye, GoesOnFromWhereAClipHasLeftItsPupil) {
    TestWorld world;
    world.add<Animation>();
    const auto eye = spawn(templates::find("bosses/truth_eye"));
    const SceneObject& pupil = *eye->child("Ball/Pupil");
    world.frames(65, 0.05f);  // the shell has gone, and the pupil is at its widest
    const float widest = pupil.localScale().x;
    EXPECT_GT(widest, 1.2f);
    // Five seconds pass unmeasured, then the largest scale of the next ten is taken. Sampling each
    // frame matters, as a short widening could fall between two single looks.
    world.frames(100, 0.05f);
    float largest = 0;
    for (int i = 0; i < 200; ++i) {
        world.frames(1, 0.05f);
        largest = std::max(largest, pupil.localScale().x);
    }
    EXPECT_LT(largest, 0.9f) << "by itself it never opens wide";
}

TEST(TruthParticleLines, ShootIntoTheCentre) {
    TestWorld world;
    auto& line = world.make<LineRenderer>("Line");
    world.make<TruthParticleLines>("Lines", [&](TruthParticleLines& lines) {
        lines.lines = {&line};
        lines.timeBetweenPulses = 2;
        lines.maxRadius = 8;
    });
    // 41 frames are 2.05 seconds, just past the 2 seconds between pulses, so the outer end is
    // still near the radius of 8 and the inner one 4 units ahead of it. One second later the outer
    // end has reached the centre.
    world.frames(41, 0.05f);
    ASSERT_EQ(line.points.size(), 2U);
    EXPECT_NEAR(length(line.points[0]), 7.6f, 0.5f);
    EXPECT_NEAR(length(line.points[1]), 3.6f, 0.5f);
    world.frames(20, 0.05f);
    EXPECT_EQ(line.points[0], Vec3(0));
}
