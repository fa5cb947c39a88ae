/*
 * Runs a living pot that hops after the player and spins at him. SetState hands each accepted
 * change to enter, which sets animator flags, timers and the spin; act then moves the body by the
 * current state. Clip events set isInAir and isSpinning, and these gate the movement of hops and
 * spins. decideAttack is the junction after appearing, after a landing and after the rest that
 * follows a spin: it chooses between hiding, hopping and one of two spins.
 */
#include "game/enemies/pots/pot_mimic_melee.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_sibling.h"
#include "game/core/base_key.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(PotMimicMelee, AI_Brain,
          FIELDS(spinParticles, spinCollider, lidMain, hopSpeed, spinSpeed, spinFast, bigBoy,
                 startCombatFromExternal, idleRange, spinDashRange)
              CALLS(ExternalEngage, GetHit, OnDeath, Anim_HopStart, Anim_HopEnd, Anim_SpinPreWarm,
                    Anim_SpinStart, Anim_Appear, Anim_Hidden, PlaySound))

void PotMimicMelee::onStart() {
    AI_Brain::onStart();
    need(*this, spinCollider, control, body, lidMain, spinParticles);
    spinCollider->setOn(false);
    control->AbsorbCurrentAngle();
    specialKey = object().get<BaseKey>();
    // OnDeath unlocks this key, so one that was beaten before removes itself at the start.
    if (specialKey && specialKey->IsUnlocked(true)) object().destroy();
}

// --- From state to state

bool PotMimicMelee::SetState(AIState newState) {
    // After a refusal enter must not run, or triggers and timers would start for a state that it
    // isn't in.
    if (!AI_Brain::SetState(newState)) return false;
    enter(newState);
    return true;
}

void PotMimicMelee::enter(AIState newState) {
    constexpr float followTime = 3, dashTime = 6, dashPower = 25;
    switch (newState) {
        case AIState::Idle:
            setBool("walk", false);
            trigger("hide");
            return;
        // Fear can come in the middle of a spin, and the hurting collider must not stay on.
        case AIState::Feared: return endSpin();
        case AIState::Chase: setBool("spin", false); return setBool("walk", true);
        case AIState::Attack: timer = followTime; return startSpin();
        case AIState::BeingBorn:
            trigger("appear");
            if (siblings) siblings->WakeSiblings();
            return;
        case AIState::MegaDash:
            timer = dashTime;
            startSpin();
            bouncePower = dashPower;
            // bounce doesn't wait for isSpinning, so the dash needs a way from its first moment.
            // Anim_SpinStart aims again.
            return aimDash();
        default: return;
    }
}

void PotMimicMelee::wake() {
    // Only from Idle: a second hit or a sibling's call while it appears doesn't start the clip
    // over.
    if (state == AIState::Idle) SetState(AIState::BeingBorn);
}

/// While it waits to be started nothing hurts it: so it has been.
void PotMimicMelee::GetHit() {
    startCombatFromExternal = false;
    wake();
}

void PotMimicMelee::Anim_Appear() {
    // One that waits for ExternalEngage stays in BeingBorn until that call.
    if (!startCombatFromExternal) decideAttack();
}

/// From now on it is like any other.
void PotMimicMelee::ExternalEngage() {
    startCombatFromExternal = false;
    decideAttack();
    if (bigBoy) sound("WaveBattleTrigger_Pot");
}

void PotMimicMelee::decideAttack() {
    const float away = playerDistance();
    // With the default ranges and no siblings, a player 25 away sends it to Idle, one 10 away to
    // Chase, and one 4 away gets a spin if the cooldown is over. With siblings it doesn't go back
    // to Idle from here, however far he is.
    if (!siblings && away > idleRange)
        SetState(AIState::Idle);
    else if (away > spinDashRange || spinCooldown > 0)
        SetState(AIState::Chase);
    else
        SetState(spinFast ? AIState::MegaDash : AIState::Attack);
}

void PotMimicMelee::OnDeath() {
    endSpin();
    if (specialKey) specialKey->Unlock();
    if (bigBoy) sound("WaveBattleLastKill");
}

// --- Each step

void PotMimicMelee::onStep() {
    constexpr float friction = 0.9f;
    if (!PlayerGlobal::instance || !IsAlive()) return;
    loseThePot();
    // The others lose a tenth of their level speed in each step: 10 becomes 9, then 8.1. The
    // halving brakes in act hold for a bigBoy too.
    if (!bigBoy) brake(friction);
    countDown(timer, Clock::stepTime);
    countDown(spinCooldown, Clock::stepTime);
    act();
}

