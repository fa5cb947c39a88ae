/*
 * Puts single enemies, built from named templates, into a stepped world with a player and checks
 * how their state machines answer distance, blows, fear, death and pauses. A test typically meets
 * a foe, forces the situation by calling its methods or writing its timers and health, lets the
 * world run for some steps or until a condition holds, and then reads state, health or position.
 * Fifty steps count as one second. The list of brains and the pause are static in AI_Brain, so
 * they reach beyond the foe at hand, and a test that loops over names has to clear up before the
 * next one.
 */
#include "tests/game/enemies/foes.h"
#include "engine/animation/animator.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "game/actors/damageable_armour.h"
#include "game/ai/ai_master.h"
#include "game/effects/character_lightning.h"
#include "game/enemies/crawlers/ai_bumper.h"
#include "game/enemies/crawlers/ai_lurker.h"
#include "game/enemies/crawlers/lurker_egg.h"
#include "game/enemies/fighters/ai_brute.h"
#include "game/enemies/fighters/ai_dodger.h"
#include "game/enemies/fighters/ai_grunt.h"
#include "game/enemies/fighters/ai_knight.h"
#include "game/enemies/fighters/ai_stilt_grunt.h"
#include "game/enemies/plants/ai_bush.h"
#include "game/enemies/shooters/ai_gunslinger.h"
#include "game/world/objects/drop_soul.h"
#include "game/world/objects/pots/hurl_pot.h"

TEST_F(Foes, ASeedlingHidesFromWhoIsNearAndOneThatIsHitOnlyRuns) {
    auto& seedling = meet<AI_Bush>("enemies/seedling", {0, 0, 2});
    world.steps(40);
    EXPECT_EQ(seedling.state, State::Defend);
    // While it hides the blow is refused, which shows as a false result. The same call succeeds
    // below once it has left Defend.
    EXPECT_FALSE(hit(seedling, 1));

    // The same seedling is moved instead of a new one being met, so that its brain has to come out
    // of hiding by itself.
    seedling.object().setPosition(player->object().position() + Vec3(0, 0, 9));
    world.steps(60);
    EXPECT_NE(seedling.state, State::Defend);
    EXPECT_TRUE(hit(seedling, 1));
    // This is again the distance at which it hid at first. The blow it took in between is what
    // makes the outcome Feared instead of Defend.
    seedling.object().setPosition(player->object().position() + Vec3(0, 0, 2));
    world.steps(20);
    EXPECT_EQ(seedling.state, State::Feared) << "it has no more trust in its leaves";
}

TEST_F(Foes, LeaveASoul) {
    for (const char* name : {"grunt", "brute", "knight", "dodger", "gunslinger", "mage", "jumper",
                             "ghoul", "lurker", "lurker_young", "seedling"}) {
        SCOPED_TRACE(name);
        auto& foe = meet<AI_Brain>(("enemies/" + std::string(name)).c_str(), {0, 0, 9});
        // The result is not looked at: a foe that outlived the blow would show up below, as no
        // soul would appear in time.
        hit(foe, 1000);
        EXPECT_TRUE(within(6, [&] { return world.first<DropSoul>() != nullptr; }));
        // The search above takes whatever soul it finds in the world, so one left over would let
        // the next name pass without leaving its own.
        for (DropSoul* soul : world.all<DropSoul>()) soul->object().destroy();
        world.steps(1);
    }
}

TEST_F(Foes, NobodyGoesOnDuringAPause) {
    player->SetGodMode(true);
    for (const char* name : {"pots/spinner", "mage"}) {
        SCOPED_TRACE(name);
        auto& foe = meet<AI_Brain>(("enemies/" + std::string(name)).c_str(), {0, 0, 7});
        const auto* body = foe.object().get<Body>();
        // He has to be really on the move before the pause, or standing still afterwards would
        // prove nothing. At a speed above 1 the hundred steps below would carry him about 2 units,
        // ten times what is allowed.
        ASSERT_TRUE(within(6, [&] { return length(flat(body->velocity())) > 1; }));
        AI_Brain::Pause();
        const Vec3 place = foe.object().position();
        world.steps(100);
        EXPECT_LT(length(flat(foe.object().position() - place)), 0.2f);
        EXPECT_FALSE(foe.isEnabled());
        // Pause and Resume are static, so without this call the pause would still hold when the
        // next name is met.
        AI_Brain::Resume();
        foe.object().destroy();
        world.steps(1);
    }
}

