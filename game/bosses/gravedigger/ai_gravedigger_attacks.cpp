// The gravedigger's blows and leaps.
#include "game/actors/bullet.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/character_move_root_anim.h"
#include "game/bosses/gravedigger/ai_gravedigger.h"
#include "game/bosses/gravedigger/grave_blocker.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/melee/slash_ring.h"

namespace {

constexpr float shovelSticks = 2;  // seconds, after a slam; his clip may go on earlier

}  // namespace

// --- The slam

Move AI_Gravedigger::slam() {
    stop();
    trigger("slam");
    // Aims in each step until the clip reports the blow, so the player can still be followed up to
    // that moment.
    co_await clip("SlamAttack", [&] { aim(0.1f); });
    SlamImpact();
    // The two seconds are an upper bound: AnimEnd cuts the rest to 0.1, and
    // Anim_CheckFollowUpAttack chooses at once.
    decideAttack(shovelSticks);
}

/// As often as his clip wants it, until that ends.
Move AI_Gravedigger::slamRepeatedly() {
    stop();
    setBool("slamrepeat", true);
    trigger("slam");
    // Ends only from outside. AnimEnd clears slamrepeat and sets a new state, which replaces this
    // move.
    while (true) {
        co_await clip("SlamAttack", [&] { aim(0.05f); });
        SlamImpact();
    }
}

Move AI_Gravedigger::slamRunning() {
    // Counted for fallBackOn, which allows two dashes before it turns to something else.
    ++dashCounter;
    stop();
    trigger("runattack");
    // Unlike the standing slam he keeps running after the player until the blow falls.
    co_await clip("SlamAttack", [&] {
        lookLess();
        follow(1);
    });
    SlamImpact();
    // Holds his direction after the blow until AnimEnd or a slash gives the turning back.
    Anim_SetCanRotate(0);
    decideAttack(shovelSticks);
}

void AI_Gravedigger::SlamImpact() {
    const Vec3 place = slamPoint->position();
    spawn(slamImpactPrefab, place, fromEuler({-90, 0, 0}));
    shootWave(place, object().forward());
    logInfo("Shoot shockwave");
    ScreenShake::ShakeXY(4, 20, 8, 0);
    rumble(0.8f, 0.1f);
    ShowOverheadSlash();
}

/// A wave that runs along the ground.
void AI_Gravedigger::shootWave(Vec3 from, Vec3 way) {
    // Starts half a unit above the given point. Without a Bullet on the spawned object there is no
    // wave to shoot.
    if (auto* bullet = spawnPart<Bullet>(shockwavePrefab, from + axis::up * 0.5f, lookAlong(way)))
        bullet->Shoot(way, 1);
}

// --- The shovel

/// One slash after the other while the player stays within reach.
Move AI_Gravedigger::slash() {
    constexpr int longestChain = 4;
    constexpr float rightSide = 0.2f;
    // 0.2 is about 11 degrees to his right: a player straight ahead gives 0 and gets "slash", one
    // at 45 degrees gives 0.7 and gets "slash2".
    trigger(dot(unit(toPlayer()), object().right()) < rightSide ? "slash" : "slash2");
    for (int number = 1;; ++number) {
        co_await clip("SlashActive", [&] { aim(0.1f); });
        sound("GravediggerSwing");
        // From here to EndSlash he can't turn, so a player who sidesteps the swing isn't followed.
        // The damage comes from ShowSlash, not from this move.
        Anim_SetCanRotate(0);
        co_await clip("EndSlash", [&] { lookLess(); });
        stop();
        Anim_SetCanRotate(1);
        // The reach is tested after each slash, so a chain has one to four of them; those after
        // the first all use "slash".
        if (number == longestChain || playerDistance() >= attackRange) break;
        trigger("slash");
    }
    decideAttack(1);
}

void AI_Gravedigger::swing(const Ref<SlashRing>& arc, bool flipped) {
    arc->SetDirection(flipped);
    arc->Trigger(1);
    sound("SwordSwing");
}

void AI_Gravedigger::ShowOverheadSlash() { swing(overheadSlash, true); }

void AI_Gravedigger::ShowSlash(int dir) {
    swing(swordSlash, dir == 1);
    DoSlashDamage();
}

void AI_Gravedigger::ShowJumpSlash() {
    swing(jumpSlash, false);
    DoSlashDamage();
}

// Opens a short window that strikeWithShovel uses up. With steps of 0.02 seconds it covers three
// of them.
void AI_Gravedigger::DoSlashDamage() { hitCheckTimer = 0.05f; }

/// Who slips behind him isn't hit.
void AI_Gravedigger::strikeWithShovel() {
    constexpr float besideHim = -0.2f, radius = 4.5f;
    if (hitCheckTimer <= 0) return;
    countDown(hitCheckTimer, Clock::stepTime);
    // -0.2 lies about 101 degrees from his forward direction, so a player right beside him is
    // still hit.
    if (dot(unit(toPlayer()), object().forward()) <= besideHim) return;
    strikePlayer(object(), slashPoint->position(), radius);
}

void AI_Gravedigger::Anim_SetCanRotate(int value) {
    constexpr float turns = 0.5f, hardlyTurns = 1000;
    logInfo("SET CAN ROTATE: ", value ? "TRUE" : "FALSE");
    canRotate = value != 0;
    // canRotate stops only the turning in aim; the root mover turns him as well and has to be
    // slowed separately.
    rootMover->turningTime = canRotate ? turns : hardlyTurns;
}

