/*
 * The stages of one boss are tested one by one: his moves in each arena, his doors, guests and
 * bulls, his roll, his leaps and how he ends. Flags on the boss choose the stage, and the fixture
 * sets them right after the spawn and before the first step. Tests then step the world and record
 * the states he enters, or call his moves directly where the timing of a clip would blur the
 * result. Moving on to the next phase is the common way to end a stage, and several tests check
 * what must vanish with it. The last test is about the camera alone.
 */
#include "engine/render/mesh_renderer.h"
#include "game/actors/bullet.h"
#include "game/bosses/lord_of_doors/bullknocker.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "game/bosses/lord_of_doors/lord_boss2.h"
#include "game/bosses/lord_of_doors/lord_camera.h"
#include "game/bosses/lord_of_doors/lord_roller.h"
#include "game/bosses/lord_of_doors/shooter_door.h"
#include "game/bosses/silent_servant/silence_effect.h"
#include "game/core/globals.h"
#include "game/enemies/fighters/ai_grunt.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/places/game_scene_manager.h"
#include "game/places/shortcut_door.h"
#include "game/platform/achievement_control.h"
#include "game/story/cutscenes/cutscene.h"
#include "game/world/objects/pots/hurl_pot.h"
#include "tests/game/actors/player_level.h"

namespace {

using AIState = AI_Brain::AIState;
using States = std::vector<AIState>;

class TheLordsGauntlet : public PlayerLevel {
protected:
    // The room's centre lies eight units before the player. The place for the laser is four units
    // above it and six further on, turned about to face him. The player can't be hurt unless a
    // test takes that back.
    TheLordsGauntlet() {
        middle.setPosition(player->object().position() + Vec3(0, 0, 8));
        above.setPosition(middle.position() + Vec3(0, 4, 6));
        above.setRotation(fromEuler({0, 180, 0}));
        player->SetGodMode(true);
    }
    // Spawns the arena and runs setUp before the world takes a step, so the boss starts with his
    // flags already set. Lord and health point to the newest arena afterwards, so a test that
    // loops destroys the old one first.
    template <class SetUp>
    LodBoss2& add(SetUp setUp) {
        arena = spawn(templates::find("bosses/lord_gauntlet"), middle.position());
        lord = arena->getInChildren<LodBoss2>();
        lord->roomCentre = &middle;
        lord->laserShootPos = &above;
        setUp(*lord);
        health = lord->object().get<DamageableLordOfDoors>();
        return *lord;
    }
    /// The states that he enters, but for the waits between them.
    States enters(std::size_t count) {
        States seen;
        // He starts in Idle, so that isn't counted as entered.
        AIState last = AIState::Idle;
        for (int i = 0; i < 6000 && seen.size() < count; ++i) {
            world.steps(1);
            if (lord->state == last) continue;
            // Waits are remembered though they aren't recorded. So Melee, DecideAttack, Melee
            // gives two entries, while a state entered again straight from itself would give one.
            last = lord->state;
            if (last != AIState::DecideAttack && last != AIState::Defend) seen.push_back(last);
        }
        // Can be shorter than count if the 6000 steps run out, so callers compare the whole list
        // or check its size.
        return seen;
    }
    bool comesTo(AIState state, int steps = 1200) {
        for (int i = 0; i < steps && lord->state != state; ++i) world.steps(1);
        return lord->state == state;
    }

    SceneObject& middle = createObject("Middle");
    SceneObject& above = createObject("Above");
    Ref<SceneObject> arena;
    Ref<LodBoss2> lord;
    Ref<DamageableLordOfDoors> health;
};

}  // namespace

TEST_F(TheLordsGauntlet, HasMovesOfItsOwnInEachArena) {
    // The flag is held as a pointer to a member, so that one loop can set a different one for each
    // arena.
    const struct {
        const char* arena;
        bool LodBoss2::*phase;
        States moves;
    } cases[] = {
        {"pot", &LodBoss2::potPhase, {AIState::Melee, AIState::Shoot, AIState::Melee}},
        {"forest", &LodBoss2::forestPhase, {AIState::Melee, AIState::JumpSlam, AIState::Melee}},
        {"yeti", &LodBoss2::yetiPhase, {AIState::Melee, AIState::PrepDash, AIState::Dash}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.arena);
        add([&](LodBoss2& boss) { boss.*one.phase = true; });
        EXPECT_EQ(enters(one.moves.size()), one.moves);
        // The frame after it lets the old arena go before the next one is spawned.
        arena->destroy();
        world.frames(1);
    }
}

