/*
 * Drives the lord of doors, his chase, his flight, his ghost and his separate doors through a
 * simulated level, and reads states, health and scene objects after a set number of steps. One
 * fixture builds an arena around him and keeps him and his health as shared fields. Its tests
 * mostly wire up what they need right after add, then wound him by a chosen amount to push him
 * over a threshold, and wait for a state to show what he does about it. A smaller fixture serves
 * the doors that are tried without him.
 */
#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/screen_effects.h"
#include "game/ai/game_node.h"
#include "game/bosses/lord_of_doors/bullknocker.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "game/bosses/lord_of_doors/lord_boss.h"
#include "game/bosses/lord_of_doors/lord_chase.h"
#include "game/bosses/lord_of_doors/lord_set_pieces.h"
#include "game/bosses/lord_of_doors/lord_spaghetti.h"
#include "game/bosses/lord_of_doors/lord_throne_room.h"
#include "game/bosses/lord_of_doors/mega_sphere.h"
#include "game/bosses/lord_of_doors/shooter_door.h"
#include "game/core/base_key.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/places/shortcut_door.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/hurl_pot.h"
#include "game/world/signals/signal_utilities.h"
#include "tests/game/actors/player_level.h"

namespace {

using AIState = AI_Brain::AIState;

// An arena whose middle lies ten units along z from the player, with a safe point four units above
// it. A test calls add before hurt or comesTo, since both work on the lord and health fields that
// add fills in.
class TheLordOfDoors : public PlayerLevel {
protected:
    TheLordOfDoors() {
        middle.setPosition(player->object().position() + Vec3(0, 0, 10));
        above.setPosition(middle.position() + axis::up * 4.0f);
        // Waits of hundreds of steps let his attacks land on the player. Tests that measure damage
        // switch this off for just that stretch.
        player->SetGodMode(true);
    }
    /// With all that a level gives him.
    LodBoss& add(int fightPhase) {
        // The arguments that follow are references into the scene, which is why he is spawned
        // first and given his floor, safe point and lists afterwards, before the test takes its
        // first step.
        Ref<SceneObject> made = spawn(templates::find("bosses/lord_of_doors"), middle.position());
        lord = made->get<LodBoss>();
        lord->fightPhase = fightPhase;
        lord->floorRoot = &middle;
        lord->safeTransform = &above;
        lord->floatingSafePoint = true;
        // Everything comes in a pair, eight units to either side of the middle: a place for a door
        // at z 4, a spawn for a bull at z 20 and a node at z -3. Measured from the player, who is
        // ten units back, those are 14, 30 and 7.
        for (const float side : {-8.0f, 8.0f}) {
            place(lord->shooterDoorPositions, {side, 0, 4});
            place(lord->bullKnockerSpawns, {side, 0, 20});
            SceneObject& node = createObject("Node");
            node.setPosition(middle.position() + Vec3(side, 0, -3));
            node.add<GameNode>();
            const auto door = spawn(templates::find("bosses/shooter_door"), middle.position());
            // Turning such a door on is what makes it open, so both stay off until the fight calls
            // for them.
            door->setOn(false);
            lord->shooterDoors.push_back(door->get<ShooterDoor>());
        }
        health = made->get<DamageableLordOfDoors>();
        return *lord;
    }
    // Takes an offset from the middle of the arena, not a world position, and appends in call
    // order. Paths built with it are therefore followed in the order of the calls.
    void place(std::vector<Ref<SceneObject>>& list, Vec3 fromMiddle) {
        SceneObject& one = createObject("Place");
        one.setPosition(middle.position() + fromMiddle);
        list.push_back(&one);
    }
    // Clears his invulnerability first, so that two blows within the same step both count. Poise
    // and force are zero to leave health as the one thing that changes.
    void hurt(float damage) const {
        health->SetInvul(0);
        const Vec3 here = lord->object().position();
        health->ReceiveDamage({.damage = damage, .poise = 0, .from = here, .force = 0});
    }
    // Checks before it steps, so it succeeds at once if he is already in the state. Calls in a row
    // prove an order, not that the states are neighbours: others may pass in between. A state that
    // begins and ends within one step goes unseen.
    bool comesTo(AIState state, int steps = 600) {
        for (int i = 0; i < steps && lord->state != state; ++i) world.steps(1);
        return lord->state == state;
    }

