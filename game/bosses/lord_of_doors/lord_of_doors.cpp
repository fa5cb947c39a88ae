/*
 * Drives the lord through his fight as a machine of states that share one timer. Each step counts
 * it down and lets act go on with the current state; chooseAction picks the next one by phase,
 * distance and a roll, and SetState clears up after the old state before enter sets up the new
 * one. When his health runs out, DamageableDoorForm calls the doors off and, while doorList has a
 * door for the phase, sends him on through EndPhase, leave and appear; otherwise the base class
 * handles his end.
 */
#include "game/bosses/lord_of_doors/lord_of_doors.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/game_node.h"
#include "game/bosses/lord_of_doors/lord_attack_door.h"
#include "game/bosses/lord_of_doors/lord_door.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"

COMPONENT(LordOfDoors, _BOSS,
          FIELDS(doorList, spawnPoints, chaseTeleportPoints, weapon, weaponHitbox, slamPrefab,
                 weaponThrowPrefab, attackDoorPrefab, attackArmDoorPrefab, attackShootDoorPrefab,
                 attackLaserDoorPrefab, backStepSpeed, currentPhase)
              CALLS(EndPhase, HitCheckPoint, Anim_Strike))
COMPONENT(DamageableDoorForm, DamageableCharacter)
COMPONENT(LordCheckpoint, Component, FIELDS(master, id))

namespace {

enum Phase { first, second, theChase, last };

constexpr float raised = -20, struck = 130;  // degrees of his weapon

}  // namespace

void LordOfDoors::onStart() {
    _BOSS::onStart();
    need(*this, control, anim, body, pathfinder, weapon, weaponHitbox, dmg);
    control->SetDefaultRotationOffset(0);
}

void LordOfDoors::onDisable() {
    _BOSS::onDisable();
    hideBossHealth();
}

// --- The fight

void LordOfDoors::onStep() {
    if (!PlayerGlobal::instance || !IsAlive()) return;
    // Counted before act, so a state can be left in the very step in which its time runs out.
    countDown(timer, Clock::stepTime);
    act();
    anim->setFloat("speed", length(flat(body->velocity())));
    if (CanSeePlayer(false)) showBossHealth(dmg.get());
}

void LordOfDoors::act() {
    const bool isOver = timer <= 0;
    switch (state) {
        case AIState::Idle:
            CanSeePlayer(false) ? chooseAction() : pathfinder->StopMovement();
            return;
        case AIState::Chase: return chase();
        case AIState::PrepSwordSlam:
            turnToPlayer(5);
            holdWeapon(raised, 5 * Clock::stepTime);
            if (isOver) SetState(AIState::SwordSlam);
            return;
        case AIState::SwordSlam:
            if (!isOver) return;
            holdWeapon(raised);
            return chooseAction();
        case AIState::BackStep: return slideBack();
        case AIState::TeleportOut: return leave();
        case AIState::Throw:
            turnToPlayer(6);
            if (isOver || !currentBoomerang) chooseAction();
            return;
        case CallDoors: return callDoors();
        case AIState::Attack:
        case AIState::Laser:
            if (isOver) chooseAction();
            return;
        default: return;
    }
}

void LordOfDoors::chooseAction() {
    constexpr float nearby = 5;
    const int roll = chance().range(0, 100);
    if (currentPhase == theChase) {
        // In the chase he stays idle until HitCheckPoint has put him at a first place.
        if (currentPhase3checkpointId <= 0) return;
        attackCount = 0;
        SetState(AIState::Idle);  // so that one laser can follow the other
        SetState(AIState::Laser);
    } else if (playerDistance() < nearby) {
        chooseNearby(roll);
    } else if (roll < 30) {
        // From afar, 30 rolls in 100 are a throw, 20 a punch, or a laser from the last phase on,
        // and 50 a walk towards the player: a 42 in phase 0 is a punch.
        SetState(AIState::Throw);
    } else if (roll < 50) {
        SetState(currentPhase >= last ? AIState::Laser : AIState::Attack);
    } else {
        SetState(AIState::Chase);
    }
}

/// Some blows, then something else.
void LordOfDoors::chooseNearby(int roll) {
    // By phase. In phase 0 three slams bring attackCount to 3, and a back step is then certain; in
    // phase 3 one slam is followed by a back step on a roll below 10, by doors from 10 to 49 and
    // by a laser from 50 on. A throw counts as a blow, too. The zeros belong to the chase, which
    // chooseAction deals with before it gets here.
    constexpr int blows[] = {3, 2, 0, 1};
    constexpr int backSteps[] = {100, 30, 0, 10};  // percent
    const int phase = std::clamp(currentPhase, int(first), int(last));
    if (attackCount < blows[phase]) return void(SetState(AIState::PrepSwordSlam));
    attackCount = 0;
    if (roll < backSteps[phase]) return startBackStep();
    SetState(phase == last && roll >= 50 ? AIState::Laser : CallDoors);
}

