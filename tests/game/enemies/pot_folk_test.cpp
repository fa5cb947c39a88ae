/*
 * Leads hermits, mimics, spinning pots and a ghost from hiding into their attacks. The tests
 * follow the state of the brain and read the outcome from the player's health, the chunks left on
 * a pot, the bullets in the world or the end of the object itself. Where an enemy may be destroyed
 * on the way, a Ref or the handle from spawn is asked, since it turns false with the object while
 * a plain reference would dangle.
 */
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/core/base_key.h"
#include "game/enemies/accessories/chaser_bullet.h"
#include "game/enemies/pots/damageable_pot_character.h"
#include "game/enemies/pots/pot_ghost.h"
#include "game/enemies/pots/pot_mimic.h"
#include "game/enemies/pots/pot_mimic_melee.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/pot.h"
#include "game/world/objects/pots/pot_devices.h"
#include "tests/game/enemies/foes.h"

namespace {

// Counts the bodies still below the chipper's object, so chunks that have broken off drop out of
// the number. The wearer must have a PotChipper among its children.
std::size_t chunksOn(const AI_Brain& wearer) {
    return wearer.object().getInChildren<PotChipper>()->object().getAllInChildren<Body>().size();
}

}  // namespace

TEST_F(Foes, AHermitOnAnotherFloorStaysInHiding) {
    struct Case {
        float above;
        bool comes;
    };
    // The heights bracket both limits: the lower one lies between -1.1 and 0, the upper one
    // between 2.8 and 3.1. The distance along the floor is 3 in each case, so only the height can
    // make the difference.
    for (const Case& one :
         {Case{-1.1f, false}, Case{0, true}, Case{2.8f, true}, Case{3.1f, false}}) {
        const auto hermit = spawn(templates::find("enemies/pots/hermit"),
                                  player->object().position() + Vec3(0, one.above, 3));
        world.steps(1);
        EXPECT_EQ(hermit->get<PotHermit>()->state != State::Idle, one.comes) << one.above;
        // The next hermit has to be alone with the player.
        hermit->destroyNow();
    }
}

TEST_F(Foes, AHermitBlowsUpAtTheFirstThingInItsWay) {
    player->SetGodMode(true);
    auto& hermit = meet<PotHermit>("enemies/pots/hermit", {0, 0, 5});
    const Ref<SceneObject> alive = &hermit.object();
    ASSERT_TRUE(within(4, [&] { return hermit.kamikaze; }));
    // The wall goes up only when the hermit is already on its last run, three units ahead of it on
    // its way to the player.
    block("Wall", hermit.object().position() + Vec3(0, 1, -3), {4, 3, 0.4f});
    const float wall = hermit.object().position().z - 3;
    float last = 0;
    EXPECT_TRUE(within(3, [&] {
        // The position can't be read once the object is gone, so the last one seen is kept for the
        // check below.
        if (alive) last = alive->position().z;
        return !alive;
    }));
    // The hermit comes from greater z, so a greater value means that it went off on its own side
    // of the wall.
    EXPECT_GT(last, wall) << "short of the wall";
}

TEST_F(Foes, AHermitsBangReachesWhoeverLetsItCome) {
    const int before = player->GetHealth();
    meet<PotHermit>("enemies/pots/hermit", {0, 0, 5});
    EXPECT_TRUE(within(4, [&] { return player->GetHealth() < before; }));
}

TEST_F(Foes, AMimicHidesAndSendsOneGhostAtATime) {
    player->SetGodMode(true);
    auto& mimic = meet<PotMimic>("enemies/pots/mimic", {0, 0, 5});
    ASSERT_TRUE(within(3, [&] { return mimic.state == State::Chase; }));
    ASSERT_TRUE(within(6, [&] { return mimic.state == State::Attack; }));
    world.frames(2, Clock::stepTime);
    EXPECT_EQ(::world().all<ChaserBullet>().size(), 1u) << "the first one comes at once";
    world.frames(150, Clock::stepTime);
    // None is allowed as well, because the first ghost may have ended before the next one is sent.
    EXPECT_LE(::world().all<ChaserBullet>().size(), 1u);
    EXPECT_EQ(mimic.state, State::Attack);
    ASSERT_TRUE(hit(mimic, 1));
    EXPECT_TRUE(within(0.1f, [&] { return mimic.state == State::PrepJump; }));
}