    // These initialisers run before the constructor's body, which already moves both objects.
    SceneObject& middle = createObject("Middle");
    SceneObject& above = createObject("Above");
    Ref<LodBoss> lord;
    Ref<DamageableLordOfDoors> health;
};

}  // namespace

TEST_F(TheLordOfDoors, NeverFallsBelowHisFloorAndEndsHisPhaseOnce) {
    add(5);
    health->lowHpThreshold = 20;
    world.steps(2);
    // Leaves him exactly 20: with 100 health this deals 80. The phase must end below the
    // threshold, not on it.
    hurt(health->GetCurrentHealth() - 20);
    EXPECT_FALSE(health->didLoadNextPhase) << "exactly at the floor";
    // Would leave 19, so this blow both ends the phase and is held at 20.
    hurt(1);
    EXPECT_TRUE(health->didLoadNextPhase);
    EXPECT_EQ(health->GetCurrentHealth(), 20);
    // A far heavier blow after the phase has ended must neither kill him nor turn him off.
    hurt(1000);
    EXPECT_TRUE(health->IsAlive());
    world.steps(2);
    EXPECT_TRUE(lord->object().isOn());
}

TEST_F(TheLordOfDoors, LeapsThriceThenCallsBullsAndComesDownOnThePlayer) {
    add(0);
    // Preparation and leap are awaited in turn, so one long leap can't be counted three times.
    for (int leap = 0; leap < 3; ++leap) {
        SCOPED_TRACE(leap);
        ASSERT_TRUE(comesTo(AIState::PrepJump));
        ASSERT_TRUE(comesTo(AIState::Jump));
    }
    for (const AIState expected :
         {AIState::TeleportOut, AIState::TeleportIn, AIState::TeleportEnd, AIState::SpawnMinion,
          AIState::MegaDash, AIState::MegaDashAtPlayer, AIState::Idle})
        ASSERT_TRUE(comesTo(expected)) << int(expected);
    // Height is left out here and checked on its own, so a failure tells whether he missed the
    // player or never reached the floor.
    EXPECT_LT(length(flat(lord->object().position() - player->object().position())), 2);
    EXPECT_NEAR(lord->object().position().y, middle.position().y, 0.1);
    // He has vanished and reappeared on the way, and must have his full size again afterwards.
    EXPECT_EQ(lord->object().localScale(), Vec3(1));
}

TEST_F(TheLordOfDoors, SnapsTheWayOnOpenAndLeavesWhenHeIsHurt) {
    LodBoss& boss = add(1);
    const Ref<SceneObject> door = spawn(templates::find("bosses/travel_door"), middle.position());
    auto* inner = door->getInChildren<ShortcutDoor>();
    // The list takes the shortcut door inside the spawned object, while the dropper that is
    // checked later sits on the outer object.
    boss.doorList = {inner};
    const Ref<SceneObject> form = spawn(templates::find("bosses/lord_spaghetti"), Vec3(0));
    // A short flight from the safe point down to the middle, enough to show that the form takes
    // over from him.
    form->get<LodSpaghetti>()->pointList = {&above, &middle};
    boss.lodSpaghetti = form;
    auto& picture = world.make<PostprocessingControl>("Picture").object();
    // Kept by reference so that the effect can be looked at after he himself has been turned off.
    const auto& fringes = picture.add<ChromaticAberration>();
    world.steps(2);
    // The threshold is tried from both sides. With 100 health this leaves 75, which must not end
    // the phase; the single point that follows leaves 74, which must.
    hurt(health->maxHealth * 0.25f);
    EXPECT_FALSE(comesTo(AIState::DecideAttack, 30)) << "three quarters are enough for him";
    hurt(1);
    ASSERT_TRUE(comesTo(AIState::DecideAttack, 1200));
    // Once he is leaving, a request for an attack is turned down, so nothing can pull him out of
    // the snap.
    EXPECT_FALSE(boss.SetState(AIState::Jump));
    world.steps(150);
    EXPECT_TRUE(inner->IsOpen());
    EXPECT_TRUE(door->get<LodDoorDropper>()->didDrop);
    EXPECT_EQ(inner->object().localPosition(), Vec3(0)) << "it has come to rest";
    EXPECT_TRUE(form->isOn());
    // The pulse is written to the skinned mesh alone. The trail belongs to the same form, so a
    // write to each renderer found there would fail the next check.
    EXPECT_GT(form->getInChildren<SkinnedMeshRenderer>()->properties.number("_PulseRadius"), 0);
    EXPECT_EQ(form->getInChildren<TrailRenderer>()->properties.number("_PulseRadius"), 0)
        << "a trail has no cracks";
    EXPECT_FALSE(boss.object().isOn());
    EXPECT_FALSE(fringes.inUse) << "his snap ends with him";
}

