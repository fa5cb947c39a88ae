/*
 * Plays both halves of the frog fight in the arena template, then the places around it. The king
 * is hurt only through the laces on his back, one per stun, and the third ends him and lets the
 * fat frog in. Tests of the fat frog skip that half with startFatFrog() and follow his leaps, his
 * sucking and his death. They wait for a state with reach(), act, and read the tiles, keys and
 * positions. The rest covers the swamp level, the cue that brings in the fat frog, and the frog
 * that wears a sewer grate.
 */
#include "engine/animation/animator.h"
#include "game/bosses/frog_king/fat_frog_boss.h"
#include "game/bosses/frog_king/fat_spawner.h"
#include "game/bosses/frog_king/frog_area.h"
#include "game/bosses/frog_king/frog_boss.h"
#include "game/bosses/frog_king/frog_floor_hinge.h"
#include "game/bosses/frog_king/frog_tile.h"
#include "game/core/base_key.h"
#include "game/platform/achievement_control.h"
#include "game/story/dialogue/npc_character.h"
#include "game/weapons/powers/arrow_bomb.h"
#include "game/world/objects/pots/hurl_pot.h"
#include "tests/game/actors/player_level.h"

namespace {

using AIState = AI_Brain::AIState;

class TheFrogKing : public PlayerLevel {
protected:
    TheFrogKing() {
        made = spawn(templates::find("bosses/frog_arena"), arena);
        king = made->child("King")->get<FrogBoss>();
        fatFrog = made->child("FatFrog")->get<FatFrogBoss>();
        player->SetGodMode(true);
        player->SetPosition(arena + Vec3(0, 0, -10));
    }
    // Gives up after the given time, 12 s being 600 frames. It returns at once if the state
    // already holds, so to catch a later turn of the same state a test must first wait for another
    // one.
    bool reach(const AI_Brain& brain, AIState state, float seconds = 12) {
        for (int i = 0; i < int(seconds * 50) && brain.state != state; ++i) world.frames(1, 0.02f);
        return brain.state == state;
    }
    /// As the player's blade does it.
    bool strikeBack(float side) {
        // The side is measured along his forward axis: -2 puts the striker behind him, 2 in front.
        auto& laces = *king->object().getInChildren<FrogWeakspot>();
        const Vec3 from = king->object().position() + king->object().forward() * side;
        // Both conditions are asked before the blow, so a refused one never reaches ReceiveDamage
        // and leaves the fight as it was.
        if (laces.invulTimer > 0 || !laces.CanHit(from, Damageable::DamageType::Standard))
            return false;
        return laces.ReceiveDamage({.poise = 0, .from = from});
    }
    int missingTiles() const {
        const auto& tiles = made->child("Floor")->get<FrogFloorHinge>()->tiles;
        return int(std::ranges::count_if(tiles, [](auto& one) { return !one->IsActive(); }));
    }
    // The king is destroyed first, so the two never fight side by side.
    void startFatFrog() {
        king->object().destroyNow();
        fatFrog->object().setOn(true);
    }

    const Vec3 arena{0, 20, 0};
    Ref<SceneObject> made;
    Ref<FrogBoss> king;
    Ref<FatFrogBoss> fatFrog;
};

}  // namespace

TEST_F(TheFrogKing, HopsAlongTheRowsAndBreaksTilesUntilHeSlams) {
    int hops = 0;
    // If the slam state does not come within 600 frames, the loop below is not entered and the
    // count of hops fails the test.
    for (int i = 0; i < 600 && king->state != AIState::JumpSlam; ++i) world.frames(1, 0.02f);
    Vec3 before = king->object().position();
    int broken = 0;
    while (king->state == AIState::JumpSlam && hops < 20) {
        // 60 frames, or 1.2 s, are taken for one leap, so each round compares two landings.
        world.frames(60, 0.02f);
        const Vec3 way = king->object().position() - before;
        before = king->object().position();
        // The highest count is kept, because the tiles are back again by the end.
        broken = std::max(broken, missingTiles());
        // A leap along a row leaves one axis nearly still: (10, 0) gives 0 and passes, while a
        // diagonal (8, 8) gives 8 and fails.
        EXPECT_LT(std::min(std::abs(way.x), std::abs(way.z)), 6) << "never across";
        ++hops;
    }
    EXPECT_EQ(hops, 4) << "three hops and the slam";
    EXPECT_GE(broken, 2);
    EXPECT_EQ(missingTiles(), 0) << "the slam strikes the sceptre";
}