TEST_F(Foes, TheBlowThatWouldKillAMimicBreaksItsPot) {
    player->SetGodMode(true);
    auto& mimic = meet<PotMimic>("enemies/pots/mimic", {0, 0, 5});
    const std::size_t whole = chunksOn(mimic);
    ASSERT_TRUE(hit(mimic, 2));  // 2.6 chunks
    // The fraction is dropped: damage worth 2.6 chunks breaks off two.
    EXPECT_EQ(chunksOn(mimic), whole - 2);
    // Ends the invulnerability after the first blow, so that the next one counts at once.
    mimic.dmg->SetInvul(0);
    ASSERT_TRUE(hit(mimic, 50));
    // A blow of 50 would kill, but a remainder of 0.1 is kept and the whole pot goes instead.
    EXPECT_NEAR(mimic.dmg->currentHealth, 0.1f, 1e-4f);
    EXPECT_EQ(chunksOn(mimic), 0u);
    EXPECT_TRUE(within(0.1f, [&] { return mimic.state == State::Feared; }));
    mimic.WakeSibling();
    EXPECT_EQ(mimic.state, State::Feared) << "for good";
    mimic.dmg->SetInvul(0);
    const Ref<SceneObject> alive = &mimic.object();
    // Without its pot nothing holds the blow back, and 1 is more than the 0.1 that is left.
    ASSERT_TRUE(hit(mimic, 1));
    EXPECT_TRUE(within(0.1f, [&] { return !alive; }));
}

TEST_F(Foes, ALargePotSpinsIntoThePlayer) {
    const int before = player->GetHealth();
    auto& pot = meet<PotMimicMelee>("enemies/pots/spinner", {0, 0, 6});
    ASSERT_TRUE(within(3, [&] { return pot.state == State::Chase; }));
    ASSERT_TRUE(within(6, [&] { return pot.state == State::Attack; }));
    EXPECT_TRUE(within(4, [&] { return player->GetHealth() < before; }));
    ASSERT_TRUE(within(4, [&] { return pot.state == State::DecideAttack; }));
    // The spin may hurt only during the attack, so its collider has to be off again by now.
    EXPECT_FALSE(pot.spinCollider->isOn());
    ASSERT_TRUE(within(1, [&] { return pot.state != State::DecideAttack; }));
    EXPECT_TRUE(pot.state == State::Chase) << "it gets its breath back first";
}

TEST_F(Foes, ADashingPotLosesATenthAtEachWallAndStopsInTheEnd) {
    player->SetGodMode(true);
    const Vec3 here = player->object().position();
    // The walls face each other at z 6.5 and 2, with the pot between them at 4, so a dash along z
    // meets one after the other. The player stands outside, behind the near wall.
    block("Far", here + Vec3(0, 1, 7), {8, 4, 1});
    block("Near", here + Vec3(0, 1, 1.5f), {8, 4, 1});
    auto& pot = meet<PotMimicMelee>("enemies/pots/spinner", {0, 0, 4});
    // With these two set the pot goes for the long dash with its bounces, not the plain attack of
    // the test above.
    pot.spinFast = true;
    pot.siblings = nullptr;
    ASSERT_TRUE(within(6, [&] { return pot.state == State::MegaDash && pot.isSpinning; }));
    ASSERT_TRUE(within(1, [&] { return pot.bouncePower < 25; }));
    // One wall leaves 25 * 0.9 = 22.5. The second leaves 20.25, which is why the next wait asks
    // for less than 22.
    EXPECT_FLOAT_EQ(pot.bouncePower, 22.5f);
    const float toWall = pot.bounceVector.z;
    ASSERT_TRUE(within(1, [&] { return pot.bouncePower < 22; }));
    // The product is negative only if the two directions along z have opposite signs.
    EXPECT_LT(toWall * pot.bounceVector.z, 0) << "and back";
    EXPECT_TRUE(within(6, [&] { return pot.state == State::DecideAttack; }));
}