TEST_F(TheLordOfDoors, SnapsHisFingersToTheEndThoughHeHasJustLanded) {
    add(1);
    world.steps(2);
    ASSERT_EQ(lord->state, AIState::Idle);
    // Takes him to seven tenths, below the three quarters at which he leaves.
    hurt(health->maxHealth * 0.3f);
    // A landing trigger that is still pending could draw the animator away from the snap. He has
    // to reach Teleport all the same.
    lord->object().getInChildren<Animator>()->setTrigger("teleport_land");
    const Ref<SceneObject> jar = spawn(templates::find("bosses/witch_jar"), above.position());
    ASSERT_TRUE(comesTo(AIState::DecideAttack, 1));
    EXPECT_TRUE(comesTo(AIState::Teleport));
    // The reference turns false once its object is destroyed, so this asks whether the jar is
    // gone, not merely off.
    EXPECT_FALSE(jar) << "who has won would die of it";
}

TEST_F(TheLordOfDoors, FliesAsFastAtEachFrameRateAndThenOpensTheWayOn) {
    std::vector<Ref<SceneObject>> path;
    for (const float x : {0.0f, 20.0f, 40.0f}) place(path, {x, 5, 0});
    // Flies one fresh form along the shared path and returns the seconds it took, counted as
    // frames divided by rate. The path has to be filled before the first call.
    const auto flight = [&](float rate) {
        const Ref<SceneObject> form = spawn(templates::find("bosses/lord_spaghetti"), Vec3(0));
        form->get<LodSpaghetti>()->pointList = path;
        SceneObject& wayOn = createObject("WayOn");
        wayOn.setOn(false);
        // The activator gets its target as it is added, before the form is turned on.
        form->add<ObjectActivator>([&](ObjectActivator& made) { made.objects = {&wayOn}; });
        form->setOn(true);
        int frames = 0;
        // The flight ends when the form turns itself off. The limit of 4000 frames keeps a form
        // that never arrives from looping forever, and the check after the loop then fails.
        for (; frames < 4000 && form->isOn(); ++frames) {
            // Asked before each frame, so the way on may not open at any moment of the flight,
            // only with its end.
            EXPECT_FALSE(wayOn.isOn());
            world.frames(1, 1 / rate);
        }
        EXPECT_TRUE(wayOn.isOn()) << rate;
        return float(frames) / rate;
    };
    // The tolerance is in seconds: 0.2 is four frames at a rate of 20 and about 29 at 144. A speed
    // counted per frame would make the two differ about sevenfold.
    EXPECT_NEAR(flight(20), flight(144), 0.2);
}

TEST_F(TheLordOfDoors, FightsWithHisFistsToTheEndWhichHisKeyRemembers) {
    LodBoss& boss = add(5);
    boss.object().add<BaseKey>([](BaseKey& key) { key.uniqueId = "c_loddead"; });
    // Links his death back to the boss script, which the Dead state and the unlocked key at the
    // end are there to show.
    health->bossScript = &boss;
    player->SetGodMode(false);
    const int before = player->GetHealth();
    ASSERT_TRUE(comesTo(AIState::Melee));
    world.steps(200);
    EXPECT_LT(player->GetHealth(), before);
    player->SetGodMode(true);
    ASSERT_TRUE(comesTo(AIState::TeleportOut));
    // Brings him down to two fifths of his maximum whatever he has left: with 100 of 100 it deals
    // 60. That is below half but still above the level for missiles.
    hurt(health->GetCurrentHealth() - health->maxHealth * 0.4f);
    ASSERT_TRUE(comesTo(AIState::MegaSlam, 2000)) << "the great clap, once he is at half";
    ASSERT_TRUE(comesTo(AIState::Melee, 2000));
    // The same sum again, now down to a fifth.
    hurt(health->GetCurrentHealth() - health->maxHealth * 0.2f);
    ASSERT_TRUE(comesTo(AIState::Scream, 2000)) << "missiles, once he is nearly beaten";
    // Still locked just before the last blow, so it must be his death that unlocks the key and no
    // earlier phase.
    EXPECT_FALSE(GameSave::currentSave->IsKeyUnlocked("c_loddead"));
    hurt(1000);
    EXPECT_EQ(boss.state, AIState::Dead);
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("c_loddead"));
}