TEST_F(TheFrogKing, IsReachedOnlyFromBehindAndOnTheGround) {
    strikeBack(-2);
    EXPECT_EQ(king->phase, 0) << "the fight has not begun";
    ASSERT_TRUE(reach(*king, AIState::JumpSlam));
    EXPECT_FALSE(strikeBack(-2)) << "in the air";
    ASSERT_TRUE(reach(*king, AIState::Idle));
    // The blow from the front has to come first, since the one from behind stuns him and ends this
    // Idle.
    EXPECT_FALSE(strikeBack(2));
    EXPECT_TRUE(strikeBack(-2));
    EXPECT_EQ(king->state, AIState::Stunned);
    world.frames(5, 0.02f);
    // The stun slows the clock of the whole game, and it must run at full speed again when he
    // screams.
    EXPECT_LT(Clock::timeScale(), 0.5f);
    // A second blow during the same stun must not count, or one opening would cost him two laces.
    strikeBack(-2);
    EXPECT_EQ(king->phase, 1) << "one blow, one lace";
    ASSERT_TRUE(reach(*king, AIState::Scream));
    EXPECT_EQ(Clock::timeScale(), 1);
}

TEST_F(TheFrogKing, ABombSnapsALaceOnlyBehindHim) {
    // The front comes first because the phase only adds up: it must still be 0 after that bomb and
    // 1 after the one from behind.
    for (const float side : {1.0f, -1.0f}) {
        ASSERT_TRUE(reach(*king, AIState::Idle));
        const Vec3 way = king->object().forward() * side;
        // The bomb starts six units away from him and is shot back towards him, so it meets the
        // side under test.
        const auto bomb = spawn(templates::find("powers/bomb"),
                                king->object().position() + way * 6.0f + axis::up * 1.2f);
        bomb->get<BombArrow>()->Shoot(-way, 1);
        world.frames(40, 0.02f);
        // The reference is empty once the bomb's object is destroyed, which must happen within
        // these 40 frames.
        EXPECT_FALSE(bomb);
        EXPECT_EQ(king->phase, side > 0 ? 0 : 1);
    }
}

TEST_F(TheFrogKing, ComesOutOfTheWaterTwiceAndThenTheFatFrogTakesOver) {
    SceneObject& next = *made->child("Boiling");
    // Makes sure that the first Idle below is one that follows a slam.
    ASSERT_TRUE(reach(*king, AIState::JumpSlam));
    for (int hits = 1; hits <= 3; ++hits) {
        ASSERT_TRUE(reach(*king, AIState::Idle, 20)) << hits;
        ASSERT_TRUE(strikeBack(-2));
        EXPECT_FALSE(next.isOn());
        // The third hit sends him to no Swim state. He is gone for good instead, so the round ends
        // here.
        if (hits == 3) break;
        ASSERT_TRUE(reach(*king, AIState::Swim));
        EXPECT_LT(king->object().position().y, arena.y - 20);
        ASSERT_TRUE(reach(*king, AIState::TeleportOut));
    }
    // Four seconds cover his end. After that the reference must be empty and the object that leads
    // to the fat frog switched on.
    world.frames(200, 0.02f);
    EXPECT_FALSE(king);
    EXPECT_TRUE(next.isOn());
    for (int i = 0; i < 800 && !fatFrog->object().isOn(); ++i) world.frames(1, 0.02f);
    EXPECT_TRUE(fatFrog->object().isOn());
}

TEST_F(TheFrogKing, AsTheFatFrogLeapsSucksLiftsTheFloorAndSpits) {
    startFatFrog();
    ASSERT_TRUE(reach(*fatFrog, AIState::Jump));
    ASSERT_TRUE(reach(*fatFrog, AIState::Idle));
    EXPECT_LT(distance(fatFrog->object().position(), arena), 0.1f) << "the middle first";
    ASSERT_TRUE(reach(*fatFrog, AIState::PrepShoot));
    // A copy taken once, so the distance below changes only with the player and not with the
    // frog's moving head.
    const Vec3 mouth = fatFrog->mouthBone->position();
    const auto fromMouth = [&] { return length(flat(player->object().position() - mouth)); };
    const float before = fromMouth();
    // The time from PrepShoot to the next Jump covers the whole sucking, which costs five tiles
    // and draws the player in by more than 4 units.
    ASSERT_TRUE(reach(*fatFrog, AIState::Jump));
    EXPECT_LT(fromMouth(), before - 4) << "he pulls the player, too";
    EXPECT_EQ(missingTiles(), 5);
    const SceneObject& floor = *made->child("Floor");
    const auto lifted = [&] { return floor.position().y > arena.y + 1; };
    for (int i = 0; i < 400 && !lifted(); ++i) world.frames(1, 0.02f);
    EXPECT_TRUE(lifted());
    int balls = 0;
    for (int i = 0; i < 1500 && balls < 2; ++i) {
        world.frames(1, 0.02f);
        // Both balls must be in the world at the same time; two that come one after the other
        // leave the highest count at 1.
        balls = std::max(balls, int(world.all<HurlPot>().size()));
    }
    EXPECT_GE(balls, 2);
}

