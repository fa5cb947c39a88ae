/*
 * Checks which sounds, states and parameters the level's volumes, rooms and doors set off. The
 * fixture moves a player in and out of a volume and notes down the names of the posted sounds;
 * take hands the notes over and empties them, so a check sees what came since the last one. Audio
 * output is silent, and the tests read the posts and states instead. The last test does without
 * the fixture, because its player must come after the rooms.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/render/camera.h"
#include "game/core/constant_ranged_sound.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/places/door_trigger.h"
#include "game/rooms/game_room.h"
#include "game/rooms/light_night.h"
#include "game/rooms/sound_areas.h"
#include "game/world/signals/sound_event_trigger.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

namespace {

/// The player, who steps into a volume at the origin and out of it; and somebody who writes down
/// what is posted.
class LevelSounds : public testing::Test {
protected:
    LevelSounds() {
        world.add<Audio>(Audio::Output::silent);
        SoundEngine::SetInitialised();
        player = &createObject("Player");
        player->tag = "Player";
        player->setPosition(outside);
        // A kinematic body stays where it is put, so the tests alone decide whether he is in the
        // volume.
        player->add<Body>().isKinematic = true;
        player->add<SphereCollider>();
        makePlayer(*player);
        // Names are joined with blanks in the order they are posted, as in "roar step"; heardOn
        // keeps just the object of the latest.
        audio::posted.join(player, [this](std::string_view name, SceneObject* on) {
            heard += (heard.empty() ? "" : " ") + std::string(name);
            heardOn = on;
        });
    }

    template <class Sound, class Prepare>
    Sound& area(Prepare prepare) {
        SceneObject& object = world.box("Area", {0, 0, 0}, Vec3(4));
        object.get<BoxCollider>()->isTrigger = true;
        // The settings are handed to add instead of being made afterwards, so they belong to the
        // component from its beginning.
        return object.add<Sound>(prepare);
    }
    void enter() { move(inside); }
    void leave() { move(outside); }
    void move(Vec3 place) {
        player->setPosition(place);
        // Setting the position alone tells no volume anything; the steps give the physics time to
        // notice who came or went.
        world.steps(8);
    }
    std::string take() { return std::exchange(heard, {}); }

    static constexpr Vec3 inside{1, 0, 0}, outside{30, 0, 0};
    PhysicsWorld world;
    SceneObject* player = nullptr;
    std::string heard;
    const SceneObject* heardOn = nullptr;
};

}  // namespace

TEST_F(LevelSounds, ATriggerFiresForWhoComesIn) {
    auto& once = area<SoundEventTrigger>([](SoundEventTrigger& t) {
        t.id = "once";
        t.stateId = "LevelArea";
        t.setStateTo = "Crypt";
        t.resetOnlyOnceOnDisable = true;
        t.collisionOnly = true;
    });
    player->add<SphereCollider>();  // a second one doesn't count again
    enter();
    EXPECT_EQ(take(), "once");
    EXPECT_EQ(heardOn, player);
    EXPECT_EQ(audio::state("LevelArea"), "Crypt");
    leave();
    enter();
    EXPECT_EQ(take(), "");
    once.setEnabled(false);
    // He is still inside. Switching the trigger off and on has cleared its "only once", so it
    // fires again without his coming in anew.
    once.setEnabled(true);
    world.steps(2);
    EXPECT_EQ(take(), "once");
}

TEST_F(LevelSounds, ATriggerWithKeysWaitsForThem) {
    auto& key = world.make<BaseKey>("Key");
    // One trigger asks for the player inside, the other only for the key. He enters while the key
    // is locked, so once it is unlocked the first must remember that he is already there. Which of
    // the two fires first isn't fixed.
    for (const bool collisionOnly : {true, false})
        area<SoundEventTrigger>([&](SoundEventTrigger& t) {
            t.id = collisionOnly ? "inside" : "unlocked";
            t.collisionOnly = collisionOnly;
            t.key = {&key};
        });
    world.steps(1);
    enter();
    EXPECT_EQ(take(), "");
    key.Unlock();
    world.steps(3);
    const std::string both = take();
    EXPECT_TRUE(both == "unlocked inside" || both == "inside unlocked") << both;
}

TEST_F(LevelSounds, OthersFollowThePlayer) {
    area<SoundEnterExit>([](SoundEnterExit& t) { t.enterId = "in", t.exitId = "out"; });
    enter();
    EXPECT_EQ(take(), "in");
    leave();
    EXPECT_EQ(take(), "out");

    SceneObject& river = createObject("River");
    // The bed is 1 deep around z = 20, so its near side is at 19.5, and it reaches from -50 to 50
    // along x. For a player at x = 30 the nearest point is (30, 0, 19.5), and the sound has to
    // come from there.
    world.box("Bed", {0, 0, 20}, {100, 1, 1}).setParent(&river);
    river.add<SoundArea>().id = "river";
    world.steps(1);
    EXPECT_EQ(take(), "river");
    ASSERT_TRUE(heardOn);
    EXPECT_LT(distance(heardOn->position(), {30, 0, 19.5f}), 0.01f);
}

TEST_F(LevelSounds, PlacesAndTimesHaveTheirOwn) {
    GameRoom& crypt = world.make<GameRoom>("Crypt");
    // The first area goes into the state "LevelArea"; the second names its own state, here
    // "LevelProgress".
    crypt.soundLevelArea = "Crypt";
    crypt.soundLevelStateName2 = "LevelProgress";
    crypt.soundLevelArea2 = "Deep";
    crypt.EnterRoom();
    EXPECT_EQ(audio::state("LevelArea"), "Crypt");
    EXPECT_EQ(audio::state("LevelProgress"), "Deep");

    area<DoorTrigger>([](DoorTrigger& door) {
        door.soundLevelArea = "Hall";
        door.soundEvent = "creak";
    });
    enter();
    EXPECT_EQ(take(), "creak");
    EXPECT_EQ(audio::state("LevelArea"), "Hall");

    world.make<LightNight>("Sky");
    for (const bool night : {true, false}) {
        // The flag is static, and the order matters for what comes later: day is last, so no night
        // is left behind.
        LightNight::nightTime = night;
        world.steps(1);
        EXPECT_EQ(audio::state("DayState"), night ? "Night" : "Day");
    }

    world.make<Globals>("Manager");
    area<SoundEventTrigger>([](SoundEventTrigger& wind) {
        wind.id = "wind";
        wind.forcePlayOnLoad = wind.invertLock = true;  // it isn't unlocked
    });
    world.steps(5);
    EXPECT_EQ(take(), "wind");
}

TEST_F(LevelSounds, AParameterFadesBetweenTwoPoints) {
    const auto point = [](float x) {
        SceneObject& made = createObject("Point");
        // The points lie 5 above the player's path, which shows that height doesn't count here.
        made.setPosition({x, 5, 0});
        return &made;
    };
    area<SoundFadeBox>([&](SoundFadeBox& box) {
        box.parameterId = "Depth";
        box.point1 = point(-1);
        box.point2 = point(1);
    });
    // The value is the share of the way from -1 to 1: at 0.5 it is 1.5 of 2, so 0.75. Beyond the
    // points it stays at 0 or 1.
    for (const auto& [x, value] : {std::pair{-1.5f, 0.0f}, {0, 0.5f}, {0.5f, 0.75f}, {1.5f, 1}}) {
        move({x, 0, 0});
        EXPECT_FLOAT_EQ(audio::parameter("Depth"), value) << x;
    }
}

TEST_F(LevelSounds, ClipsDontRepeatThemselves) {
    auto& voice = world.make<AnimPlaySound>("Voice");
    voice.repeatable = {"step"};
    // The second roar is dropped because it follows itself. The steps may repeat, and the last
    // roar sounds since something else came between.
    for (const char* id : {"roar", "roar", "step", "step", "roar"}) voice.PlaySound(id);
    EXPECT_EQ(take(), "roar step step roar");
}

TEST_F(LevelSounds, AConstantOneBeginsAnewWithItsObject) {
    auto& hum = world.make<ConstantRangedSound>("Hum");
    hum.soundId = "hum";
    world.steps(20);
    EXPECT_EQ(take(), "hum");
    hum.setEnabled(false);
    hum.setEnabled(true);
    // Switched on again, it keeps quiet for four steps and starts in the fifth, so a change in its
    // delay shows up here.
    world.steps(4);
    EXPECT_EQ(take(), "");
    world.steps(1);
    EXPECT_EQ(take(), "hum");
}

TEST(RoomSounds, StepsEchoInsideHoweverHeCameThere) {
    TestWorld world;
    world.add<Audio>(Audio::Output::silent, "test");
    GameRoom &yard = world.make<GameRoom>("Yard"), &hut = world.make<GameRoom>("Hut");
    yard.outSideRoom = true;
    // The hut becomes the active room before there is a player, so he has to take over the echo of
    // a room whose entry he never saw.
    hut.ActivateRoom();
    SceneObject& foot = createObject("Foot", &makePlayer().object());
    world.make<Camera>("Camera");
    world.steps(1);
    // Each call posts a new sound on the foot and asks whether that one plays, so the answer is
    // for the present room.
    const auto echoes = [&] { return audio::isPlaying(audio::post("Echo", &foot)); };
    EXPECT_TRUE(echoes()) << "the hut was there first";
    yard.ActivateRoom();
    EXPECT_FALSE(echoes());
    hut.EnterRoom();
    EXPECT_TRUE(echoes());
}
