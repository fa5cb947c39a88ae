// The grunt's blow, his hop back and his leap. Clips tell when each of them begins and ends.
#include "engine/physics/body.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/footing.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/core/globals.h"
#include "game/enemies/fighters/ai_grunt.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/melee/slash_ring.h"

// --- The blow

void AI_Grunt::startAttack() {
    // Without a living player he goes to Idle, which also ends the combat.
    const bool hasTarget = PlayerGlobal::instance && PlayerGlobal::instance->IsAlive();
    SetState(hasTarget ? AIState::Attack : AIState::Idle);
}

// All grunts share latestAttacker, which names the one who began last. He winds up as long as he
// is in Attack with attackTimer at 0; when StartAttackAnimation sets it, the next one may begin.
bool AI_Grunt::isAnotherWindingUp() const {
    const AI_Grunt* other = latestAttacker.get();
    return takesTurns && other && other != this && other->isActive() &&
           other->state == AIState::Attack && other->attackTimer <= 0;
}

void AI_Grunt::beginAttack() {
    latestAttacker = this;
    attackTimer = hitCheckTimer = 0;  // the last one may have been cut short
    trigger(doRunningAttackNext ? "run_attack" : "attack");
    if (doRunningAttackNext) sound("Grunt_DashAttackStart");
    sound("MeleeEnemyCharge");
    // Starts exactly on the player, so that no aim is left over from the blow before.
    trackedAimVector = awayFromPlayer();
}

void AI_Grunt::updateAttack() {
    constexpr float aim = 0.1f;
    // attackTimer splits the state in two. At 0 he winds up and keeps turning to the player; above
    // 0 his direction is fixed and the blow can hurt.
    if (attackTimer <= 0) return aimAttack(aim);
    if (hitCheckTimer > 0) hit();
    countDown(attackTimer, Clock::stepTime);
}

void AI_Grunt::aimAttack(float lerp) {
    constexpr float whileRunning = 0.1f, follow = 2;  // a second
    control->UpdateRotation(doRunningAttackNext ? lerp * whileRunning : lerp, awayFromPlayer(),
                            attackRotationOffset);
    // The direction of the run lags behind the player, so one who steps aside late is missed. His
    // turning is slowed to a tenth for the same run: 0.1 becomes 0.01 a step.
    trackedAimVector = blend(trackedAimVector, awayFromPlayer(), follow * Clock::stepTime);
    if (doRunningAttackNext) control->TakeMovementInput(-unit(trackedAimVector), 1);
}

void AI_Grunt::StartAttackAnimation() {
    constexpr float lastAim = 0.3f, blowTime = 1;
    // One last, stronger correction before the direction is fixed.
    aimAttack(lastAim);
    attackTimer = blowTime;
    sound("MeleeEnemyAttack");
}

void AI_Grunt::ApplyDamage() {
    constexpr float hurtsFor = 0.2f;
    if (slashMesh) slashMesh->Trigger(1);
    hitCheckTimer = hurtsFor;
    // Cleared at the blow and not at its start, because aimAttack needs the flag during the whole
    // run.
    doRunningAttackNext = false;
}

/// The player can't be hurt twice within one blow: he is safe for a while after the first hit.
void AI_Grunt::hit() {
    countDown(hitCheckTimer, Clock::stepTime);
    // The reach grows with his size: a hitRadius of 1 at a scale of 1.5 reaches 1.5.
    strikePlayer(object(), weaponHitbox->position(), hitRadius * object().worldScale().x);
}

void AI_Grunt::EndAttackAnimation() {
    if (state == AIState::Feared) return;  // since the middle of the blow
    control->AbsorbCurrentAngle();
    if (!tryBackstep(backstepChanceAfterAttack)) revertToChase();
}

// --- The hop back

void AI_Grunt::letClipsMoveHim() {
    // The body's speed, the control's speed and the path would each go on pushing him beside the
    // clip, so all three are stopped.
    setRootMotion(true);
    body->setVelocity(Vec3(0));
    control->SetVelocity(Vec3(0));
    pathfinder->StopMovement();
}

