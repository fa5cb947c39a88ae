/*
 * Checks lamps that burn for a time, and embers that are thrown, land and hurt. The lamp tests
 * write to the current save or trigger a lamp, run the world and then compare the lamp, its key
 * and the saved state, which have to agree. What a lamp does when its time is over depends on
 * further keys, on the night and on what the save held when it was made. The ember tests go from
 * the throwing lantern to a single ember that burns a visitor.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "game/actors/damageable.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/globals.h"
#include "game/rooms/fire_lamp.h"
#include "game/rooms/light_night.h"
#include "game/world/objects/fire/fire_ember.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

class FireLamps : public testing::Test {
protected:
    // currentSave is static and outlives a test, so each test starts by replacing it. The body
    // runs after store and world have been built.
    FireLamps() { GameSave::currentSave = std::make_shared<GameSave>("slot1"); }

    template <class Prepare>
    FireLamp& addLamp(std::string id, Prepare prepare) {
        SceneObject& lamp = createObject("Lamp");
        // The key is put on the object before the lamp, with its id already set, so the lamp finds
        // it there. An empty id serves the tests that look up nothing in the save.
        lamp.add<BaseKey>([&](BaseKey& key) { key.uniqueId = id; });
        return lamp.add<FireLamp>(prepare);
    }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(FireLamps, KeepTheirKeyAsLongAsTheyBurn) {
    Light& light = world.make<Light>("Light");
    FireLamp& lamp = addLamp("torch", [&](FireLamp& made) {
        made.lightSource = &light;
        made.burnTime = 1;
    });
    world.steps(1);
    EXPECT_EQ(light.range, 0);
    lamp.ArrowTrigger();
    world.steps(40);
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("torch"));
    EXPECT_GT(light.range, 5);
    // Forty steps have not burnt it down, so if this second shot started the time anew, the lamp
    // would still be lit 20 steps later. It has to be out by then.
    lamp.ArrowTrigger();  // changes nothing: it burns already
    world.steps(20);
    EXPECT_FALSE(lamp.IsOn() || lamp.IsLit() || lamp.key->IsUnlocked());
    EXPECT_FALSE(GameSave::currentSave->IsKeyUnlocked("torch"));
}

TEST_F(FireLamps, BurnOnOnceAllOfThemHaveBurnt) {
    BaseKey& all = world.make<BaseKey>("All");
    FireLamp& lamp = addLamp("", [&](FireLamp& made) {
        made.burnTime = 1;
        made.masterStopResetKey = &all;
    });
    lamp.ArrowTrigger();
    world.steps(30);
    // The lamp is still burning at this point. With the same burnTime of 1, the test above finds
    // its lamp out after 60 steps; here 230 pass and it is still on.
    all.Unlock();
    world.steps(200);
    EXPECT_TRUE(lamp.IsOn());
}

TEST_F(FireLamps, HaveBurntDownForWhoComesBack) {
    // Has to be saved before the lamp is made, because the lamp takes up its state from the save
    // when it starts.
    GameSave::currentSave->SetKeyState("torch", true);  // he left while it burnt
    BaseKey& all = world.make<BaseKey>("All");
    FireLamp& lamp = addLamp("torch", [&](FireLamp& made) {
        made.burnTime = 6;
        // This key stays locked, so the set of lamps is not complete and the saved flame doesn't
        // count. The test below sets neither burnTime nor completeKey, and there the same saved
        // key brings the lamp back lit.
        made.completeKey = &all;
    });
    world.steps(1);
    EXPECT_FALSE(lamp.IsOn() || lamp.key->IsUnlocked());
}

TEST_F(FireLamps, ComeBackLit) {
    GameSave::currentSave->SetKeyState("torch", true);
    FireLamp& lit = addLamp("torch", [](FireLamp&) {});
    FireLamp& always = addLamp("", [](FireLamp& made) { made.startLit = true; });
    world.steps(1);
    EXPECT_TRUE(lit.IsOn());
    EXPECT_TRUE(always.IsOn() && always.key->IsUnlocked());
    // No step runs between off and on, so switching the object must not by itself put the flame
    // out.
    lit.object().setOn(false);
    lit.object().setOn(true);
    EXPECT_TRUE(lit.IsOn());
}

TEST_F(FireLamps, OfTheNightBurnOnOnlyWhenTheyAreLitThen) {
    auto& lamp = world.make<NightFireLamp>("Torch");
    int cues = 0;
    audio::posted.join(&lamp.object(), [&](std::string_view event, SceneObject*) {
        // Adds 1 for the one cue that matters and 0 for other events. The sum is not reset between
        // the rounds, so 1 after the night also means that the day added none.
        cues += event == "TruthTorch";
    });
    // Day comes first because the same lamp is used twice: it has to burn out again before the
    // night can light it for good.
    for (const bool isNight : {false, true}) {
        LightNight::nightTime = isNight;
        world.steps(2);
        lamp.ArrowTrigger();
        EXPECT_EQ(cues, isNight);
        world.steps(60);
        EXPECT_EQ(lamp.IsOn(), isNight);
    }
}

TEST(FireLanterns, ThrowThreeEmbersWhileThePlayerIsNear) {
    TestWorld world;
    SceneObject& player = makePlayer().object();
    FireEmber& ember = world.make<FireEmber>("Ember");
    auto& lantern = world.make<FireLantern>("Lantern", [&](FireLantern& made) {
        made.spawnObject = &ember;
        made.timeBetweenWaves = 1;
    });
    // He is moved away before the first step runs, so the lantern doesn't see him near at the
    // start. At 40 it throws nothing, at 20 it does.
    player.setPosition({40, 0, 0});
    world.steps(100);
    EXPECT_EQ(lantern.emberList.size(), 0);
    player.setPosition({20, 0, 0});
    world.steps(90);
    EXPECT_EQ(lantern.emberList.size(), 3);
}

TEST(FireEmbers, LandAndBurnWhomTheyTouch) {
    TestWorld world;
    world.add<Physics>();
    world.make<Globals>("Globals",
                        [](Globals& all) { all.solidLayers = LayerMask::of({"World"}); });
    SceneObject& floor = createObject("Floor");
    floor.setLayer("World");
    floor.add<BoxCollider>([](BoxCollider& box) { box.size = {40, 1, 40}; });
    SceneObject& flame = createObject("Ember");
    flame.setPosition({0, 5, 0});
    flame.add<SphereCollider>();
    flame.add<Body>([](Body& body) { body.useGravity = false; });
    // A long life, so that it is the touch and not its age that ends the ember below.
    FireEmber& ember = flame.add<FireEmber>([](FireEmber& made) { made.lifeTime = 60; });
    ember.Spawn(2, 3, Vec3(1));
    world.steps(100);
    ASSERT_TRUE(ember.onGround);
    // It started above the origin, so its flat distance from there is how far it flew.
    EXPECT_GT(distance(flat(flame.position()), Vec3(0)), 1.5f);

    SceneObject& visitor = createObject("Visitor");
    visitor.setPosition(flame.position());
    visitor.add<SphereCollider>();
    visitor.add<Body>([](Body& body) { body.isKinematic = true; });
    const Damageable& victim = visitor.add<Damageable>();
    // The ember's object is destroyed at the end. A Ref can still be asked after that, whereas
    // flame and ember may no longer be used.
    const Ref<SceneObject> gone = &flame;
    world.steps(3);
    EXPECT_TRUE(victim.JustGotHit());
    // Read soon after the touch, while the object still exists: the ember is spent first and
    // removed later.
    EXPECT_FALSE(ember.alive);
    world.steps(60);
    EXPECT_FALSE(gone);
}