TEST_F(TheLordOfDoors, TakesTheBullsThatStillWaitWithHim) {
    LodBoss& boss = add(5);
    health->bossScript = &boss;
    ASSERT_TRUE(comesTo(AIState::SpawnMinion, 3000));
    // The state begins before the bulls exist, so they get up to 200 further steps to appear.
    for (int i = 0; i < 200 && world.all<Bullknocker>().empty(); ++i) world.steps(1);
    ASSERT_FALSE(world.all<Bullknocker>().empty());
    hurt(1000);
    // One step is allowed for the bulls to go after his death.
    world.steps(1);
    EXPECT_TRUE(world.all<Bullknocker>().empty());
}

TEST_F(TheLordOfDoors, HisDoorsFireNoMoreMissilesOnceHeIsBeaten) {
    LodBoss& boss = add(5);
    health->bossScript = &boss;
    const auto door = spawn(templates::find("bosses/missile_door"), above.position());
    // Off like his other doors, so the missiles that follow come from his own use of it.
    door->setOn(false);
    boss.missileDoors.push_back(door->get<ShooterDoor>());
    world.steps(5);
    // Down to a fifth of his health, where he calls for missiles.
    hurt(health->GetCurrentHealth() - health->maxHealth * 0.2f);
    for (int i = 0; i < 2000 && world.all<HurlPot>().empty(); ++i) world.steps(1);
    ASSERT_FALSE(world.all<HurlPot>().empty());
    hurt(1000);
    // Looks after each single step. Missiles already in flight must be gone by the first, and a
    // door that was about to fire may not add one later.
    for (int i = 0; i < 100; ++i) {
        world.steps(1);
        ASSERT_TRUE(world.all<HurlPot>().empty()) << i;
    }
    EXPECT_FALSE(door->isOn()) << "it has shut";
}

TEST_F(TheLordOfDoors, HuntsThePlayerAlongThePathAndNeverGoesBack) {
    AI_Brain::Pause();  // he may appear while the player still arrives
    LodBoss& boss = add(0);
    std::vector<Ref<SceneObject>> path;
    for (const float x : {0.0f, 40.0f, 80.0f}) place(path, {x, 5, 0});
    // He starts on the first point of the path. The brains stay paused until the points, the drop
    // point and the chase itself are all set.
    boss.object().setPosition(path[0]->position());
    auto& chase = *boss.object().get<LodChase>();
    chase.pathPoints = path;
    chase.endDropPoint = &middle;
    chase.setEnabled(true);
    world.steps(2);
    AI_Brain::Resume();
    // Distance along the path from the middle, the same measure in which the points and the
    // player's places are given.
    const auto x = [&] { return boss.object().position().x - middle.position().x; };
    const auto goTo = [&](float where) {
        player->SetPosition(middle.position() + Vec3(where, 0, 0));
        world.steps(200);
    };
    goTo(30);
    // With the player at 30 he may be anywhere from 12 to 28, so he follows without having caught
    // up.
    EXPECT_NEAR(x(), 20, 8);
    const float farthest = x();
    goTo(5);
    EXPECT_GT(x(), farthest - 8) << "he keeps to the farthest point";
    // Gives him a room of his own. The player then goes far ahead to 75, and he must stay near
    // where he was.
    boss.SetRoom(&createObject("Corridor").add<GameRoom>());
    goTo(75);
    EXPECT_LT(x(), farthest + 8) << "the player is in another room";
    EXPECT_FALSE(boss.isEnabled());
    const Vec3 here = boss.object().position();
    // Well over his health, yet it must take nothing while the chase runs and his fight script is
    // disabled.
    health->ReceiveDamage({.damage = 1000, .from = here, .type = Damageable::DamageType::Arrow});
    EXPECT_EQ(health->GetCurrentHealth(), health->startHp) << "the fight is yet to come";

    // Moves the chase on by hand, since he no longer advances while the player is in another room.
    // After it he drops to the height of the middle and the fight script is enabled.
    chase.NextNode();
    chase.NextNode();
    world.steps(150);
    EXPECT_TRUE(chase.finishedChase);
    EXPECT_TRUE(boss.isEnabled());
    EXPECT_NEAR(boss.object().position().y, middle.position().y, 0.5);
}