// --- What comes after a clip

void AI_Gravedigger::AnimEnd() {
    setBool("slamrepeat", false);
    Anim_SetCanRotate(1);
    // Taken and cleared at once, so one decision leads to one summoning. The other moves end in a
    // short rest.
    if (std::exchange(willSpawnMinion, false))
        SetState(CallTheDead);
    else
        decideAttack(0.1f);
}

void AI_Gravedigger::decideAttackSlowly() { decideAttack(1); }

void AI_Gravedigger::Anim_EndSummon() { decideAttack(0); }

void AI_Gravedigger::Anim_CheckFollowUpAttack() {
    // If nothing is chosen below while he rests, the rest tries again in its next step, then with
    // the dead allowed.
    timer = 0;
    chooseAttack(false);
}

// --- Leaps

Move AI_Gravedigger::crouch() {
    trigger("jump");
    co_await clip("StartJump");
    stop();
    // The next state sets no trigger of its own: leap waits for the landing in the jump begun
    // here.
    SetState(AIState::JumpSlam);
}

Move AI_Gravedigger::leap() {
    co_await clip("LandJump", [&] { aim(0.1f); });
    SlamImpact();
    decideAttack(1);
}

/// High up, and down on the player; or in the middle of his arena, where he calls the dead.
Move AI_Gravedigger::leapWithShovel() {
    constexpr float turning = 0.1f;
    // Fixed for the whole leap. Without a room centre he comes down on the player and calls the
    // dead from there.
    const bool goesToCentre = willSpawnMinion && roomCentre;
    const float speed = goesToCentre ? 0.08f : 0.02f;
    stop();
    trigger("shoveljump");
    co_await clip("ShovelJump_InAir");

    const int layer = object().layer();
    object().setLayer("EnemyBlocker");  // nobody below is in his way
    Vec3 target = playerPosition();
    co_await clip("ShovelJump_StopAim", [&] {
        target = goesToCentre ? roomCentre->position() : playerPosition();
        // There he looks to the one who watches.
        control->UpdateRotation(turning, goesToCentre ? -axis::forward : toPlayer(), 0);
        flyTowards(target, speed);
    });
    // The target is no longer updated, so the player can get away from the place last aimed at.
    co_await clip("ShovelJump_Slam", [&] { flyTowards(target, speed); });
    // breakOff covers the case where the leap is cut off before this line.
    object().setLayer(layer);
    slamAllAround();
    co_await wait(shovelSticks);  // AnimEnd usually comes earlier
    AnimEnd();
}

void AI_Gravedigger::flyTowards(Vec3 target, float share) {
    constexpr float isThere = 0.2f;
    const Vec3 way = target - object().position();
    // Goes a share of what is left, so he slows as he nears: from 10 units at 0.08 first 0.8, then
    // 0.736.
    if (length(way) > isThere) object().setPosition(object().position() + way * share);
}

void AI_Gravedigger::slamAllAround() {
    constexpr int waves = 8;
    constexpr float aroundHim = 2;
    const Vec3 centre = slamPoint2->position();
    spawn(slamImpactPrefab, centre, fromEuler({-90, 0, 0}));
    for (int i = 0; i < waves; ++i) {
        // Steps of 45 degrees beginning with his forward direction; each wave starts two units out
        // and runs on outwards.
        const Vec3 way = turnAbout(axis::up, 360.0f * float(i) / waves) * object().forward();
        shootWave(centre + way * aroundHim, way);
    }
    ScreenShake::ShakeXY(20, 120, 12, 0);
    rumble(0.8f, 0.5f);
}

// --- The slab

Move AI_Gravedigger::hideBehindShovel() {
    stop();
    trigger("block");
    timer = 1;
    // rest doesn't return. After a second it chooses an attack, and that state's move replaces
    // this one.
    co_await rest();
}

void AI_Gravedigger::TryBlock(const Bullet& bullet) {
    constexpr float beforeHim = 2;
    logInfo("Try BLock");
    // An attack under way isn't interrupted. As Block is neither of these states, further arrows
    // raise no second slab meanwhile.
    if (state != AIState::Chase && state != AIState::Idle) return;
    SetState(Block);
    const Vec3 way = unit(flat(bullet.object().position() - object().position()));
    if (auto* blocker =
            spawnPart<GraveBlocker>(graveBlockerPrefab, object().position() + way * beforeHim,
                                    lookAlong(way) * fromEuler({0, 90, 0})))
        blocker->SetMaster(this);
}

// --- Sounds

void AI_Gravedigger::Anim_StartSlamSound() { sound("GravediggerSlam"); }
void AI_Gravedigger::Anim_StepRun() { sound("GravediggerRunStep"); }
void AI_Gravedigger::Anim_StepWalk() { sound("GravediggerWalkStep"); }
void AI_Gravedigger::Anim_PrepSlam() { sound("GravediggerPrepSlam"); }
void AI_Gravedigger::Anim_StartSwingJump() { sound("GravediggerSwingJump"); }

void AI_Gravedigger::Anim_PrepJump(int value) {
    sound(value ? "GravediggerPrepJump" : "GravediggerSpreadShotJump");
}
