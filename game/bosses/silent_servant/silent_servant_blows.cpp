// The silent servant's blows with the fork, and his leaps.
#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/character_move_root_anim.h"
#include "game/bosses/silent_servant/ai_silent_servant.h"
#include "game/bosses/silent_servant/silence_effect.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/melee/slash_ring.h"

// --- The slam, and what follows it

Move AI_SilentServant::slam() {
    standAndTurn(false);
    trigger("slam");
    // Both a clock and a weight: it falls to 0 within a second, and his turning weakens with it.
    // He follows the player at first, then the blow is committed and can be sidestepped.
    float aim = 1;
    co_await clip("Anim_NormalSlamImpact", [&] {
        countDown(aim, Clock::stepTime);
        slowDown();
        if (aim > 0) turnToPlayer(2 * Clock::stepTime * aim);
    });
    slamImpact();
    co_await finishSlam();
}

/// A player behind him or near decides what follows: then this move ends here.
void AI_SilentServant::slamImpact() {
    constexpr float thrustReach = 1.5f;
    movement->AbsorbCurrentAngle();
    ScreenShake::ShakeXY(8, 20, 8, 0);
    rumble(0.8f, 0.15f, RumbleShake::RumbleCurve::Linear);
    slashSlam->Trigger(1);
    sound("SwordSwing");
    logInfo("Dot: ", dot(object().forward(), -unit(toPlayer())));
    // Being behind him counts at any distance and is asked first. In front, with attackRange 10, a
    // thrust follows within 15 units.
    if (!isInFront())
        SetState(Spin);
    else if (playerDistance() < thrustReach * attackRange)
        SetState(Thrust);
    // SetState() does not leave this function, so the impact is seen and heard whichever blow
    // comes next.
    spawn(slamImpactPrefab, weaponImpactPos->position());
    sound("ServantSlam");
}

Move AI_SilentServant::finishSlam() {
    co_await clip("Anim_FinishSlam", [&] { slowDown(); });
    animLocked = false;
    SetState(hasHookshot && hookshotCooldown <= 0 ? AimHookshot : AIState::DecideAttack);
    // Looks at the state as SetState() left it, so this must stay below that call: a bomb would
    // disturb the aiming of the hookshot.
    if (hasBombs && state != AimHookshot) shootBomb();
}

Move AI_SilentServant::spin() {
    // A spin ends any row of pulls; the next hookshot starts counting from none.
    hookshotCharges = 0;
    trigger("spin");
    standAndTurn(false);
    sound("ServantSwipe");
    co_await clip("Anim_Slash180", [&] { slowDown(); });
    slashAround();
    co_await clip("Anim_FinishSlash", [&] { slowDown(); });
    chooseAfterSlash();
}

Move AI_SilentServant::thrust() {
    trigger("thrust");
    standAndTurn(false);
    co_await clip("Anim_StartThrust", [&] { slowDown(); });
    sound("ServantThrust");
    // Shared by both clips below and not wound up again between them: he has one second of
    // following in all, from the start of the thrust to its end.
    float aim = 1;
    const auto follow = [&] {
        countDown(aim, Clock::stepTime);
        slowDown();
        if (aim > 0) turnToPlayer(5 * Clock::stepTime * aim);
    };
    co_await clip("Anim_SlashThrust", follow);
    stab();
    co_await clip("Anim_FinishSlash", follow);
    chooseAfterSlash();
}

void AI_SilentServant::chooseAfterSlash() {
    animLocked = false;
    // The order is a ranking: the leap to the middle, missiles, the fork, the hookshot. While a
    // leap is due the missile flag is not even read, so it stays set for a later blow; otherwise
    // reading it also clears it.
    if (jumpMid)
        SetState(AIState::Jump);
    else if (std::exchange(doBigBombPhase, false))
        SetState(Volley);
    else if (tuningCooldown <= 0)
        SetState(Tune);
    else if (hasHookshot && hookshotCooldown <= 0)
        SetState(AimHookshot);
    else
        SetState(AIState::DecideAttack);
}

// Reads PlayerGlobal::instance without asking whether there is one, so a caller must know that the
// player is there: stab() asks first, and slashAround() has just hit him.
void AI_SilentServant::strike(Vec3 place, float force, float poise) const {
    Damageable* player = PlayerGlobal::instance->object().get<Damageable>();
    if (player)
        player->ReceiveDamage(
            {.poise = poise, .from = object().position(), .at = place, .force = force});
}

void AI_SilentServant::slashAround() {
    constexpr float ahead = 0.1f;
    slash180->Trigger(1);
    sound("SwordSwing");
    movement->AbsorbCurrentAngle();
    for (SphereCollider& ball : living(slashColliders)) {
        const Vec3 centre = ball.object().pointToWorld(ball.centre);
        for (const Strike::Target& one : Strike(centre, ball.radius, object().forward(), ahead))
            if (one->object().tag == "Player") strike(centre, 2, 0.5f);
    }
    // The flames on his head go out while the count is below maxFireballCount; shootFire() and
    // Anim_ShootBomb() light them again.
    if (!hasFire || shotsFired >= maxFireballCount) return;
    ++shotsFired;
    headFireParticles->stop();
}

