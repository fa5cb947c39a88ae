/*
 * Checks things that answer to a key by lighting, carrying, opening or showing a text: lamps,
 * wires, platforms, bridges, shrines and place names. The fixture holds one shared key; a test
 * builds its object around it, locks or unlocks it and compares the object before, during and
 * after its transition. Several tests then make the same object again as a later visit would, and
 * expect it to be in its final state at once. Those rely on the saved keys or on the shared key
 * being open already when the object starts.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "game/core/game_save.h"
#include "game/places/button_prompt_area.h"
#include "game/world/objects/key_shrine.h"
#include "game/world/objects/plants/vine_bridge.h"
#include "game/world/objects/platforms/dissolving_platforms.h"
#include "game/world/objects/platforms/piston_bridge.h"
#include "game/world/objects/truth/truth_shrine.h"
#include "game/world/signals/collectable_key.h"
#include "game/world/signals/light_locks.h"
#include "game/world/signals/place_text_lock.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

class LightsAndBridges : public testing::Test {
protected:
    LightsAndBridges() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world.add<Physics>();
        world.add<Animation>();
    }

    GameSave& save() { return *GameSave::currentSave; }
    // Rounds rather than cuts off, because a quotient such as 0.12 / 0.02 can come out just below
    // 6 and would lose a step.
    void seconds(float time) { world.steps(int(std::lround(time / Clock::stepTime))); }
    BaseKey& addKey(std::string_view id) {
        return world.make<BaseKey>("Key", [&](BaseKey& made) { made.uniqueId = std::string(id); });
    }
    static SceneObject& part(SceneObject& parent, const char* name = "Part") {
        return createObject(name, &parent);
    }

    MemoryStore store;
    TestWorld world;
    // Has to be declared after world, which addKey uses. It is made before the constructor's body
    // sets the save, but no step has run by then.
    BaseKey& key = addKey("solved");
};

}  // namespace

TEST_F(LightsAndBridges, ALampThatWasLitBurnsWithoutABurst) {
    // Open before the lamp exists, so the lamp counts as lit earlier and must not burst. The same
    // key opening later, while the lamp is there, does cause the burst.
    key.Unlock();
    LampLock& lamp = world.make<LampLock>("Lamp", [&](LampLock& made) {
        made.key = {&key};
        made.delay = 0.5f;
        made.explosion = &part(made.object());
        made.explosion->setOn(false);
        made.lightSource = &part(made.object()).add<Light>();
    });
    // Puts both flags into one text, so that a comparison also notices a burst that shouldn't be
    // there.
    const auto state = [&] {
        return std::string(lamp.lightSource->object().isOn() ? "lit" : "dark") +
               (lamp.explosion->isOn() ? " burst" : "");
    };
    seconds(1);
    EXPECT_EQ(state(), "lit");
    key.Lock();
    world.steps(2);
    EXPECT_EQ(state(), "dark");
    key.Unlock();
    world.steps(2);
    // Still dark two steps after the key has opened: light and burst come together a moment later.
    EXPECT_EQ(state(), "dark");
    seconds(0.12f);
    EXPECT_EQ(state(), "lit burst");
}

TEST_F(LightsAndBridges, AWireUnlocksItsKeyOnlyOnceItIsFull) {
    DoorWire& wire = world.make<DoorWire>("Wire", [&](DoorWire& made) {
        made.key = {&key};
        // The wire carries a key of its own, which it unlocks for others; the shared key only
        // makes it fill.
        made.object().add<BaseKey>([](BaseKey& own) { own.uniqueId = "wire"; });
    });
    key.Unlock();
    seconds(0.5f);
    key.Lock();
    seconds(1);
    // The second that has passed with the key locked neither filled nor emptied it. The 0.6 that
    // follow bring it beyond 1, which 0.6 alone would not.
    EXPECT_NEAR(wire.timer, 0.5f, 0.05f) << "half lit";
    EXPECT_FALSE(save().IsKeyUnlocked("wire"));
    key.Unlock();
    seconds(0.6f);
    EXPECT_TRUE(save().IsKeyUnlocked("wire"));
}

TEST_F(LightsAndBridges, APlatformIsSolidWithItsLockOrWithoutItOrForGood) {
    BaseKey& forGood = addKey("for_good");
    const auto add = [&](bool solidWhenOpen) -> PlatformLock& {
        return world.make<PlatformLock>("Platform", [&](PlatformLock& made) {
            made.object().add<BoxCollider>();
            made.key = {&key};
            made.unlockKey = &forGood;
            // Decides which of the two is solid when: the bridge carries while the key is open,
            // the barrier blocks while it is locked.
            made.fadeOutOnLock = solidWhenOpen;
        });
    };
    const PlatformLock &bridge = add(true), &barrier = add(false);
    const auto solid = [&] {
        std::string which;
        for (const PlatformLock* one : {&bridge, &barrier}) {
            const bool carries = one->object().get<BoxCollider>()->isEnabled();
            // The collider and the look have to agree: 0 is fully there and 1 fully gone. The
            // comparison is exact, so solid() may be called only after a fade has ended, which is
            // why 1.2 seconds pass before it.
            EXPECT_EQ(one->dissolve, carries ? 0 : 1) << "it looks like it";
            which += carries ? 'x' : '-';
        }
        return which;
    };
    seconds(1.2f);
    EXPECT_EQ(solid(), "-x");
    key.Unlock();
    seconds(1.2f);
    EXPECT_EQ(solid(), "x-");
    key.Lock();
    forGood.Unlock();
    seconds(1.2f);
    // The key is locked again, yet both stay as if it were open, because unlockKey settles it for
    // good.
    EXPECT_EQ(solid(), "x-");
}

TEST_F(LightsAndBridges, PistonsSinkOneAfterTheOtherAndRiseAgain) {
    BaseKey& raise = addKey("raise");
    PistonBridge& bridge = world.make<PistonBridge>("Bridge", [&](PistonBridge& made) {
        for (int i = 0; i < 4; ++i) made.pistons.push_back(&part(made.object()));
        made.lowPoint = &part(made.object());
        made.lowPoint->setPosition({0, -4, 0});
        made.timeBetweenPistons = 0.25f;
        made.dropKey = &key;
        made.raiseKey = &raise;
    });
    key.Unlock();
    seconds(0.6f);
    const std::vector<float>& down = bridge.pistonsTween;
    // The pistons start 0.25 apart, so after 0.6 seconds they are at about 0.6, 0.35 and 0.1, and
    // the fourth, due at 0.75, hasn't moved.
    EXPECT_NEAR(down[0] - down[1], 0.25f, 0.03f);
    EXPECT_NEAR(down[1] - down[2], 0.25f, 0.03f);
    EXPECT_EQ(down[3], 0);
    seconds(1.5f);
    // After 2.1 seconds the last one, which started at 0.75 and needs 1, is down as well. Pistons
    // that have sunk are switched off.
    for (const Ref<SceneObject>& one : bridge.pistons) EXPECT_FALSE(one->isOn());
    // The drop key is still open, so the raise key has to win over it.
    raise.Unlock();
    seconds(2);
    for (const Ref<SceneObject>& one : bridge.pistons)
        EXPECT_TRUE(one->isOn() && one->position().y == 0);
}

TEST_F(LightsAndBridges, VinesCarryOnceTheLastOneHasGrown) {
    const auto add = [&]() -> VineBridge& {
        return world.make<VineBridge>("Bridge", [&](VineBridge& made) {
            made.key = {&key};
            made.object().add<BoxCollider>();
            for (int i = 0; i < 4; ++i)
                part(made.object()).add<Animator>([](Animator& vine) { vine.data = "vine"; });
        });
    };
    const auto carries = [](const VineBridge& one) {
        return one.object().get<BoxCollider>()->isEnabled();
    };
    const VineBridge& bridge = add();
    // Lets the bridge start with a locked key, so that the unlocking is seen as a change and the
    // vines have to grow.
    world.steps(3);
    key.Unlock();
    seconds(0.25f);
    EXPECT_FALSE(carries(bridge));
    seconds(0.25f);
    EXPECT_TRUE(carries(bridge));
    // The key is open before this bridge exists, so it carries after two steps without the time
    // that growing took above.
    const VineBridge& later = add();
    world.steps(2);
    EXPECT_TRUE(carries(later));
}

TEST_F(LightsAndBridges, AShrineHoldsItsKeyBackUntilItOpens) {
    const auto add = [&]() -> KeyShrine& {
        return world.make<KeyShrine>("Shrine", [&](KeyShrine& made) {
            made.key = {&key};
            made.object().add<Animator>().data = "key_shrine";
            SceneObject& held = part(made.object());
            // The id under which the save remembers that the shrine's content was taken.
            held.add<CollectableKey>([](CollectableKey& one) { one.keyId = "taken"; });
            held.add<ButtonPromptArea>();
        });
    };
    const auto offers = [](const KeyShrine& one) {
        return one.object().getInChildren<ButtonPromptArea>(true)->isEnabled();
    };
    const KeyShrine& shrine = add();
    world.steps(3);
    EXPECT_FALSE(offers(shrine));
    key.Unlock();
    world.steps(2);
    EXPECT_TRUE(offers(shrine));

    save().SetKeyState("taken", true);
    // The lock is shut again, so it can only be the taken content that opens the next shrine.
    key.Lock();
    const KeyShrine& later = add();
    world.steps(3);
    EXPECT_TRUE(later.IsUnlocked()) << "open and empty";
    // An empty shrine has nothing left to do and switches itself off.
    EXPECT_FALSE(later.isEnabled());
}

TEST_F(LightsAndBridges, APlaceIsNamedOnce) {
    // Hands out a Ref because the place removes itself; a plain reference could not be asked
    // afterwards.
    const auto add = [&]() -> Ref<PlaceTextLock> {
        return &world.make<PlaceTextLock>("Place", [&](PlaceTextLock& made) {
            made.key = {&key};
            made.maxTime = 1;
            made.textObject = &part(made.object());
            made.textObject->setOn(false);
            // The place's own key keeps in the save that it was named. That is why the second one
            // goes at once, although the shared key is still open.
            made.object().add<BaseKey>([](BaseKey& own) { own.uniqueId = "named"; });
        });
    };
    const Ref<PlaceTextLock> first = add();
    world.steps(2);
    key.Unlock();
    seconds(0.8f);
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->textObject->isOn());
    // Makes 1.2 seconds in all, beyond the maxTime of 1.
    seconds(0.4f);
    EXPECT_FALSE(first);
    const Ref<PlaceTextLock> later = add();
    world.steps(2);
    EXPECT_FALSE(later);
}

TEST_F(LightsAndBridges, AllTabletsOpenTheShrineOfTruth) {
    makePlayer();
    const auto add = [&]() -> TruthShrine& {
        return world.make<TruthShrine>("Shrine", [&](TruthShrine& made) {
            made.keylist = {"truthtablet_1", "truthtablet_7"};
            for (int i = 0; i < 2; ++i) made.eyes.push_back(&part(made.object()));
            made.movingDoor = &part(made.object(), "Stone");
            SceneObject& open = part(made.object());
            open.setPosition({0, -3, 0});
            made.endDoorTransform = {&open};
            made.promptArea = &part(made.object()).add<ButtonPromptArea>();
        });
    };
    // The save has the tablets with drop_ in front, while keylist names them without it.
    save().SetKeyState("drop_truthtablet_1", true);
    const TruthShrine& shrine = add();
    seconds(1);
    EXPECT_FALSE(shrine.promptArea->object().isOn());
    EXPECT_TRUE(shrine.eyes[0]->isOn());
    // The eyes stand in the order of keylist, so the second one belongs to the tablet that is
    // still missing.
    EXPECT_FALSE(shrine.eyes[1]->isOn());
    // Exactly once although a whole second has run, so the count isn't logged anew with the steps.
    EXPECT_EQ(world.log.count("Unlocked Count: 1"), 1);
    EXPECT_GT(shrine.glowIndex, 0) << "the player is near";

    // Whoever left while he read the last shard has its tablet all the same.
    for (const char* shard : {"drop_truthshard_1", "drop_truthshard_2", "drop_truthshard_3"})
        save().SetKeyState(shard, true);
    // The count lags one behind the three shards that are marked as taken. The second tablet has
    // to be granted from the marks, since nothing here saves it directly.
    save().SetCountKey("truth_shard", 2);
    // A new shrine is made because the save has changed; it finds both tablets when it starts, and
    // its prompt is on.
    TruthShrine& whole = add();
    world.steps(2);
    EXPECT_TRUE(whole.promptArea->object().isOn());
    whole.Trigger();
    seconds(1.2f);
    // The stone has come to the place of the open end, 3 below its start.
    EXPECT_NEAR(whole.movingDoor->position().y, -3, 0.01f);
    EXPECT_EQ(save().GetCountKey("truth_tablet_count"), 7);
}
