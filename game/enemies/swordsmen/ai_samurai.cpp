/*
 * Runs the fight as one endless coroutine, fight, which awaits a smaller one for each move and
 * goes on by one step at a time from onStep. The moves announce themselves through SetState, which
 * sets walking, turning and speed limits to suit. The swords run beside this: a move only sets a
 * pose and a speed, and onFrame turns them there. Hits don't wait for that, since cut works out
 * where the tip will end up.
 */
#include "game/enemies/swordsmen/ai_samurai.h"

#include "engine/physics/physics.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/turning.h"
#include "game/core/globals.h"
#include "game/core/spawn_part.h"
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
    // Kept because dash lowers the limit in control for its wind-up and has to put it back.
    maxSpeed = control->maxSpeed;
    left.object = leftSword;
    right.object = rightSword;
    hold(neutral_left, neutral_right);
    moves.begin(fight(state));
}

// --- The fight

bool AI_Samurai::SetState(AIState newState) {
    if (!AI_Wanderer::SetState(newState)) return false;
    const bool walks = newState == AIState::ChaseToAttack || newState == AIState::PrepDash;
    const bool slides = newState == AIState::BackStep || newState == AIState::Dash;
    // The controller turns him only while he walks; in the other moves turn does it.
    control->SetShouldUpdateRotation(walks);
    // A slide sets his velocity outright, so the usual limit is lifted for it.
    control->SetCanLimitVelocity(!slides);
    setBool("walk", walks);
    if (newState == AIState::Dead)
        moves.stop();
    else if (!moves.isRunning())  // others want something else of him
        moves.begin(fight(newState));
    return true;
}

void AI_Samurai::onStep() {
    countDown(dashCooldown, Clock::stepTime);
    // Without a player the fight stands still where it is, while the cooldown runs on.
    if (PlayerGlobal::instance) moves.step();
}

// Starts with what fits the given state: a walk, a blow at once, or from Idle a wait until he sees
// the player. Other states go straight into the loop.
Move AI_Samurai::fight(AIState from) {
    constexpr int slams = 50;  // percent
    if (from == AIState::ChaseToAttack) co_await comeClose();
    if (from == AIState::PrepAttack) co_await blow();
    for (bool sees = from != AIState::Idle; !sees; sees = CanSeePlayer(false)) co_await nextStep;
    for (;;) {
        const bool isFar = playerDistance() >= attackRange;
        // Out of reach, the round starts over with the left sword, but attackCount keeps the blows
        // already struck.
        if (isFar) attackIndex = 0;
        if (attackCount >= roundsOver) {
            co_await stepBack();
            // Only slam resets attackCount. After a dash the loop therefore comes back here, he
            // steps back again, and as long as the cooldown of 6 seconds is still running he
            // slams.
            if (dashCooldown <= 0 && chance().range(0, 100) > slams)
                co_await dash();
            else
                co_await slam();
        } else {
            if (isFar) co_await comeClose();
            co_await blow();
        }
    }
}

Move AI_Samurai::comeClose() {
    SetState(AIState::ChaseToAttack);
    // Takes at least one step, and renews the goal in each, since the player moves on.
    do {
        co_await nextStep;
        chase(1);
    } while (playerDistance() >= attackRange);
}

void AI_Samurai::chase(float minRange) {
    pathfinder->MoveToPoint(hunter->GetLastKnownPlayerPosition(), minRange);
}

void AI_Samurai::stopWalking() { pathfinder->StopMovement(); }

void AI_Samurai::trackPlayer() {
    if (PlayerGlobal::instance) lastKnownTargetPos = playerPosition();
}

void AI_Samurai::turn(float share) {
    // The vector leads from the player to him, so his forward axis turns away and his face, on the
    // negative side, towards the player.
    turnToFace(object(), object().position() - lastKnownTargetPos, share);
    control->AbsorbCurrentAngle();
}

// --- Back, and at him

/// By his velocity, so that walls stop him.
void AI_Samurai::slide(Vec3 way) { control->SetVelocity(way / Clock::stepTime); }

Move AI_Samurai::stepBack() {
    SetState(AIState::BackStep);
    trackPlayer();
    // Must come before the slide: it points his forward axis away from the player, and that is the
    // way he then moves.
    turn(1);
    stopWalking();
    for (float time = Clock::stepTime; time < 1; time += Clock::stepTime) {
        co_await nextStep;
        slide(object().forward() * backstepAccelCurve(time / backstepTime));
    }
    // Gives the last slide a step to take effect before the velocity is cleared.
    co_await nextStep;
    slide(Vec3(0));
}

