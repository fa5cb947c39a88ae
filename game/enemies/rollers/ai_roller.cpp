/*
 * Runs an enemy that chases the player, hops on the spot, dashes in a straight line, and then
 * pauses or lies stunned before it chases again. SetState first runs the entry actions in enter,
 * and onStep lets act take one step for the current state. The states share one timer, which is
 * set on the way in and counted down in onStep, so what it measures depends on the state.
 * Collisions end a dash early or finish a fall, and the turtling flag goes along with it all to
 * pick the mesh.
 */
#include "game/enemies/rollers/ai_roller.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_knock_back.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"

COMPONENT(AI_Roller, AI_Brain,
          FIELDS(rollingMesh, skinnedMesh, starRing, pauseAimTime, attackRange, tooCloseRange,
                 attackSpeed, maxDashDistance, jumpCurve, timeToBeLost, rebound)
              CALLS(startAttack, PrintDetail, GetHit, OnDeath, Stagger))

namespace {
constexpr float allAround = 360, farSight = 999;
}

void AI_Roller::onStart() {
    constexpr float turning = 5;
    AI_Brain::onStart();
    need(*this, control, body, rollingMesh, skinnedMesh, pathfinder, anim, starRing);
    baseVisionDistance = visionDistance;
    control->SetRotationSpeed(turning);
    control->SetDefaultRotationOffset(0);
    // GetBorn or SpawnFalling may have curled it up already, so the flag is applied as it stands
    // and not reset.
    doTurtle(turtling);
}

// --- How it comes into the world

void AI_Roller::GetBorn(Vec3 velocity) {
    constexpr float flight = 2;
    init();
    doTurtle(true);
    // In BeingBorn, act waits out these 2 seconds before it enables the control and begins the
    // chase.
    timer = flight;
    moveAt(velocity);
    body->setVelocity(velocity);
}

void AI_Roller::SpawnFalling() {
    falling = true;
    doTurtle(true);
    fov = allAround;
    visionDistance = 0;
    // act has no case for TeleportIn, so it takes no step of its own while it falls; the collision
    // that calls land starts the chase.
    SetState(AIState::TeleportIn);
}

void AI_Roller::land() {
    falling = false;
    logInfo("Land slam");
    visionDistance = farSight;
    ScreenShake::ShakeXY(4, 10, 8, 0, &object());
    control->setEnabled(true);
    returnToChase();
}

// --- From state to state

/// What a state begins with also happens when it is in it already: a second crash stuns it anew.
bool AI_Roller::SetState(AIState newState) {
    logInfo("Change State: ", enumName(newState));
    enter(newState);
    return AI_Brain::SetState(newState);
}

void AI_Roller::enter(AIState newState) {
    constexpr float pause = 1, stunned = 3;
    // SpawnFalling changes the state before onStart has run, so the control may still be null
    // here.
    if (control) control->SetCanLimitVelocity(newState != AIState::Attack);
    switch (newState) {
        case AIState::Idle: visionDistance = baseVisionDistance; break;
        case AIState::PrepAttack:
            sound("RollerPreRoll");
            visionDistance = farSight;
            jumpStartPos = object().position();
            break;
        case AIState::Attack:
            sound("RollerRoll");
            dashStartPoint = object().position();
            // hop made the body kinematic; the dash is driven by velocity and needs it dynamic
            // again.
            body->isKinematic = false;
            // Aims at where the player is now, not where he was last seen. The direction then
            // stays fixed: roll goes on updating lastKnownTargetPos, but only ChangeDirection
            // alters dashVector during the dash.
            if (PlayerGlobal::instance) lastKnownTargetPos = playerPosition();
            dashVector = unit(lastKnownTargetPos - object().position());
            break;
        case AIState::DecideAttack: timer = pause; break;
        case AIState::Stunned:
            sound("RollerCrash");
            setStars(true);
            doTurtle(false);
            timer = stunned;
            break;
        default: break;
    }
}

