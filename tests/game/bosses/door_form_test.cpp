/*
 * Plays the fight against the door form phase by phase: its blows, its flight through doors, the
 * chase, the thrown key and the doors it calls. The fixture spawns the boss at an offset from the
 * player and keeps Refs to its brain and its health, which add replaces for each new boss. Tests
 * either let the brain choose its states and wait with comesTo, or force one with SetState. The
 * phase is set straight after the spawn, before the world steps on.
 */
#include "game/bosses/lord_of_doors/lord_attack_door.h"
#include "game/bosses/lord_of_doors/lord_door.h"
#include "game/bosses/lord_of_doors/lord_of_doors.h"
#include "tests/game/actors/player_level.h"

namespace {

using AIState = AI_Brain::AIState;
using DamageType = Damageable::DamageType;

class TheDoorForm : public PlayerLevel {
protected:
    // He can't be hurt unless a test wants it, so the boss can be watched for long. Tests that
    // measure harm switch this off themselves.
    TheDoorForm() { player->SetGodMode(true); }
    LordOfDoors& add(Vec3 fromPlayer, int phase = 0) {
        const Ref<SceneObject> made = spawn(templates::find("bosses/door_form"), place(fromPlayer));
        lord = made->get<LordOfDoors>();
        lord->currentPhase = phase;
        health = made->get<DamageableDoorForm>();
        return *lord;
    }
    Vec3 place(Vec3 fromPlayer) const { return player->object().position() + fromPlayer; }
    LordDoor& door(Vec3 fromPlayer) const {
        return *spawn(templates::find("bosses/lord_door"), place(fromPlayer))->get<LordDoor>();
    }
    SceneObject& point(Vec3 fromPlayer) {
        SceneObject& made = createObject("Place");
        made.setPosition(place(fromPlayer));
        return made;
    }
    void hurt(float damage, DamageType type = DamageType::Standard) const {
        // An earlier hit may have left him invulnerable for a while, which would swallow this one.
        // With poise and force at 0, only the damage counts.
        health->RemoveInvul();
        const Vec3 here = lord->object().position();
        health->ReceiveDamage(
            {.damage = damage, .poise = 0, .from = here, .type = type, .force = 0});
    }
    // Stops at the first step in that state. A false answer is useful too: it shows that the state
    // didn't come within the given steps.
    bool comesTo(AIState state, int steps = 600) {
        for (int i = 0; i < steps && lord->state != state; ++i) world.steps(1);
        return lord->state == state;
    }

    Ref<LordOfDoors> lord;
    Ref<DamageableDoorForm> health;
};

}  // namespace

TEST_F(TheDoorForm, StrikesSomeTimesThenStepsBackOrCallsHisDoors) {
    const struct { int phase, blows; } cases[] = {{0, 3}, {1, 2}, {3, 1}, {5, 1}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.phase);
        add({0, 0, 3.5f}, one.phase);
        int blows = 0;
        AIState last = AIState::Idle;
        // These three states make up the round of blows, and any other ends the loop. Idle belongs
        // to them because he starts there.
        const auto goesOn = [&] {
            return last == AIState::Idle || last == AIState::PrepSwordSlam ||
                   last == AIState::SwordSlam;
        };
        for (int i = 0; i < 900 && goesOn(); ++i) {
            world.steps(1);
            // Compares with the state one step before, so a slam that lasts many steps is one
            // blow.
            if (lord->state != last && lord->state == AIState::SwordSlam) ++blows;
            last = lord->state;
        }
        EXPECT_EQ(blows, one.blows);
        if (one.phase == 0) {
            EXPECT_EQ(last, AIState::BackStep);
            EXPECT_TRUE(comesTo(AIState::Attack));
        }
        // Clears him away before the next case, so that two bosses never fight at once.
        lord->object().destroy();
        world.frames(1);
    }
}