// The end of a phase can cut a throw or a back step short, so the weapon and control are put back
// here and not where those states end by themselves. A refused change touches neither.
bool LordOfDoors::SetState(AIState newState) {
    if (!_BOSS::SetState(newState)) return false;
    if (oldState == AIState::Throw) weapon->setOn(true);
    if (oldState == AIState::BackStep) control->setEnabled(true);
    enter(newState);
    return true;
}

// A state without a case keeps what is left in timer: startBackStep and moveToDoor set it on their
// own.
void LordOfDoors::enter(AIState newState) {
    switch (newState) {
        case AIState::Chase: timer = 4; break;
        case AIState::PrepSwordSlam:
            timer = 1;
            ++attackCount;
            pathfinder->StopMovement();
            trigger("raise");
            break;
        case AIState::SwordSlam:
            timer = 1;
            trigger("strike");
            holdWeapon(struck);
            break;
        case AIState::Throw:
            timer = 3;
            ++attackCount;
            throwWeapon();
            break;
        case AIState::Attack:
            timer = 2;
            punch();
            break;
        case AIState::Laser:
            timer = 2.5f;
            trigger("call");
            callDoor(attackLaserDoorPrefab);
            break;
        case CallDoors:
            timer = 3;
            shootDoorDelay = 0.1f;
            shootDoorCount = 0;
            trigger("call");
            break;
        default: break;
    }
}

// --- Near the player

void LordOfDoors::turnToPlayer(float factor) {
    const float now = object().eulerAngles().y;
    // Each step takes a share of the angle that is left, so he turns fast at first and slower near
    // the goal: with factor 5 and steps of 0.02 seconds it is a tenth a step.
    const float yaw = blendAngle(now, heading(toPlayer()), factor * Clock::stepTime);
    object().setRotation(turnAbout(axis::up, yaw));
    control->AbsorbCurrentAngle();
}

void LordOfDoors::holdWeapon(float angle, float share) {
    const Quat goal = turnAbout(axis::right, angle);
    weapon->setLocalRotation(blend(weapon->localRotation(), goal, share));
}

void LordOfDoors::chase() {
    constexpr float closeEnough = 5, range = 2;
    if (playerDistance() > closeEnough) {
        pathfinder->MoveToPoint(playerPosition(), range);
    } else {
        pathfinder->StopMovement();
        chooseAction();
    }
    // chooseAction may already have led him into another state, which a throw must not replace.
    if (state == AIState::Chase && timer <= 0) SetState(AIState::Throw);
}

void LordOfDoors::Anim_Strike() {
    sound("Lord_Slam");
    ScreenShake::ShakeXY(4, 12, 10, 0, &object());
    Vec3 place = weaponHitbox->position();
    place.y = object().position().y;
    spawn(slamPrefab, place, fromEuler({-90, 0, 0}));
}

void LordOfDoors::startBackStep() {
    timer = 1;
    backStepVector = -unit(flat(toPlayer()));
    turnToPlayer(20);
    SetState(AIState::BackStep);
    trigger("step_back");
    // slideBack drives the body by itself until SetState turns control on again.
    control->setEnabled(false);
}

void LordOfDoors::slideBack() {
    // timer falls from 1 to 0 and the slide dies away with it: at 2000 and steps of 0.02 seconds
    // he starts at 40 units a second and is down to 20 half a second later.
    body->setVelocity(backStepVector * Clock::stepTime * timer * backStepSpeed);
    if (timer <= 0) SetState(AIState::Attack);
}

/// It flies out and back to him.
void LordOfDoors::throwWeapon() {
    constexpr float before = 4, up = 2, power = 1;
    pathfinder->StopMovement();
    trigger("throw");
    weapon->setOn(false);
    const Vec3 way = unit(flat(toPlayer()));
    currentBoomerang = spawn(weaponThrowPrefab, object().position() + way * before + axis::up * up);
    // act finds the reference empty in the next step and chooses something else.
    if (!currentBoomerang) return;
    currentBoomerang->Shoot(way, power);
    currentBoomerang->thrower = &object();
}

// --- Doors

void LordOfDoors::punch() {
    constexpr float away = 4, up = 3;
    trigger("call");
    const float angle = chance().range(180.0f, 360.0f);
    const Vec3 player = playerPosition();
    // The door is turned by the same angle that places it on a half circle around the player, so
    // its own right side points away from him.
    openAttackDoor(player + turnAbout(axis::up, angle) * axis::right * away + axis::up * up, angle,
                   true);
}

void LordOfDoors::openAttackDoor(Vec3 position, float angle, bool arm) {
    spawn(arm ? attackArmDoorPrefab : attackDoorPrefab, position, turnAbout(axis::up, angle));
}

void LordOfDoors::callDoors() {
    constexpr int volley = 3;
    constexpr float apart = 0.15f;
    if (shootDoorCount >= volley) {
        if (timer <= 0) chooseAction();
        return;
    }
    if (!countDown(shootDoorDelay, Clock::stepTime)) return;
    const Ref<SceneObject> made = callDoor(attackShootDoorPrefab);
    auto* door = made ? made->get<LordAttackDoor>() : nullptr;
    // The doors come about 0.1, 0.25 and 0.4 seconds after the call, with 2.9, 2.75 and 2.6 left
    // in timer. That makes delays of 0.9, 0.75 and 0.6, which all end 1 second after the call.
    if (door) door->shootDelay = timer - 2;  // all of them fire at once
    shootDoorDelay = apart;
    ++shootDoorCount;
}