// The flag is more than looks: KnockEnemy reads it through IsTurtled, and while it is set a blow
// steers the roller instead of hurting it.
void AI_Roller::doTurtle(bool curl) {
    if (curl != turtling) logInfo("Turtle: ", curl ? "True" : "False");
    turtling = curl;
    rollingMesh->object().setOn(curl);
    skinnedMesh->setEnabled(!curl);
}

void AI_Roller::returnToChase() {
    setStars(false);
    doTurtle(false);
    SetState(AIState::ChaseToAttack);
}

void AI_Roller::startAttack() {
    setStars(false);  // a stagger may have brought it to its feet
    doTurtle(true);
    // Must be set before the hop begins: act stays in PrepAttack while it runs, and hop and
    // onLateFrame turn it into progress from 0 to 1.
    timer = pauseAimTime;
    SetState(AIState::PrepAttack);
}

// --- Each step

void AI_Roller::onStep() {
    countDown(timer, Clock::stepTime);
    // Without a player the timer still runs down, but no state is acted on.
    if (PlayerGlobal::instance) act();
}

void AI_Roller::act() {
    switch (state) {
        case AIState::Idle: return CanSeePlayer(fov, false) ? returnToChase() : walkHome();
        case AIState::Chase:
        case AIState::ChaseToAttack: return chase();
        case AIState::PrepAttack:
            if (timer > 0) return hop();
            // This step only changes the state; roll sets the dash speed from the next step on.
            SetState(AIState::Attack);
            return;
        case AIState::Attack: return roll();
        case AIState::DecideAttack:
        case AIState::Stunned:
            if (timer <= 0) returnToChase();
            return;
        case AIState::BeingBorn:
            if (timer > 0) return;
            control->setEnabled(true);
            return returnToChase();
        default: return;
    }
}

void AI_Roller::walkHome() {
    constexpr float nearHome = 2;
    pathfinder->MoveToPoint(spawnPoint, nearHome);
}

// Looks all around instead of within fov, so a player who slips behind it isn't lost. While he is
// out of sight, lastKnownTargetPos keeps the last place.
void AI_Roller::trackPlayer() {
    canStillSeePlayer = CanSeePlayer(allAround, false);
    if (!canStillSeePlayer) return;
    lostTimer = 0;
    lastKnownTargetPos = playerPosition();
}

void AI_Roller::chase() {
    constexpr float nearTarget = 1, stuck = 0.1f;
    trackPlayer();
    pathfinder->MoveToPoint(lastKnownTargetPos, nearTarget);
    if (!canStillSeePlayer) {
        // Time counts only while it neither sees him nor moves; any speed of 0.1 or more sets it
        // back to 0. With timeToBeLost at 4, a long walk to the last sighting costs nothing, and
        // then 4 seconds on the spot send it to Idle.
        lostTimer = length(body->velocity()) < stuck ? lostTimer + Clock::stepTime : 0;
        if (lostTimer >= timeToBeLost) SetState(AIState::Idle);
        return;
    }
    const float away = playerDistance();
    // The nearer range is tested first, or it would never apply. With 1.5 and 7, it curls up and
    // halts at 1, attacks at 5 and keeps walking at 7.
    if (away < tooCloseRange) {
        doTurtle(true);
        moveAt(Vec3(0));
        stopWalking();
    } else if (away < attackRange) {
        startAttack();
    }
}

void AI_Roller::hop() {
    body->isKinematic = true;
    moveAt(Vec3(0));
    // The height is added to the fixed starting point, so it can't pile up from step to step. With
    // 0.3 of 0.6 seconds left the curve is read at 0.5; a value of 0.75 there lifts it 3 units.
    object().setPosition(jumpStartPos +
                         axis::up * jumpHeight * jumpCurve(1 - timer / pauseAimTime));
}

// --- The roll

void AI_Roller::roll() {
    trackPlayer();
    moveAt(dashVector * attackSpeed);
    // Measured straight from dashStartPoint. With the default 12 units at 12 a second, an
    // undisturbed dash takes about one second.
    if (distance(object().position(), dashStartPoint) > maxDashDistance) endRoll();
}