void AI_SilentServant::stab() {
    slashThrust->Trigger(1);
    sound("SwordSwing");
    if (!PlayerGlobal::instance) return;
    // Tests a point one unit above the player's position, so that his body counts and not the
    // ground at his feet.
    if (thrustCollider->contains(playerPosition() + axis::up))
        strike(thrustCollider->object().pointToWorld(thrustCollider->centre), 2, 0.5f);
}

// --- The fork rings: the player is slow until he breaks free

Move AI_SilentServant::tune() {
    standAndTurn(false);
    trigger("tune_slam");
    // Set before the blow lands, so a move cut off early still costs him the 16 seconds.
    tuningCooldown = 16;
    co_await clip("Anim_TuningSlamImpact");
    Anim_TuningSlamImpact();
    co_await clip("Anim_FinishSlash");
    chooseAfterSlash();
}

void AI_SilentServant::Anim_TuningSlamImpact() {
    constexpr float slow = 0.25f;
    flashScreen();
    spawn(slamImpactTunedPrefab, weaponImpactPos->position());
    rumble(0.8f, 0.8f, RumbleShake::RumbleCurve::Slow);
    if (PlayerGlobal::instance) PlayerGlobal::instance->speedMultiplier = slow;
    // slowPlayer() counts this down before any speed returns. From 0.25 the player then needs
    // about 0.4 seconds to reach 0.8, where the rings let go: some 3.9 seconds in all if he does
    // not struggle.
    tuningSpeedLockTimer = 3.5f;
    silenceEffect = spawnPart<SilenceEffect>(silenceEffectPrefab, object().position());
    if (silenceEffect) silenceEffect->color = mainColor;
    sound("ServantTuningForkSlam");
}

void AI_SilentServant::slowPlayer() {
    constexpr float recovery = 0.75f, nearlyFree = 0.8f;  // seconds from nothing to 1
    float& speed = PlayerGlobal::instance->speedMultiplier;
    if (tuningSpeedLockTimer > 0)
        countDown(tuningSpeedLockTimer, Clock::stepTime);
    else if (speed < 1)
        speed = std::min(speed + Clock::stepTime / recovery, 1.0f);
    if (!silenceEffect) return;
    // The player broke the rings himself: his full speed comes back at once, and the rest of the
    // lock is dropped.
    if (!silenceEffect->IsLocked()) {
        silenceEffect = nullptr;
        speed = 1;
        tuningSpeedLockTimer = 0;
    } else if (speed >= nearlyFree) {
        // The reference is let go together with the rings. If it stayed, the next step would find
        // them unlocked and jump to full speed instead of easing from 0.8 to 1.
        std::exchange(silenceEffect, nullptr)->Unlock();
    }
}

// --- Leaps: the arc is his clip's

Move AI_SilentServant::leap() {
    movement->AbsorbCurrentAngle();
    trigger("jump");
    jumpTween = 0;
    jumpStart = object().position();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // A player in the air is no place to land, so he takes the middle then, and also when there is
    // no player. Without a midPos he makes for the player's position even if jumpMid is set.
    const bool toMiddle = midPos && (jumpMid || !player || !player->IsOnGround());
    // Fixed at take-off: a player who moves on during the leap is not followed.
    jumpEnd = toMiddle ? midPos->position() : playerPosition();
    // Used up only after toMiddle has read it; left set, it would send the next leap to the middle
    // too.
    jumpMid = false;
    jumpCooldown = 4;
    sound("ServantJump");

    co_await clip("Anim_JumpInAir");
    for (const char* name : {"spin", "slam", "thrust"}) setBool(name, false);
    inAir = true;
    object().setLayer("Corpses");

    co_await clip("Anim_JumpLand");
    inAir = false;
    object().setLayer("Enemy");
    // A landing counts as a slam, so it too can turn into a spin or a thrust.
    slamImpact();
    rumble(0.8f, 0.15f, RumbleShake::RumbleCurve::Linear);
    co_await finishSlam();
}

void AI_SilentServant::flyOn() {
    constexpr float seconds = 0.8f, turning = 15;
    // Runs from the late frame, between the two clip events of leap(). It covers the way in 0.8
    // seconds, and a landing event that comes sooner stops it where he is.
    if (!inAir || jumpTween >= 1) return;
    jumpTween += Clock::frameTime() / seconds;
    object().setPosition(blend(jumpStart, jumpEnd, jumpTween));
    movement->UpdateRotation(turning * Clock::frameTime(), jumpEnd - jumpStart, 0);
}

void AI_SilentServant::onLateFrame() {
    // Taken late in the frame, so that bombs and fireballs start from where the hand was last
    // seen.
    spawnBombsPos = bombSpawnTransform->position();
    if (state == AIState::Jump) flyOn();
    if (state != PullToPost) return;
    const Vec3 here = object().position();
    // The pull is level: whatever lifts or lowers him on the way is undone here, back to the
    // height at which he started.
    if (here.y != dashStart.y) object().setPosition({here.x, dashStart.y, here.z});
}
