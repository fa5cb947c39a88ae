#include "game/enemies/swordsmen/ai_samurai.h"

#include "engine/physics/physics.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/turning.h"
#include "game/core/globals.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(AI_Samurai, AI_Wanderer,
          FIELDS(leftSword, rightSword, shockwavePrefab, shockSlashPrefab, attackRange, hitRadius,
                 backstepTime, backstepAccelCurve, dashTime, dashSpeedCurve)
              CALLS(startAttack, Stagger))

namespace {

// How he holds a sword, in degrees: it hangs from his shoulder and points up where it isn't turned.
constexpr Vec3 neutral_left{-113, 0, -25}, neutral_right{-113, 0, 25};
constexpr Vec3 prep_left{40, 0, 0}, prep_right = prep_left;
constexpr Vec3 slam_left{-120, 0, 0}, slam_right = slam_left;
constexpr Vec3 dashslash{-90, 45, 0}, dashslashafter{90, 45, 0};

constexpr int roundsOver = 6;  // blows

}  // namespace

void AI_Samurai::onStart() {
    AI_Wanderer::onStart();
    need(*this, control, hunter);
    maxSpeed = control->maxSpeed;
    left.object = leftSword;
    right.object = rightSword;
    hold(neutral_left, neutral_right);
}

// --- From state to state

bool AI_Samurai::SetState(AIState newState) {
    if (!AI_Wanderer::SetState(newState)) return false;
    const bool walks = newState == AIState::ChaseToAttack || newState == AIState::PrepDash;
    const bool slides = newState == AIState::BackStep || newState == AIState::Dash;
    control->SetShouldUpdateRotation(walks);
    control->SetCanLimitVelocity(!slides);
    setBool("walk", walks);
    enter(newState);
    return true;
}

void AI_Samurai::enter(AIState newState) {
    constexpr float cooldown = 6, creeping = 0.4f;
    switch (newState) {
        case AIState::PrepAttack: return prepare();
        case AIState::Attack: return strike();
        case AIState::SwordSlam: return slam();
        case AIState::BackStep:
            trackPlayer();
            turn(1);
            stopWalking();
            backstepTween = 0;
            timer = 1;
            return;
        case AIState::PrepDash:
            dashCooldown = cooldown;
            control->maxSpeed = maxSpeed * creeping;
            timer = 1;
            dashTween = 0;
            sound("SamuraiPrepDash");
            return hold(dashslash, dashslash);
        case AIState::Dash:
            trackPlayer();
            turn(1);
            stopWalking();
            control->maxSpeed = maxSpeed;
            sound("SamuraiDash");
            hold(dashslashafter, dashslashafter);
            return;
        default: return;
    }
}

void AI_Samurai::chooseNext() {
    const bool isTired = attackCount >= roundsOver;
    if (playerDistance() < attackRange) {
        SetState(isTired ? AIState::BackStep : AIState::PrepAttack);
        return;
    }
    attackIndex = 0;
    SetState(isTired ? AIState::BackStep : AIState::ChaseToAttack);
}

void AI_Samurai::chooseSlamOrDash() {
    constexpr int slams = 50;  // percent
    if (dashCooldown <= 0 && chance().range(0, 100) > slams) {
        SetState(AIState::PrepDash);
        return;
    }
    hold(prep_left, prep_right);
    sound("SamuraiPrepSlam");
    timer = 1;
    SetState(AIState::PrepSwordSlam);
}

// --- Each step

void AI_Samurai::onStep() {
    countDown(timer, Clock::stepTime);
    countDown(dashCooldown, Clock::stepTime);
    if (PlayerGlobal::instance) act();
}

void AI_Samurai::act() {
    constexpr float aiming = 3, slamAiming = 0.25f;  // a second; a step
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(false)) chooseNext();
            return;
        case AIState::ChaseToAttack:
            chase(1);
            if (playerDistance() < attackRange) SetState(AIState::PrepAttack);
            return;
        case AIState::PrepAttack:
            trackPlayer();
            turn(aiming * Clock::stepTime);
            if (timer <= 0) SetState(AIState::Attack);
            return;
        case AIState::Attack:
            if (timer > 0) return;
            hold(neutral_left, neutral_right);
            return chooseNext();
        case AIState::PrepSwordSlam:
            trackPlayer();
            turn(slamAiming);
            if (timer <= 0) SetState(AIState::SwordSlam);
            return;
        case AIState::SwordSlam:
            if (timer <= 0) chooseNext();
            return;
        case AIState::BackStep: return stepBack();
        case AIState::PrepDash:
            if (timer > 0 || !CanSeePlayer(false)) return chase(4);
            SetState(AIState::Dash);
            return;
        case AIState::Dash: return dash();
        default: return;
    }
}

void AI_Samurai::chase(float minRange) {
    pathfinder->MoveToPoint(hunter->GetLastKnownPlayerPosition(), minRange);
}