void AI_Roller::endRoll() {
    doTurtle(false);
    stopWalking();
    sound("RollerRollEnd");
    SetState(AIState::DecideAttack);
}

// The vector is multiplied by attackSpeed as it is, so it should have length 1. Outside a dash
// this has no lasting effect, because entering Attack sets both values anew.
void AI_Roller::ChangeDirection(Vec3 newDir) {
    dashVector = newDir;
    dashStartPoint = object().position();
}

void AI_Roller::onCollisionEnter(const Collision& collision) {
    if (state == AIState::Attack)
        rollInto(collision);
    else if (falling)
        land();
}

/// It may have touched the wall before it began to roll.
void AI_Roller::onCollisionStay(const Collision& collision) {
    if (state == AIState::Attack) rollInto(collision);
}

void AI_Roller::rollInto(const Collision& collision) {
    constexpr float aboveFloor = 0.5f, poiseDamage = 5, jump = 7;
    constexpr float reboundTime = 0.3f;
    const ContactPoint contact = collision.contacts.front();
    // Only the first contact is judged, and only a surface it is heading into counts. A dash along
    // (1,0,0) against a wall with normal (-1,0,0) gives -1 and goes on; level floor gives 0 and is
    // ignored, as is a contact no more than 0.5 above its own position.
    if (dot(dashVector, contact.normal) >= 0 ||
        contact.point.y - object().position().y <= aboveFloor)
        return;
    if (Damageable* struck = Damageable::of(&collision.other))
        struck->ReceiveDamage(
            {.poise = poiseDamage, .from = object().position(), .at = contact.point});
    ScreenShake::ShakeVector({dashVector.x, dashVector.y}, 20, 12, -1, &object());
    stopWalking();
    // Leaving Attack also keeps onCollisionStay from reporting the same wall again at the next
    // step.
    SetState(AIState::Stunned);
    moveAt(contact.normal);
    control->Jump(jump);
    if (auto* knockBack = object().get<CharacterKnockBack>())
        knockBack->ApplyExternalVelocity(unit(flat(contact.normal)) * rebound, reboundTime);
}

void AI_Roller::stopWalking() { pathfinder->StopMovement(); }

void AI_Roller::moveAt(Vec3 velocity) { control->SetVelocity(velocity); }

// --- What is seen and heard of it

/// The ball turns as fast as it rolls, and already in the hop: so one sees what is coming.
void AI_Roller::onLateFrame() {
    constexpr float radius = 0.6f;
    float speed = length(flat(body->velocity()));
    anim->setFloat("speed", speed);
    if (!turtling) return;
    // In the hop the spin is made up: it grows from 0 to that of attackSpeed, so the dash takes
    // over without a jump.
    if (state == AIState::PrepAttack) speed = attackSpeed * (1 - timer / pauseAimTime);
    // Speed over radius gives radians a second: 12 / 0.6 is 20, or about 1146 degrees. repeat
    // keeps the sum within one turn.
    ballTurn = repeat(ballTurn + glm::degrees(speed / radius) * Clock::frameTime(), 360);
    rollingMesh->object().setLocalRotation(turnAbout(axis::right, ballTurn));
}

void AI_Roller::setStars(bool shown) {
    starRing->setOn(shown);
    setBool("stunned", shown);
}

void AI_Roller::PrintDetail() const {
    if (currentRoom) logInfo("GameRoom: ", currentRoom->object().name);
}

// --- Being hit

/// From however far.
void AI_Roller::GetHit() {
    if (state != AIState::Idle) return;
    // The long sight lasts through the fight; entering Idle puts baseVisionDistance back.
    visionDistance = farSight;
    returnToChase();
}

void AI_Roller::OnDeath() {
    DisengageCombat();
    setBool("dead", true);
    anim->setEnabled(false);
    setStars(false);
    SetState(AIState::Dead);
    logInfo("KILL");
}

/// Its clip brings it back into the fight: startAttack.
void AI_Roller::Stagger() {
    // act has no case for Interrupt, so no timer ends this state.
    SetState(AIState::Interrupt);
    setBool("hit", true);
}