TEST_F(Foes, TheGreatPotWaitsUntilItIsStarted) {
    player->SetGodMode(true);
    auto& pot = meet<PotMimicMelee>("enemies/pots/big", {0, 0, 5});
    world.frames(100, Clock::stepTime);
    EXPECT_EQ(pot.state, State::Idle);
    pot.anim->setTrigger("appear");  // as its activator does when the player comes
    // The animation alone doesn't begin the fight; it takes the message below or, for the second
    // pot, a blow.
    world.frames(100, Clock::stepTime);
    EXPECT_EQ(pot.state, State::Idle);
    pot.object().send("ExternalEngage", {}, Receiver::required);
    EXPECT_EQ(pot.state, State::MegaDash);
    pot.object().destroyNow();

    auto& struck = meet<PotMimicMelee>("enemies/pots/big", {0, 0, 5});
    struck.anim->setTrigger("appear");
    world.frames(100, Clock::stepTime);
    ASSERT_TRUE(hit(struck, 1));
    EXPECT_TRUE(within(3, [&] { return struck.state == State::MegaDash; }));
}

TEST_F(Foes, TheGreatPotComesAtOnceToWhoHasStartedItsFightBefore) {
    player->SetGodMode(true);
    // The state is saved before the stud with the same id is made, so that the stud can find it
    // when it starts.
    GameSave::currentSave->SetKeyState("great_pot_stud", true, false);
    auto& stud = world.make<BaseKey>("Stud", [](BaseKey& key) { key.uniqueId = "great_pot_stud"; });
    auto& pot = meet<PotMimicMelee>("enemies/pots/big", {0, 0, 5});
    SceneObject& court = createObject("Court");
    // Far from the player at first, so that his touching the trigger is a separate step. The ten
    // idle frames below show that the saved key isn't enough by itself.
    court.setPosition({0, 0, 900});
    court.add<BoxCollider>([](BoxCollider& box) {
        box.size = {4, 4, 4};
        box.isTrigger = true;
    });
    court.add<BigPotActivator>([&](BigPotActivator& made) {
        made.key = {&stud};
        made.potBrain = &pot.object();
        made.anim = pot.anim;
        made.animationTrigger = "appear";
    });
    world.frames(10, Clock::stepTime);
    EXPECT_EQ(pot.state, State::Idle);
    court.setPosition(player->object().position());  // he comes
    EXPECT_TRUE(within(3, [&] { return pot.state == State::MegaDash; }));
}

TEST_F(Foes, APotThatWasBeatenBeforeIsGone) {
    const auto pot = spawn(templates::find("enemies/pots/spinner"), {0, 0, 20});
    // The active key sits on the pot itself, and two steps are enough for the pot to remove
    // itself.
    pot->add<BaseKey>([](BaseKey& key) { key.active = true; });
    world.steps(2);
    EXPECT_FALSE(pot);
}

TEST_F(Foes, AGhostThrowsThePotsOfItsRoomAtThePlayer) {
    player->SetGodMode(true);
    const Vec3 here = player->object().position();
    auto& room = world.make<GameRoom>("Haunted");
    // The pot is made a child of the room that the ghost is given below, which ties the two
    // together.
    const auto pot =
        spawn(templates::find("pots/pot"), here + Vec3(6, 0, 0), noTurn, &room.object());
    const auto ghost = spawn(templates::find("enemies/pots/ghost"), here + Vec3(0, 3, 12));
    ghost->get<PotGhost>()->currentRoom = &room;
    // The pot may be thrown and broken between two looks, so a missing one counts as thrown.
    ASSERT_TRUE(within(3, [&] { return !pot || pot->get<Pot>()->thrown; }));
    EXPECT_TRUE(within(2, [&] { return !pot; })) << "it breaks on him";
    world.frames(10, Clock::stepTime);
    EXPECT_FALSE(ghost->get<PotGhost>()->inPot);
}
