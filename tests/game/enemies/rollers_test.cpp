/*
 * Covers the rollers, the spawner that replaces them, the head roller, the big mother and the dash
 * they share no test with. Most tests wait for a brain to reach a state by itself, change one
 * thing at that moment, such as a wall, a blow or the player's place, and check which state or
 * position follows. Others set the state directly to reach a rare move. God mode is on where the
 * player must outlast the fight and his health isn't what is measured.
 */
#include "engine/physics/collider.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player/dash_power.h"
#include "game/enemies/rollers/ai_big_moma.h"
#include "game/enemies/rollers/ai_dash.h"
#include "game/enemies/rollers/ai_head_roller.h"
#include "game/enemies/rollers/ai_roller.h"
#include "game/enemies/rollers/damageable_head.h"
#include "game/enemies/rollers/roller_spawner.h"
#include "tests/game/enemies/foes.h"

TEST_F(Foes, ARollerHopsRollsAtThePlayerAndIsStunnedByHim) {
    const int before = player->GetHealth();
    auto& roller = meet<AI_Roller>("enemies/roller", {0, 0, 6});
    EXPECT_TRUE(within(2, [&] { return roller.state == State::PrepAttack; }));
    EXPECT_TRUE(within(2, [&] { return roller.state == State::Stunned; }));
    EXPECT_LT(player->GetHealth(), before);
    EXPECT_FALSE(roller.IsTurtled()) << "now it can be hurt";
    // Taken at the moment the stun begins, so the distance below is only what the roller is thrown
    // back afterwards.
    const Vec3 crash = roller.object().position();
    EXPECT_TRUE(within(4, [&] { return roller.state != State::Stunned; }));
    EXPECT_GT(distance(crash, roller.object().position()), 1.5f) << "it has bounced off";
}

TEST_F(Foes, ARollerThatIsShotFromAfarComes) {
    player->SetGodMode(true);
    auto& roller = meet<AI_Roller>("enemies/roller", {0, 0, 18});
    // At 18 units it doesn't notice the player by itself, so the chase that follows comes from the
    // shot.
    ASSERT_EQ(roller.state, State::Idle);
    hit(roller, 1);
    world.frames(10, Clock::stepTime);
    EXPECT_EQ(roller.state, State::ChaseToAttack);
    EXPECT_TRUE(roller.canStillSeePlayer);
}

TEST_F(Foes, ARollerIsNotStunnedByTheWallBehindIt) {
    player->SetGodMode(true);
    auto& roller = meet<AI_Roller>("enemies/roller", {0, 0, 6});
    ASSERT_TRUE(within(4, [&] { return roller.state == State::PrepAttack; }));
    // The wall is one unit thick with its centre 1.15 behind the roller, so its face is only 0.65
    // away and the roller starts its attack almost touching it.
    block("Wall", roller.object().position() + Vec3(0, 1, 1.15f), {6, 8, 1});
    ASSERT_TRUE(within(2, [&] { return roller.state == State::Attack; }));
    world.frames(5, Clock::stepTime);
    EXPECT_EQ(roller.state, State::Attack);
}

TEST_F(Foes, ARollerStruckToItsFeetFightsOnWithoutItsStars) {
    player->SetGodMode(true);
    auto& roller = meet<AI_Roller>("enemies/roller", {0, 0, 6});
    ASSERT_TRUE(within(6, [&] { return roller.state == State::Stunned; }));
    EXPECT_TRUE(roller.starRing->isOn());
    // Called in the middle of the stun, which therefore ends early; the stars have to go out on
    // this way too.
    roller.Stagger();
    ASSERT_TRUE(within(2, [&] { return roller.state == State::PrepAttack; }));
    EXPECT_FALSE(roller.starRing->isOn());
}

TEST_F(Foes, ABlowSendsTheShellAwayAndOnlyHurtsTheOpenRoller) {
    player->SetGodMode(true);
    auto& roller = meet<AI_Roller>("enemies/roller", {0, 0, 6});
    ASSERT_TRUE(within(4, [&] { return roller.state == State::Attack; }));
    // The player's last input gives the direction in which his blow sends the shell, here across
    // its path along z.
    player->SetLastInput({1, 0, 0});
    const Vec3 struckAt = roller.object().position();
    EXPECT_TRUE(hit(roller, 100));
    EXPECT_TRUE(roller.IsAlive());
    ASSERT_TRUE(within(3, [&] { return roller.state == State::DecideAttack; }));
    const Vec3 way = roller.object().position() - struckAt;
    // More than the full dash distance along x shows that the blow starts the count afresh,
    // whatever the roller had covered before.
    EXPECT_GT(way.x, roller.maxDashDistance) << "its whole way once more";
    EXPECT_LT(std::abs(way.z), 1);
    // The second blow may destroy the roller, so it is asked through a Ref from here on.
    const Ref<AI_Roller> open = &roller;
    hit(roller, 100);
    world.steps(2);
    EXPECT_FALSE(open && open->IsAlive());
}

