/*
 * Fights the lord of walls in a walled arena and checks how he travels, grabs health, shoots,
 * slams with his health bar and falls. The fixture spawns the whole arena and finds him as a child
 * of it, so a test begins with the fight already under way. Most tests follow his states with
 * comesTo, wound him by a share of his maximum health, and then look at the player, the arrows or
 * the display. Several move the player far outside the walls so that a single attack can be
 * measured alone.
 */
#include "game/bosses/lord_of_walls/lord_of_walls.h"

#include "game/bosses/lord_of_walls/boss_weapon_hp_bar.h"
#include "game/bosses/lord_of_walls/portal_mover.h"
#include "game/bosses/lord_of_walls/returning_arrow.h"
#include "game/bosses/lord_of_walls/wall4_hp_grabber.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "game/weapons/inventory.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = AI_Brain::AIState;

// The order matters: the solid layers and outer walls are there before the arena is spawned, and
// the player stands in place before the first steps.
class WallLord : public PlayerLevel {
protected:
    WallLord() {
        constexpr float wall = 18;
        // His choice of attack draws on chance. A fixed seed makes each run take the same course.
        chance().seed(2);
        world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
        // Each pass builds one wall across and one along, so two passes close a square of 36 by 36
        // around home.
        for (float side : {-wall, wall}) {
            block("Wall", home + axis::right * side, {1, 12, 2 * wall});
            block("Wall", home + axis::forward * side, {2 * wall, 12, 1});
        }
        stand({0, 0, -8});
        arena = spawn(templates::find("bosses/lord_of_walls"), home);
        arena->get<BaseKey>()->uniqueId = "example_lordofwalls";
        lord = arena->child("Lord")->get<LordOfWalls>();
        world.steps(5);
    }
    void stand(Vec3 fromHome) const { player->object().setPosition(home + fromHome); }
    // Takes a share of his maximum, not of what is left: 0.3 on a fresh lord leaves 0.7, and 1
    // kills him from any health. Invulnerability is cleared first so that the blow counts.
    void hurt(float share) const {
        auto& health = *lord->object().get<Damageable>();
        health.SetInvul(0);
        health.ReceiveDamage(
            {.damage = health.maxHealth * share, .poise = 0, .from = home, .force = 0});
    }
    // Tests before stepping, so a state he is already in counts at once. Waiting for the same
    // state a second time needs another state in between.
    bool comesTo(State state) {
        for (int i = 0; i < 1500 && lord->state != state; ++i) world.steps(1);
        return lord->state == state;
    }
    int enemies() const { return lord->object().get<Spawner>()->GetEnemyCount(); }

    Ref<SceneObject> arena;
    Ref<LordOfWalls> lord;
};

}  // namespace

TEST_F(WallLord, TravelsBelowTheFloorFirstAndWheneverHeIsHurt) {
    player->SetGodMode(true);
    const Vec3 start = lord->object().position();
    ASSERT_TRUE(comesTo(State::Defend));
    // While he defends he is more than four units under the floor; by the end of the travel he
    // must be back at its height and somewhere else.
    EXPECT_LT(lord->object().position().y, home.y - 4);
    ASSERT_TRUE(comesTo(State::TeleportEnd));
    const Vec3 end = lord->object().position();
    EXPECT_NEAR(end.y, home.y, 0.1f);
    EXPECT_GT(distance(start, end), 3);
    EXPECT_GT(enemies(), 0);

    // The wound makes him want to travel again, but he has only just done so. He attacks first and
    // travels after that.
    hurt(0.1f);
    ASSERT_TRUE(comesTo(State::DecideAttack));
    ASSERT_TRUE(comesTo(State::Throw)) << "never twice in a row";
    ASSERT_TRUE(comesTo(State::Teleport));
}

