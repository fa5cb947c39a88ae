/*
 * Drives an enemy who fights from a distance, through a cycle of states moved on by clip callbacks
 * and timers. A hop or a rest ends in decideAttack(), which picks a leap (PrepJump, Jump, Slam) or
 * a throw (PrepShoot); a throw leads straight into a leap. If the boomerang is still out when he
 * lands, he waits in Shoot for MSG_BoomReturn(). enter() does what a new state needs once, act()
 * what it needs on each step. boomerActive and shouldCatch tie his leaps to the boomerang's
 * flight.
 */
#include "game/enemies/jumpers/ai_jumper.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "engine/render/drawable.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable_character.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/game_node.h"
#include "game/enemies/jumpers/boomerang.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(AI_Jumper, AI_Brain,
          FIELDS(minRange, maxRange, jumpCurve, jumpTime, maxJumpDist, dustRing, slamImpactPrefab,
                 headBoomerang, leftHandBoomerang, rightHandBoomerang, boomerangPrefab,
                 boomTransform, currentNode)
              CALLS(GetHit, Stagger, OnDeath, MSG_BoomReturn, Anim_BeginJumpAnim, Anim_DoJump,
                    Anim_StartSlam, Anim_AimThrowHop, Anim_HopLand, Anim_StartThrowAnim,
                    Anim_BoomerangStart, Anim_BoomerThrow, Anim_GrabBoomerangOnReturn,
                    Anim_SnapBoomerangBackOn))

void AI_Jumper::onStart() {
    AI_Brain::onStart();
    need(*this, leftHandBoomerang, headBoomerang, ikLook, control, bipedScript, dustRing, dmg,
         rightHandBoomerang, boomTransform, anim);
    if (auto* character = object().get<DamageableCharacter>()) {
        character->SetDrownTween(3);
        character->SetDrownDelay(0.5f);
    }
    // The node he starts on must be locked too, since startLeap() and onDestroy() unlock whatever
    // currentNode holds.
    if (currentNode) currentNode->Lock();
    showBoomerang(Hand::head);
}

void AI_Jumper::onEnable() {
    AI_Brain::onEnable();
    if (boomerInstance) boomerInstance->object().setOn(true);
}

void AI_Jumper::onDisable() {
    AI_Brain::onDisable();
    // A boomerang in flight is switched off with him, and onEnable() brings it back.
    if (boomerInstance) boomerInstance->object().setOn(false);
}

void AI_Jumper::onDestroy() {
    AI_Brain::onDestroy();
    if (currentNode) currentNode->Unlock();
}

// --- From state to state

bool AI_Jumper::SetState(AIState newState) {
    if (!AI_Brain::SetState(newState)) return false;
    enter(newState);
    return true;
}

void AI_Jumper::enter(AIState newState) {
    constexpr float rest = 0.5f;
    switch (newState) {
        case AIState::BackStep: return trigger("hop");
        case AIState::Slam:
            land();
            // Set after land(), so it replaces the shorter rest that a catch on landing has just
            // set: 0.5 seconds, not 0.25.
            timer = rest;
            return;
        case AIState::PrepJump:
            logInfo("Wants to jump");
            justShot = false;
            return trigger("jump");
        case AIState::PrepShoot:
            justShot = true;
            // His left hand still holds it if a stagger broke off an earlier throw.
            return trigger(leftHandBoomerang->isEnabled() ? "boomerang_skip" : "boomerang");
        case AIState::Shoot: return sound("BoomerWaitVoice");
        case AIState::Jump: return startLeap();
        default: return;
    }
}

// With the player out of range after a catch, two decisions for a leap take the count from 0 to 2,
// and the third is for a throw, whatever the distance. While the boomerang is out he can only
// leap. justShot outlasts a throw broken off by a stagger, so he then leaps first if the count
// allows.
void AI_Jumper::decideAttack() {
    constexpr int inARow = 2;
    if ((!isInRange() || justShot) && jumpRowCount < inARow) {
        ++jumpRowCount;
        SetState(AIState::PrepJump);
    } else if (!boomerActive) {
        SetState(AIState::PrepShoot);
    } else {
        ++jumpRowCount;
        SetState(AIState::PrepJump);
    }
}