TEST_F(Foes, NeitherFlamesNorWaterSteerTheShell) {
    using Type = Damageable::DamageType;
    player->SetGodMode(true);
    auto& roller = meet<AI_Roller>("enemies/roller", {0, 0, 6});
    auto& shell = *roller.object().get<DamageableCharacter>();
    ASSERT_TRUE(within(4, [&] { return roller.state == State::Attack; }));
    // Sideways input makes a wrongly steered shell show, as its dash vector would then turn
    // towards x.
    player->SetLastInput({1, 0, 0});
    const Vec3 way = roller.dashVector;
    EXPECT_FALSE(shell.ReceiveDamage({.damage = 0.5f, .type = Type::FireDot}));
    EXPECT_EQ(roller.dashVector, way);
    // Drowning goes through the shell that has just held off the fire.
    shell.ReceiveDamage({.damage = 999, .type = Type::Drown});
    EXPECT_FALSE(roller.IsAlive());
}

TEST_F(Foes, ASpawnerDropsOneRollerForEachDeadOne) {
    player->SetGodMode(true);
    SceneObject& place = createObject("Spawner");
    place.setPosition(player->object().position() + Vec3(0, 8, 20));
    // Three rollers stand below the spawner as its children before it starts. It takes them all
    // into its list, although its maximum is two.
    for (int i = 0; i < 3; ++i)
        spawn(templates::find("enemies/roller"), place.position() - axis::up * 8.0f, noTurn,
              &place);
    auto& spawner = place.add<RollerSpawner>([](RollerSpawner& it) {
        it.maxRollers = 2;
        it.rollerPrefab = templates::find("enemies/roller");
    });
    world.frames(5, Clock::stepTime);
    ASSERT_EQ(spawner.rollerList.size(), 3u);
    for (int i = 0; i < 2; ++i) hit(*spawner.rollerList[std::size_t(i)], 100);
    world.frames(1, Clock::stepTime);
    // With two of three dead, the first frame drops one entry and leaves two, which is no room for
    // a new one. The second frame drops the other, leaves one and adds a fresh roller, so the size
    // is two again.
    EXPECT_EQ(spawner.rollerList.size(), 2u) << "one in each frame, and there were too many";
    world.frames(1, Clock::stepTime);
    ASSERT_EQ(spawner.rollerList.size(), 2u);
    // New rollers go to the end of the list.
    AI_Roller& fresh = *spawner.rollerList.back();
    EXPECT_TRUE(fresh.falling);
    EXPECT_TRUE(within(3, [&] { return fresh.state == State::ChaseToAttack; }));
}

TEST_F(Foes, AHeadRollerThatMeetsAWallLiesOnItsBack) {
    player->SetGodMode(true);
    const Vec3 here = player->object().position();
    block("Wall", here + Vec3(0, 2, -4), {20, 4, 1});
    auto& beast = meet<AI_HeadRoller>("enemies/head_roller", {0, 0, 12});
    ASSERT_TRUE(within(5, [&] { return beast.state == State::Dash; }));
    world.steps(1);
    EXPECT_FALSE(hit(beast, 5)) << "safe while it rolls";
    // The player leaves and the turn speed is zero, so the beast rolls straight on into the wall
    // behind the place where he stood.
    player->SetPosition(here + Vec3(30, 0, 0));
    beast.turnSpeed = 0;
    ASSERT_TRUE(within(4, [&] { return beast.state == State::Interrupt; }));
    // While it lies on its back the fallen collider takes the place of the back collider, and the
    // exchange is undone when it leaves Interrupt.
    EXPECT_TRUE(within(1, [&] { return beast.fallenCollider->isEnabled(); }));
    EXPECT_FALSE(beast.backCollider->isEnabled());
    EXPECT_TRUE(within(5, [&] { return beast.state != State::Interrupt; }));
    EXPECT_TRUE(beast.backCollider->isEnabled());
}

