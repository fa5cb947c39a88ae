/*
 * Tests audio from the outside: events are posted by name, frames are run, and then ids, callbacks
 * or a written recording show what came of it. The fixture provides a silent output with the bank
 * "test" and one object, so time passes only as the frames say. Later tests build a world of their
 * own, without audio, with a sound card or with a file as output. Those with a file end the world
 * before they read it, and find each step by its time in seconds.
 */
#include "engine/audio/audio.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/audio/recording.h"
#include "tests/support/allocations.h"
#include "tests/support/test_world.h"

namespace {

struct AudioTest : testing::Test {
    TestWorld world;
    Audio& part = world.add<Audio>(Audio::Output::silent, "test");
    SceneObject& object = createObject("Frog");

    /// What music tells while half a second passes, then another, …
    std::string moments(MusicSign sign, int halfSeconds) {
        std::string heard;
        // The callback writes to a local string, so the music must be stopped before the method
        // returns.
        audio::post("Waltz", &object, sign, [&](const MusicMoment& moment) {
            heard += text::join(moment.number, moment.cue, ' ');
        });
        for (int i = 0; i < halfSeconds; ++i) {
            world.frames(10, 0.05);
            heard += "| ";
        }
        audio::stopAll(&object);
        // A moment told after the stop would still land in the text during this second and show up
        // in the comparison.
        world.frames(20, 0.05);
        return heard;
    }
};

TEST_F(AudioTest, EventsSoundForTheirLength) {
    EXPECT_TRUE(audio::isReady());
    Clock::setTimeScale(0);  // the sounds of a menu don't mind
    const PlayingId first = audio::post("Beep", &object);
    const PlayingId second = audio::post("KnightSlamHit");
    EXPECT_NE(first, 0u);
    EXPECT_NE(second, first);
    // Five frames make 0.08 seconds and eight make 0.128; both sounds have to end in between.
    world.frames(5, 0.016);
    EXPECT_TRUE(audio::isPlaying(first));
    world.frames(3, 0.016);
    EXPECT_FALSE(audio::isPlaying(first));
    EXPECT_FALSE(audio::isPlaying(second));
}

TEST_F(AudioTest, TheWorldIsSilentWhileItStandsStill) {
    const PlayingId blow = audio::post("Beep", &object);
    // Unlike in the test above, time stops after the post: 0.8 seconds of frames then don't bring
    // the sound to its end.
    Clock::setTimeScale(0);
    world.frames(50, 0.016);
    EXPECT_TRUE(audio::isPlaying(blow));
    Clock::setTimeScale(1);
    world.frames(8, 0.016);
    EXPECT_FALSE(audio::isPlaying(blow));
}

TEST_F(AudioTest, UnknownEventsAreReportedOnce) {
    for (int i = 0; i < 3; ++i) EXPECT_EQ(audio::post("Bepe", &object), 0u);
    EXPECT_EQ(world.log.count("No sound bank has the event \"Bepe\""), 1);
    EXPECT_TRUE(world.log.errors().empty());
}

TEST_F(AudioTest, PostingAllocatesNothing) {
    // Set before counting starts, so what it takes to store a switch isn't counted. The first
    // round of the loop is, so a first post may not allocate either.
    audio::setSwitch("Ground", "Stone", &object);
    const long before = allocationCount();
    for (int i = 0; i < 300; ++i) {
        audio::post("Step", &object);
        // With 29 characters the name is too long for the buffer inside common std::string
        // implementations, so a copy of it would be noticed.
        audio::post("SomethingWithALongNameSlamHit");
        audio::stopAll(&object);
        part.takeEvents();
    }
    EXPECT_EQ(allocationCount(), before);
}

TEST_F(AudioTest, SwitchesHoldForOneObjectAndStatesForAll) {
    SceneObject& other = createObject("Other");
    const auto sounds = [](SceneObject& on) { return audio::isPlaying(audio::post("Step", &on)); };
    EXPECT_FALSE(sounds(object));
    audio::setSwitch("Ground", "Wood", &object);
    EXPECT_TRUE(sounds(object));
    // A switch reaches down the hierarchy: Foot is two levels below the object it was set on.
    EXPECT_TRUE(sounds(createObject("Foot", &createObject("Leg", &object))));
    EXPECT_FALSE(sounds(other));
    audio::setState("Ground", "Stone");
    // An object's own switch goes before the state: Snow gives no step here, while Stone sounds
    // for the other object.
    audio::setSwitch("Ground", "Snow", &object);
    EXPECT_FALSE(sounds(object));
    EXPECT_TRUE(sounds(other));

    audio::setParameter("Speed", 1);
    audio::setParameter("Speed", 2, &object);
    EXPECT_EQ(audio::parameter("Speed", &object), 2);
    EXPECT_EQ(audio::parameter("Speed", &other), 1);
    const Ref<SceneObject> gone = &other;
    other.destroyNow();
    // The reference is given but its object is gone, so the value is dropped. Taking it for no
    // object at all would set the common value to 3.
    audio::setParameter("Speed", 3, gone);
    EXPECT_EQ(audio::parameter("Speed"), 1);
}

TEST_F(AudioTest, LoopsEndWhenTheyAreStoppedOrBeginAnewOrTheirObjectIsGone) {
    SceneObject& other = createObject("Other");
    const PlayingId hum = audio::post("Hum", &object), otherHum = audio::post("Hum", &other);
    world.frames(60);
    EXPECT_TRUE(audio::isPlaying(hum));
    const PlayingId again = audio::post("Hum", &object);
    EXPECT_FALSE(audio::isPlaying(hum));
    audio::post("Hush", &object);
    EXPECT_FALSE(audio::isPlaying(again));
    EXPECT_TRUE(audio::isPlaying(otherHum));
    other.destroy();
    world.frames(10);
    EXPECT_FALSE(audio::isPlaying(otherHum));
}

TEST_F(AudioTest, OneMusicTakesTheOthersPlace) {
    const PlayingId waltz = audio::post("Waltz", &object);
    audio::post("Beep");
    object.destroy();
    world.frames(60);
    EXPECT_TRUE(audio::isPlaying(waltz));
    const PlayingId march = audio::post("March");
    EXPECT_FALSE(audio::isPlaying(waltz));
    world.frames(60);
    // Music that already plays is left alone and keeps its id; after a stop, the same post begins
    // a new one.
    EXPECT_EQ(audio::post("March"), march);
    audio::stop(march);
    EXPECT_NE(audio::post("March"), march);
}

TEST_F(AudioTest, AnEventFollowsOneThatEndsByItself) {
    audio::stop(audio::post("MarchOver"));
    world.frames(20, 0.016);
    // Ids count up by one, so the follower's id is known before it exists. It must not play yet,
    // but does 0.32 seconds later.
    const PlayingId over = audio::post("MarchOver"), next = over + 1;
    EXPECT_FALSE(audio::isPlaying(next));
    world.frames(20, 0.016);
    EXPECT_TRUE(audio::isPlaying(next));
}

/// The phases of one great fight don't change the music of the next.
TEST_F(AudioTest, AnEventForgetsStates) {
    audio::setState("Ground", "Stone");
    EXPECT_TRUE(audio::isPlaying(audio::post("Step")));
    audio::post("NewFight");
    EXPECT_EQ(audio::state("Ground"), "");
    EXPECT_FALSE(audio::isPlaying(audio::post("Step")));
}

TEST_F(AudioTest, MusicFollowsTheStateOfThePlace) {
    audio::setState("Place", "Nowhere");  // has no music
    const PlayingId before = audio::post("Beep");
    audio::setState("Place", "Hall");
    // The change of place starts the music without a post, and it takes the id after that of the
    // Beep.
    const PlayingId hall = before + 1;
    EXPECT_TRUE(audio::isPlaying(hall));
    EXPECT_EQ(audio::post("PlaceMusic"), hall);
    audio::setState("Place", "Boss");
    EXPECT_TRUE(audio::isPlaying(hall));
    audio::setState("Place", "Crypt");
    EXPECT_FALSE(audio::isPlaying(hall));
    EXPECT_TRUE(audio::isPlaying(hall + 1));

    const PlayingId fight = audio::post("March");  // nobody's place, until it is over
    audio::setState("Place", "Hall");
    audio::setState("Place", "Crypt");
    EXPECT_TRUE(audio::isPlaying(fight));
    audio::post("PlaceMusic");
    EXPECT_FALSE(audio::isPlaying(fight));
}

TEST_F(AudioTest, AnEventSoundsOnlySoOftenAtOnce) {
    const PlayingId first = audio::post("Drip"), second = audio::post("Drip");
    // Two may sound at once. A third at the same moment is turned away, but 0.096 seconds later it
    // takes the place of the oldest.
    EXPECT_FALSE(audio::isPlaying(audio::post("Drip")));  // all at the same moment
    EXPECT_TRUE(audio::isPlaying(first));
    world.frames(6, 0.016);
    const PlayingId late = audio::post("Drip");
    EXPECT_FALSE(audio::isPlaying(first));
    EXPECT_TRUE(audio::isPlaying(second) && audio::isPlaying(late));
}

TEST_F(AudioTest, MusicTellsItsMoments) {
    // Beats come every half second and bars every third beat, so bar 1 falls at 1.5 seconds, in
    // the third part. Cues are numbered by beats: 7 comes at 3.5 seconds.
    EXPECT_EQ(moments(MusicSign::beat, 4), "0 1 | 2 | 3 | 4 | ");
    EXPECT_EQ(moments(MusicSign::bar, 6), "0 | | 1 | | | 2 | ");
    EXPECT_EQ(moments(MusicSign::cue, 13), "0Jump | | | | | | 7Jump | | | | | 12Jump | | ");
}

TEST_F(AudioTest, MusicalTimeStandsStillWhileSuspended) {
    int beats = 0;
    audio::post("Waltz", &object, MusicSign::beat, [&](const MusicMoment&) { ++beats; });
    // These 0.9 seconds hold the beats at 0 and 0.5. The three seconds of suspension don't count,
    // so 0.18 more lead to 1.08, just past the beat at 1.0.
    world.frames(10, 0.09);
    EXPECT_EQ(beats, 2);
    audio::suspend();
    world.frames(10, 0.3);
    EXPECT_EQ(beats, 2);
    audio::wake();
    world.frames(2, 0.09);
    EXPECT_EQ(beats, 3);
    // The waltz can go on without its object, but the callback ends with it.
    object.destroy();
    world.frames(10, 0.3);
    EXPECT_EQ(beats, 3);
}

TEST(Audio, IsSilenceInAWorldWithoutIt) {
    TestWorld world;
    std::vector<std::string> heard;
    SceneObject& object = createObject("Frog");
    // Posts are announced even where nothing can play them; setting a state or a position isn't.
    audio::posted.join(&object, [&](std::string_view event, SceneObject* on) {
        heard.push_back(text::join(event, " on ", on ? on->name : "nothing"));
    });
    EXPECT_FALSE(audio::isReady());
    EXPECT_EQ(audio::post("Beep", &object), 0u);
    audio::setState("Ground", "Stone");
    audio::setPosition(&object, Vec3(1));
    EXPECT_EQ(heard, std::vector<std::string>{"Beep on Frog"});
}

/// The way through a sound card, with one that nobody hears.
TEST(Audio, PlaysOnASoundCard) {
    // OpenAL Soft reads this variable when it starts, so it has to be set before the audio is
    // made.
    setenv("ALSOFT_DRIVERS", "null", 1);
    TestWorld world;
    world.add<Audio>(Audio::Output::soundCard, "test");
    SceneObject& object = createObject("Ears");
    object.add<AudioListener>();
    audio::post("Hum", &object);
    audio::post("Waltz", &object, MusicSign::beat, [](const MusicMoment&) {});
    for (int i = 0; i < 20; ++i) {
        audio::post("Beep", &object);
        audio::setPosition(&object, Vec3(float(i), 0, 0));
        world.frames(1, 0.01);
        if (i == 10) audio::suspend();
        if (i == 12) audio::wake();
    }
    EXPECT_TRUE(world.log.all().empty());
}

/// The loudest of a tenth of a second.
float peakAt(float from, const Samples& heard) {
    // A recording has 44100 frames a second in two channels, which makes 88200 values. The caller
    // has to keep the whole tenth of a second within the recording.
    const auto begin = heard.values.begin() + std::ptrdiff_t(from * 88200);
    return *std::max_element(begin, begin + 8820);
}

/// What would be heard is written to a file, at the pace of the frames; a group gives way to another.
TEST(Audio, IsWrittenToAFile) {
    const TemporaryFolder folder;
    const auto file = folder.path / "heard.wav";
    {
        // The inner scope ends the world, and with it the recording, before the file is read.
        TestWorld world;
        world.add<Audio>(Audio::Output::silent, "test", file);
        audio::post("Waltz");
        world.frames(100, 0.01);
        audio::post("Murmur");
        world.frames(100, 0.01);
        const PlayingId silence = audio::post("Break");
        world.frames(200, 0.01);
        audio::stop(silence);
        world.frames(100, 0.01);
        audio::suspend();
        world.frames(50, 0.01);
    }
    const Samples heard = readRecording(file);
    // The frames add up to 5.5 seconds: one of the waltz, one with Murmur over it, two of Break,
    // one after it, and half a second suspended, which is written as silence.
    EXPECT_NEAR(heard.length(), 5.5f, 0.01f);
    EXPECT_GT(peakAt(0.0f, heard), 0.2f);
    EXPECT_NEAR(peakAt(1.45f, heard), peakAt(0.0f, heard) / 2, 0.02f);
    EXPECT_LT(peakAt(2.95f, heard), 0.001f) << "a silent event, to which others give way, too";
    EXPECT_GT(peakAt(4.45f, heard), 0.05f);
    EXPECT_EQ(peakAt(5.2f, heard), 0) << "suspended";
}

/// What is heard of a source: near, too far away, near again while it is switched off, and on again.
TEST(Audio, ALoopIsHeardWhereAndWhileItsObjectIs) {
    const TemporaryFolder folder;
    const auto file = folder.path / "heard.wav";
    {
        TestWorld world;
        world.add<Audio>(Audio::Output::silent, "test", file);
        SceneObject& source = createObject("Source");
        const PlayingId brook = audio::post("Brook", &source);
        EXPECT_EQ(audio::post("Brook", &source), brook) << "one that is posted again goes on";
        EXPECT_NE(audio::post("Brook", &createObject("Another")), brook);
        audio::stop(brook + 1);
        world.frames(50, 0.02);
        source.setPosition({0, 0, 13});
        world.frames(50, 0.02);
        source.setPosition(Vec3(0));
        source.setOn(false);
        world.frames(50, 0.02);
        source.setOn(true);
        world.frames(50, 0.02);
    }
    const Samples heard = readRecording(file);
    // The four steps last one second each and are measured half way through, when a change has had
    // time to settle.
    EXPECT_GT(peakAt(0.5f, heard), 0.1f);
    EXPECT_LT(peakAt(1.5f, heard), 0.01f);
    EXPECT_LT(peakAt(2.5f, heard), 0.01f);
    EXPECT_GT(peakAt(3.5f, heard), 0.1f);
}

/// What sounds everywhere goes on for the next player, in the room where he is.
TEST(Audio, TheAirIsThatOfTheRoom) {
    const TemporaryFolder folder;
    const auto file = folder.path / "heard.wav";
    {
        TestWorld world;
        world.add<Audio>(Audio::Output::silent, "test", file);
        for (const char* room : {"Outside", "Inside"}) {
            SceneObject& player = createObject("Player");
            audio::setSwitch("RoomState", room, &player);
            audio::post("Air", &player);
            world.frames(50, 0.02);
            player.destroyNow();
        }
    }
    const Samples heard = readRecording(file);
    EXPECT_LT(peakAt(0.8f, heard), 0.01f);
    EXPECT_GT(peakAt(1.8f, heard), 0.1f);
}

/// A volume slider's steps are equally large to the ear.
TEST(Audio, SlidersGoByTheEar) {
    const TemporaryFolder folder;
    const auto file = folder.path / "heard.wav";
    {
        TestWorld world;
        world.add<Audio>(Audio::Output::silent, "test", file);
        audio::post("Organ");
        for (const float slider : {1.0f, 0.8f, 0.6f, 0.0f}) {
            audio::setParameter("Slider", slider);
            world.frames(25, 0.02);
        }
    }
    const Samples heard = readRecording(file);
    // Each step lasts half a second and is measured in its last tenth. From 1 to 0.8 and from 0.8
    // to 0.6 the level halves each time, while 0 is silence.
    const auto peak = [&](int step) { return peakAt(float(step) * 0.5f + 0.4f, heard); };
    EXPECT_NEAR(peak(1) / peak(0), 0.5f, 0.02f);
    EXPECT_NEAR(peak(2) / peak(1), 0.5f, 0.02f);
    EXPECT_LT(peak(3), 0.001f);
}

}  // namespace
