/*
 * Plays the witch against a bare player object and checks how she keeps her distance, throws,
 * turns into a pot, hides among pots and dies. The wait helper runs the world until she is in a
 * given state, and the tests chain such waits to follow her from one attack to the next. Health
 * thresholds are reached with measured blows, and broken pots are counted through the log. Two
 * tests look at the save separately from her key, since the save is written before her end has
 * been shown.
 */
#include "game/bosses/witch/witch_boss.h"
#include "game/world/objects/pots/hurl_pot.h"

#include <gtest/gtest.h>

#include "game/bosses/witch/witch_pot_party.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/world/objects/pots/pot.h"
#include "tests/game/enemies/enemy_world.h"

namespace {

using AIState = AI_Brain::AIState;

class TheWitch : public testing::Test {
protected:
    TheWitch() {
        witch = &world.enemy<WitchBoss>({0, 0, 13}, "bosses/witch");
        // The witch and her pot party have to share one centre, or the ring of pots would lie
        // elsewhere than the room she moves in.
        witch->roomCenter = party().roomCenter = &centre;
        witch->roomWidth = 17;
        witch->roomDepth = 13;
        witch->dashPauseTime = 0.2f;
    }
    WitchPotParty& party() const { return *witch->object().get<WitchPotParty>(); }
    bool reaches(AIState state) {
        return world.within(20, [&] { return witch->state == state; });
    }
    void strike(float damage) const {
        const Vec3 place = witch->object().position();
        witch->object().get<Damageable>()->ReceiveDamage(
            {.damage = damage, .poise = 0, .from = place, .force = 0});
    }
    static void smash(Pot& pot) { pot.ReceiveDamage({.damage = 5, .poise = 0, .force = 0}); }

    EnemyWorld world;
    SceneObject& centre = createObject("Centre");
    Ref<WitchBoss> witch;
};

}  // namespace

TEST_F(TheWitch, KeepsAwayFromWhoComesNear) {
    ASSERT_TRUE(reaches(AIState::Throw));
    ASSERT_TRUE(reaches(AIState::Idle));
    // Half her position vector is the point midway between the world's origin and her, close
    // enough to drive her off.
    world.player->setPosition(witch->object().position() * 0.5f);
    world.steps(2);
    EXPECT_EQ(witch->state, AIState::PrepDash);
    ASSERT_TRUE(reaches(AIState::Dash));
    ASSERT_TRUE(reaches(AIState::Idle)) << "one dash is enough";
}

TEST_F(TheWitch, ThrowsThreePotsAtATimeOnceSheIsHurt) {
    const float usualSpeed = witch->orbitSpeed;
    // The first round is played unhurt, with one pot at the usual speed. The blow at its end costs
    // half her full health, so the second brings three pots and one and a half times the speed.
    for (const int pots : {1, 3}) {
        ASSERT_TRUE(reaches(AIState::Throw));
        // Pots of earlier rounds stay in the log, so only the difference counts.
        const int before = world.log.count("SMASH: Pot");
        ASSERT_TRUE(reaches(AIState::Idle));
        world.player->setPosition({0, 0, -40});
        witch->SetState(AIState::Wait);  // she waits until all have come down
        world.steps(100);
        EXPECT_EQ(world.log.count("SMASH: Pot") - before, pots);
        EXPECT_EQ(witch->orbitSpeed, pots == 1 ? usualSpeed : usualSpeed * 1.5f);
        strike(witch->dmg->maxHealth / 2);
        // That blow would also count towards turning into a pot, which happens after only 6 points
        // in the next test. Clearing the counter keeps her throwing.
        witch->damageCounter = 0;
        witch->SetState(AIState::Idle);
    }
}