TEST_F(Foes, WhatMayBeMissingKeepsNobodyOff) {
    // These three are spawned directly and robbed of a part before the world makes a step, so the
    // part is already gone when their brains first run.
    const auto come = [&](const char* name) {
        return spawn(templates::find(name), player->object().position() + Vec3(0, 0, 9));
    };
    const auto grunt = come("enemies/grunt"), knight = come("enemies/knight"),
               mage = come("enemies/mage");
    // Three ways to be without something are covered: a field that is null, a component missing
    // from a child and one missing from the object itself.
    grunt->get<AI_Grunt>()->slashMesh = nullptr;
    knight->getInChildren<CharacterLightning>()->destroy();
    mage->get<RangedActivation>()->destroy();
    world.steps(2);
    for (const auto& foe : {grunt, knight, mage})
        EXPECT_TRUE(foe->get<AI_Brain>()->isEnabled()) << foe->name;
    // The first two calls have no expectation of their own and pass by returning with the part
    // gone. The third must also accept the new state.
    grunt->get<AI_Grunt>()->ApplyDamage();
    knight->get<AI_Knight>()->Anim_SlamImpact();
    EXPECT_TRUE(mage->get<AI_Brain>()->SetState(State::TeleportOut));
}

TEST_F(Foes, WhoIsFrightenedFightsNoMore) {
    player->SetGodMode(true);
    for (const char* name : {"grunt", "seedling"}) {
        auto& foe = meet<AI_Brain>(("enemies/" + std::string(name)).c_str(), {0, 0, 7});
        // Combat is begun by hand and asserted, since the later false could otherwise mean that it
        // had not started.
        foe.EngageCombat();
        ASSERT_TRUE(foe.IsInCombat()) << name;
        foe.SetState(State::Feared);
        EXPECT_FALSE(foe.IsInCombat()) << name;
        hit(foe, 1);
        EXPECT_FALSE(foe.IsInCombat()) << name << " is struck as it runs";
        foe.object().destroy();
    }
}