TEST_F(TheDoorForm, StrikesWhoStandsBeforeItsKey) {
    player->SetGodMode(false);
    const Vec3 here = player->object().position();
    for (const float aside : {0.0f, 5.0f, -5.0f}) {
        SCOPED_TRACE(aside);
        player->SetPosition(here);
        add({0, 0, 3.5f});
        ASSERT_TRUE(comesTo(AIState::PrepSwordSlam));
        ASSERT_TRUE(comesTo(AIState::SwordSlam));
        // He steps aside only when the slam has begun, so the blow is already aimed at his old
        // place. Five to either side is out of reach, while staying costs exactly one heart.
        player->SetPosition(here + axis::right * aside);
        player->SetInvul(0);
        const int before = player->GetHealth();
        world.steps(20);
        EXPECT_EQ(player->GetHealth(), aside == 0 ? before - 1 : before);
        lord->object().destroy();
        world.frames(1);
    }
}

TEST_F(TheDoorForm, FleesThroughADoorWhenBeatenAndDiesWithoutOne) {
    add({0, 0, 6});
    for (const float x : {20.0f, 40.0f}) {
        // Doors and places are paired by index with the phase: in phase 0 he leaves by the door at
        // 10 and comes out at 20, in phase 1 by the one at 30 to come out at 40.
        lord->doorList.push_back(&door({x - 10, 0, 8}));
        lord->spawnPoints.push_back(&point({x, 0, 0}));
    }
    for (int phase = 0; phase < 2; ++phase) {
        SCOPED_TRACE(phase);
        const Ref<LordDoor> way = lord->doorList[std::size_t(phase)];
        world.steps(5);
        EXPECT_FALSE(way->isEnabled());
        hurt(1000);
        EXPECT_EQ(lord->state, AIState::TeleportOut);
        // If these counted, the phase would go up by more than one or his health would fall below
        // 25.
        hurt(1000);  // nothing hurts him on his way
        hurt(1000, DamageType::Explosion);
        EXPECT_EQ(lord->currentPhase, phase + 1);
        EXPECT_EQ(health->GetCurrentHealth(), 25);
        for (int i = 0; i < 400 && lord->state == AIState::TeleportOut; ++i) world.steps(1);
        EXPECT_TRUE(way->isEnabled()) << "the player can follow";
        EXPECT_LT(
            distance(lord->object().position(), lord->spawnPoints[std::size_t(phase)]->position()),
            2);
    }
    // He has arrived in phase 2, for which no door is listed. His health has gone from 25 to 1, so
    // the next hit of 1 kills him.
    EXPECT_EQ(health->GetCurrentHealth(), 1) << "in the chase";
    hurt(1);
    // The object may be gone by now, so the Ref is tested first.
    EXPECT_FALSE(health && health->IsAlive());
}

TEST_F(TheDoorForm, JumpsAheadAtEachCheckpointOfTheChaseOnly) {
    add({0, 0, 6}, 2);
    for (const float x : {10.0f, 30.0f}) lord->chaseTeleportPoints.push_back(&point({x, 0, 0}));
    const auto isAt = [&](float x) {
        return distance(lord->object().position(), place({x, 0, 0})) < 1;
    };
    EXPECT_FALSE(comesTo(AIState::Laser, 100)) << "before the first one he waits";
    // Checkpoints count from 1, so the second leads to the second place, at 30.
    lord->HitCheckPoint(2);
    EXPECT_TRUE(isAt(30));
    EXPECT_TRUE(comesTo(AIState::Laser, 10));
    // Moved away by hand, so that a second jump to the same place would show.
    lord->object().setPosition(place({0, 0, 6}));
    lord->HitCheckPoint(2);
    EXPECT_FALSE(isAt(30)) << "only once";
    // The first checkpoint still works after the second; each is used up on its own.
    lord->HitCheckPoint(1);
    EXPECT_TRUE(isAt(10));
    lord->currentPhase = 3;
    lord->HitCheckPoint(2);
    EXPECT_TRUE(isAt(10)) << "he is in the next room by then";
}