TEST_F(TheWitch, TurnsIntoAPotAndHidesInOneUntilThatIsBroken) {
    ASSERT_TRUE(reaches(AIState::Throw));
    strike(5);
    ASSERT_TRUE(reaches(AIState::Idle));
    ASSERT_TRUE(reaches(AIState::Throw)) << "not yet hurt enough";
    // The damage adds up across attacks: 5 points were not enough, and this one makes it 6.
    strike(1);
    ASSERT_TRUE(reaches(AIState::Transform));
    ASSERT_TRUE(reaches(AIState::Attack));
    EXPECT_TRUE(witch->potFormModel->isOn());
    strike(5);
    ASSERT_TRUE(reaches(AIState::Teleport));
    EXPECT_FALSE(witch->potFormModel->isOn());
    EXPECT_FALSE(witch->object().get<Collider>()->isEnabled()) << "the pot takes the blows";

    // The list is copied because the Refs are still needed when the party has cleared away its
    // pots. It holds one pot fewer than the maximum.
    const std::vector<Ref<Pot>> ring = party().potList;
    ASSERT_EQ(int(ring.size()), party().maxPots - 1);
    const Ref<Pot> target = party().GetTargetPot()->get<Pot>();
    // Picks a pot that is surely not her hiding place. Breaking it must leave her hidden, while
    // breaking the right one interrupts her and removes the whole ring.
    smash(*(ring[0] == target ? ring[1] : ring[0]));
    world.steps(5);
    EXPECT_EQ(witch->state, AIState::Teleport);
    smash(*target);
    world.steps(3);
    EXPECT_EQ(witch->state, AIState::Interrupt);
    EXPECT_TRUE(std::none_of(ring.begin(), ring.end(), [](const auto& pot) { return bool(pot); }));
    world.steps(60);
    EXPECT_GT(witch->object().localScale().x, 0.9f);
    EXPECT_TRUE(witch->object().get<Collider>()->isEnabled());
}

TEST_F(TheWitch, HerEndOpensHerGladeAlsoWhileShePlaysHideAndSeek) {
    ASSERT_TRUE(reaches(AIState::Throw));
    witch->SetState(AIState::DecideAttack);
    ASSERT_TRUE(reaches(AIState::TeleportIn));
    const std::vector<Ref<Pot>> ring = party().potList;
    witch->object().get<BaseKey>()->uniqueId = "forest_witch";
    strike(1000);
    world.steps(3);
    EXPECT_TRUE(world.all<HurlPot>().empty()) << "nobody dies of her last jar";
    // Three steps after the blow the save already holds the key, but her key component stays
    // locked until her end has played out.
    EXPECT_EQ(GameSave::currentSave->saveData.boolKeys, std::vector<std::string>{"forest_witch"})
        << "also for who loses the game now";
    EXPECT_TRUE(witch->object().get<BaseKey>()->IsLocked()) << "her end is still to be seen";
    world.steps(100);
    EXPECT_TRUE(witch->object().get<BaseKey>()->active);
    EXPECT_FALSE(witch->object().isOn());
    EXPECT_TRUE(std::none_of(ring.begin(), ring.end(), [](const auto& pot) { return bool(pot); }));
}

TEST_F(TheWitch, IsBeatenAlsoForWhoDiesBeforeHerEndIsSeen) {
    ASSERT_TRUE(reaches(AIState::Throw));
    witch->object().get<BaseKey>()->uniqueId = "forest_witch";
    // Switching her off alive, as when the player leaves, must not count as a win.
    witch->object().setOn(false);
    EXPECT_FALSE(GameSave::GetSaveData()->IsKeyUnlocked("forest_witch")) << "he has only left";
    witch->object().setOn(true);
    strike(1000);
    world.steps(3);
    // She is destroyed three steps after the blow, long before her key would unlock, so only what
    // was saved at her death can pass the last check.
    witch->object().destroy();  // the level is loaded anew
    world.steps(2);
    EXPECT_TRUE(GameSave::GetSaveData()->IsKeyUnlocked("forest_witch"));
}

TEST_F(TheWitch, DashesThreeTimesAfterThreeThrows) {
    int throws = 0, dashes = 0;
    AIState before = witch->state;
    world.player->setPosition({0, 0, -60});
    ASSERT_TRUE(world.within(40, [&] {
        // The exchange stores the new state and yields the old one, so each state is counted once
        // on entry and not on each step that it lasts. Throws count only until the first dash, and
        // the wait ends when she is idle after dashing.
        if (std::exchange(before, witch->state) == witch->state) return false;
        throws += dashes == 0 && witch->state == AIState::Throw;
        dashes += witch->state == AIState::Dash;
        return dashes > 0 && witch->state == AIState::Idle;
    }));
    EXPECT_EQ(throws, 3);
    EXPECT_EQ(dashes, 3);
}
