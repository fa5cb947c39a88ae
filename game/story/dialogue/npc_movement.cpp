/*
 * Walks a character from point to point and runs each point's calls when he gets there. Trigger
 * shows him and starts him, and onStep follows the route. A leg ends in next, be it by arrival, by
 * a wait that has run out or by an empty point. After the last one next unlocks the key beside
 * him, and with that key unlocked onStart switches him off.
 */
#include "game/story/dialogue/npc_movement.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/drawable.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/core/base_key.h"
#include "game/core/button_target.h"

RECORD(NPCMovement::WalkPoint, FIELDS(point, range, eventToCall))
COMPONENT(NPCMovement, CharacterMovementControl,
          FIELDS(points, externalActivation, startVisible, stayActive, lockBodyMovementUntilStart,
                 npcAccel, npcRotationSpeed, moving, currentPointIndex)
              CALLS(Trigger, DoActivateTrigger, StartMovement, StopMovement, Resume, Wait,
                    WaitForTarget, SetMaxSpeed, SetVisible, StopPlayer, PlayerFaceNPC))

void NPCMovement::onStart() {
    CharacterMovementControl::onStart();
    need(*this, body, path, anim);
    endKey = object().get<BaseKey>();
    SetRotationSpeed(npcRotationSpeed);
    speedTurnThreshold = 0.05f;
    SetDefaultRotationOffset(0);
    SetVisible(startVisible);
    anim->setBool("onground", true);
    if (lockBodyMovementUntilStart) body->frozen = Frozen::all;
    if (endKey && endKey->IsUnlocked(true)) object().setOn(false);
}

// --- What others ask of him

void NPCMovement::Trigger() {
    StartMovement();
    SetVisible(true);
}

void NPCMovement::DoActivateTrigger() {
    if (!externalActivation) Trigger();
}

void NPCMovement::StartMovement() {
    moving = true;
    if (lockBodyMovementUntilStart) body->frozen = Frozen::rotation;
}

void NPCMovement::StopMovement() {
    moving = false;
    path->StopMovement();
    // The whole speed is passed as the change, so it drops to 0 at once instead of over several
    // steps.
    animateSpeed(0, currentSpeedPercent);
    SetVelocity(Vec3(0), true);
}

void NPCMovement::Resume() {
    // Forgotten here, or onStep would find the finished target in every step and start him again
    // after each stop.
    trackTarget = nullptr;
    StartMovement();
}

void NPCMovement::WaitForTarget(SceneObject* target) {
    trackTarget = target ? target->get<ButtonTarget>() : nullptr;
    if (trackTarget) trackTarget->Trigger();
}

void NPCMovement::SetVisible(bool visible) {
    for (Drawable* one : object().getAllInChildren<Drawable>(true)) one->setEnabled(visible);
}

void NPCMovement::StopPlayer() {
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
}

void NPCMovement::PlayerFaceNPC() {
    if (PlayerGlobal::instance) PlayerGlobal::instance->LookAt(object().position(), 1);
}

// --- His way

void NPCMovement::onStep() {
    const float time = Clock::frameTime();
    CharacterMovementControl::onStep();
    watchFeet(time);
    if (countDown(waitTimer, time)) next();
    if (moving) followRoute(time);
    if (trackTarget && !trackTarget->triggered) Resume();
    if (!moving) animateSpeed(0, time);
}

void NPCMovement::watchFeet(float time) {
    constexpr float landingTime = 1;
    const bool isInAir = !IsOnGround();
    if (isInAir != wasInAir) anim->setTrigger(isInAir ? "startfall" : "land");
    wasInAir = isInAir;
    if (isInAir) {
        // Each step in the air winds the timer up again, so "onground" comes back only after a
        // full second on the ground.
        landTimer = landingTime;
        anim->setBool("onground", false);
    } else if (countDown(landTimer, time)) {
        anim->setBool("onground", true);
    }
}

void NPCMovement::followRoute(float time) {
    if (currentPointIndex >= int(points.size())) return;
    constexpr float nearest = 2.2f;  // a path counts as walked 2 from its end, on the ground
    const WalkPoint& goal = points[std::size_t(currentPointIndex)];
    // An empty point isn't walked to; its calls are made at once.
    if (!goal.point) return next();
    animateSpeed(maxSpeed, time * npcAccel);
    const Vec3 place = goal.point->position();
    path->MoveToPoint(place, nearest / 2);
    // The path may end 2 away from the goal, so a smaller range might never be reached: 2 counts
    // as 2.2, while 5 stays 5.
    if (distance(object().position(), place) < std::max(goal.range, nearest)) next();
}

void NPCMovement::animateSpeed(float goal, float change) {
    currentSpeedPercent = moveTowards(currentSpeedPercent, goal, change);
    anim->setFloat("speed", currentSpeedPercent);
}

void NPCMovement::next() {
    // The index moves on before the calls are made, so the check below heeds a call that changes
    // the index or the list. With three points, reaching point 2 makes it 3, and the route is
    // over.
    const auto reached = std::size_t(currentPointIndex++);
    // A copy: what it calls may change the route.
    if (reached < points.size()) CallList(points[reached].eventToCall)();
    if (currentPointIndex < int(points.size())) return;
    if (endKey) endKey->Unlock();
    StopMovement();
    letPlayerGo();
    if (!stayActive) object().setOn(false);
}

void NPCMovement::letPlayerGo() {
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
}

// Frees the player also when he is switched off on the way, before next could do it.
void NPCMovement::onDisable() { letPlayerGo(); }
