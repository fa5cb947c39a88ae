/*
 * Checks that a level turns from day to night and back when one static flag changes. The fixture
 * sets the daytime look first and then makes the LightNight that has to bring it back, and the
 * tests write the flag, run a frame and read lights, objects, colours and wind. A current room can
 * override part of this, so the tests about rooms set GameRoom::currentRoom before they build the
 * level. The bell test builds no level, since it watches only the flag.
 */
#include "game/rooms/light_night.h"

#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "game/core/screen_fade.h"
#include "game/core/touch_control_config.h"
#include "game/effects/wind/wind_control.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/bell.h"
#include "tests/support/test_world.h"

namespace {

class DayAndNight : public testing::Test {
protected:
    // The grey look has to be in place before LightNight exists, because expectNight wants the
    // same 0.5 back by day, even for a level that began at night.
    void addLevel() {
        world.make<WindControl>().windStrength = 1;
        surroundings().ambient = surroundings().fog = Colour(0.5f, 0.5f, 0.5f);
        world.make<LightNight>("Sky", [&](LightNight& made) {
            made.daytimeLight = &sun;
            made.nightLight = &moon;
            made.nightAmbience = Colour(0.1f, 0.1f, 0.3f);
            made.nightFog = Colour(0, 0, 0.2f);
            // The empty entry has to be passed over without harm.
            made.dayTimeObject = {nullptr, &birds};
            made.nightTimeNPCs = {&owl};
        });
        world.steps(1);
    }
    void expectNight(bool night) {
        EXPECT_EQ(sun.object().isOn(), !night);
        EXPECT_EQ(moon.object().isOn(), night);
        EXPECT_EQ(birds.isOn(), !night);
        EXPECT_EQ(owl.isOn(), night);
        // Blue alone tells the hours apart, 0.3 or 0.2 by night against 0.5 by day, and the exact
        // comparison leaves no room for a blend that is still under way.
        EXPECT_EQ(surroundings().ambient.b, night ? 0.3f : 0.5f);
        EXPECT_EQ(surroundings().fog.b, night ? 0.2f : 0.5f);
        EXPECT_EQ(WindControl::instance->GetStrength(), night ? 0.05f : 1);
    }

    TestWorld world;
    Light &sun = world.make<Light>("Sun"), &moon = world.make<Light>("Moon");
    SceneObject &birds = createObject("Birds"), &owl = createObject("Owl");
};

}  // namespace

TEST_F(DayAndNight, TheLevelFollowsTheState) {
    LightNight::SetNightState(true);
    addLevel();
    expectNight(true);
    LightNight::nightTime = false;  // whoever does it
    world.frames(1);
    expectNight(false);
    LightNight::nightTime = true;
    world.frames(1);
    expectNight(true);
}

TEST_F(DayAndNight, ARoomCanHaveItsOwnNight) {
    GameRoom& room = world.make<GameRoom>();
    GameRoom::currentRoom = &room;
    addLevel();
    // Set after the level has started, so the room's colour must be read when night falls, and its
    // 0.7 must win over the level's 0.3.
    room.ambientLightNightColor = Colour(0, 0, 0.7f);
    LightNight::nightTime = true;
    world.frames(1);
    EXPECT_EQ(surroundings().ambient.b, 0.7f);
}

TEST_F(DayAndNight, NightFallsOnTheFogOfARoomUnderTheOpenSky) {
    GameRoom& room = world.make<GameRoom>();
    room.fogColor = Colour::white;
    GameRoom::currentRoom = &room;
    addLevel();
    LightNight::nightTime = true;
    world.frames(1);
    EXPECT_EQ(surroundings().fog.b, 1) << "lamps light it";
    // Day comes once more before the next night, so that night falls anew on a room that now
    // counts as outside and the level's 0.2 replaces the room's white.
    room.outSideRoom = true;
    LightNight::nightTime = false;
    world.frames(1);
    EXPECT_EQ(surroundings().fog.b, 1);
    LightNight::nightTime = true;
    world.frames(1);
    EXPECT_EQ(surroundings().fog.b, 0.2f);
}

TEST_F(DayAndNight, TheSkyIsSeenOnlyFromOutside) {
    Camera& camera = world.make<Camera>("Camera");
    camera.background = Colour::white;
    GameRoom& room = world.make<GameRoom>();
    // Both are red, so the first check holds at either hour.
    room.voidColor = room.voidColorNight = Colour::red;
    GameRoom::currentRoom = &room;
    addLevel();
    EXPECT_EQ(camera.background, Colour::red);
    LightNight::instance->outsideRoom = &room;
    LightNight::instance->camClearColorNight = Colour::black;
    // Day comes second to show that the camera's own white was remembered, although red and then
    // black have covered it.
    for (const bool night : {true, false}) {
        LightNight::nightTime = night;
        world.frames(1);
        EXPECT_EQ(camera.background, night ? Colour::black : Colour::white);
    }
}

TEST_F(DayAndNight, ABellTurnsThemOnceInAFlash) {
    world.make<ScreenFade>();
    TouchControlConfig::isInitialized = true;  // it fades only then
    Bell& bell = world.make<Bell>();
    world.steps(1);
    const auto strike = [&] {
        return bell.ReceiveDamage({.poise = 0, .from = axis::forward, .at = {}, .force = 0});
    };
    EXPECT_TRUE(strike());
    EXPECT_TRUE(LightNight::nightTime);
    // The bell takes this blow too, but it comes in the same moment as the first and must not turn
    // night back into day. After 110 steps the next one may.
    EXPECT_TRUE(strike());
    EXPECT_TRUE(LightNight::nightTime);
    world.steps(110);
    EXPECT_TRUE(strike());
    EXPECT_FALSE(LightNight::nightTime);
}
