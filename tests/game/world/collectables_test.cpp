/*
 * Runs the things a player collects, and the doors that keys open, against the save in
 * GameSave::currentSave. The usual course is to build an object whose id names an entry in the
 * save, trigger it, step the world until its sequence has got far enough, and read keys and counts
 * back through save(). Several tests then build a second object with the same id, which must find
 * the entry and vanish or stand open. Two tests read the files under assets/ as text instead and
 * compare what is placed there with the totals the game relies on, so they must run from the
 * folder that holds assets/.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

#include "engine/animation/animation.h"
#include "engine/core/assets.h"
#include "engine/render/light.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/story/dialogue/npc_character.h"
#include "game/ui/title/save_slot.h"
#include "game/world/objects/collectables/item_heart_container.h"
#include "game/world/objects/collectables/owl.h"
#include "game/world/objects/collectables/soul_key.h"
#include "game/world/objects/collectables/truth_tablet.h"
#include "game/world/objects/doors/keyed_doors.h"
#include "game/world/signals/collectable_key.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

/// A speech that is over at once.
class Word : public ButtonTarget {
public:
    bool IsCompleted() const override { return true; }
};
COMPONENT(Word, ButtonTarget)

class Collectables : public testing::Test {
protected:
    Collectables() {
        world.add<Animation>();
        // currentSave is static and would outlive a test, so each fixture puts a new one in its
        // place.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
    }
    GameSave& save() { return *GameSave::currentSave; }

    Lock_Collectable& addDoor(const char* id) {
        return world.make<Lock_Collectable>("Door", [&](Lock_Collectable& door) {
            door.keyType = KeyType::Graveyard;
            createObject("Key", &door.object()).add<BaseKey>([&](auto& key) { key.uniqueId = id; });
        });
    }

    // Declared before world, so it is built first and destroyed last, and is there for as long as
    // the world runs.
    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(Collectables, OneKeyOpensOneDoorForGood) {
    const Ref<Lock_Collectable> first = &addDoor("shed"), second = &addDoor("cellar");
    const PlayerGlobal& player = makePlayer();
    world.steps(1);
    // One key for two doors: the first uses it up, so the count is back at 0 when the second is
    // tried.
    CollectableKey::GainKey(KeyType::Graveyard);
    first->Trigger();
    world.steps(1);
    EXPECT_FALSE(first);
    EXPECT_TRUE(save().IsKeyUnlocked("shed"));
    EXPECT_EQ(CollectableKey::KeyCount(KeyType::Graveyard), 0);

    second->Trigger();
    world.steps(1);
    EXPECT_TRUE(second);
    EXPECT_FALSE(player.InputPaused()) << "without words nobody waits for him to read them";
    // Has the same id as the door already opened, so the save alone must make it go, without a key
    // or a trigger.
    const Ref<Lock_Collectable> later = &addDoor("shed");
    world.steps(2);
    EXPECT_FALSE(later);
}

TEST_F(Collectables, AKeyCountsOnceItHasJumpedUp) {
    const auto add = [&]() -> CollectableKey& {
        return world.make<CollectableKey>("Key", [](CollectableKey& key) {
            key.keyType = KeyType::Graveyard;
            key.keyId = "under_the_stairs";
        });
    };
    CollectableKey& key = add();
    world.steps(1);
    key.Trigger();
    world.steps(50);
    // A second touch in mid-jump must neither count twice nor start the jump again. 50 steps were
    // too few for the count to change, so after a restart the 30 that follow would be too few as
    // well.
    key.Trigger();
    EXPECT_EQ(CollectableKey::KeyCount(KeyType::Graveyard), 0);
    world.steps(30);
    EXPECT_EQ(CollectableKey::KeyCount(KeyType::Graveyard), 1);
    const Ref<CollectableKey> later = &add();
    world.steps(2);
    EXPECT_FALSE(later);
}

TEST_F(Collectables, TheRustyKeyOpensTheGate) {
    const auto addGate = [&]() -> BelltowerDoor& {
        return world.make<BelltowerDoor>("Gate", [](BelltowerDoor& gate) {
            gate.object().add<BaseKey>([](BaseKey& key) { key.uniqueId = "gate"; });
            gate.leftDoor = &createObject("Left", &gate.object());
            gate.openCurve = Curve::line(0, 0, 1, 1);
        });
    };
    BelltowerDoor& gate = addGate();
    world.steps(1);
    gate.Trigger();
    world.steps(60);
    EXPECT_FALSE(gate.open);
    EXPECT_FALSE(gate.IsTriggered()) << "he can try again";
    // The gate looks for this entry in the save, not for a KeyCount as the graveyard doors do.
    save().SetKeyState("drop_trinket_rusty_key", true);
    gate.Trigger();
    // Half way: 45 of the 90 degrees that the second gate shows below.
    world.steps(25);
    EXPECT_NEAR(angleBetween(gate.leftDoor->rotation(), noTurn), 45, 2);
    // Built while the first gate is still swinging, so the opening must be in the save before the
    // movement ends.
    const BelltowerDoor& later = addGate();
    world.steps(1);
    EXPECT_NEAR(angleBetween(later.leftDoor->rotation(), noTurn), 90, 0.1f) << "as it was left";
}

TEST_F(Collectables, EveryFourthShardMakesAHeart) {
    const auto take = [&](int shard) {
        auto& container = world.make<Item_HeartContainer>("Shard", [&](auto& made) {
            made.shard_id = "heart_shard";
            made.speech = &world.make<NPCCharacter>("Words");
            // made is an auto parameter, so the type of object() depends on it and the compiler
            // needs the word template to read add<BaseKey> as a template call.
            made.object().template add<BaseKey>(
                [&](BaseKey& key) { key.uniqueId = "shrine" + std::to_string(shard); });
            for (int i = 0; i < 4; ++i) made.uiShards.push_back(&createObject("Quarter"));
        });
        world.steps(1);
        container.Trigger();
        // The speech goes round in fours: shards 1 to 4 give the endings 1 to 4, and shard 5 gives
        // (5 - 1) % 4 + 1 = 1 again.
        EXPECT_EQ(container.speech->speech_id.front().id,
                  "heart_shard_" + std::to_string((shard - 1) % 4 + 1));
        // Flash() and Finished() are called by hand here, in this order, to carry the pick-up
        // through to its end.
        container.Flash();
        container.Finished();
        world.steps(1);
    };
    for (int shard = 1; shard <= 3; ++shard) take(shard);
    EXPECT_EQ(save().GetCountKey("heart_shard"), 3);
    EXPECT_EQ(save().GetCountKey("heart_shard_complete"), 0);
    // The fourth shard sets heart_shard back to 0 and adds one complete heart, while shrine_count
    // goes on to 4, as it counts shrines and not loose shards.
    take(4);
    EXPECT_EQ(save().GetCountKey("heart_shard"), 0);
    EXPECT_EQ(save().GetCountKey("heart_shard_complete"), 1);
    EXPECT_EQ(save().GetCountKey("shrine_count"), 4);
    EXPECT_TRUE(save().IsKeyUnlocked("shrine4"));
    take(5);
    EXPECT_EQ(save().GetCountKey("heart_shard"), 1);
}

TEST_F(Collectables, TheThirdShardMakesTheSeventhTabletWhole) {
    makePlayer();
    for (int i = 1; i <= 3; ++i) {
        // Asked before each shard, so it covers the state after none, one and two of them.
        EXPECT_FALSE(save().IsKeyUnlocked("drop_truthtablet_7"));
        const Ref<TruthTablet> shard = &world.make<TruthTablet>("Shard", [&](TruthTablet& made) {
            made.isShard = true;
            made.speech = &world.make<Word>("Words");
        });
        world.steps(1);
        shard->Trigger();
        world.steps(300);
        EXPECT_FALSE(shard);
        EXPECT_EQ(save().GetCountKey("truth_shard"), i);
    }
    EXPECT_TRUE(save().IsKeyUnlocked("drop_truthtablet_7"));
    // Three shards add up to a single tablet in the count.
    EXPECT_EQ(save().GetCountKey("truth_tablet_count"), 1);
}

/// The shrine in the hall wants them all.
TEST_F(Collectables, EveryTabletLiesInOnePlace) {
    std::string places;
    for (const char* folder : {"assets/scenes", "assets/templates"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
            if (file.is_regular_file()) places += assets::read(file.path()).value_or("");
    // The seventh tablet is not in the list because it is made from the three shards.
    for (const char* id :
         {"truthtablet_1", "truthtablet_2", "truthtablet_3", "truthtablet_4", "truthtablet_5",
          "truthtablet_6", "truthshard_1", "truthshard_2", "truthshard_3"}) {
        // The closing quote keeps an id from matching a longer one that begins the same way. The
        // text must match exactly, down to the single space after the colon.
        const std::string field = "\"uniqueId\": \"" + std::string(id) + '"';
        const std::size_t first = places.find(field);
        EXPECT_NE(first, std::string::npos) << id;
        // If the id was not found at all, first + 1 wraps round to 0 and the whole text is
        // searched again in vain, so a missing id fails just the check above.
        EXPECT_EQ(places.find(field, first + 1), std::string::npos) << id;
    }
}

/// The counts on which "all of them" depends, in dialogues, achievements and the saves' per cent.
TEST_F(Collectables, TheLevelsHoldAllThatIsCounted) {
    std::string levels;
    for (const auto& file : std::filesystem::directory_iterator("assets/scenes"))
        if (file.path().filename().string().starts_with("lvl"))
            levels += assets::read(file.path()).value_or("");
    // Counts the different ids that a pattern finds and fails on one that comes twice. The pattern
    // needs a group, as the id is read from group 1.
    const auto countOf = [&](const std::string& pattern) {
        std::set<std::string> found;
        // A named regex, because the iterators keep pointing to it while the loop runs.
        const std::regex wanted(pattern);
        for (std::sregex_iterator one(levels.begin(), levels.end(), wanted), end; one != end; ++one)
            EXPECT_TRUE(found.insert((*one)[1]).second) << "twice: " << (*one)[1];
        return found.size();
    };
    // The delimiter re is needed because the pattern itself contains a bracket followed by a
    // quote, which would end a plain raw string. It also expects id directly after type.
    EXPECT_EQ(countOf(R"re("type": "HealPlant", "id": "(\w+)")re"), 50u);
    EXPECT_EQ(countOf(R"re("itemId": "(trinket_\w+)")re"), 23u) << "the companion has another one";
    const auto placed = [&](const char* thing) {
        const std::string field = "\"template\": \"" + std::string(thing) + '"';
        int count = 0;
        // Moves one character past each hit before it searches on, or it would find the same place
        // for ever.
        for (std::size_t at = 0; (at = levels.find(field, at)) != std::string::npos; ++at) ++count;
        return count;
    };
    EXPECT_EQ(placed("crow_shrine"), 8);
    EXPECT_EQ(placed("power_shrine"), 8);
    EXPECT_EQ(placed("seed"), 50) << "one for each plant";

    // A stat is worth its count times its weight, so whoever changes either in the save_slot
    // template has to adjust the others until the sum is 100 again.
    float percent = 0;
    for (const auto& one : spawn(templates::find("save_slot"))->get<SaveSlot>()->stats)
        percent += float(one.count) * one.weight;
    EXPECT_NEAR(percent, 100, 0.01f);
}

TEST_F(Collectables, AnOwlGivesThePlayerBackHisHandsWhileItFlies) {
    const PlayerGlobal& player = makePlayer();
    const Ref<Owl> owl = &world.make<Owl>("Owl", [](Owl& made) {
        made.object().add<BaseKey>([](BaseKey& key) { key.uniqueId = "owl"; });
        made.targetPoint = &createObject("Sky");
        made.targetPoint->setPosition({0, 100, 0});
        made.perch = &createObject("Perch", &made.object());
    });
    // Taken now, because owl->perch cannot be read once the owl is gone.
    const Ref<SceneObject> perch = owl->perch;
    world.steps(1);
    owl->Trigger();
    world.steps(50);
    EXPECT_TRUE(player.InputPaused());
    EXPECT_FALSE(save().IsKeyUnlocked("owl"));
    // The owl is saved when its flight starts and not when it is triggered, so this call is made
    // by hand to set it off.
    owl->Anim_StartFlight();
    EXPECT_TRUE(save().IsKeyUnlocked("owl"));
    // Brackets the moment of release: the player is still held 140 steps into the flight and free
    // at 155, long before the owl is gone.
    world.steps(140);
    EXPECT_TRUE(player.InputPaused());
    world.steps(15);
    EXPECT_FALSE(player.InputPaused());
    world.steps(600);
    EXPECT_FALSE(owl) << "it is up there";
    // The perch began as a child of the owl, so it must have been let go before the owl was
    // destroyed.
    ASSERT_TRUE(perch);
    EXPECT_EQ(perch->position(), Vec3(0)) << "it stays";
}

TEST_F(Collectables, AFreedSoulRisesAndIsGone) {
    const PlayerGlobal& player = makePlayer();
    const auto addSoul = [&]() -> SoulKey& {
        return world.make<SoulKey>("Soul", [](SoulKey& made) {
            made.exitCurve = Curve::line(0, 0, 1, 1);
            made.counterKeyId = "crypt_souls";
            made.object().add<BaseKey>([](BaseKey& key) { key.uniqueId = "soul"; });
            createObject("Words", &made.object()).add<NPCCharacter>([](NPCCharacter& words) {
                NPCCharacter::SpeechKey speech;
                // Ties the words to an entry of their own, which the last part of the test uses to
                // pretend that they were heard.
                speech.unlocks = "soul_said";
                words.speech_id = {speech};
            });
        });
    };
    SoulKey& soul = addSoul();
    const Light& sun =
        world.make<Light>("Sun", [](Light& light) { light.kind = Light::Kind::sun; });
    world.steps(1);
    soul.Trigger();
    world.steps(60);
    EXPECT_LT(sun.intensity, 0.8f) << "it gets dark";
    // Both counters go up early in the sequence, the common one and the one named by counterKeyId;
    // the soul's own key is checked once it has risen.
    EXPECT_EQ(save().GetCountKey("crow_soul_count"), 1);
    EXPECT_EQ(save().GetCountKey("crypt_souls"), 1);
    world.steps(70);
    EXPECT_GT(soul.object().position().y, 2);
    EXPECT_TRUE(player.InputPaused());
    world.steps(60);
    EXPECT_TRUE(save().IsKeyUnlocked("soul"));
    EXPECT_FALSE(player.InputPaused());
    // The light must come back to exactly its old value, not just near it.
    EXPECT_EQ(sun.intensity, 1);

    // Rebuilds the state between the words and the end of the rise: the speech is saved as heard,
    // the soul is not yet saved as freed. A soul that finds this must go and also save its own
    // key.
    save().SetKeyState("soul", false);
    save().SetKeyState("soul_said", true);  // he left before it had risen
    const Ref<SoulKey> later = &addSoul();
    world.steps(2);
    EXPECT_FALSE(later);
    EXPECT_TRUE(save().IsKeyUnlocked("soul")) << "else it counts as missing for good";
}