TEST_F(Foes, AHeadRollerLivesOnBlindWithoutItsHead) {
    auto& beast = meet<AI_HeadRoller>("enemies/head_roller", {0, 0, 40});
    auto& head = *beast.object().getInChildren<DamageableHead>();
    const Vec3 place = head.object().position();
    // The head takes damage by itself: 100 points destroy it and leave the body alive. Poise and
    // force are zero, so the blow brings no push of its own.
    head.ReceiveDamage({.damage = 100, .poise = 0, .from = place, .force = 0});
    world.steps(2);
    EXPECT_TRUE(beast.headless);
    EXPECT_TRUE(beast.IsAlive());
    EXPECT_EQ(beast.visionDistance, 0);
    // Forced by hand, since a beast that sees nothing wouldn't begin a dash at the player.
    beast.SetState(State::Dash);
    world.steps(2);
    EXPECT_EQ(beast.state, State::Interrupt) << "it can't roll any more";
    ASSERT_TRUE(within(6, [&] { return beast.state == State::Idle; }));
    hit(beast, 1);
    EXPECT_EQ(beast.state, State::Turn) << "who hurts it from afar drives it away";
}

TEST_F(Foes, TheBigMotherFollowsThePlayerOnlyIntoTheFirstHalfOfHerLeap) {
    player->SetGodMode(true);
    auto& mother = meet<AI_BigMoma>("enemies/big_moma", {0, 0, 20});
    // Her mood is switched off so that the test alone chooses her states.
    mother.object().get<BigMomaMood>()->setEnabled(false);
    const Vec3 home = player->object().position();
    ASSERT_TRUE(mother.SetState(State::JumpSlam));
    const auto leapFor = [&](float tween) {
        ASSERT_TRUE(within(3, [&] { return mother.jumpTween >= tween; }));
    };
    leapFor(0.2f);
    player->SetPosition(home + Vec3(6, 0, 0));
    leapFor(0.55f);
    player->SetPosition(home - Vec3(6, 0, 0));
    ASSERT_TRUE(within(3, [&] { return mother.state == State::Idle; }));
    // She lands where the player was after the move at 0.2 of the leap. The move at 0.55 took him
    // 12 units to the other side and came too late to draw her along.
    EXPECT_NEAR(mother.object().position().x, home.x + 6, 0.5f);
}

TEST_F(Foes, ANewbornRollerComesDownAndJoinsTheFight) {
    player->SetGodMode(true);
    auto& mother = meet<AI_BigMoma>("enemies/big_moma", {0, 0, 12});
    mother.object().get<BigMomaMood>()->setEnabled(false);
    ASSERT_TRUE(mother.SetState(State::BirthChild));
    EXPECT_FALSE(mother.SetState(State::BirthChild)) << "one at a time";
    ASSERT_EQ(mother.children.size(), 1u);
    AI_Roller& child = *mother.children.front();
    // The child is first thrown up above 8 and must come down to the floor again, so the order of
    // these waits matters.
    EXPECT_TRUE(within(2, [&] { return child.object().position().y > 8; }));
    EXPECT_TRUE(within(3, [&] { return child.state == State::ChaseToAttack; }));
    EXPECT_TRUE(within(2, [&] { return child.object().position().y < 0.3f; }));
}

TEST_F(Foes, ADashHurtsWhomItTouchesButOnlyWhileItLasts) {
    // Well away from the player, so that he doesn't get into the dash.
    const Vec3 here = player->object().position() + Vec3(20, 0, 20);
    SceneObject& ram = createObject("Ram");
    ram.setPosition(here);
    ram.add<CharacterBody>();
    ram.add<SphereCollider>([](SphereCollider& it) { it.isTrigger = true; });
    ram.add<CharacterMovementControl>();
    ram.add<DashPower>();
    auto& dash = ram.add<AI_Dash>([](AI_Dash& it) { it.dashVector = {0, 0, 3}; });
    auto& near = target({0, 0, 0});
    near.object().setLayer("Default");
    // The target is 1.2 ahead on a dash of 3, so the ram has to pass it.
    near.object().setPosition(here + Vec3(0, -1, 1.2f));
    world.frames(3, Clock::stepTime);
    // Standing this close does no harm before the dash begins.
    EXPECT_EQ(near.currentHealth, 100);
    dash.DoAttack();
    world.frames(15, Clock::stepTime);
    // One point in all: the dash touches the target over several frames but hurts it once.
    EXPECT_EQ(near.currentHealth, 99);
    world.frames(60, Clock::stepTime);
    EXPECT_FALSE(dash.IsDashing());
}

TEST_F(Foes, ABigMotherTakesNoNoticeOfThePlayerDuringAPause) {
    // The pause is static and holds for every brain, so it has to be lifted again before the test
    // ends.
    AI_Brain::Pause();
    const auto& mother = meet<AI_BigMoma>("enemies/big_moma", {0, 0, 8}, 90);
    world.steps(50);
    EXPECT_FALSE(mother.IsInCombat());
    AI_Brain::Resume();
    // The same 50 steps as during the pause, so that only the pause can explain the difference.
    world.steps(50);
    EXPECT_TRUE(mother.IsInCombat());
}