TEST_F(WallLord, TakesAHealthThatThePlayerCanPickUpAgain) {
    const int before = player->GetHealth();
    const Ref<SceneObject> hand = lord->object().get<Wall4HpGrabber>()->bone;
    // A local position, so it can be compared later even though he has turned in the meantime.
    const Vec3 itsPlace = hand->localPosition();
    stand({100, 0, 0});  // where nothing else hurts him
    ASSERT_TRUE(comesTo(State::Throw));
    while (lord->state == State::Throw) world.steps(1);
    EXPECT_EQ(player->GetHealth(), before - 1);
    // The health is taken before the pickup exists, since he holds it for a while first.
    for (int i = 0; i < 100 && !HpPickup::instance; ++i) world.steps(1);
    ASSERT_TRUE(HpPickup::instance);
    // Moves the player to another side so that he turns, then checks that the hand has gone back
    // to its own place on him.
    stand({0, 0, 100});  // he turns meanwhile
    world.steps(40);
    EXPECT_LT(distance(hand->localPosition(), itsPlace), 0.01f);
    const SceneObject& health = HpPickup::instance->object();
    EXPECT_LT(distance(health.child("Block")->position(), health.position()), 0.2f) << "it is seen";
    // Standing on the pickup is enough to collect it. That gives back the one health and clears
    // the instance.
    player->object().setPosition(HpPickup::instance->object().position());
    world.steps(10);
    EXPECT_EQ(player->GetHealth(), before);
    EXPECT_FALSE(HpPickup::instance);
}

TEST_F(WallLord, DropsTheHealthThatHeHoldsWhenHeFalls) {
    const int before = player->GetHealth();
    stand({100, 0, 0});
    ASSERT_TRUE(comesTo(State::Throw));
    while (lord->state == State::Throw) world.steps(1);
    ASSERT_EQ(player->GetHealth(), before - 1);
    // The grab is over but nothing lies on the ground yet, so he still holds the health when the
    // next blow kills him.
    ASSERT_FALSE(HpPickup::instance);
    hurt(1);
    world.steps(100);
    ASSERT_TRUE(HpPickup::instance);
    player->object().setPosition(HpPickup::instance->object().position());
    world.steps(10);
    EXPECT_EQ(player->GetHealth(), before);
}

TEST_F(WallLord, LeavesThePlayerTheLastHealth) {
    stand({100, 0, 0});
    // A negative amount takes health away: with 4 it adds -3 and leaves 1.
    player->object().get<Damageable>()->AddHealth(1 - player->GetHealth());
    ASSERT_TRUE(comesTo(State::TeleportEnd));
    ASSERT_TRUE(comesTo(State::DecideAttack));
    while (lord->state == State::DecideAttack) world.steps(1);
    EXPECT_NE(lord->state, State::Throw);
    // Choosing the attack is one guard and the grab itself another. Forcing the state passes the
    // first, and the player must still keep his last health.
    lord->SetState(State::Throw);
    ASSERT_TRUE(comesTo(State::DecideAttack));
    EXPECT_EQ(player->GetHealth(), 1) << "he was hurt after the grab began";
}

TEST_F(WallLord, HisBowGainsNothingFromThePlayersUpgrades) {
    auto& bow = *lord->object().getInChildren<ArrowReturnPower>();
    player->SetGodMode(true);
    // The upgrade is the player's, and the bow is asked to look at it at once, before he draws his
    // first arrow.
    Inventory::instance->AddItem("upgrade_arrow", 1);
    bow.CheckUpgrades();
    ASSERT_TRUE(comesTo(State::Attack));
    world.steps(5);
    // Read while the arrow still hangs on the bow. The later comparison covers the whole time in
    // which it could charge.
    const auto* arrow = bow.object().getInChildren<ReturningArrow>();
    ASSERT_TRUE(arrow);
    const float damage = arrow->damage;
    world.steps(90);
    EXPECT_EQ(arrow->damage, damage);
}

TEST_F(WallLord, HisArrowSticksInTheWallUntilHeCallsIt) {
    const auto& bow = *lord->object().getInChildren<ArrowReturnPower>();
    player->SetGodMode(true);
    ASSERT_TRUE(comesTo(State::Attack));
    ASSERT_TRUE(comesTo(State::DecideAttack));
    // Time for the arrow to reach a wall. It is still out, so he can't shoot again.
    world.steps(45);
    EXPECT_FALSE(bow.CanShoot());
    // He calls the arrow in this state, and the next one may begin only once the bow has it back.
    ASSERT_TRUE(comesTo(State::PrepAttack));
    ASSERT_TRUE(comesTo(State::PrepDash));
    EXPECT_TRUE(bow.CanShoot());
}