void PotMimicMelee::act() {
    constexpr float half = 0.5f, tooSlow = 4;
    switch (state) {
        case AIState::Idle:
            brake(half);
            if (!startCombatFromExternal && CanSeePlayer(fov, false)) wake();
            return;
        case AIState::Feared: return slide(Vec3(0));
        case AIState::Chase: return hopChase();
        case AIState::Attack:
            if (isSpinning) slide(flat(unit(toPlayer())) * spinSpeed);
            // The time runs from the entry into the state, so the clip's wind-up is part of the
            // three seconds.
            if (timer <= 0) finish();
            return;
        case AIState::DecideAttack:
            brake(half);
            if (timer <= 0) decideAttack();
            return;
        case AIState::BeingBorn: return brake(half);
        case AIState::MegaDash:
            if (isSpinning) body->setVelocity(bounceVector * bouncePower);
            // A dash from 25 has 4.17 left after 17 walls and 3.75 after the 18th, which ends it
            // if the six seconds haven't.
            if (timer <= 0 || bouncePower < tooSlow) finish();
            return;
        default: return;
    }
}

void PotMimicMelee::loseThePot() {
    constexpr float lastBit = 0.15f;  // of its health: see DamageablePotCharacter
    // The flag lets this happen once; without it the drop clip and Feared would be started again
    // in every step at low health.
    if (feared || dmg->currentHealth > lastBit) return;
    feared = true;
    trigger("drop");
    SetState(AIState::Feared);
    slide(Vec3(0));
    lidMain->setOn(false);
}

void PotMimicMelee::slide(Vec3 velocity) {
    body->setVelocity({velocity.x, body->velocity().y, velocity.z});
}

void PotMimicMelee::brake(float share) { slide(body->velocity() * share); }

// --- Hops

void PotMimicMelee::hopChase() {
    constexpr float turning = 5;
    // Between two hops it stands still, so it gains ground only in the air.
    if (!isInAir) return slide(Vec3(0));
    control->UpdateRotation(turning * Clock::stepTime, -unit(toPlayer()), 180);
    slide(flat(unit(toPlayer())) * hopSpeed);
}

void PotMimicMelee::Anim_HopStart() {
    isInAir = true;
    sound("MeleeMimicJump");
}

void PotMimicMelee::Anim_HopEnd() {
    isInAir = false;
    slide(Vec3(0));
    // The choice waits for the landing, so that a new attack doesn't cut a hop short.
    if (state == AIState::Chase) decideAttack();
    if (spinFast) ScreenShake::ShakeXY(4, 10, 8, 0, &object());
    sound("MeleeMimicLand");
    if (state != AIState::Chase) setBool("walk", false);
}

// --- The spin

void PotMimicMelee::startSpin() {
    // It isn't spinning yet: Anim_SpinStart sets this when the wind-up is over, and until then act
    // gives it no spin speed.
    isSpinning = false;
    setBool("walk", false);
    setBool("spin", true);
}

void PotMimicMelee::Anim_SpinPreWarm() { spinParticles->play(); }

void PotMimicMelee::Anim_SpinStart() {
    // The clip can still send this after the state has changed, for example to Feared, and then
    // the collider must stay off.
    if (state != AIState::Attack && state != AIState::MegaDash) return;
    sound(bigBoy ? "LargePotSpin" : "MeleeMimicSpin");
    spinCollider->setOn(true);
    isSpinning = true;
    if (!spinFast) return;
    // Aims anew, as the player may have moved during the wind-up.
    aimDash();
    body->setVelocity(bounceVector * bouncePower);
}

void PotMimicMelee::aimDash() { bounceVector = flat(unit(toPlayer())); }

// Shared by a finished spin, the lost pot and death, so it must be harmless when no spin is going
// on. The cooldown makes decideAttack choose Chase instead of another spin.
void PotMimicMelee::endSpin() {
    constexpr float pause = 1;
    if (bigBoy) sound("LargePotStop");
    setBool("spin", false);
    spinParticles->stop();
    spinCollider->setOn(false);
    isSpinning = false;
    spinCooldown = pause;
}

void PotMimicMelee::finish() {
    constexpr float rest = 0.5f;
    endSpin();
    // Shorter than the cooldown of one second that endSpin has just set, so the first decision
    // after a spin is to hop or hide, not to spin again.
    timer = rest;
    SetState(AIState::DecideAttack);
}

void PotMimicMelee::bounce(const Collision& collision) {
    static const LayerMask walls = LayerMask::of({"World"});
    constexpr float loss = 0.9f, steep = 0.5f;
    if (!spinFast || state != AIState::MegaDash || !walls.has(collision.object().layer())) return;
    const auto isInTheWay = [&](const ContactPoint& one) {  // neither the floor nor behind it
        // The second test also keeps one wall from counting twice: onCollisionStay reports the
        // same contact again, but after the turn the way already leads off the wall.
        return length(flat(one.normal)) > steep && dot(bounceVector, one.normal) < 0;
    };
    const auto wall =
        std::find_if(collision.contacts.begin(), collision.contacts.end(), isInTheWay);
    if (wall == collision.contacts.end()) return;
    // Mirrors the way at the wall: (0.6, 0, 0.8) against the normal (-1, 0, 0) gives (-0.6, 0,
    // 0.8). What a leaning wall adds upwards is dropped.
    bounceVector = flat(bounceVector - 2 * dot(bounceVector, wall->normal) * wall->normal);
    bouncePower *= loss;
    ScreenShake::ShakeVector({bounceVector.x, bounceVector.y}, 10, 8, -1, &object());
    if (bigBoy) sound("LargePotWallHit");
}