TEST_F(TheLordOfDoors, GivesHisRoomItsOwnLightBack) {
    SceneObject& door = createObject("Door");
    door.add<MeshRenderer>();
    auto& light = door.add<LodFightRoomControl>();
    light.keyholeMesh = door.get<MeshRenderer>();
    world.steps(1);
    const Colour ofHisRoom{0.3f, 0.2f, 0.5f};
    // Set after the light has started, so the colour to give back has to be read when the room
    // darkens, not at the start.
    surroundings().ambient = ofHisRoom;  // the player comes in later
    light.Darken();
    // The second call finds the room already black. If it stored the colour again, Reset would
    // bring back black.
    light.Darken();
    EXPECT_EQ(surroundings().ambient, light.blackColor);
    light.Reset();
    EXPECT_EQ(surroundings().ambient, ofHisRoom);
}

TEST_F(TheLordOfDoors, HasASphereThatHurtsOnceAsItBursts) {
    // Put one unit above the player's position so that he is within its reach when it bursts.
    const Ref<SceneObject> made =
        spawn(templates::find("bosses/lord_sphere"), player->object().position() + Vec3(0, 1, 0));
    MegaSphere& sphere = *made->get<MegaSphere>();
    const Colour ambience = surroundings().ambient;
    player->SetGodMode(false);
    const int before = player->GetHealth();
    sphere.Begin();
    world.steps(100);
    EXPECT_EQ(player->GetHealth(), before) << "it only charges";
    EXPECT_NE(surroundings().ambient, ambience);
    // From here exactly one health may go, though the player stays in place for all 200 steps. The
    // sphere must then be off and the ambient light as it was.
    sphere.Trigger();
    world.steps(200);
    EXPECT_EQ(player->GetHealth(), before - 1);
    EXPECT_FALSE(made->isOn());
    EXPECT_EQ(surroundings().ambient, ambience);
}

TEST_F(TheLordOfDoors, ComesBackAsAGhostOnceHisKeyIsUnlockedAndOnlyOnce) {
    BaseKey& key = world.make<BaseKey>("Key", [](BaseKey& k) { k.uniqueId = "hod_lod_ghost"; });
    // The key is handed over before the first frame, and two frames then let the ghost decide
    // whether to stay.
    const auto makeGhost = [&] {
        const Ref<SceneObject> ghost = spawn(templates::find("bosses/lord_ghost"), Vec3(0));
        ghost->get<LodGhost>()->spawnKey = &key;
        world.frames(2);
        return ghost;
    };
    const auto canBeSpokenTo = [](const Ref<SceneObject>& ghost) {
        return ghost->get<LodGhost>()->triggerBox->isOnInScene();
    };
    const Ref<SceneObject> ghost = makeGhost();
    world.frames(100);
    EXPECT_FALSE(canBeSpokenTo(ghost));
    key.Unlock();
    // Turned off and on so that it looks at the key anew; unlocking happened after its first look.
    ghost->setOn(false);
    ghost->setOn(true);
    world.frames(100);
    EXPECT_TRUE(canBeSpokenTo(ghost));
    // A second ghost with the same unlocked key turns itself off, because the first has already
    // appeared.
    EXPECT_FALSE(makeGhost()->isOn()) << "he has been met";
}

// --- His doors

