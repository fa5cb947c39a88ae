/*
 * Plays puzzles through step by step: a row of switches, a guessing game with pots, a belt that
 * spawns pots, keys that follow a beat and a sliding ram. Blows are given through ReceiveDamage,
 * whose result tells whether they were accepted, and the steps between them let things rise, mix
 * or slide. The row and the pot party keep progress under key ids in the current GameSave, so a
 * second one built later shows what is remembered. The belt and the ram have their triggers called
 * by hand.
 */
#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/player/damageable_player.h"
#include "game/core/game_save.h"
#include "game/core/globals.h"
#include "game/world/objects/platforms/slam_block.h"
#include "game/world/objects/pots/pot_devices.h"
#include "game/world/objects/pots/pot_party.h"
#include "game/world/objects/targets/linked_switch.h"
#include "game/world/signals/derived_keys.h"
#include "game/world/signals/music_keys.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"
#include "tests/support/maze.h"

namespace {

using Damage = Damageable::DamageType;

class Puzzles : public testing::Test {
protected:
    Puzzles() {
        world.add<Physics>();
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
    }
    GameSave& save() { return *GameSave::currentSave; }

    static bool strike(Damageable& target, Damage type = Damage::Standard) {
        const Vec3 place = target.object().position();
        return target.ReceiveDamage({.from = place, .type = type});
    }
    /// From the last to the first.
    std::vector<LinkedSwitch*> addRow() {
        // Built from 3 down to 1, since a switch needs its successor to exist: 3 has none, 2 gets
        // 3 and 1 gets 2. Only 1 starts raised, and the reversed result puts it at row[0].
        std::vector<LinkedSwitch*> row;
        for (int i = 3; i > 0; --i)
            row.push_back(&world.make<LinkedSwitch>("Switch", [&](LinkedSwitch& made) {
                made.object().add<BaseKey>(
                    [&](BaseKey& key) { key.uniqueId = "row" + std::to_string(i); });
                made.popUpTween = Curve::line(0, 0, 1, 1);
                made.startPopped = i == 1;
                if (!row.empty()) made.nextSwitch = row.back();
            }));
        return {row.rbegin(), row.rend()};
    }

    MemoryStore store;
    TestWorld world;
};

}  // namespace

TEST_F(Puzzles, SwitchesOfARowRiseOneAfterTheOther) {
    SceneObject& somebody = createObject("Player");
    auto& health = somebody.add<DamageablePlayer>();
    makePlayer(somebody);
    const auto row = addRow();
    world.steps(2);
    EXPECT_FALSE(strike(*row[1])) << "still in the floor";
    EXPECT_FALSE(strike(*row[0], Damage::Laser));
    EXPECT_TRUE(strike(*row[0]));
    EXPECT_FALSE(strike(*row[0]));
    world.steps(60);
    EXPECT_FLOAT_EQ(row[1]->object().position().y, 1);
    EXPECT_TRUE(LinkedSwitch::puzzleState);
    // The state depends on where he is as well as on the switches: it ends when he is 30 away, and
    // the next accepted blow sets it again.
    somebody.setPosition({30, 0, 0});
    world.steps(1);
    EXPECT_FALSE(LinkedSwitch::puzzleState) << "the tune stays there";
    EXPECT_TRUE(strike(*row[1]));
    EXPECT_TRUE(LinkedSwitch::puzzleState);
    somebody.setPosition({});

    // Losing one point of health puts the row back: switch 2 sinks and the key of switch 1 is
    // locked again in the record.
    health.SetHealth(health.GetCurrentHealth() - 1);
    world.steps(60);
    EXPECT_FLOAT_EQ(row[1]->object().position().y, 0) << "whoever is hurt begins again";
    EXPECT_FALSE(save().IsKeyUnlocked("row1"));
    EXPECT_FALSE(LinkedSwitch::puzzleState);

    // No steps run in between: a blow frees the next switch to be struck at once, before it has
    // risen.
    for (LinkedSwitch* one : row) EXPECT_TRUE(strike(*one));
    world.steps(120);
    EXPECT_FLOAT_EQ(row[0]->object().position().y, 0) << "they all sink";
    // The same ids find their keys unlocked in the record, so the new row counts as done and takes
    // no blow.
    const auto later = addRow();
    world.steps(2);
    EXPECT_TRUE(later[0]->allDone);
    EXPECT_FALSE(strike(*later[0]));
}