Ref<SceneObject> LordOfDoors::callDoor(const Ref<SceneObject>& which) const {
    constexpr float farthest = 20, up = 3;
    const Vec3 player = playerPosition();
    Vec3 place = GameNode::GrabPosition(player, farthest, false);
    const bool isOnHisHead = place == player;  // no node was free
    if (const LordDoorRoom* room = LordDoorRoom::currentDoorRoom.get(); room && isOnHisHead)
        place = room->GetRandomDoorOpeningPoint();
    return spawn(which, place + axis::up * up, turnAbout(axis::up, chance().range(0.0f, 360.0f)));
}

void LordOfDoors::CallOff() {
    for (LordAttackDoor* door : world().all<LordAttackDoor>()) door->Shut();
    clearShots();
}

// --- From room to room

void LordOfDoors::EndPhase() {
    constexpr float healthBack = 25;
    logInfo("NO HP LEFT");
    if (!HasWayOut())
        return logError(path(), ": there is no door for the end of phase ", currentPhase);
    sound("Lord_GauntletPhaseEnd");
    dmg->AddHealth(healthBack);
    // The old phase picks the door, and the number is raised before moveToDoor runs: from phase 0
    // he leaves by door 0, with currentPhase already at 1.
    moveToDoor(doorList[std::size_t(currentPhase++)].get());
    logInfo("PHASE: ", currentPhase, " HP: ", dmg->GetCurrentHealth());
    pathfinder->StopMovement();
    body->setVelocity(Vec3(0));
}

void LordOfDoors::moveToDoor(LordDoor* door) {
    constexpr float longestWay = 5;  // seconds; then the door has come to him
    targetDoor = door;
    SetState(AIState::TeleportOut);
    timer = longestWay;
}

void LordOfDoors::leave() {
    constexpr float there = 1;
    if (!targetDoor) return;
    const Vec3 door = targetDoor->object().position();
    if (timer <= 0 || distance(door, object().position()) < there)
        appear();
    else
        pathfinder->MoveToPoint(door, there);
}

void LordOfDoors::appear() {
    targetDoor->setEnabled(true);
    hideBossHealth();
    // EndPhase has already raised the phase, so phase 1 begins at place 0.
    const int place = currentPhase - 1;
    if (place >= 0 && place < int(spawnPoints.size()) && spawnPoints[std::size_t(place)]) {
        const SceneObject& point = *spawnPoints[std::size_t(place)];
        object().setPose(point.position(), point.rotation());
        SetRoom(point.getInParents<GameRoom>());
        LordDoorRoom::currentDoorRoom = point.getInParents<LordDoorRoom>();
    } else {
        logError(path(), ": there is no place for phase ", currentPhase);
    }
    control->AbsorbCurrentAngle();
    pathfinder->StopMovement();
    // Replaces the health that EndPhase gave him: in the chase a hit worth 1 is enough.
    if (currentPhase == theChase) dmg->SetHealth(1);
    // Comes last, as he can be hurt again once he has left TeleportOut.
    SetState(AIState::Idle);
}

void LordOfDoors::HitCheckPoint(int id) {
    // The same checkpoint twice in a row changes nothing, but an earlier one reached again takes
    // him back there.
    if (id == currentPhase3checkpointId || currentPhase != theChase) return;
    // Ids count from 1: checkpoint 1 is place 0.
    if (id < 1 || id > int(chaseTeleportPoints.size())) return;
    logInfo("TELEPORT BOSS");
    currentPhase3checkpointId = id;
    if (const Ref<SceneObject>& point = chaseTeleportPoints[std::size_t(id - 1)])
        object().setPosition(point->position());
    pathfinder->StopMovement();
}

void LordCheckpoint::onTriggerEnter(Collider& other) {
    if (master && other.object().tag == "Player") master->HitCheckPoint(id);
}

// --- DamageableDoorForm

void DamageableDoorForm::onStart() {
    DamageableCharacter::onStart();
    need(*this, lord);
}

// Each door in the list is worth one more life: with three of them, phases 0 to 2 end in EndPhase,
// and phase 3 goes to the base class.
void DamageableDoorForm::handleNoHealth(Vec3 hitPos, Vec3 dir, Vec3 originPos) {
    lord->CallOff();
    if (lord->HasWayOut())
        lord->EndPhase();
    else
        DamageableCharacter::handleNoHealth(hitPos, dir, originPos);
}

bool DamageableDoorForm::isOnHisWay() const {
    return lord->GetState() == AI_Brain::AIState::TeleportOut;
}

// Covers the walk to the door, from moveToDoor until appear sets Idle.
bool DamageableDoorForm::IsInvul() const { return DamageableCharacter::IsInvul() || isOnHisWay(); }

bool DamageableDoorForm::IsInvulExp() const {
    return DamageableCharacter::IsInvulExp() || isOnHisWay();
}
