/*
 * Moves a creature along a rope in repeated steps, to bring the player into a level or take him
 * out of it. takeIn must come before onStart, which reads spawnHere to decide where it begins.
 * From then on onStep either climbs or waits; Trigger starts a climb and Stop ends it. climbUp
 * splits the cases: set, it comes up to startPos; clear, it leaves downwards and the next scene is
 * loaded.
 */
#include "game/world/objects/set_pieces/forest_buggy.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/line_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/rooms/ranged_activation_check.h"

COMPONENT(ForestBuggy, Component,
          FIELDS(doorId, targetScene, start, cameraSpawnPoint, ropeStart, fireKey, invertDirection,
                 rangeChecker, startKey, barriers, leftHand, rightHand, moveCurve, moveStepTime,
                 stepDistance, sagDistance) CALLS(Trigger, Stop, Anim_SetHand, Anim_HalfGrab))

void ForestBuggy::sound(std::string_view name) { SoundEngine::Event(name, &object()); }

// --- With the level

ArrivalPlace::Claim ForestBuggy::claim(const Arrival& arrival) const {
    // An empty id claims nobody, even when the arrival's door is empty too.
    return !doorId.empty() && arrival.door == doorId ? Claim::door : Claim::none;
}

void ForestBuggy::takeIn(const Arrival&) {
    logInfo("Buggy spawn here: ", object().name);
    spawnHere = true;
    spawnLockTimer = 0.5f;
    DoorTrigger::spawnedAtDoor = true;
}

void ForestBuggy::onStart() {
    constexpr float ropeLength = 300, outOfSight = 70, arriving = 25;
    need(*this, rope, body, anim, startKey);
    startPos = start ? start->position() : object().position();
    camSpawnPos = cameraSpawnPoint ? cameraSpawnPoint->position() : startPos;
    const Vec3 top = ropeStart ? ropeStart->position() : object().position() + axis::up;
    direction = unit(object().position() - top);
    ropePos = leftHand ? leftHand->position() : object().position();
    rope->inWorld = true;
    rope->points = {top, ropePos, startPos + direction * ropeLength};
    object().setRotation(object().rotation() * turnAbout(axis::up, 180));
    if (fireKey && !fireKey->IsUnlocked(true)) {
        offscreen = true;
        placeBelow(outOfSight);
    }
    // An arrival overrides the wait for fireKey: it begins 25 units down the rope instead of 70.
    if (spawnHere) {
        offscreen = false;
        placeBelow(arriving);
        logInfo("Set CamPos: ", camSpawnPos);
        holdPlayer();
    }
    if (barriers) barriers->setOn(spawnHere);
    // The grip lies sagDistance above the object, and hang takes the same amount off again, so the
    // two must match.
    stepPoint = object().position() + axis::up * sagDistance;
    hang(1);
    if (!rangeChecker) return;
    rangeChecker->object().setPosition(object().position());
    rangeChecker->setEnabled(true);
}

void ForestBuggy::placeBelow(float way) {
    climbUp = true;
    object().setPosition(startPos + direction * way);
}

void ForestBuggy::holdPlayer() {
    if (PlayerGlobal::instance)
        PlayerGlobal::instance->SetPosition(startKey->object().position(), false, true);
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->SetPosition(camSpawnPos, true);
}

// --- Each step

void ForestBuggy::onStep() {
    if (!std::exchange(didInit, true) && spawnHere) Trigger();
    if (isMoving)
        climb();
    else
        wait();
    if (countDown(startFadeTimer, Clock::stepTime)) leave();
    if (spawnLockTimer <= 0) return;
    holdPlayer();
    countDown(spawnLockTimer, Clock::stepTime);
}

void ForestBuggy::hang(float sign) {
    const Vec3 grip = stepPoint + direction * (sign * moveCurve(timer) * stepDistance);
    const Vec3 place = grip - axis::up * sagDistance;
    if (isMoving)
        body->moveTo(place);
    else
        object().setPosition(place);
}