TEST_F(Puzzles, TheGhostOfAPartyIsFoundInEachRoundOrTheGameIsOver) {
    const auto addParty = []() -> PotParty& {
        SceneObject& made = createObject("Party");
        for (int i = 0; i < PotParty::potCount; ++i) {
            SceneObject& pot = createObject("Pot", &made);
            pot.setPosition({float(i) * 2, 0, 0});
            pot.add<PartyPot>();
        }
        made.add<StringKey>([](StringKey& key) { key.uniqueId = "party"; });
        return made.add<PotParty>([](PotParty& one) {
            one.maxMixTime = {0.5f, 0.4f};
            // Two entries make two rounds, so the second right guess wins the game.
            one.moveCountsPerLevel = {1, 2};
        });
    };
    PotParty& party = addParty();
    const SceneObject& object = party.object();
    StringKey& start = *object.get<StringKey>();
    world.steps(2);
    EXPECT_FALSE(party.partyActive);
    // Asks for a round and steps until the pots may be struck, at most 200 times. ASSERT_TRUE
    // leaves only this lambda, so the test itself runs on after a failure here.
    const auto play = [&] {
        start.Unlock();
        world.steps(3);
        EXPECT_FALSE(strike(*party.selectedPot)) << "they change places";
        for (int i = 0; i < 200 && !party.canSmash; ++i) world.steps(1);
        ASSERT_TRUE(party.canSmash);
    };
    play();
    // One accepted blow on a wrong pot loses the game, so the loop stops there.
    for (PartyPot* pot : object.getAllInChildren<PartyPot>())
        if (party.selectedPot != pot && strike(*pot)) break;
    world.steps(2);
    EXPECT_FALSE(save().IsKeyUnlocked("party")) << "he has to ask for another game";
    world.steps(60);
    EXPECT_FALSE(party.partyActive);

    play();
    EXPECT_TRUE(strike(*party.selectedPot));
    EXPECT_EQ(party.level, 1);
    // The second round has to be asked for through the key, like the first.
    play();
    EXPECT_TRUE(strike(*party.selectedPot));
    world.steps(60);
    EXPECT_TRUE(party.won);
    EXPECT_TRUE(save().IsKeyUnlocked("pot_party_win"));
    EXPECT_FALSE(party.partyActive) << "nobody plays with a winner";

    // The record already holds the win and this party's key id, yet the game must not start by
    // itself.
    const PotParty& later = addParty();
    world.steps(10);
    EXPECT_FALSE(later.partyActive) << "nor before he is asked";

    auto& astray = world.make<PartyPot>("Astray");
    world.steps(1);
    EXPECT_TRUE(strike(astray)) << "without a party it is a pot like others";
}

TEST_F(Puzzles, ABeltUsesItsPotsAgain) {
    PotBeltSpawner& belt = world.make<PotBeltSpawner>("Belt", [](PotBeltSpawner& made) {
        made.templates = {templates::find("urn")};
        made.timeBetweenSpawns = 0.5f;
        made.spawnPoint = &createObject("Start");
        made.maxObjects = 2;
    });
    world.steps(130);
    ASSERT_EQ(belt.spawnedObjects.size(), 2u);
    SceneObject& first = *belt.spawnedObjects.front();
    // Sent to the trigger by hand, the pot is switched off and not destroyed. The reference
    // therefore stays good, and the same pot turns up near the start again.
    first.setPosition({9, 0, 0});
    belt.onTriggerEnter(*first.getInChildren<Collider>());
    EXPECT_FALSE(first.isOn());
    world.steps(30);
    EXPECT_TRUE(first.isOn());
    EXPECT_LT(first.position().x, 1);
    EXPECT_EQ(belt.spawnedObjects.size(), 2u);
}

