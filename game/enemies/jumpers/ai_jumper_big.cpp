/*
 * Drives an enemy who leaps between GameNodes, slams the ground and throws. PrepJump and Slam only
 * fire the jump trigger and wait for Jump(), which picks a node and calls takeOff(); fly() then
 * carries him on each step of JumpSlam until LandAnimation() picks a throw or Idle. A throw passes
 * through PrepShoot and Shoot by timer, back to decideAttack(). jumpAttack tells a slam from a
 * plain leap along the way. AI_Jumperold has its own reach, choice of node and shaking, and a shot
 * besides.
 */
#include "game/enemies/jumpers/ai_jumper_big.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/game_node.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(AI_JumperBig, AI_Brain,
          FIELDS(jumpRange, jumpCurve, jumpHeight, jumpTime, jumpScale, slamTime, slamHeightScale,
                 boomerangPrefab, slamPrefab)
              CALLS(StartFight, GetHit, Jump, LandAnimation, startAttack))
COMPONENT(AI_Jumperold, AI_JumperBig, FIELDS(shotPrefab) CALLS(Shoot))

void AI_JumperBig::onStart() {
    AI_Brain::onStart();
    need(*this, body, lookIk, anim);
    // fly() sets his position itself, and simulated forces would pull against it.
    body->isKinematic = true;
}

void AI_JumperBig::onDestroy() {
    AI_Brain::onDestroy();
    if (currentNode) currentNode->Unlock();
}

// --- From state to state

bool AI_JumperBig::SetState(AIState newState) {
    constexpr float rest = 1;
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("NEW STATE: ", enumName(newState));
    if (newState == AIState::PrepShoot) timer = rest;
    // JumpSlam isn't among these, so takeOff() leaves the choice between slam and leap as it was
    // made here.
    if (newState == AIState::Slam || newState == AIState::PrepJump) {
        jumpAttack = newState == AIState::Slam;
        trigger("jump");
    }
    return true;
}

/// From now on he needn't see the player, who may step back and return.
void AI_JumperBig::StartFight() {
    logInfo("START FIGHT");
    SetAlwaysKnowWherePlayerIs(true);
    EngageCombat();
    SetState(AIState::PrepJump);
}

/// Also when he has lost sight of the player meanwhile. At who is too far away for a fight he throws.
void AI_JumperBig::GetHit() {
    // In a fight a hit changes his state only from Idle, so it can't cut short a leap or a throw.
    if (IsInCombat() && state != AIState::Idle) return;
    EngageCombat();
    isNearEnough() ? decideAttack() : void(SetState(AIState::PrepShoot));
}

void AI_JumperBig::decideAttack() {
    constexpr float besideHim = 5;
    constexpr int slams = 75;  // percent of the times
    if (!isNearEnough()) {
        SetState(AIState::Idle);
        return;
    }
    const float away = playerDistance();
    logInfo("dist: ", away);
    const bool slam = away < besideHim && chance().range(0, 100) < slams;
    SetState(slam ? AIState::Slam : AIState::PrepJump);
}

bool AI_JumperBig::isNearEnough() const { return playerDistance() < jumpRange; }

bool AI_JumperBig::isAtPlayersHeight() const { return std::abs(toPlayer().y) < heightTolerance(); }

// --- Each step

void AI_JumperBig::onStep() {
    if (!PlayerGlobal::instance || !IsAlive()) return;
    countDown(timer, Clock::stepTime);
    act();
    lookAtPlayer();
}

void AI_JumperBig::act() {
    constexpr float afterThrow = 2.5f;
    switch (state) {
        case AIState::Idle:
            if (!isAtPlayersHeight() || !CanSeePlayer(fov, false)) return;
            if (!IsInCombat()) EngageCombat();
            return decideAttack();
        case AIState::Shoot:
            if (timer <= 0) decideAttack();
            return;
        case AIState::PrepShoot:
            if (timer > 0) return;
            // SetState() touches the timer only for PrepShoot, so this value lasts into Shoot.
            // With the 1 second before it, a throw takes 3.5 seconds up to the next decision.
            timer = afterThrow;
            throwBoomerang();
            SetState(AIState::Shoot);
            return;
        case AIState::JumpSlam: return fly();
        default: return;
    }
}

void AI_JumperBig::lookAtPlayer() {
    if (IsInCombat() && CanSeePlayer(false)) lookIk->LookAt(playerPosition(), 1);
}

void AI_JumperBig::throwBoomerang() {
    constexpr float overhead = 2;
    spawn(boomerangPrefab, object().position() + axis::up * overhead);
}

// --- Leaps