void AI_Samurai::stopWalking() { pathfinder->StopMovement(); }

void AI_Samurai::trackPlayer() {
    if (PlayerGlobal::instance) lastKnownTargetPos = playerPosition();
}

void AI_Samurai::turn(float share) {
    turnToFace(object(), object().position() - lastKnownTargetPos, share);
    control->AbsorbCurrentAngle();
}

// --- Back, and at him

/// By his velocity, so that walls stop him.
void AI_Samurai::slide(Vec3 way) { control->SetVelocity(way / Clock::stepTime); }

void AI_Samurai::stepBack() {
    if (timer <= 0) {
        slide(Vec3(0));
        return chooseSlamOrDash();
    }
    backstepTween += Clock::stepTime / backstepTime;
    slide(object().forward() * backstepAccelCurve(backstepTween));
}

void AI_Samurai::dash() {
    constexpr float beforeWall = 2;
    dashTween += Clock::stepTime / dashTime;
    slide(front() * dashSpeedCurve(dashTween));
    if (Globals::instance && physics::ray(object().position() + axis::up * 0.5f, front(),
                                          beforeWall, Globals::instance->solidLayers))
        dashTween = 1;
    if (dashTween < 1) return;
    slide(Vec3(0));
    hold(neutral_left, neutral_right);
    chooseNext();
}

// --- His blows

void AI_Samurai::prepare() {
    constexpr float windUp = 0.4f;
    stopWalking();
    timer = windUp;
    if (attackIndex != 1) hold(left, prep_left);
    if (attackIndex != 0) hold(right, prep_right);
    sound("SamuraiPrepAttack");
}

/// The third blow, with both swords, is only for show: it ends the round and leaves him open.
void AI_Samurai::strike() {
    constexpr float rest = 0.4f, longRest = 1;
    turn(1);
    ScreenShake::ShakeXY(4, 10, 8, 0, &object());
    sound("SamuraiSwing");
    timer = attackIndex == 2 ? longRest : rest;
    if (attackIndex != 1) swing(left, slam_left);
    if (attackIndex != 0) swing(right, slam_right);
    if (attackIndex == 0) cut(left);
    if (attackIndex == 1) cut(right);
    ++attackCount;
    attackIndex = (attackIndex + 1) % 3;
}

void AI_Samurai::slam() {
    constexpr float ahead = 4, rest = 2;
    attackCount = 0;
    const float yaw = object().eulerAngles().y;
    if (shockwavePrefab)
        spawn(shockwavePrefab, object().position() + front() * ahead, fromEuler({-90, yaw, 0}));
    shootSlashes();
    ScreenShake::ShakeXY(6, 16, 16, 0, &object());
    sound("SamuraiSlam");
    swing(left, slam_left);
    swing(right, slam_right);
    cut(left);
    cut(right);
    turn(1);
    timer = rest;
}

void AI_Samurai::shootSlashes() {
    constexpr float ahead = 4, above = 2, spread = 30;
    const Vec3 from = object().position() + axis::up * above + front() * ahead;
    for (const float aside : {0.0f, -spread, spread}) {
        const Quat turned = turnAbout(axis::up, aside);
        const auto slash = spawn(shockSlashPrefab, from, turned * object().rotation());
        if (auto* bullet = slash ? slash->get<Bullet>() : nullptr)
            bullet->Shoot(turned * front(), 1);
    }
}

// --- His swords

void AI_Samurai::hold(Sword& sword, Vec3 pose) {
    constexpr float speed = 900;
    sword.pose = fromEuler(pose);
    sword.speed = speed;
}

void AI_Samurai::hold(Vec3 leftPose, Vec3 rightPose) {
    hold(left, leftPose);
    hold(right, rightPose);
}

void AI_Samurai::swing(Sword& sword, Vec3 pose) {
    constexpr float speed = 2600;
    hold(sword, pose);
    sword.speed = speed;
}

void AI_Samurai::onFrame() {
    for (const Sword* sword : {&left, &right})
        if (sword->object)
            sword->object->setLocalRotation(turnTowards(sword->object->localRotation(), sword->pose,
                                                        sword->speed * Clock::frameTime()));
}

/// Where the tip will be at the end of the swing, a moment from now.
void AI_Samurai::cut(const Sword& sword) const {
    constexpr float ahead = 0.5f;
    const SceneObject* tip = sword.object ? sword.object->child(0) : nullptr;
    if (!tip) return;
    const Vec3 shoulder = sword.object->position();
    const Quat turned = sword.object->parent() ? sword.object->parent()->rotation() : noTurn;
    const Vec3 place =
        shoulder + turned * sword.pose * (tip->localPosition() * sword.object->worldScale());
    for (const Strike::Target& one : Strike(place, hitRadius, front(), ahead))
        if (one->object().tag == "Player")
            one->ReceiveDamage({.from = shoulder, .at = one.hit.point});
}