TEST_F(WallLord, HisArrowComesBackFromBehindAWall) {
    const auto& bow = *lord->object().getInChildren<ArrowReturnPower>();
    player->SetGodMode(true);
    ASSERT_TRUE(comesTo(State::Attack));
    ASSERT_TRUE(comesTo(State::DecideAttack));
    world.steps(45);
    const std::vector<ReturningArrow*> arrows = world.all<ReturningArrow>();
    ASSERT_FALSE(arrows.empty());
    // Moved close to the outer wall, which stands at 18. The call must bring it back from there
    // just as it does from where it struck.
    arrows.front()->object().setPosition(home + Vec3(16, 1, 0));
    ASSERT_TRUE(comesTo(State::PrepAttack));
    ASSERT_TRUE(comesTo(State::PrepDash));
    EXPECT_TRUE(bow.CanShoot());
}

TEST_F(WallLord, TearsHisHealthBarOffTheDisplayAndStrikesWithIt) {
    const Ref<UIBossHealthBar> shown = UIBossHealthBar::instance;
    ASSERT_TRUE(shown);
    ASSERT_TRUE(comesTo(State::TeleportEnd));
    // Leaves seven tenths, the share that the bar in his hands has to show later.
    hurt(0.3f);
    lord->oldHealth = 0;
    ASSERT_TRUE(comesTo(State::GrabSword));
    // While he reaches for it the bar is still on the display. It goes from there only when he
    // holds it up to strike.
    EXPECT_TRUE(shown->object().isOn());
    ASSERT_TRUE(comesTo(State::PrepSwordSlam));
    EXPECT_FALSE(shown->object().isOn());
    EXPECT_NEAR(lord->hpBarWeapon->currentPercent, 0.7f, 0.01f);
    const int before = player->GetHealth();
    // Six units to his right, out of the line he faced as he raised the bar, so the blow lands
    // only if he keeps turning.
    player->object().setPosition(lord->object().position() + lord->object().right() * 6.0f);
    world.steps(70);
    EXPECT_LT(player->GetHealth(), before) << "he turns after him until it falls";
    // Killed with the bar torn off. The display's bar is a shared instance, so its rotation has to
    // be put back.
    hurt(1);
    world.frames(5);
    EXPECT_EQ(shown->object().localRotation(), noTurn) << "the next boss needs it";
}

TEST_F(WallLord, WhoHasWonDiesOfNoneOfHisArrows) {
    player->SetGodMode(true);
    ASSERT_TRUE(comesTo(State::TeleportEnd));
    ASSERT_TRUE(comesTo(State::Attack));
    // Long enough for him to have shot. The check that follows makes sure there are arrows for his
    // death to remove.
    world.steps(110);
    EXPECT_FALSE(world.all<ReturningArrow>().empty());
    hurt(1);
    world.steps(2);
    EXPECT_TRUE(world.all<ReturningArrow>().empty());
}

TEST_F(WallLord, GivesThePlayerTheSwordOfTruthAndOpensHisPortalForGood) {
    player->SetGodMode(true);
    ASSERT_TRUE(comesTo(State::TeleportEnd));
    // Half his health in one blow starts the phase in which the player is handed the sword.
    hurt(0.5f);
    world.steps(5);
    EXPECT_EQ(GameSave::GetSaveData()->weaponId, "truth_sword");
    EXPECT_EQ(GameSave::GetSaveData()->GetCountKey("truth_sword"), 1) << "also after another one";
    // Keeps the highest count, because the number of enemies rises and falls as they appear and
    // die.
    int most = 0;
    for (int i = 0; i < 600; ++i) {
        world.steps(1);
        most = std::max(most, enemies());
        // Checked after each of the 600 steps: from here on he no longer goes away through the
        // floor.
        EXPECT_NE(lord->state, State::TeleportOut);
    }
    EXPECT_GE(most, 2);
    hurt(1);
    world.steps(2);
    // The list may hold empty references, which the test skips. He is a brain himself, so this
    // covers him as well as those he called.
    EXPECT_TRUE(std::ranges::none_of(AI_Brain::brainList, [](const Ref<AI_Brain>& one) {
        return one && one->IsAlive();
    })) << "they fall with him";
}