TEST_F(TheLordsGauntlet, HasAllMovesInTheLastArenaAndSkipsEachSecondLaser) {
    add([](LodBoss2& boss) { boss.meleeCounter = 0; });
    world.steps(1);
    lord->aoeChance = -1;  // no great clap
    States special;
    // Melee and the other states are dropped, so two neighbours in the result may have had blows
    // between them.
    for (const AIState state : enters(20))
        if (state == AIState::Shoot || state == AIState::Slam || state == AIState::SpawnMinion)
            special.push_back(state);
    // Twenty states can hold more than seven of these. The first seven are compared, and fewer
    // would make the resize below add empty ones.
    ASSERT_GE(special.size(), 7);
    special.resize(7);
    EXPECT_EQ(special, (States{AIState::Shoot, AIState::Slam, AIState::SpawnMinion, AIState::Shoot,
                               AIState::Slam, AIState::Shoot, AIState::Shoot}));
}

TEST_F(TheLordsGauntlet, WaitsOnHisThroneAndLeavesAfterOneLaser) {
    const Ref<SceneObject> form = spawn(templates::find("bosses/lord_spaghetti"), Vec3(0));
    // The form is spawned before him, since setUp hands it over.
    add([&](LodBoss2& boss) {
        boss.thronePhase = true;
        boss.lodSpaghetti = form;
    });
    world.steps(150);
    // Nobody has come near or struck him, so 150 steps leave him as he was.
    EXPECT_EQ(lord->state, AIState::Idle);
    const Vec3 here = lord->object().position();
    health->ReceiveDamage({.poise = 0, .from = here, .force = 0});
    EXPECT_EQ(enters(1), States{AIState::Melee}) << "a blow wakes him, too";
    world.steps(400);
    // On the throne he has nothing but his melee and the waits, even after 400 more steps.
    EXPECT_TRUE(lord->state == AIState::Melee || lord->state == AIState::DecideAttack);

    health->SetInvul(0);
    // Stronger than his health, but it starts his departure instead of killing him on the spot.
    // The states below have to follow in this order.
    health->ReceiveDamage({.damage = 1000, .poise = 0, .from = here, .force = 0});
    for (const AIState expected : {AIState::SpawnMinion, AIState::Laser, AIState::Jump,
                                   AIState::Transform, AIState::TeleportOut}) {
        ASSERT_TRUE(comesTo(expected)) << int(expected);
        // Called in each state of the departure, to show that it neither skips one nor starts the
        // row again.
        lord->NextPhase();  // changes nothing any more
    }
    // Once he is leaving, no other state is let in.
    EXPECT_FALSE(lord->SetState(AIState::Melee));
    world.steps(120);
    EXPECT_TRUE(form->isOn());
    EXPECT_FALSE(lord->object().isOn());
}

TEST_F(TheLordsGauntlet, TakesTheBullsThatStillWaitWithHim) {
    add([&](LodBoss2& boss) { boss.bullKnockerSpawns = {&above}; });
    world.steps(1);
    lord->SetState(AIState::SpawnMinion);
    // The bulls don't come at once with the state, so the wait goes on until the first is there,
    // for a thousand steps at most.
    for (int i = 0; i < 1000 && world.all<Bullknocker>().empty(); ++i) world.steps(1);
    ASSERT_FALSE(world.all<Bullknocker>().empty());
    health->SetInvul(0);
    health->ReceiveDamage({.damage = 1000, .poise = 0, .from = middle.position(), .force = 0});
    world.steps(1);
    EXPECT_TRUE(world.all<Bullknocker>().empty());
}