bool AI_Grunt::tryBackstep(float chanceToDoIt) {
    constexpr float near = 2;  // attack ranges
    // With a range of 3.5 he hops back only from a player nearer than 7. A false result tells the
    // caller to find him something else to do.
    if (chanceToDoIt <= 0 || playerDistance() >= attackRange * near) return false;
    if (chance().value() >= chanceToDoIt) return false;
    attackTimer = 0;
    letClipsMoveHim();
    // Must be reset before the state begins: left at true from the last hop, it would make act
    // switch the clip's movement off.
    finishedBackstep = false;
    return SetState(AIState::BackStep);
}

void AI_Grunt::EndBackstep() {
    finishedBackstep = true;
    setRootMotion(false);
    revertToChase();
}

// --- The leap

bool AI_Grunt::wantsToLeap() const {
    constexpr float margin = 2;
    // JumpAttackEnd calls revertToChase while he is still in Jump, so without the first test one
    // leap could follow straight on another.
    if (state == AIState::Jump || jumpAttackRange <= 0) return false;
    const float away = playerDistance();
    // With an attackRange of 3.5 and a jumpAttackRange of 8 he leaps from between 5.5 and 10 away.
    // The look for a free line comes last, when all else has agreed.
    return away > attackRange + margin && away < jumpAttackRange + margin &&
           chance().value() < jumpAttackChance && CanSeePoint(playerPosition() + axis::up);
}

void AI_Grunt::doJumpAttack() {
    if (!SetState(AIState::Jump)) return;
    inAir = false;  // the last one may have been cut short
    trigger("jump_attack");
    pathfinder->StopMovement();
}

void AI_Grunt::JumpAttackStart() {
    constexpr float shorter = 0.5f;
    inAir = true;
    jumpAttackTimer = 0;
    jumpStart = object().position();
    const Vec3 way = playerPosition() - jumpStart;
    // The goal is fixed at take-off. A player 6 away with a gap of 1 gives 5, and the loop takes
    // off 0.5 at a time until there is footing; if it finds none, he leaps on the spot.
    float length = std::clamp(glm::length(way) - jumpAttackGap, 0.0f, jumpAttackRange);
    while (length > 0 && !isFooting(jumpStart + unit(way) * length)) length -= shorter;
    jumpEnd = jumpStart + unit(way) * std::max(length, 0.0f);
}

void AI_Grunt::fly() {
    constexpr float turning = 5;  // a second
    if (!inAir) return;
    // Runs from 0 to 1 in maxJumpAttackTime: with 0.5 seconds, a step of 0.02 adds 0.04.
    jumpAttackTimer += Clock::stepTime / maxJumpAttackTime;
    object().setPosition(blend(jumpStart, jumpEnd, jumpXZCurve(jumpAttackTimer)) +
                         axis::up * jumpHeight * jumpCurve(jumpAttackTimer));
    // His position is set directly, so speed left in the body or the control would carry him off
    // the curve.
    body->setVelocity(Vec3(0));
    control->SetVerticalSpeed(0);
    control->UpdateRotation(turning * Clock::stepTime, jumpStart - jumpEnd, 180);
    lookIk->SetWeight(0);
    if (jumpAttackTimer >= 1) land();
}

void AI_Grunt::land() {
    constexpr float ahead = 2, depth = 4, pause = 1, rumbleRange = 30;
    // Ends the flight but not the state: fly does nothing from now on, and he stays in Jump until
    // the clip calls JumpAttackEnd.
    inAir = false;
    timer = pause;
    ScreenShake::Shake(6, 8, 0);
    rumbleFrom(object().position(), 0.8f, 0.15f, rumbleRange);
    sound("Grunt_JumpAttackLand");
    if (!jumpSlamImpactTemplate || !Globals::instance) return;
    const Vec3 front = object().position() + object().forward() * ahead;
    // Looks for the ground up to 4 below the point before him; without any, the impact appears at
    // that point itself.
    const auto ground = physics::ray(front, -axis::up, depth, Globals::instance->solidLayers);
    spawn(jumpSlamImpactTemplate, ground ? ground->point : front, fromEuler({-90, 0, 0}));
}

void AI_Grunt::JumpAttackEnd() { revertToChase(); }