TEST_F(TheFrogKing, ABombInHisMouthStunsTheFatFrog) {
    startFatFrog();
    ASSERT_TRUE(reach(*fatFrog, AIState::PrepShoot));
    // After 0.6 s the first tile no longer counts as active, although it has not flown off yet.
    // The stun below can therefore still save it.
    world.frames(30, 0.02f);
    EXPECT_EQ(missingTiles(), 1) << "the first one shakes";
    const SceneObject& frog = fatFrog->object();
    const auto bomb = spawn(templates::find("powers/bomb"),
                            frog.position() + frog.forward() * 8.0f + axis::up * 1.4f);
    bomb->get<BombArrow>()->Shoot(-frog.forward(), 1);
    EXPECT_TRUE(reach(*fatFrog, AIState::Stunned, 2));
    EXPECT_EQ(missingTiles(), 0) << "it stays";
    // Three seconds later he is still stunned and the achievement is stored. Within another four
    // he must leap again, so the stun does end.
    world.frames(150, 0.02f);
    EXPECT_TRUE(GameSave::GetSaveData()->IsKeyUnlocked("ach_king"));
    EXPECT_EQ(fatFrog->state, AIState::Stunned);
    EXPECT_TRUE(reach(*fatFrog, AIState::Jump, 4));
}

TEST_F(TheFrogKing, TheKeyOfHisEndTellsWhereHeDied) {
    startFatFrog();
    const auto isSet = [&](const char* name) { return made->child(name)->get<BaseKey>()->active; };
    ASSERT_TRUE(reach(*fatFrog, AIState::PrepShoot));
    // Struck while he sits on the floor, so the key for the floor is set at once and the one for
    // the water is not.
    fatFrog->dmg->ReceiveDamage({.damage = 1000, .poise = 0, .from = arena, .force = 0});
    EXPECT_EQ(fatFrog->state, AIState::Dead);
    EXPECT_TRUE(isSet("EndOnFloor"));
    EXPECT_FALSE(isSet("EndInWater"));
    world.frames(100, 0.02f);
    EXPECT_NEAR(fatFrog->object().position().y, arena.y, 0.1f) << "he lies there";
}

TEST_F(TheFrogKing, KilledInALeapAboveTheFloorTheFatFrogDropsOntoIt) {
    startFatFrog();
    ASSERT_TRUE(reach(*fatFrog, AIState::Jump));
    // Only his place along z is looked at: nearer than 13 units to the middle counts as above the
    // floor.
    const auto isAboveFloor = [&] { return fatFrog->object().position().z - arena.z < 13; };
    for (int i = 0; i < 50 && !isAboveFloor(); ++i) world.frames(1, 0.02f);
    ASSERT_TRUE(isAboveFloor());
    // Clears what invulnerability he may have in the leap, so that the blow is sure to kill him in
    // the air.
    fatFrog->dmg->SetInvul(0);
    fatFrog->dmg->ReceiveDamage({.damage = 1000, .poise = 0, .from = arena, .force = 0});
    EXPECT_TRUE(made->child("EndOnFloor")->get<BaseKey>()->active);
    // He died above the floor, so within two seconds he must come down to its height and stay
    // there.
    world.frames(100, 0.02f);
    EXPECT_NEAR(fatFrog->object().position().y, arena.y, 0.1f);
}

using Swamp = PlayerLevel;

TEST_F(Swamp, IsEmptyOnceTheFrogKingIsBeaten) {
    for (const bool isBeaten : {false, true}) {
        // The key is set before the level is opened, so each round starts with the save already
        // telling how the fight ended.
        GameSave::currentSave->SetKeyState("c_frogdead", isBeaten);
        world.open("lvl_Swamp");
        world.steps(20);
        const SceneObject& arena = *world.find("FrogArena");
        EXPECT_EQ(arena.child("King")->isOn(), !isBeaten);
        EXPECT_EQ(world.find("ShutIn")->isOn(), !isBeaten);
    }
}