TEST_F(TheLordsGauntlet, NoDoorOpensOrHurlsAnythingOnceHeLeaves) {
    auto& row = createObject("Doors").add<LodShooterDoorUpdater>();
    for (const float side : {-8.0f, 8.0f}) {
        const auto door =
            spawn(templates::find("bosses/shooter_door"), middle.position() + axis::right * side);
        // Both doors are off at the start. That they are on later shows that he has opened them.
        door->setOn(false);
        row.shooterDoors.push_back(door->get<ShooterDoor>());
    }
    add([&](LodBoss2& boss) {
        boss.potPhase = true;
        boss.shooterDoorControl = &row;
    });
    for (int i = 0; i < 3000 && !row.shooterDoorsPhase; ++i) world.steps(1);
    ASSERT_TRUE(row.shooterDoors[0]->object().isOn());
    lord->NextPhase();
    // Looks after each step, because a pot thrown late could be gone again by the end.
    for (int i = 0; i < 200; ++i) {
        world.steps(1);
        ASSERT_TRUE(world.all<HurlPot>().empty()) << i;
    }
    for (const auto& door : row.shooterDoors) EXPECT_FALSE(door->object().isOn());
}

TEST_F(TheLordsGauntlet, HisGuestsFallWithHim) {
    const Ref<SceneObject> door = spawn(templates::find("bosses/guest_door"), middle.position());
    // The grunt is spawned as a child of the door, and he knows the door through his list.
    spawn(templates::find("enemies/grunt"), door.get());
    add([&](LodBoss2& boss) {
        boss.potPhase = true;
        boss.doorList = {door->get<ShortcutDoor>()};
    });
    world.steps(2);
    ASSERT_FALSE(world.all<AI_Grunt>().empty());
    lord->NextPhase();
    world.steps(2);
    EXPECT_TRUE(world.all<AI_Grunt>().empty());
}

TEST_F(TheLordsGauntlet, RollsAtWhoIsFarAwayHurtsHimOnceAndComesBackFromTheWall) {
    world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
    add([](LodBoss2& boss) { boss.yetiPhase = true; });
    lord->object().setPosition(player->object().position() + Vec3(0, 0, 18));
    // Eight units behind the player, who is eighteen from the boss. The roll passes the player
    // first and then meets the wall, which reaches from the ground to a height of six.
    block("Wall", player->object().position() + Vec3(0, 3, -8), {40, 6, 1});
    // The fixture has made the player unhurtable, and here his loss is counted.
    player->SetGodMode(false);
    const int before = player->GetHealth();
    ASSERT_TRUE(comesTo(AIState::Dash));
    auto* roller = arena->getInChildren<LodRoller>(true);
    EXPECT_TRUE(roller->object().isOn());
    // While he rolls, the roller takes his place and he is switched off. That he is on again tells
    // the loop below that the roll is over.
    EXPECT_FALSE(lord->object().isOn());
    for (int i = 0; i < 600 && !lord->object().isOn(); ++i) {
        // Takes away the respite after a hit in each step. So the single point lost is due to the
        // roller, which hits once, and not to the player's own protection.
        player->SetInvul(0);
        world.steps(1);
    }
    EXPECT_EQ(player->GetHealth(), before - 1);
    EXPECT_FALSE(roller->object().isOn());
    ASSERT_TRUE(comesTo(AIState::DecideAttack, 10));
    EXPECT_NEAR(lord->object().position().y, 0, 0.1);
}

TEST_F(TheLordsGauntlet, RollsAgainstALowWallOnlyOnce) {
    world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
    add([](LodBoss2& boss) { boss.yetiPhase = true; });
    lord->object().setPosition(player->object().position() + Vec3(0, 0, 18));
    // Its top is at 0.8, low enough to look over. The roll still has to end there within 600
    // steps.
    block("Kerb", player->object().position() + Vec3(0, 0.4f, -8), {40, 0.8f, 1});
    ASSERT_TRUE(comesTo(AIState::Dash));
    for (int i = 0; i < 600 && !lord->object().isOn(); ++i) world.steps(1);
    EXPECT_TRUE(lord->object().isOn()) << "he sees over it";
}