bool AI_Jumper::isInRange() const {
    constexpr float sameHeight = 2;
    if (!PlayerGlobal::instance) return false;
    const Vec3 way = toPlayer();
    const float away = length(way);
    return std::abs(way.y) <= sameHeight && away > minRange && away < maxRange;
}

// Runs on each step of PrepShoot: while the boomerang is still on his head, a player out of range
// turns the throw into a leap. Once it is in his hand, this no longer calls the throw off.
void AI_Jumper::checkShouldJump() {
    constexpr int inARow = 2;
    if (headBoomerang->isEnabled() && !isInRange() && jumpRowCount <= inARow)
        SetState(AIState::PrepJump);
}

void AI_Jumper::GetHit() {
    if (state == AIState::Jump) return;
    trigger("hit");
    if (state == AIState::Idle) SetState(AIState::BackStep);
}

void AI_Jumper::Stagger() {
    constexpr float staggered = 0.25f;
    // Interrupt would stop leap() halfway and skip land(), which restores his layer and ends his
    // invulnerability.
    if (state == AIState::Shoot || state == AIState::Jump) return;
    logInfo("Stagger");
    trigger("stagger");
    timer = staggered;
    SetState(AIState::Interrupt);
}

// --- Each step

void AI_Jumper::onStep() {
    constexpr float aimTime = 0.2f, quickly = 8;
    if (!PlayerGlobal::instance || !IsAlive()) return;
    if (aimTimer > 0) {
        // Falls from 1 to 0 in 0.2 seconds: a step of 0.02 takes off 0.1.
        countDown(aimTimer, Clock::stepTime / aimTime);
        turnToPlayer(quickly);
    }
    countDown(timer, Clock::stepTime);
    act();
    if (ikWeight > 0) ikLook->LookAt(lookTarget, ikWeight);
}

void AI_Jumper::act() {
    constexpr float lookEvery = 5;
    const Vec3 player = playerPosition();
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(fov, false)) {
                SetState(AIState::BackStep);
            } else if (timer <= 0) {
                trigger("look");
                timer = lookEvery + chance().range(0.0f, lookEvery);
            }
            return;
        case AIState::Slam:
        case AIState::Interrupt:
            if (timer <= 0) decideAttack();
            return;
        case AIState::BackStep: return turnToPlayer(4);
        case AIState::PrepJump: return lookAt(player, 2);
        case AIState::PrepShoot: lookAt(player, 2); return checkShouldJump();
        case AIState::Shoot:
            if (boomerInstance) lookAt(boomerInstance->object().position(), -2);
            return;
        case AIState::Jump: return leap();
        default: return;
    }
}

void AI_Jumper::turnToPlayer(float pace) {
    const Vec3 way = -toPlayer();
    control->UpdateRotation(pace * Clock::stepTime, way, 180);
}

/// `handPace`: how fast his hand begins to point there, or with a negative one lets it be.
void AI_Jumper::lookAt(Vec3 place, float handPace) {
    constexpr float following = 10;
    BodySolver::Hand& hand = bipedScript->left;
    hand.weight = hand.turnWeight = clamp01(hand.weight + handPace * Clock::stepTime);
    lookTarget = blend(lookTarget, place, following * Clock::stepTime);
    ikWeight = std::min(ikWeight + Clock::stepTime, 1.0f);
}

// --- Leaps

void AI_Jumper::Anim_DoJump() {
    constexpr float untouchable = 3;  // until he lands
    constexpr int dust = 20;
    // A clip's call that arrives after a stagger or his death must not start a leap.
    if (state == AIState::Interrupt || state == AIState::Dead) return;
    control->AbsorbCurrentAngle();
    dustRing->emit(dust);
    logInfo("EMIT: ", dust);
    SetState(AIState::Jump);
    // land() takes back both the layer and the invulnerability; with a jumpTime of 0.7 that is
    // well before the 3 seconds are over.
    object().setLayer("Corpses");
    dmg->SetInvul(untouchable);
}