void ForestBuggy::climb() {
    constexpr float arrived = 2;
    timer += Clock::stepTime / moveStepTime;
    if (timer >= 1) {
        // Keeps the remainder, so steps do not lose time. The next step starts from the place
        // reached: with a curve from 0 to 1 and the default values, each covers 2.5 units in 0.8
        // seconds.
        timer -= 1;
        stepPoint = object().position() + axis::up * sagDistance;
    }
    if (climbUp && distance(object().position(), startPos) < arrived) {
        climbUp = false;
        // Read before Stop, which clears spawnHere. A player who has just arrived still stands on
        // it, so usedOnce stays set until he steps off; otherwise it would leave with him after
        // the idle second.
        if (!spawnHere) usedOnce = false;
        Stop();
        return;
    }
    hang(climbUp ? -1 : 1);
}

void ForestBuggy::wait() {
    countDown(idleTimer, Clock::stepTime);
    if (idleTimer > 0) return;
    if (offscreen) {
        if (fireKey && fireKey->IsUnlocked()) Trigger();
    } else if (startKey->IsLocked()) {
        usedOnce = false;
    } else if (!usedOnce) {
        Trigger();
    }
}

void ForestBuggy::Trigger() {
    constexpr float untilFade = 2;
    logInfo("Buggy trigger: ", isMoving);
    if (isMoving) return;
    usedOnce = true;
    walk();
    // Only the way down ends the level: it puts up the barriers and lets onStep call leave after 2
    // seconds.
    if (!climbUp) {
        if (CameraMovementControl::instance) CameraMovementControl::instance->SetCutsceneMode(true);
        if (barriers) barriers->setOn(true);
        startFadeTimer = untilFade;
    }
    isMoving = true;
    if (!spawnHere) sound("BuggyEnter");
}

void ForestBuggy::walk() {
    // invertDirection swaps the clips: going down with it set gives false != true, so the walk
    // clip plays.
    walkingUp = climbUp != invertDirection;
    logInfo("Buggy walk ", walkingUp ? "up" : "down", invertDirection ? "" : "2");
    anim->setTrigger(walkingUp ? "walk" : "walk_back");
}

void ForestBuggy::Stop() {
    if (!isMoving) return;
    logInfo("STOP BUGGY");
    anim->setTrigger("idle");
    idleTimer = 1;
    timer = 0;
    isMoving = offscreen = climbUp = false;
    stepPoint = object().position() + axis::up * sagDistance;
    if (barriers) barriers->setOn(false);
    if (std::exchange(spawnHere, false) && CameraMovementControl::instance)
        CameraMovementControl::instance->SetCutsceneMode(false);
    sound("BuggyPark");
}

void ForestBuggy::leave() {
    constexpr float fadeTime = 2;
    sound("SceneExit");
    // The same id goes along as the door, for the one in the next scene to claim.
    GameSceneManager::LoadSceneFadeOut({.scene = targetScene, .door = doorId, .fadeIn = fadeTime});
    if (!ScreenFade::instance) return;
    ScreenFade::instance->SetColor(Colour::black, false);
    ScreenFade::instance->FadeOut(fadeTime, true);
}

// --- The rope runs through the hand that holds it

void ForestBuggy::Anim_SetHand(int value) {
    sound("BuggyGrab");
    // The clip's value stands for opposite hands in the two directions: 1 means the left while
    // walkingUp, and the right otherwise.
    currentHandBone = (value != 0) == walkingUp ? leftHand : rightHand;
}

void ForestBuggy::Anim_HalfGrab() { sound("BuggyPreGrab"); }

void ForestBuggy::onLateFrame() {
    constexpr float speed = 15;  // a share of the way a second
    // At 60 frames a second the rope covers a quarter of the gap in each frame, so it does not
    // jump when the hand changes. Before the first grab it follows the object itself.
    ropePos = currentHandBone
                  ? blend(ropePos, currentHandBone->position(), Clock::frameTime() * speed)
                  : object().position();
    if (rope->points.size() > 1) rope->points[1] = ropePos;
}