TEST_F(TheLordsGauntlet, SlowsThePlayerForAWhileOrUntilHeBreaksFree) {
    for (const bool breaksFree : {false, true}) {
        SCOPED_TRACE(breaksFree);
        add([](LodBoss2& boss) { boss.forestPhase = true; });
        world.steps(1);
        // Called directly, so the steps count from the clap and not from his choice of it.
        lord->Anim_Silent_Clap();
        world.steps(50);
        EXPECT_EQ(player->speedMultiplier, 0.25f);
        if (breaksFree)
            for (SilenceEffect* one : world.all<SilenceEffect>()) one->Unlock();
        // Two steps are enough for the freed player to have his full speed back, while the other
        // is still at a quarter.
        world.steps(2);
        EXPECT_EQ(player->speedMultiplier, breaksFree ? 1 : 0.25f);
        // 222 steps after the clap the effect is over by itself. The freed player must be at 1 as
        // well, neither slowed again nor made faster.
        world.steps(170);
        EXPECT_EQ(player->speedMultiplier, 1);
        arena->destroy();
        world.frames(1);
    }
}

TEST_F(TheLordsGauntlet, ClapsMoreOftenOnceHeIsHalfBeaten) {
    // One share on each side of the half.
    for (const float share : {0.55f, 0.45f}) {
        SCOPED_TRACE(share);
        add([](LodBoss2&) {});
        world.steps(1);
        health->SetHealth(health->maxHealth * share);
        // The chance is set as he goes on fighting, so it is read after his next move has begun.
        enters(1);
        EXPECT_EQ(lord->aoeChance, share < 0.5f ? 50 : 0);
        arena->destroy();
        world.frames(1);
    }
}

TEST_F(TheLordsGauntlet, LeapsNeitherIntoAGapNorOutOfHisRoom) {
    world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
    add([](LodBoss2& boss) { boss.thronePhase = true; });
    // Starts the leap as the clip would do it, from a given place, and returns where he is after a
    // hundred steps.
    const auto leapsTo = [&](Vec3 from) {
        lord->object().setPosition(from);
        lord->SetState(AIState::Melee);
        lord->Anim_Jump(1);
        world.steps(100);
        return lord->object().position();
    };
    // From ten units the leap covers 0.8 * 10 - 1 = 7, which leaves the 3 expected below.
    const Vec3 there = player->object().position();
    // Four fifths of the way, and a unit less.
    EXPECT_NEAR(distance(leapsTo(there + Vec3(0, 0, 10)), there), 3, 0.3);
    // Back to Idle, so that leapsTo enters Melee afresh.
    lord->SetState(AIState::Idle);
    const Vec3 island = there + Vec3(0, 40, 10);
    // The block is one unit high and its centre half a unit lower, so its top is just where he
    // stands. It is three units wide, and a landing within 1.1 of the start is still on it.
    block("Island", island - axis::up * 0.5f, {3, 1, 3});
    EXPECT_NEAR(distance(leapsTo(island), island), 0, 1.1) << "there is only air below the way";
    lord->SetState(AIState::Idle);
    // From the centre the player is eight units away, so the leap would cover 0.8 * 8 - 1 = 5.4.
    // The limit has to hold him within two.
    lord->roomCentreJumpLimiter = 2;
    EXPECT_LT(distance(leapsTo(middle.position()), middle.position()), 2);
}

TEST_F(TheLordsGauntlet, SendsAFanOfShotsFromEachLanding) {
    add([](LodBoss2& boss) {
        boss.forestPhase = true;
        boss.spreadMaxBullets = 2;
        boss.spreadAngle = 40;
    });
    ASSERT_TRUE(comesTo(AIState::JumpSlam));
    // Moved twelve units off once the leap has begun.
    player->SetPosition(player->object().position() + Vec3(0, 0, -12));
    const auto shots = [&] {
        std::vector<Vec3> ways;
        // Bullets that are spent but not yet removed don't count.
        for (Bullet* one : world.all<Bullet>())
            if (one->IsAlive()) ways.push_back(one->shootVector);
        return ways;
    };
    for (int i = 0; i < 200 && shots().empty(); ++i) world.steps(1);
    // Read in the same step in which the first shot is seen, so both have to start together.
    const auto ways = shots();
    ASSERT_EQ(ways.size(), 2);
    // The angle is shared out by the number of shots, 40 / 2 = 20, and measured on the flat, so
    // their slope doesn't matter.
    EXPECT_NEAR(angleBetween(flat(ways[0]), flat(ways[1])), 20, 0.5);
}

