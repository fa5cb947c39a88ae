/*
 * Sets each kind of enemy in turn against a player who doesn't move, and notes on one clock when
 * warnings are posted and when health changes. A blow passes if a warning came early enough but
 * not too long before it, or if a looping one has begun. Every enemy gets a new world, while the
 * sound bank is loaded once and shared.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/audio/sound_bank.h"
#include "engine/physics/collider.h"
#include "game/ai/game_node.h"
#include "tests/game/enemies/enemy_world.h"

/// A blow can be dodged by ear: in time before each that hits who only stands there, an event of the
/// group "warnings" sounds, or one that goes on.
TEST(Enemies, AreHeardBeforeTheyStrike) {
    // For a blow at 5 s, a warning counts from just after 2 s up to 4.61 s: later leaves no time
    // to dodge, earlier is forgotten. An enemy is watched for 40 s or until its third blow.
    constexpr float inTime = 0.39f, forgotten = 3, longest = 40;
    constexpr int blows = 3;
    std::unique_ptr<SoundBank> bank;
    for (const std::string name :
         {"grunt",      "tumbler",      "knight",         "brute",         "dodger",
          "samurai",    "swan",         "grimace_knight", "statue",        "ghoul",
          "gunslinger", "seedling",     "stilt_grunt",    "mage",          "fire_mage",
          "jumper",     "jumper_big",   "jumper_old",     "roller",        "head_roller",
          "big_moma",   "slime",        "slimes/large",   "slimes/small",  "sludge",
          "lurker",     "bat",          "bumper",         "drone_mast",    "pots/hermit",
          "pots/mimic", "pots/spinner", "plants/biter",   "plants/spitter"}) {
        EnemyWorld world;
        if (!bank) bank = std::make_unique<SoundBank>("game");
        // The capsule reaches from 0.1 to 1.9 above his feet, so that he can be struck like a
        // standing figure.
        world.player->add<CapsuleCollider>([](CapsuleCollider& body) {
            body.centre.y = 1;
            body.height = 1.8f;
        });
        for (float yaw = 0; yaw < 360; yaw += 60) {  // where leapers come down
            SceneObject& place = createObject("Place");
            place.setPosition(turnAbout(axis::up, yaw) * Vec3(0, 0, 5));
            place.add<GameNode>();
        }
        float now = 0;
        std::vector<float> warnings;
        bool goesOn = false;
        audio::posted.join(world.player.get(), [&](std::string_view posted, SceneObject* on) {
            // What sounds on the player himself is no warning, and neither is a name the bank
            // doesn't know.
            const BankEvent* event = on == world.player ? nullptr : bank->find(posted);
            if (!event || event->group != "warnings") return;
            warnings.push_back(now);
            // Once a looping warning has started this stays true, and it covers the enemy's later
            // blows as well.
            goesOn |= event->sounds.back().loop;
        });
        // These are set 2 away instead of 7, as they wait for their prey to come near.
        const bool waits = name.starts_with("plants/") || name == "grimace_knight";
        const Ref<SceneObject> foe = spawn(templates::find("enemies/" + name),
                                           Vec3(0, 0, waits ? 2 : 7), turnAbout(axis::up, 180));
        if (auto* brain = foe->get<AI_Brain>()) brain->EngageCombat();
        int hits = 0;
        float health = world.health->currentHealth;
        for (; now < longest && hits < blows; now += Clock::stepTime) {
            // He is put back before each step, so no blow can push him out of the enemy's reach.
            world.player->setPosition({0, 0.4f, 0});
            world.steps(1);
            // Health is compared with its last value and not with the full one, so each further
            // loss counts as a new blow.
            if (world.health->currentHealth == health) continue;
            health = world.health->currentHealth;
            ++hits;
            EXPECT_TRUE(goesOn || std::any_of(warnings.begin(), warnings.end(),
                                              [&](float at) {
                                                  return now - at >= inTime && now - at < forgotten;
                                              }))
                << name << " strikes at " << now << " s";
        }
        // Without this an enemy that never strikes would pass, as no blow of its would have been
        // checked.
        EXPECT_GT(hits, 0) << name;
    }
}