TEST_F(Foes, ASeedlingSpitsFromAfar) {
    const int before = player->GetHealth();
    meet<AI_Bush>("enemies/seedling", {0, 0, 7});
    // Five seconds give it time to spit and the shot time to arrive. The test does nothing else to
    // the player, so lost health speaks for the seedling.
    world.steps(250);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(Foes, ABumperCarRamsWhoStandsThereAgainAndAgain) {
    world.add<Navigation>();
    navigation::rebuild();
    // A hit is recognised by lost health, so the player must be open to harm here.
    player->SetGodMode(false);
    world.steps(60);  // who has just come is safe
    meet<AI_Bumper>("enemies/bumper", {0, 0, 5});
    const int whole = player->GetHealth();
    int hits = 0;
    // The condition does the counting as well. When health is below its first value, that is one
    // hit, and it is refilled at once so that the same blow is not counted again and the player
    // lives to see the third. If time runs out, the message tells how many came.
    EXPECT_TRUE(within(12, [&] {
        if (player->GetHealth() < whole) ++hits;
        player->HealToFull();
        return hits == 3;
    })) << hits;
}

TEST_F(Foes, AKnightWhoIsShotFromAfarComes) {
    auto& knight = meet<AI_Knight>("enemies/knight", {0, 0, 20}, 0);
    world.steps(50);
    // He must still be idle at this distance, or the chase below could have begun without the
    // shot.
    ASSERT_EQ(knight.state, State::Idle);
    hit(knight, 1);
    // No step lies between blow and check, so the change has to come from the handling of the hit
    // itself.
    EXPECT_EQ(knight.state, State::Chase);
}

TEST_F(Foes, AKnightChargesOnlyAtWhoIsBeforeHim) {
    auto& behind = meet<AI_Knight>("enemies/knight", {0, 0, 8}, 0);
    behind.EngageCombat();
    // He is turned away from the player after combat has begun, so that nothing done on engaging
    // can leave him facing the right way.
    behind.object().setRotation(noTurn);
    // With the wait gone, the direction he faces is what holds the charge back. A single step
    // leaves him hardly any time to turn round.
    behind.timer = 0;
    world.steps(1);
    EXPECT_EQ(behind.state, State::Chase);
    behind.object().destroy();

    auto& before = meet<AI_Knight>("enemies/knight", {0, 0, 8});
    before.EngageCombat();
    world.steps(60);
    EXPECT_EQ(before.state, State::Dash);
    before.SetState(State::Chase);
    before.object().setPosition(player->object().position() + Vec3(0, 0, 9));
    // Distance and timer would allow another charge, so what stops him must be something kept from
    // the first.
    before.timer = 0;
    world.steps(5);
    EXPECT_EQ(before.state, State::Chase) << "not again at once";
}

TEST_F(Foes, AKnightSlamsThreeTimesInARowAndMayLeapIntoTheFight) {
    player->SetGodMode(true);
    auto& knight = meet<AI_Knight>("enemies/knight", {0, 0, 3});
    knight.EngageCombat();
    int most = 0;
    for (int i = 0; i < 250; ++i) {
        // He is put back before each step, so that his own movement cannot carry him out of reach
        // between slams.
        knight.object().setPosition(player->object().position() + Vec3(0, 0, 3));
        world.steps(1);
        // The highest count is kept because the field may fall back between steps. Comparing it
        // with exactly 3 shows both that he gets there and that he goes no further.
        most = std::max(most, knight.slamCount);
    }
    EXPECT_EQ(most, 3);

    auto& leaper = meet<AI_Knight>("enemies/knight", {20, 0, 20}, 0);
    SceneObject& goal = createObject("Goal");
    goal.setPosition(player->object().position() + Vec3(5, 0, 5));
    // The goal is given before combat is engaged, so it is there when the fight begins.
    leaper.forcejumpPoint = &goal;
    leaper.EngageCombat();
    world.steps(60);
    EXPECT_LT(distance(leaper.object().position(), goal.position()), 1.5f);
}

TEST_F(Foes, AKnightStrikesRoundToWhoStandsAtHisSide) {
    player->SetGodMode(true);
    auto& knight = meet<AI_Knight>("enemies/knight", {0, 0, 3}, 45);
    knight.anim->play("Move");
    knight.SetState(State::EndAttack);  // he looks about first
    EXPECT_TRUE(within(3, [&] { return knight.anim->isPlaying("SlamRight"); }));
    // The direction to the player is -axis::forward. A start at 45 degrees gives a product of
    // about 0.71, and 0.8 needs less than 37 degrees, so he must have turned during the blow.
    EXPECT_TRUE(within(2, [&] { return dot(knight.object().forward(), -axis::forward) > 0.8f; }));
}

TEST_F(Foes, AKnightsSlamMakesHimFlickerLikeLightning) {
    // The flicker is recognised by this shader name, so the shared material has to exist before
    // the slam.
    Globals::instance->electrocuteMaterial = Material::make("electrocute");
    auto& knight = meet<AI_Knight>("enemies/knight", {0, 0, 9});
    hit(knight, 1);
    world.frames(30, Clock::stepTime);
    knight.Anim_SlamImpact();
    const Drawable& figure = *knight.object().get<DamageableCharacter>()->mesh.front();
    // A flicker comes and goes, so the figure is looked at throughout the short span and not just
    // at its end.
    EXPECT_TRUE(within(0.2f, [&] { return figure.materials[0].shader() == "electrocute"; }));
}

TEST_F(Foes, ABrutesShieldBreaksOnceAndStopsHim) {
    auto& brute = meet<AI_Brute>("enemies/brute", {0, 0, 20}, 0);
    // The Ref turns false once the guard is destroyed, which is asked below. The plain reference
    // to the shield has no such test and must not be used after the guard has gone.
    const Ref<SceneObject> guard = brute.object().child("Guard");
    auto& shield = *guard->get<DamageableShield>();
    const Vec3 place = guard->position();
    const auto strike = [&](float damage) {
        // An earlier blow may have left a spell of invulnerability, and no step passes between the
        // two strikes to wear it off.
        shield.SetInvul(0);
        // Poise and force are 0, so the interruption below comes from the breaking and not from
        // the weight of the blow.
        shield.ReceiveDamage({.damage = damage, .poise = 0, .from = place, .force = 0});
    };
    strike(1);
    EXPECT_TRUE(brute.hasShield);
    strike(100);
    EXPECT_FALSE(brute.hasShield);
    EXPECT_EQ(brute.state, State::Interrupt);
    world.steps(50);
    EXPECT_FALSE(guard);
    EXPECT_NE(brute.state, State::Interrupt);
    // The message is repeated by hand after the shield has gone; a second one must not interrupt
    // him again.
    brute.ShieldBroken();
    EXPECT_NE(brute.state, State::Interrupt) << "he has only one";
}

TEST_F(Foes, ABruteThrowsAtWhoKeepsAway) {
    const int before = player->GetHealth();
    auto& brute = meet<AI_Brute>("enemies/brute", {0, 0, 9});
    brute.GetHit();
    // The timer is set to its limit instead of being waited for. GetHit has drawn him into the
    // fight before, without taking health.
    brute.rageTimer = brute.maxRageTime;
    world.steps(150);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(Foes, ABrutesJarFallsWithHim) {
    auto& brute = meet<AI_Brute>("enemies/brute", {0, 0, 15});
    brute.GetHit();
    brute.rageTimer = brute.maxRageTime;
    const auto flies = [&] {
        // The world is asked afresh at each call, so no pointer to a jar is kept over steps in
        // which it may vanish. The test for empty must come before front().
        const auto jars = world.all<HurlPot>();
        return !jars.empty() && jars.front()->inAir;
    };
    ASSERT_TRUE(within(3, flies));
    hit(brute, 1000);
    world.steps(2);
    // This holds whether the jar has gone or merely stopped flying.
    EXPECT_FALSE(flies());
}

TEST_F(Foes, ABruteGivesUpOnWhoIsOnAnotherFloor) {
    auto& brute = meet<AI_Brute>("enemies/brute", {0, 0, 7});
    // The block is 4 high with its centre 2 above the player's place, so its top is at 4. The
    // player stands inside it until the next line sets him at 4.1, just above, and no step may
    // come between.
    block("Terrace", player->object().position() + Vec3(0, 2, 0), {6, 4, 6});
    player->SetPosition(player->object().position() + Vec3(0, 4.1f, 0));
    brute.GetHit();
    brute.rageTimer = brute.maxRageTime;
    world.steps(5);
    EXPECT_EQ(brute.state, State::Idle);
    EXPECT_FALSE(brute.IsInCombat());
    // A further second shows that he stays calm and does not take up the fight again.
    world.steps(50);
    EXPECT_EQ(brute.state, State::Idle);
}

TEST_F(Foes, ADodgerStepsAsideAndLeapsAtWhoIsOutOfReach) {
    auto& dodger = meet<AI_Dodger>("enemies/dodger", {0, 0, 14});
    auto& health = *dodger.object().get<DamageableCharacterDodge>();
    // A chance of 1 takes luck out of the first dodge. It is still 1 at the second blow, so
    // something other than chance lets that one through.
    health.dodgeChance = 1;
    EXPECT_FALSE(hit(dodger, 1));
    world.steps(10);
    EXPECT_TRUE(hit(dodger, 1)) << "not twice in a row";

    bool leapt = false;
    for (int i = 0; i < 200; ++i) {
        world.steps(1);
        leapt |= dodger.state == State::MegaSlam;
        // Until he leaps he is set back to 14 units after each step, so walking brings him no
        // nearer. From then on he is left alone, and the distance below 8 is his own doing.
        if (!leapt) dodger.object().setPosition(player->object().position() + Vec3(0, 0, 14));
    }
    EXPECT_TRUE(leapt);
    EXPECT_LT(distance(dodger.object().position(), player->object().position()), 8);
}

TEST_F(Foes, ADodgerLeapsToWhereThePlayerWasSafeNotAfterHimIntoAPit) {
    player->SetGodMode(true);
    auto& dodger = meet<AI_Dodger>("enemies/dodger", {0, 0, 8});
    const Vec3 safe = player->GetSafePos();
    dodger.GetHit();
    dodger.SetState(State::MegaSlam);
    for (int i = 0; i < 150 && dodger.state == State::MegaSlam; ++i) {
        // The player is lifted again at every step, or he would drop during the leap. He is 5
        // units aside of the safe place, so landing within 1 of it shows which of the two was the
        // target.
        player->object().setPosition(safe + Vec3(5, 3, 0));
        world.steps(1);
    }
    EXPECT_EQ(dodger.state, State::Land);
    EXPECT_LT(length(flat(dodger.object().position() - safe)), 1);
}

TEST_F(Foes, ALurkerShedsEggsAsItWeakensAndAllWhenItDies) {
    player->SetGodMode(true);
    auto& lurker = meet<AI_Lurker>("enemies/lurker", {0, 0, 8}, 0);
    auto& health = *lurker.object().get<DamageableCharacterDodge>();
    // Without this the blow that is to kill it further down might be dodged.
    health.canDoDodge = false;
    // Entries whose egg has gone may stay in the list, so the Refs that still point to something
    // are counted, not the length.
    const auto eggs = [&] {
        return std::count_if(lurker.eggList.begin(), lurker.eggList.end(),
                             [](const Ref<LurkerEgg>& egg) { return bool(egg); });
    };
    ASSERT_EQ(eggs(), 5);
    health.SetHealth(health.maxHealth * 0.3f);
    world.steps(2);
    EXPECT_EQ(eggs(), 4) << "one at a time";
    world.steps(3 * 50 + 5);
    EXPECT_EQ(eggs(), 3);
    // At about three seconds an egg, seven seconds would be time for two more, from 3 down to 1.
    // It stops at 2 instead.
    world.steps(7 * 50);
    EXPECT_EQ(eggs(), 2) << "it keeps two";

    const std::size_t before = AI_Brain::brainList.size();
    health.SetInvul(0);
    hit(lurker, 100);
    world.steps(2);
    EXPECT_EQ(eggs(), 0);
    EXPECT_GE(AI_Brain::brainList.size(), before + 2) << "each becomes another one";
    EXPECT_EQ(lurker.state, State::Dead);
}

TEST_F(Foes, ALurkersEggBurstsOnceAndItsYoungJoinsTheFightWhereItLands) {
    player->SetGodMode(true);
    auto& lurker = meet<AI_Lurker>("enemies/lurker", {0, 0, 8});
    const Ref<LurkerEgg> egg = lurker.eggList.front();
    const std::size_t before = AI_Brain::brainList.size();
    egg->Explode(egg->object().position() - axis::up, 0.5f);
    // The second call comes before a step and still goes through the Ref, so the egg object has to
    // outlast its own bursting until then. One new brain, not two, shows that the repeat does
    // nothing.
    egg->Explode(egg->object().position() - axis::up, 0.5f);
    world.steps(2);
    ASSERT_EQ(AI_Brain::brainList.size(), before + 1);
    // The newest brain is expected at the end of the list.
    const Ref<AI_Brain> young = AI_Brain::brainList.back();
    young->object().send("DoDodge");
    EXPECT_EQ(young->state, State::SpawnMinion) << "it can't spring before it has landed";
    world.steps(150);
    ASSERT_TRUE(young);
    EXPECT_NE(young->state, State::SpawnMinion);
    EXPECT_LT(young->object().position().y, 1);
}

TEST_F(Foes, AYoungLurkerComesDownNearItsMother) {
    player->SetGodMode(true);
    auto& lurker = meet<AI_Lurker>("enemies/lurker_young", {0, 0, 8});
    for (const Vec3& way : {Vec3(1, 0.2f, 0), Vec3(1, 1, 0), Vec3(0.3f, 1, 0)}) {
        const Vec3 start = player->object().position() + Vec3(0, 2, 8);  // on her back
        lurker.object().setPosition(start);
        world.steps(1);
        // One lurker serves for all three directions, from nearly flat to steep, so its state is
        // set back before the next birth.
        lurker.SetState(State::Idle);
        lurker.SpawnFromEgg(way, 1);
        ASSERT_TRUE(within(3, [&] { return lurker.state != State::SpawnMinion; }));
        EXPECT_LT(distance(start, lurker.object().position()), 10);
        EXPECT_TRUE(lurker.IsAlive());
    }
}

TEST_F(Foes, ALurkerNeitherRunsNorSpringsOverAnEdge) {
    player->SetGodMode(true);
    // The block is 3 high with its centre at 1.5, so its top is 3 above the player's ground and
    // the lurker starts just over it. A height below 2 means that it has left the top.
    block("Shore", player->object().position() + Vec3(0, 1.5f, 6), {8, 3, 8});
    auto& lurker = meet<AI_Lurker>("enemies/lurker_young", {0, 3.1f, 6});
    for (int i = 0; i < 30; ++i) {
        world.steps(50);
        i % 2 ? lurker.DoDodge() : lurker.DoSideDodge();
        ASSERT_GT(lurker.object().position().y, 2) << "after " << i << " seconds";
    }
}

TEST_F(Foes, WithoutOneStiltAGruntTottersWithoutBothHeIsACommonOne) {
    auto& walker = meet<AI_StiltGrunt>("enemies/stilt_grunt", {0, 0, 20});
    // When both stilts are gone the whole object is replaced, so this Ref is what may still be
    // asked then, and walker must no longer be touched.
    const Ref<SceneObject> object = &walker.object();
    const auto stilts = object->getAllInChildren<DamageableStilt>();
    ASSERT_EQ(stilts.size(), 2u);
    const auto strike = [](DamageableStilt& stilt) {
        const Vec3 place = stilt.object().position();
        stilt.ReceiveDamage({.damage = 100, .poise = 0, .from = place, .force = 0});
    };
    strike(*stilts[0]);
    world.steps(100);
    ASSERT_TRUE(object);
    EXPECT_EQ(walker.state, State::Feared);
    EXPECT_FALSE(stilts[0]->object().isOn());
    strike(*stilts[1]);
    world.steps(2);
    EXPECT_FALSE(object);
    // The list can hold empty Refs, so each is tested before its name is read.
    EXPECT_TRUE(std::any_of(AI_Brain::brainList.begin(), AI_Brain::brainList.end(),
                            [](const auto& one) { return one && one->object().name == "Grunt"; }));
}

TEST_F(Foes, AfterAThrowAGruntOnStiltsFollowsOnlyWhoIsOnHisLevel) {
    player->SetGodMode(true);
    const Vec3 home = player->object().position();
    for (const float height : {0.0f, 2.0f}) {
        auto& walker = meet<AI_StiltGrunt>("enemies/stilt_grunt", {0, 0, 3});
        walker.SetState(State::Attack);
        for (int i = 0; i < 150 && walker.state == State::Attack; ++i) {
            // Nothing holds the player up at 2 units, so his height is renewed before each step
            // for as long as the attack lasts.
            player->object().setPosition(home + axis::up * height);
            world.steps(1);
        }
        EXPECT_EQ(walker.state, height > 0 ? State::Patrol : State::Chase);
        walker.object().destroy();
    }
}

TEST_F(Foes, AGunslingerBeginsWithThreeShotsAndReloadsWhenAllAreGone) {
    player->SetGodMode(true);
    auto& gunslinger = meet<AI_Gunslinger>("enemies/gunslinger", {0, 0, 8});
    // Advances one frame at a time and returns how many it took. If the condition is not met it
    // gives 1500, which is beyond each upper limit below. A call goes on where the last one
    // stopped, so the numbers are separate spans and their order matters.
    const auto stepsUntil = [&](auto&& reached) {
        int steps = 0;
        for (; steps < 1500 && !reached(); ++steps) world.frames(1, Clock::stepTime);
        return steps;
    };
    // The index counts down from six: 5 is reached with the first shot, 3 with the third.
    EXPECT_LT(stepsUntil([&] { return gunslinger.armIndex <= 5; }), 110);
    EXPECT_LT(stepsUntil([&] { return gunslinger.armIndex <= 3; }), 25) << "in quick succession";
    EXPECT_GT(stepsUntil([&] { return gunslinger.armIndex <= 2; }), 40) << "then one by one";
    EXPECT_LT(stepsUntil([&] { return gunslinger.isReloading; }), 500);
    EXPECT_EQ(gunslinger.ammo, 0);
    EXPECT_LT(stepsUntil([&] { return !gunslinger.isReloading; }), 300);
    EXPECT_EQ(gunslinger.ammo, 6);
}
