/*
 * Moves an enemy along a round of points, lets him throw when the player comes close, and takes
 * his stilts away one at a time. onStep runs down a single timer and act picks the behaviour by
 * state. SetState loads that timer, so its meaning changes: the length of a throw in Attack, the
 * wait before the next throw in Patrol and Chase. The pot itself leaves in Shoot, at the moment
 * the clip gives. Damage comes from outside: a dying DamageableStilt calls BreakStilt on its
 * master.
 */
#include "game/enemies/fighters/ai_stilt_grunt.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/battles/enemy_wave.h"
#include "game/core/spawn_part.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(AI_StiltGrunt, AI_Wanderer,
          FIELDS(throwTemplate, handBone, attackDistance, patrolTransforms, leftStilt, rightStilt,
                 gruntTemplate) CALLS(Shoot, BreakStilt))
COMPONENT(AI_StiltGruntBig, AI_StiltGrunt)
COMPONENT(DamageableStilt, DamageableCharacter, FIELDS(stiltMaster, right))

void AI_StiltGrunt::onStart() {
    AI_Wanderer::onStart();
    need(*this, control, anim, baseCollider, handBone);
    control->SetDefaultRotationOffset(0);
    control->SetShouldUpdateRotation(true);
    patrolPoints = readRound();
    SetState(AIState::Patrol);
}

bool AI_StiltGrunt::SetState(AIState newState) {
    constexpr float throwTime = 2, untilThrow = 3;
    // A refused change must leave the timer and the clip as they are, or a throw under way would
    // start anew.
    if (!AI_Wanderer::SetState(newState)) return false;
    logInfo("SetState: ", enumName(newState));
    if (newState == AIState::Attack) {
        timer = throwTime;
        anim->setFloat("speed", 0);
        trigger("attack");
    } else if (newState == AIState::Patrol || newState == AIState::Chase) {
        timer = untilThrow;
    }
    return true;
}

// --- Each step

void AI_StiltGrunt::onStep() {
    if (!PlayerGlobal::instance) return;
    countDown(timer, Clock::stepTime);
    act();
    // In Attack the speed stays at the 0 that SetState gave it.
    if (state != AIState::Attack)
        anim->setFloat("speed", length(flat(control->velocity)) / control->maxSpeed);
}

void AI_StiltGrunt::act() {
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(fov, false)) SetState(AIState::Chase);
            return;
        case AIState::Patrol: return patrolRound();
        case AIState::Chase: return chase();
        case AIState::Attack:
            // After the throw the height decides: with the player 0.4 above or below his base he
            // chases, with 1.5 he goes back to his round.
            if (timer <= 0) SetState(isOnHisLevel() ? AIState::Chase : AIState::Patrol);
            return;
        default: return;
    }
}

void AI_StiltGrunt::patrolRound() {
    constexpr float reached = 1, nearTarget = 0.5f;
    // Without points he walks nowhere but can still throw. The check also keeps nextPoint from
    // dividing by a size of zero.
    if (!patrolPoints.empty()) {
        const Vec3 point = patrolPoints[std::size_t(patrolIndex)];
        if (length(flat(point - object().position())) < reached)
            patrolIndex = nextPoint();
        else
            pathfinder->MoveToPoint(point, nearTarget);
    }
    if (canThrow()) SetState(AIState::Attack);
}

void AI_StiltGrunt::chase() {
    pathfinder->MoveToPoint(playerPosition(), attackDistance);
    if (!canThrow()) return;
    pathfinder->StopMovement();
    SetState(AIState::Attack);
}

bool AI_StiltGrunt::isOnHisLevel() const {
    const float base = baseCollider->object().position().y;
    return std::abs(base - playerPosition().y) < 1;
}

void AI_StiltGrunt::Shoot() {
    if (!PlayerGlobal::instance) return;
    if (HurlPot* pot = spawnPart<HurlPot>(throwTemplate, handBone->position() + axis::up))
        pot->ThrowAt(playerPosition());
    sound("StiltGruntThrow");
}

// --- His round

std::vector<Vec3> AI_StiltGrunt::readRound() const {
    std::vector<Vec3> round;
    for (SceneObject& marker : living(patrolTransforms)) round.push_back(marker.position());
    return round;
}

int AI_StiltGrunt::nextPoint() const { return (patrolIndex + 1) % int(patrolPoints.size()); }

std::vector<Vec3> AI_StiltGruntBig::readRound() const {
    std::vector<Vec3> round;
    // Goes depth first, each object before its children. One that is off cuts away its whole
    // branch. The lambda gets itself as an argument because it has no name to call itself by.
    const auto add = [&](const SceneObject& marker, const auto& addBelow) -> void {
        if (!marker.isOnInScene()) return;
        round.push_back(marker.position());
        for (const SceneObject& child : marker.children()) addBelow(child, addBelow);
    };
    for (SceneObject& holder : living(patrolTransforms)) add(holder, add);
    return round;
}

int AI_StiltGruntBig::nextPoint() const {
    const Vec3 player = playerPosition();
    int nearest = 0;
    float shortest = physics::endless;
    for (int i = 0; i < int(patrolPoints.size()); ++i) {
        const float way = distance(patrolPoints[std::size_t(i)], player);
        // The present point is left out, or he would choose the place he has just reached.
        // Standing at 0 with ways of 3, 5 and 9 he goes to 1. With a single point none qualifies
        // and 0 is returned, which is that point.
        if (i == patrolIndex || way >= shortest) continue;
        nearest = i;
        shortest = way;
    }
    return nearest;
}

// --- His stilts

void AI_StiltGrunt::SetWave(EnemyWave* w) { wave = w; }

void AI_StiltGrunt::BreakStilt(bool right) {
    // Which side went first isn't compared: any second call counts as the loss of both.
    if (oneStilt) {
        AI_Brain* brain = spawnPart<AI_Brain>(gruntTemplate, object().position() + axis::up,
                                              object().rotation(), object().parent());
        if (wave && brain) wave->AddBrain(*brain);
        object().destroy();
        return;
    }
    oneStilt = true;
    for (SceneObject& part : living(right ? rightStilt : leftStilt)) part.setOn(false);
    trigger(right ? "right_break" : "left_break");
    pathfinder->StopMovement();
    // act has no case for Feared, so from here on he neither walks his round nor throws.
    SetState(AIState::Feared);
}

void DamageableStilt::Die() {
    // A stilt may report its end once; a second report would pass for the loss of the other stilt.
    if (calledDie) return;
    DamageableCharacter::Die();
    if (stiltMaster) stiltMaster->BreakStilt(right);
}