void AI_Jumper::startLeap() {
    const Vec3 here = object().position();
    jumpTween = 0;
    // Both ends start out equal, so if no node is found he leaps on the spot and still goes
    // through the whole flight and landing.
    startJump = endJump = here;
    if (currentNode) currentNode->Unlock();
    GameNode* next =
        GameNode::GrabClosestNodeToNear(here, playerPosition(), maxJumpDist, currentNode.get());
    currentNode = next;
    if (!next) return;
    next->Lock();
    endJump = next->object().position();
}

void AI_Jumper::leap() {
    constexpr float turning = 5;
    countDown(ikWeight, 2 * Clock::stepTime);
    turnToPlayer(turning);
    // With a jumpTime of 0.7 a step of 0.02 adds about 0.029, so a leap takes about 35 steps. The
    // cap keeps the curve from being read beyond 1 and ends the leap on its end point.
    jumpTween = std::min(jumpTween + Clock::stepTime / jumpTime, 1.0f);
    object().setPosition(blend(startJump, endJump, jumpCurve(jumpTween)));
    if (jumpTween >= 1) SetState(AIState::Slam);
}

void AI_Jumper::land() {
    ScreenShake::ShakeXY(4, 20, 12, 0, &object());
    sound("BoomerLand");
    sound("BoomerWaitVoice");
    const Vec3 ground = dustRing->object().position();
    spawn(slamImpactPrefab, ground, turnAbout(axis::right, -90));
    object().setLayer("Enemy");
    dmg->SetInvul(0);
    // This runs inside SetState(Slam), so the change to Shoot is nested in it. A boomerang that
    // came back during the leap is caught here and he stays in Slam; for one still out he waits in
    // Shoot.
    if (shouldCatch)
        catchBoomerang();
    else if (boomerActive)
        SetState(AIState::Shoot);
    rumbleFrom(object().position(), 1, 0.15f, 30);
}

// --- The boomerang

void AI_Jumper::showBoomerang(Hand where) {
    headBoomerang->setEnabled(where == Hand::head);
    leftHandBoomerang->setEnabled(where == Hand::left);
    rightHandBoomerang->setEnabled(where == Hand::right);
}

void AI_Jumper::Anim_BoomerangStart() {
    if (state == AIState::PrepShoot) showBoomerang(Hand::left);
}

void AI_Jumper::Anim_BoomerThrow() {
    // If a stagger has ended PrepShoot meanwhile, a late call from the clip must not throw.
    if (state != AIState::PrepShoot) return;
    throwBoomerang();
    showBoomerang(Hand::none);
    setBool("has_boomer", true);
    boomerActive = true;
    SetState(AIState::PrepJump);
}

void AI_Jumper::throwBoomerang() {
    constexpr float ahead = 20, chest = 1.5f;
    sound("BoomerThrow");
    const auto thrown = spawn(boomerangPrefab, boomTransform->position());
    boomerInstance = thrown ? thrown->get<Boomerang>() : nullptr;
    if (!boomerInstance) return;
    thrown->setLocalScale(object().localScale());
    boomerInstance->Throw(object(),
                          object().position() + object().forward() * ahead + axis::up * chest,
                          boomTransform->eulerAngles().y);
}

/// Once he has crouched for a leap, his landing catches it.
void AI_Jumper::MSG_BoomReturn() {
    shouldCatch = true;
    if (jumpTween >= 1 && state != AIState::PrepJump) catchBoomerang();
}

void AI_Jumper::catchBoomerang() {
    shouldCatch = boomerActive = false;
    jumpRowCount = 0;
    setBool("has_boomer", false);
    anim->play("Boomer_catch");
    Anim_GrabBoomerangOnReturn();
}

void AI_Jumper::Anim_GrabBoomerangOnReturn() {
    constexpr float rest = 0.25f;
    sound("BoomerGrab");
    showBoomerang(Hand::right);
    ikWeight = 0.5f;
    timer = rest;
}

// act() has no timer for Shoot, so after a catch on the ground this call gets him out of it. The
// head must show the boomerang first, because checkShouldJump() tests for it; if that orders a
// leap, a second decision would interfere.
void AI_Jumper::Anim_SnapBoomerangBackOn() {
    showBoomerang(Hand::head);
    checkShouldJump();
    if (state != AIState::PrepJump) decideAttack();
}
