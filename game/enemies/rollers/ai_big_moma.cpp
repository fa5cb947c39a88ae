/*
 * Splits a boss into one component that carries out births and leaps and one that chooses them.
 * The mood works while the brain is idle: it engages, turns her to the player, lets the rest run
 * out and triggers a clip. The clip's event calls act, which sets the brain's state. The brain
 * finds its own way back to Idle, a second after a birth or on landing, and the mood takes over
 * again.
 */
#include "game/enemies/rollers/ai_big_moma.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/player_global.h"
#include "game/ai/turning.h"
#include "game/core/spawn_part.h"
#include "game/enemies/rollers/ai_roller.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(AI_BigMoma, AI_Brain,
          FIELDS(jumpCurve, jumpTime, jumpHeight, landingSlamTemplate, spawnChildTemplate))
COMPONENT(BigMomaMood, Component,
          FIELDS(restTime, maxChildren, turnSpeed)
              CALLS(Anim_GiveBirth, Anim_Leap, GetHit, OnDeath))

void AI_BigMoma::onStart() {
    AI_Brain::onStart();
    need(*this, body);
}

bool AI_BigMoma::SetState(AIState newState) {
    constexpr float birthTime = 1;
    // A refused change must not bear a child or restart the leap.
    if (!AI_Brain::SetState(newState)) return false;
    if (newState == AIState::BirthChild) {
        // The child comes at once; the timer only holds her in this state for a second.
        timer = birthTime;
        spawnChild();
    } else if (newState == AIState::JumpSlam) {
        jumpTween = 0;
        // Without a player the goal stays her own place, and she leaps on the spot.
        jumpStart = jumpTarget = object().position();
        if (PlayerGlobal::instance) jumpTarget = playerPosition();
    }
    return true;
}

void AI_BigMoma::spawnChild() {
    constexpr float ahead = 2, above = 3;
    constexpr float steepness = 5, speed = 20;
    const Vec3 forward = object().forward();
    AI_Roller* roller = spawnPart<AI_Roller>(
        spawnChildTemplate, object().position() + forward * ahead + axis::up * above,
        object().rotation());
    if (!roller) return;
    roller->GetBorn((forward + axis::up * steepness) * speed);
    // Nothing here takes a child out again, so whoever counts them must test each one, as prepare
    // does.
    children.emplace_back(roller);
}

void AI_BigMoma::onStep() {
    countDown(timer, Clock::stepTime);
    if (state == AIState::BirthChild && timer <= 0) SetState(AIState::Idle);
    if (state == AIState::JumpSlam) updateJump();
}

/// She still follows the player during the first half.
void AI_BigMoma::updateJump() {
    constexpr float followed = 0.4f;  // of the way to him, a step
    jumpTween += Clock::stepTime / jumpTime;
    if (jumpTween < 0.5f && PlayerGlobal::instance)
        jumpTarget = blend(jumpTarget, playerPosition(), followed);
    // Clamped, so that the last step ends exactly on the goal.
    jumpTween = std::min(jumpTween, 1.0f);
    // The leap sets her place itself; speed from gravity or a push must not add to it.
    body->setVelocity(Vec3(0));
    body->moveTo(blend(jumpStart, jumpTarget, jumpTween) +
                 axis::up * jumpCurve(jumpTween) * jumpHeight);
    if (jumpTween >= 1) land();
}

void AI_BigMoma::land() {
    ScreenShake::ShakeXY(4, 20, 10, 0);
    spawn(landingSlamTemplate, jumpTarget, fromEuler({-90, 0, 0}));
    SetState(AIState::Idle);
}

// --- BigMomaMood

void BigMomaMood::onStart() {
    need(*this, brain);
    timer = restTime;
}

void BigMomaMood::onStep() {
    if (!PlayerGlobal::instance || brain->IsPaused()) return;
    const AI_Brain::AIState state = brain->GetState();
    // Set before the test for Idle, or the flag would stay on in the clip's other states.
    if (brain->anim) brain->anim->setBool("leaping", state == AI_Brain::AIState::JumpSlam);
    if (state != AI_Brain::AIState::Idle) return;
    if (!brain->isEngaged) {
        if (brain->CanSeePlayer(brain->fov, false)) brain->EngageCombat();
        return;
    }
    turnToPlayer();
    // While a clip announces the deed she still turns, but the rest doesn't count.
    if (isPreparing) return;
    countDown(timer, Clock::stepTime);
    if (timer <= 0) prepare();
}

void BigMomaMood::turnToPlayer() {
    const Vec3 way = PlayerGlobal::instance->object().position() - object().position();
    turnToFace(object(), way, turnSpeed * Clock::stepTime);
}

void BigMomaMood::prepare() {
    const auto living =
        std::count_if(brain->children.begin(), brain->children.end(),
                      [](const Ref<AI_Roller>& child) { return child && child->IsAlive(); });
    // Births and leaps take turns while there is room. At maxChildren living ones she leaps each
    // time, and the next birth comes once one of them has died.
    gaveBirth = !gaveBirth && living < maxChildren;
    // Cleared by act alone, so both clips have to send their event or she prepares nothing more.
    isPreparing = true;
    if (brain->anim) brain->anim->setTrigger(gaveBirth ? "birth" : "leap");
}

void BigMomaMood::act(AI_Brain::AIState deed) {
    isPreparing = false;
    // Starts with the deed, but onStep counts it only in Idle, so the rest is a full one after she
    // is done.
    timer = restTime;
    brain->SetState(deed);
}

void BigMomaMood::GetHit() {
    if (!brain->isEngaged) brain->EngageCombat();
}

void BigMomaMood::OnDeath() {
    brain->DisengageCombat();
    // Not Idle, so onStep begins no further deed.
    brain->SetState(AI_Brain::AIState::Dead);
    if (brain->anim) brain->anim->setBool("dead", true);
}