Move AI_Samurai::dash() {
    constexpr float cooldown = 6, creeping = 0.4f, beforeWall = 2;
    SetState(AIState::PrepDash);
    // Counts from the wind-up, so the time he creeps is part of it.
    dashCooldown = cooldown;
    control->maxSpeed = maxSpeed * creeping;
    sound("SamuraiPrepDash");
    hold(dashslash, dashslash);
    co_await nextStep;
    // Lasts about a second, and longer while he can't see the player, so he doesn't dash off
    // blindly.
    for (float left = 1 - Clock::stepTime; left > 0 || !CanSeePlayer(false);
         left -= Clock::stepTime) {
        chase(4);
        co_await nextStep;
    }

    SetState(AIState::Dash);
    trackPlayer();
    // The direction is fixed here; he doesn't follow the player during the dash.
    turn(1);
    stopWalking();
    control->maxSpeed = maxSpeed;
    sound("SamuraiDash");
    hold(dashslashafter, dashslashafter);
    for (float way = 0; way < 1;) {
        co_await nextStep;
        // The share of the dash that is done: with dashTime 0.6 and steps of 0.02 seconds it takes
        // about 30 steps.
        way += Clock::stepTime / dashTime;
        slide(front() * dashSpeedCurve(way));
        // Looks 2 units ahead from half a unit above his position and ends the dash before a solid
        // thing.
        if (Globals::instance && physics::ray(object().position() + axis::up * 0.5f, front(),
                                              beforeWall, Globals::instance->solidLayers))
            break;
    }
    slide(Vec3(0));
    hold(neutral_left, neutral_right);
}

// --- His blows

Move AI_Samurai::blow() {
    constexpr float windUp = 0.4f, aiming = 3;  // a second
    constexpr float rest = 0.4f, longRest = 1;
    SetState(AIState::PrepAttack);
    stopWalking();
    // Index 0 raises the left sword, 1 the right one, and 2 passes both tests.
    if (attackIndex != 1) hold(left, prep_left);
    if (attackIndex != 0) hold(right, prep_right);
    sound("SamuraiPrepAttack");
    for (float left = windUp; left > 0; countDown(left, Clock::stepTime)) {
        co_await nextStep;
        trackPlayer();
        turn(aiming * Clock::stepTime);
    }

    SetState(AIState::Attack);
    // Read before strike, which moves attackIndex on to the next blow.
    const bool wasLast = attackIndex == 2;
    strike();
    co_await wait(wasLast ? longRest : rest);
    hold(neutral_left, neutral_right);
}

/// The third blow, with both swords, is only for show: it ends the round and leaves him open.
void AI_Samurai::strike() {
    turn(1);
    ScreenShake::ShakeXY(4, 10, 8, 0, &object());
    sound("SamuraiSwing");
    if (attackIndex != 1) swing(left, slam_left);
    if (attackIndex != 0) swing(right, slam_right);
    if (attackIndex == 0) cut(left);
    if (attackIndex == 1) cut(right);
    ++attackCount;
    attackIndex = (attackIndex + 1) % 3;
}

Move AI_Samurai::slam() {
    constexpr float windUp = 1, aiming = 0.25f;  // a step
    constexpr float ahead = 4, rest = 2;
    SetState(AIState::PrepSwordSlam);
    hold(prep_left, prep_right);
    sound("SamuraiPrepSlam");
    for (float left = windUp; left > 0; countDown(left, Clock::stepTime)) {
        co_await nextStep;
        trackPlayer();
        turn(aiming);
    }

    SetState(AIState::SwordSlam);
    // Lets the next blows begin; otherwise the fight would step back again at once.
    attackCount = 0;
    const float yaw = object().eulerAngles().y;
    spawn(shockwavePrefab, object().position() + front() * ahead, fromEuler({-90, yaw, 0}));
    shootSlashes();
    ScreenShake::ShakeXY(6, 16, 16, 0, &object());
    sound("SamuraiSlam");
    swing(left, slam_left);
    swing(right, slam_right);
    cut(left);
    cut(right);
    // Only after the slashes and cuts, so those go the way he faced at the end of the wind-up.
    turn(1);
    co_await wait(rest);
}

void AI_Samurai::shootSlashes() {
    constexpr float ahead = 4, above = 2, spread = 30;
    const Vec3 from = object().position() + axis::up * above + front() * ahead;
    for (const float aside : {0.0f, -spread, spread}) {
        // The same turn is applied to the direction and to the model, so each slash points where
        // it flies.
        const Quat turned = turnAbout(axis::up, aside);
        if (auto* bullet = spawnPart<Bullet>(shockSlashPrefab, from, turned * object().rotation()))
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
    // After hold, which sets the slower speed. From 40 to -120 degrees is 160, which takes about
    // 0.06 seconds at 2600 a second.
    sword.speed = speed;
}

// Doesn't depend on the fight, so a sword still reaches its pose after the moves have stopped.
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
    // Uses the pose the sword is heading for, not its present rotation, and the parent's rotation,
    // because the pose is local to it.
    const Vec3 place =
        shoulder + turned * sword.pose * (tip->localPosition() * sword.object->worldScale());
    for (const Strike::Target& one : Strike(place, hitRadius, front(), ahead))
        if (one->object().tag == "Player")
            one->ReceiveDamage({.from = shoulder, .at = one.hit.point});
}