TEST_F(Puzzles, KeysFollowTheBeats) {
    using enum SoundToggleKey::PistonAction;
    auto& music = world.make<SoundBeatTracker>("Music");
    auto& start = world.make<BaseKey>("Start");
    const auto add = [&](std::vector<SoundToggleKey::PistonAction> actions) -> SoundToggleKey& {
        return world.make<SoundToggleKey>("Key", [&](SoundToggleKey& key) {
            key.actions = std::move(actions);
            key.startKey = &start;
        });
    };
    const SoundToggleKey &even = add({Move, Wait}), &odd = add({Move, Move, Wait, Wait});
    // Gives a pair of letters for each beat, even first, a capital standing for unlocked. The
    // count rises before the step so that the keys meet the new beat in it.
    const auto hear = [&](int beats) {
        std::string states;
        for (int i = 0; i < beats; ++i) {
            ++music.beatCount;
            world.steps(1);
            states += even.IsUnlocked() ? 'E' : 'e';
            states += odd.IsUnlocked() ? 'O' : 'o';
        }
        return states;
    };
    EXPECT_EQ(hear(3), "eoeoeo") << "they rest";
    start.Unlock();
    world.steps(1);
    // Three beats are past, so beat 4 passes without a change and the actions run from beat 5.
    // Move toggles a key and Wait leaves it: even changes at 5, 7 and 9, odd at 5, 6, 9 and 10, as
    // its list of four begins again at 9.
    EXPECT_EQ(hear(7), "eoEOEoeoeoEOEo") << "from an even beat on";
}

TEST_F(Puzzles, ARamSlidesToTheOtherWallAndCrushesWhoIsInItsWay) {
    world.make<Globals>("Globals",
                        [](Globals& made) { made.solidLayers = LayerMask::of({"World"}); });
    // The inner faces are at z = -5.5 and 5.5. The ram reaches 1 either way from its centre, so it
    // docks near -4.5 or 4.5, and it starts 0.1 short of the nearer wall.
    for (const float z : {-6.0f, 6.0f}) addBlock({0, 1, z}, {6, 4, 1}).setLayer("World");
    SceneObject& object = createObject("Ram");
    object.setPosition({0, 1.6f, -4.4f});
    object.add<BoxCollider>([](BoxCollider& box) { box.size = {2, 1.8f, 2}; });
    object.add<Body>([](Body& body) {
        body.useGravity = false;
        body.mass = 1000;
        body.frozen = Frozen::rotation | Frozen::positionY;
    });
    auto& ram = object.add<SlamBlock>([](SlamBlock& made) { made.lastDirection = false; });
    SceneObject& zone = createObject("Zone", &object);
    // The zone begins at the ram's front face, 1 from its centre, and reaches 0.8 ahead of it.
    zone.setLocalPosition({0, 0, 1.4f});
    zone.add<BoxCollider>([](BoxCollider& box) {
        box.size = {1.5f, 1, 0.8f};
        box.isTrigger = true;
    });
    auto& crush = zone.add<SlamBlockSensor>();
    auto& victim = world.make<DamageableCharacter>("Victim", [](auto& made) {
        made.maxHealth = 10;
        made.object().setPosition({20, 0, 0});
        // The lambda is generic, so the compiler needs the word template to read
        // add<SphereCollider> as a template call.
        made.object().template add<SphereCollider>();
    });
    world.steps(30);
    ram.HitBack();
    EXPECT_TRUE(ram.docked) << "it stands there";
    // The victim stands 20 to the side; only this call tells the sensor that he is in the way.
    crush.onTriggerEnter(*victim.object().get<Collider>());
    ram.HitForward();
    world.steps(10);
    EXPECT_FALSE(ram.docked);
    EXPECT_FLOAT_EQ(victim.GetCurrentHealth(), 10);
    // Being in the zone doesn't hurt while the ram is under way. The 3 points are gone once it has
    // docked at the far wall.
    for (int i = 0; i < 150 && !ram.docked; ++i) world.steps(1);
    EXPECT_TRUE(ram.docked);
    EXPECT_NEAR(object.position().z, 4.5f, 0.1f);
    EXPECT_FLOAT_EQ(victim.GetCurrentHealth(), 7);
    EXPECT_FALSE(ram.ReturnForward());
    EXPECT_TRUE(ram.ReturnBack());
}