TEST_F(Swamp, TheJumperJoinsOnceTheTallOneIsHalfBeaten) {
    world.open("lvl_Swamp");
    world.steps(20);
    Damageable& health = *world.find("Enemies")->child("OnStilts")->get<Damageable>();
    // 0.6 must not start the second fighter and exactly 0.5 must, so half of the health belongs to
    // the range that does.
    health.SetHealth(health.maxHealth * 0.6f);
    world.steps(5);
    EXPECT_FALSE(world.log.has("START FIGHT"));
    health.SetHealth(health.maxHealth * 0.5f);
    world.steps(5);
    EXPECT_EQ(world.log.count("START FIGHT"), 1);
}

TEST_F(Swamp, AFrogInTheSewerHoldsNobodyWhoHasGoneOn) {
    const Ref<SceneObject> sewer = spawn(templates::find("folk/sewer_frog"), home);
    sewer->child("Words")->get<NPCCharacter>()->speech_id = {{"hello"}};
    // Called while the player is near, after which he is moved 20 units on. He must keep control
    // for the 150 steps, and lose it only when he comes back to 3 units.
    sewer->get<FrogSewerChat>()->Anim_EndSewerLift();
    player->SetPosition(home + axis::forward * 20.0f);
    world.steps(150);
    EXPECT_FALSE(player->InputPaused());
    player->SetPosition(home + axis::forward * 3.0f);
    world.steps(5);
    EXPECT_TRUE(player->InputPaused()) << "he is back";
}

TEST(FatSpawner, WaitsForTheRightCueButNotForLong) {
    struct Case {
        const char* firstCue;
        bool comesAtOnce;
    };
    for (const Case& one : {Case{"Jump", true}, Case{"Turn", false}}) {
        TestWorld world;
        SceneObject& frog = createObject("Frog");
        frog.setOn(false);
        auto& spawner = world.make<FatSpawner>("Spawner");
        spawner.fatFrog = &frog;
        auto& music = world.make<FrogMusic>("Music");
        music.fatSpawn = &spawner;
        // Four seconds are not enough for the signal, and a cue that comes before it has no
        // effect. 1.2 s more must bring it.
        world.frames(200, 0.02f);
        music.MusicCallback("Jump");
        EXPECT_FALSE(spawner.DidSendSignal());
        world.frames(60, 0.02f);
        ASSERT_TRUE(spawner.DidSendSignal());
        // After the signal the first cue decides: Jump brings the frog at once, while Turn spoils
        // the Jump that follows it. The 5.2 s below then bring him without any cue.
        music.MusicCallback(one.firstCue);
        music.MusicCallback("Jump");
        world.frames(2, 0.02f);
        EXPECT_EQ(frog.isOn(), one.comesAtOnce);
        world.frames(260, 0.02f);
        EXPECT_TRUE(frog.isOn());
    }
}

TEST(FrogSewerChat, WearsTheGrateAndPutsItBack) {
    TestWorld world;
    SceneObject& grate = createObject("Grate");
    SceneObject& ground = createObject("Ground");
    SceneObject& head = createObject("Head");
    head.setPosition({0, 2, 1});
    auto& frog = world.make<FrogSewerChat>("Frog");
    frog.sewerGrate = &grate;
    frog.sewerBaseTransform = &ground;
    frog.frogHatBone = &head;
    // A flat curve at 0 adds no offset, so the grate can be compared with the bone itself.
    frog.addCurve = Curve::constant(0);
    frog.Anim_StartSewerLift();
    world.frames(30, 0.02f);
    EXPECT_LT(distance(grate.position(), head.position()), 0.01f);
    frog.Anim_EndSewerLift();
    world.frames(30, 0.02f);
    EXPECT_LT(distance(grate.position(), ground.position()), 0.01f);

    auto& other = world.make<FrogSewerChat>("Other");
    other.sewerGrate = &grate;
    other.sewerBaseTransform = &ground;
    other.frogHatBone = &head;
    other.Anim_StartSewerLift();
    world.frames(10, 0.02f);
    // Switched off in the middle of the lift, the frog must put the grate back at once, since no
    // frame runs before the check.
    other.object().setOn(false);
    EXPECT_LT(distance(grate.position(), ground.position()), 0.01f) << "cut short";
}
