/*
 * Tests a ghost that drifts after the player and cannot be killed, only knocked about. Each knock
 * sends it the way the player is pushing, and this is how it is driven into its keyhole. There
 * both keys go into the save first, and the ghost itself vanishes some time later. Left alone, it
 * returns to where it was spawned.
 */
#include "game/bosses/golem_ghost/golem_ghost.h"

#include "game/actors/burn_debuff.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "tests/game/actors/player_level.h"

namespace {

class Ghost : public PlayerLevel {
protected:
    Ghost() {
        // The solid layers are set before the ghost is spawned, so they are there from its first
        // step.
        world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
        ghost = spawn(templates::find("bosses/golem_ghost"), home)->get<GolemGhost>();
        player->object().setPosition(home + Vec3(0, 0, -6));
        world.steps(5);
    }
    // The direction comes from the player's last input, so it has to be set before the blow.
    // Clearing the invulnerability lets each knock count.
    void knock(Vec3 way) {
        player->SetLastInput(way);
        ghost->SetInvul(0);
        ghost->ReceiveDamage({.damage = 50, .poise = 0, .from = home, .force = 0});
    }
    Ref<GolemGhost> ghost;
};

}  // namespace

TEST_F(Ghost, DriftsAfterThePlayerAndFliesWhereHePushes) {
    world.steps(150);
    EXPECT_LT(ghost->object().position().z, home.z - 0.5f);
    const float before = ghost->object().position().x;
    // Four pushes to the right must carry it more than four units, and their 200 damage must leave
    // it alive.
    for (int i = 0; i < 4; ++i) {
        knock(axis::right);
        world.steps(20);
    }
    EXPECT_GT(ghost->object().position().x, before + 4);
    EXPECT_TRUE(ghost->IsAlive()) << "no blow kills it";
}

TEST_F(Ghost, DoesNotBurn) {
    BurnDebuff::SetOnFire(*ghost, templates::find("effects/burn"));
    EXPECT_FALSE(ghost->object().getInChildren<BurnDebuff>())
        << "the flames would push it wherever the player walks";
}

TEST_F(Ghost, GoesHomeWhenItIsLeftAlone) {
    knock(axis::right);
    world.steps(50);
    // 60 units away the player is out of its reach. It must be home within 520 steps and have
    // forgotten that it ever saw him.
    player->object().setPosition(home + Vec3(0, 0, -60));
    world.steps(520);
    EXPECT_LT(distance(ghost->object().position(), home), 0.5f);
    EXPECT_FALSE(ghost->hasSeenOnce);
}

TEST_F(Ghost, ItsKeyholeTakesItForGood) {
    const auto keyhole = spawn(templates::find("bosses/ghost_keyhole"), home + Vec3(5, 0, 0),
                               turnAbout(axis::up, 90));
    auto& filled = *keyhole->child("Mouth")->get<BaseKey>();
    filled.uniqueId = "example_soul";
    ghost->object().get<BaseKey>()->uniqueId = "example_ghost";
    world.steps(2);
    EXPECT_FALSE(keyhole->child("Eyes")->isOn());
    // The keyhole lies five units to the right, so the same push is repeated until the ghost is
    // in.
    for (int i = 0; i < 8; ++i) {
        knock(axis::right);
        world.steps(20);
    }
    EXPECT_TRUE(ghost);
    // The whole list is compared, so both keys must be stored in this order and nothing else with
    // them, while the ghost is still there.
    EXPECT_EQ(GameSave::currentSave->saveData.boolKeys,
              (std::vector<std::string>{"example_soul", "example_ghost"}))
        << "also for who loses the game now";
    world.steps(330);
    EXPECT_FALSE(ghost);
    EXPECT_TRUE(filled.IsUnlocked());
    EXPECT_TRUE(keyhole->child("Eyes")->isOn());
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("example_soul"));
}