void AI_JumperBig::Jump() {
    constexpr float tooClose = 10, shortest = 1;
    const Vec3 here = object().position();
    // Within 10 units he searches around a point 10 units away from him on the side opposite the
    // player: with him at 0 and the player at 4, around -10. From farther off he searches around
    // himself.
    const float back = playerDistance() <= tooClose ? tooClose : 0;
    const Vec3 near = here - unit(toPlayer()) * back;
    GameNode* next = findNode(near);
    if (currentNode) currentNode->Unlock();
    currentNode = next;
    const Vec3 target = next ? next->GetPosition() : here;
    if (next) next->Lock();
    logInfo("JumpTo: ", target, " From: ", here);
    // With no node found and the player more than 10 units off, target and near are both where he
    // stands, so the distance is 0 and he gives up the jump.
    if (distance(target, near) < shortest) {
        SetState(AIState::Idle);
        return;
    }
    takeOff(jumpAttack ? here : target);
}

GameNode* AI_JumperBig::findNode(Vec3 near) const {
    return GameNode::GrabNode(near, jumpRange, false);
}

void AI_JumperBig::takeOff(Vec3 target) {
    jumpStart = object().position();
    jumpTarget = target;
    jumpAngleStart = object().eulerAngles().y;
    jumpTween = 0;
    setBool("in_air", true);
    SetState(AIState::JumpSlam);
}

/// The ground shakes until his clip has brought him to his feet.
void AI_JumperBig::fly() {
    constexpr float peak = 0.5f;
    // Chosen anew on each step: once endsInSlam() has set jumpAttack in mid-flight, the steps
    // after it use the slam's time and height.
    const float time = jumpAttack ? slamTime : jumpTime;
    const float height = jumpAttack ? slamHeightScale : jumpScale;
    turnInFlight();
    jumpTween = std::min(jumpTween + Clock::stepTime / time, 1.0f);
    // This is set on the last step as well, so land() has to come after it to clear it.
    if (jumpTween > peak) anim->setBool("falling", true);
    object().setPosition(blend(jumpStart, jumpTarget, jumpCurve(jumpTween)) +
                         axis::up * jumpHeight(jumpTween) * height);
    if (jumpTween >= 1)
        land();
    else if (endsInSlam())
        jumpAttack = true;
}

void AI_JumperBig::turnInFlight() {
    // Measured from the landing place and not from where he is now, so that he has turned towards
    // the player by the time he comes down.
    const Vec3 way = playerPosition() - jumpTarget;
    const float angle = blendAngle(jumpAngleStart, heading(way), jumpTween);
    object().setRotation(turnAbout(axis::up, angle));
    if (control) control->AbsorbCurrentAngle();
}

void AI_JumperBig::land() {
    setBool("in_air", false);
    setBool("falling", false);
    shakeGround();
    if (!jumpAttack || !slamPrefab) return;
    if (endsInSlam()) logInfo("SLAM IMPACT");
    // The state stays JumpSlam and jumpTween stays 1 until LandAnimation(), so land() runs again
    // on each step till then; clearing this lets only the first of them spawn the slam.
    jumpAttack = false;
    spawn(slamPrefab, object().position(), turnAbout(axis::right, -90));
}

void AI_JumperBig::shakeGround() const { ScreenShake::ShakeXY(4, 12, 8, 0); }

void AI_JumperBig::LandAnimation() {
    constexpr float reach = 24;
    const bool canThrow = playerDistance() < reach && isAtPlayersHeight();
    SetState(canThrow ? AIState::PrepShoot : AIState::Idle);
}

void AI_JumperBig::startAttack() {
    SetState(isAtPlayersHeight() ? AIState::PrepShoot : AIState::Idle);
}

// --- The old one

bool AI_Jumperold::isNearEnough() const {
    constexpr float reach = 24;
    // Takes the place of jumpRange in decideAttack() and GetHit(); findNode() below still searches
    // with jumpRange.
    return playerDistance() < reach;
}

GameNode* AI_Jumperold::findNode(Vec3 near) const {
    return GameNode::GrabFurthestNode(near, jumpRange);
}

void AI_Jumperold::shakeGround() const { ScreenShake::ShakeXY(2, 5, 8, 0); }

void AI_Jumperold::Shoot() {
    constexpr float spread = 20;
    const float aside = chance().range(-spread, spread);
    // Up to 20 degrees to either side of the straight line to the player. The same vector, 1 unit
    // long, also sets where the bullet starts, so it leaves from the side it flies to.
    const Vec3 way = turnAbout(axis::up, aside) * unit(toPlayer());
    if (auto* bullet = spawnPart<Bullet>(shotPrefab, object().position() + way + axis::up))
        bullet->Shoot(way, 1);
    sound("JumperOldSpit");
}