TEST_F(TheDoorForm, ThrowsItsKeyWhichComesBack) {
    add({0, 0, 8});
    world.steps(1);
    lord->SetState(AIState::Throw);
    EXPECT_FALSE(lord->weapon->isOn());
    player->SetGodMode(false);
    player->SetInvul(0);
    const int before = player->GetHealth();
    int steps = 0;
    // Ends when he leaves the throw. Fewer than 140 steps mean that the key came back to him, not
    // that he gave up waiting.
    for (; steps < 140 && lord->state == AIState::Throw; ++steps) world.steps(1);
    EXPECT_LT(steps, 140) << "before his patience ends";
    EXPECT_LT(player->GetHealth(), before);
    EXPECT_TRUE(lord->weapon->isOn());
}

TEST_F(TheDoorForm, CallsDoorsThatPunchOnceOrBurnOrShoot) {
    player->SetGodMode(false);
    for (const char* kind : {"bosses/arm_door", "bosses/laser_door", "bosses/shot_door"}) {
        SCOPED_TRACE(kind);
        player->HealToFull();
        player->SetInvul(0);
        const int before = player->GetHealth();
        const Ref<SceneObject> made = spawn(templates::find(kind), place({4, 3, 0}));
        world.steps(35);
        // By now 35 steps have passed without harm. At 95 exactly one heart is gone, even from a
        // door that burns or shoots for longer, and at 195 the door has removed itself.
        EXPECT_EQ(player->GetHealth(), before) << "one sees it coming";
        world.steps(60);
        EXPECT_EQ(player->GetHealth(), before - 1);
        world.steps(100);
        EXPECT_FALSE(made);
        world.steps(100);
    }
}

TEST_F(TheDoorForm, NothingThatItHasCalledHurtsWhoHasBeatenIt) {
    auto& room = createObject("Room").add<LordDoorRoom>();
    room.startRoom = true;
    room.doorOpeningPoints = {&point({5, 0, 0})};
    for (const AIState state : {AIState::Laser, LordOfDoors::CallDoors, AIState::Attack}) {
        SCOPED_TRACE(int(state));
        player->SetGodMode(true);
        add({0, 0, 9}, 3);
        world.steps(1);
        lord->SetState(state);
        // Lets the attack get under way, so that something is already called when he is beaten.
        // The player becomes vulnerable only after that, so a lost heart could only come from what
        // was left behind.
        world.steps(25);
        hurt(1000);
        player->SetGodMode(false);
        player->SetInvul(0);
        const int before = player->GetHealth();
        world.steps(180);
        EXPECT_EQ(player->GetHealth(), before);
    }
}

TEST_F(TheDoorForm, CallsDoorsToThePlacesOfItsRoomWhenNoneIsFreeNearThePlayer) {
    auto& room = createObject("Room").add<LordDoorRoom>();
    room.startRoom = true;
    // The only place offered is 9 to the side, so a door that appears there must have taken it
    // from the room.
    room.doorOpeningPoints = {&point({9, 0, 0})};
    add({0, 0, 12}, 3);
    world.steps(1);
    lord->SetState(AIState::Laser);
    world.steps(1);
    const auto* called = world.first<LordAttackDoor>();
    ASSERT_TRUE(called);
    // Only the place on the ground is compared, as the door may hang at another height.
    EXPECT_LT(length(flat(called->object().position() - place({9, 0, 0}))), 0.1f);
}

TEST_F(TheDoorForm, HasDoorsThatCarryThePlayerOver) {
    LordDoor &from = door({0, 0, 2}), &to = door({60, 0, 2});
    // The way over is set on this door alone; the other just marks where he comes out.
    from.targetDoor = &to;
    const Vec3 start = player->object().position();
    const auto walkIn = [&] {
        player->SetPosition(from.object().position());
        world.frames(120, 0.02f);
    };
    walkIn();
    // The first walk is made while the door is still disabled and must leave him near his start,
    // 60 away from the other one.
    EXPECT_LT(distance(player->object().position(), start), 5) << "it is shut";
    from.setEnabled(true);
    walkIn();
    EXPECT_LT(distance(player->object().position(), to.GetSpawnPos()), 4);
    EXPECT_FALSE(player->InputPaused());
}