TEST_F(TheLordsGauntlet, EndsWithHisDeathAndAnUmbrellaIsEnoughForThat) {
    for (const int otherBlows : {1, 0}) {
        SCOPED_TRACE(otherBlows);
        // A fresh save and an empty list in each round, so that nothing is carried over from the
        // round before.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        GameSave::currentSave->SetCountKey("slash_counter_non_umb", otherBlows);
        AchievementControl::unlockedAchievements.clear();
        auto& end = world.make<Cutscene>("End");
        end.object().setOn(false);
        add([&](LodBoss2& boss) { boss.deathCutscene = &end; });
        world.steps(2);
        // Without a flag for an earlier arena this is his last stage, so moving on is his death.
        // It takes effect within the call, as no step follows before the checks.
        lord->NextPhase();
        EXPECT_FALSE(lord->object().isOn());
        EXPECT_TRUE(end.object().isOn());
        // One blow with something else is enough to lose the achievement.
        EXPECT_EQ(AchievementControl::unlockedAchievements.empty(), otherBlows > 0);
        end.object().destroy();
        world.frames(1);
    }
}

TEST_F(TheLordsGauntlet, OutlivesWhoHasDiedOrLeftBeforeHim) {
    auto& end = world.make<Cutscene>("End");
    end.object().setOn(false);
    add([&](LodBoss2& boss) { boss.deathCutscene = &end; });
    world.steps(2);
    // Says that another scene is about to load. His end must not start its cutscene then.
    GameSceneManager::instance->loadOnFadeOut = true;
    lord->NextPhase();
    EXPECT_FALSE(end.object().isOn());
    // Cleared again, so that the second half depends on the player's death alone.
    GameSceneManager::instance->loadOnFadeOut = false;

    player->SetGodMode(false);
    player->SetInvul(0);
    auto* mine = player->object().get<Damageable>();
    // One point is left, so that the next blow kills him.
    mine->SetHealth(1);
    mine->ReceiveDamage({.from = middle.position()});
    ASSERT_FALSE(player->IsAlive());
    lord->NextPhase();
    // With the player dead, moving on changes nothing, and he stays where he is.
    EXPECT_TRUE(lord->object().isOn());
    EXPECT_FALSE(end.object().isOn());
}

TEST_F(TheLordsGauntlet, IsFollowedByACameraThatEases) {
    SceneObject& object = createObject("Camera");
    // The strength is set while the component is added, so it is there before the camera beside it
    // is made.
    auto& focus = object.add<CameraFocusObjectLimited>([](auto& one) { one.strength = 0.5f; });
    auto& camera = object.add<LodCamera>();
    auto& zoom = world.make<FovZoom>("Zoom");
    world.frames(2);
    // With a duration of zero the new strength holds at once, without a frame between.
    camera.SetCameraTrackingPower(0.2f, 0);
    EXPECT_EQ(focus.strength, 0.2f);
    // Goes from 0.2 to 0.6 in one second. After five frames of 0.1 it is halfway, at 0.4.
    camera.SetCameraTrackingPower(0.6f, 1);
    camera.ZoomOut();
    world.frames(5, 0.1f);
    EXPECT_NEAR(focus.strength, 0.4f, 0.05f);
    // Comes while the zoom out is still under way. The way back begins at the goal of that zoom
    // and not at the value reached so far, which is why 9.5 is expected a hundredth of a second
    // later.
    camera.ResetZoom();
    world.frames(1, 0.01f);
    EXPECT_NEAR(zoom.currentBaseFov, 9.5f, 0.1f) << "from where it was going";
    // 1.2 seconds are enough for the whole way back.
    world.frames(12, 0.1f);
    EXPECT_NEAR(zoom.currentBaseFov, camera.baseFov, 0.01f);
}