namespace {

// Places are given from the player, who has no god mode here, so a hit shows in his health.
class ADoorOfTheLord : public PlayerLevel {
protected:
    SceneObject& make(const char* name, Vec3 fromPlayer) {
        return *spawn(templates::find(name), player->object().position() + fromPlayer);
    }
};

}  // namespace

TEST_F(ADoorOfTheLord, LetsABullOutOnceItHasLanded) {
    const Ref<SceneObject> door = &make("bosses/bullknocker", {0, 0, -8});
    auto* bull = door->get<Bullknocker>();
    // Without a delay it charges as soon as it is out, which keeps the step counts below short.
    bull->runDelay = 0;
    auto& group = world.make<BullknockerSpawn>("Group");
    // The empty second place has to be tolerated by each call on the group.
    group.bull = {bull, nullptr};
    const int before = player->GetHealth();
    // Before the bull has been let out this must leave it alone. The same call near the end, after
    // it has run, removes it.
    group.DeathPlaneTriggered();
    group.doUnlock();
    world.steps(10);
    EXPECT_FALSE(bull->dmgBox->isEnabled()) << "it is in the air yet";
    world.steps(45);
    EXPECT_TRUE(bull->dmgBox->isEnabled());
    world.steps(60);
    // Exactly one health, so touching the bull for several steps counts once.
    EXPECT_EQ(player->GetHealth(), before - 1);
    group.DeathPlaneTriggered();
    world.steps(2);
    EXPECT_FALSE(door);
}

TEST_F(ADoorOfTheLord, OpensHurlsAndIsOffUntilItIsNeededAgain) {
    const Ref<SceneObject> made = &make("bosses/shooter_door", {0, 0, 12});
    auto* door = made->get<ShooterDoor>();
    const auto flying = [&] { return world.find("Jar") != nullptr; };
    // The second round shows that the door comes back to its starting state. The first jar must
    // also be gone by then, or the check before the shot would find it.
    for (int time = 0; time < 2; ++time) {
        SCOPED_TRACE(time);
        made->setOn(true);
        world.steps(30);
        EXPECT_TRUE(made->get<ShortcutDoor>()->IsOpen());
        EXPECT_FALSE(flying());
        door->Shoot();
        world.steps(5);
        EXPECT_TRUE(flying());
        world.steps(90);
        EXPECT_FALSE(made->isOn());
    }
}

TEST_F(ADoorOfTheLord, OpensAfterTheOneBeforeUpToTheLast) {
    auto& row = world.make<LodShooterDoorUpdater>("Row");
    for (int i = 0; i < 3; ++i) {
        SceneObject& door = make("bosses/shooter_door", {float(i) * 4, 0, 12});
        door.setOn(false);
        row.shooterDoors.push_back(door.get<ShooterDoor>());
    }
    // Starts at the second of three doors. The row then runs to the third and ends without
    // wrapping round to the first.
    row.shooterDoorIndex = 1;
    row.Anim_SpawnShooterDoor();
    const auto isOn = [&](std::size_t i) { return row.shooterDoors[i]->object().isOn(); };
    world.steps(20);
    EXPECT_TRUE(isOn(1) && !isOn(2));
    world.steps(100);
    EXPECT_TRUE(isOn(2));
    world.steps(300);
    EXPECT_FALSE(isOn(0)) << "the row has ended";
    EXPECT_FALSE(row.shooterDoorsPhase);
}

TEST_F(ADoorOfTheLord, IsMendedInASaveThatHasSeenHimFreed) {
    // The middle case is the one that is mended: the scene was watched but the door is still shut.
    // The first must stay shut, and the last must stay open.
    const struct {
        bool seen, open, shouldBeOpen;
    } cases[] = {{false, false, false}, {true, false, true}, {true, true, true}};
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        // A new save for each case, so no key carries over from the one before.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        GameSave::currentSave->SetKeyState("deathfreed_cutscene_watched", one.seen);
        GameSave::currentSave->SetKeyState("sdoor_LoDfinal", one.open);
        // The mending is done as the object is made; no step is taken before the key is read.
        world.make<HodLodDoorBackup>("Backup");
        EXPECT_EQ(GameSave::currentSave->IsKeyUnlocked("sdoor_LoDfinal"), one.shouldBeOpen);
    }
}
