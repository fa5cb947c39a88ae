/*
 * Moves the player along a ladder, from the grab until he lets go at the foot or loses the ladder
 * over its top. Ladders announce themselves through SetLadder and LeftLadderArea, and onStep acts
 * on the current one: a tap of "Action" starts the climb, and climb then sets velocity, pose and
 * sounds at each step. While isClimbing is set, the walking control is switched off and the body
 * is driven from here. A climb whose ladder has gone ends in endClimb, which also closes the way
 * over the top.
 */
#include "game/actors/player/ladder_climber.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player/ladder.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"

COMPONENT(LadderClimber, Component, FIELDS(climbSpeed))

void LadderClimber::onStart() { need(*this, control, anim, body); }

// --- Ladders nearby

void LadderClimber::SetLadder(Ladder* ladderObj) {
    currentLadder = ladderObj;
    ++enterLadderCount;
}

void LadderClimber::LeftLadderArea(Ladder* ladderObj) {
    // A ladder that isn't the current one leaves the count alone. After a spawn on a ladder the
    // count is 0, so the first leaving makes it -1 and drops the ladder at once.
    if (currentLadder != ladderObj || --enterLadderCount > 0) return;
    currentLadder = nullptr;
}

bool LadderClimber::CheckSpawnOnLadder() {
    for (Ladder* ladder : world().all<Ladder>()) {
        if (!ladder->IsPointInside(object().position())) continue;
        currentLadder = ladder;
        enterLadderCount = 0;
        return true;
    }
    return false;
}

// --- Climbing

void LadderClimber::onStep() {
    countDown(startClimbTimer, Clock::stepTime);
    if (currentLadder) {
        if (Buttons::Tapped("Action")) startClimb();
        if (isClimbing) climb();
    } else if (isClimbing) {
        endClimb();
    }
}

/// He may be locked or knocked over, but a press that goes on with a talk is none for the ladder.
bool LadderClimber::mayGrab() const {
    const PlayerGlobal& player = *PlayerGlobal::instance;
    return !isClimbing && currentLadder->climbable && player.IsAlive() &&
           !player.IsInputPausedTalk() && !player.IsInputPausedCutscene();
}

void LadderClimber::startClimb() {
    constexpr float firstPull = 0.1f;
    if (!mayGrab()) return;
    startClimbTimer = firstPull;
    isClimbing = true;
    control->setEnabled(false);
    anim->StartClimb();
    currentLadder->StartedToClimb();
    SoundEngine::Event("LadderGrab", &object());
}

/// Of the climbing pose, at a height.
float LadderClimber::phaseAt(float height) {
    // One cycle takes two units of height: at 3 units the product is 1.5 and the phase 0.5.
    constexpr float cyclesPerUnit = 0.5f;
    return repeat(height * cyclesPerUnit, 1);
}

/// Hands and feet keep hold where he is drawn, also between two steps.
void LadderClimber::onFrame() {
    if (isClimbing && !climbingOffTop)
        anim->SetClimbFrame(phaseAt(physics::drawnPose(object()).position.y));
}

void LadderClimber::climb() {
    constexpr float safeTime = 0.1f;
    constexpr float meant = 0.1f;
    constexpr float ground = 0.1f;  // above the ladder's foot
    // Renewed at each step of the climb. The immovability has no time of its own and lasts until
    // letGo takes it back.
    PlayerGlobal::instance->SetInvul(safeTime);
    PlayerGlobal::instance->SetImmovable(true);

    SoundEngine::Switch("GroundMaterial", "Ladder", &object());
    followLadder();

    const float stick = Buttons::Axis(false).y;
    // The first pull and the climb over the top come before the stick, so holding it down can't
    // turn him round in either.
    if (stick > meant || startClimbTimer > 0 || climbingOffTop)
        go(Way::up);
    else if (stick < -meant)
        go(Way::down);
    else
        go(Way::still);
    anim->SetClimbDir(directionTween);
    soundStep(phaseAt(object().position().y));
    // Asked on the way down alone: a climb begins near the foot, and the first pull would
    // otherwise end at once.
    if (climbingDir == Way::down &&
        object().position().y <= currentLadder->object().position().y + ground)
        letGo();
}

void LadderClimber::go(Way way) {
    constexpr float poseChange = 4;                      // a second
    constexpr float middle = 0.5f, backToMiddle = 0.1f;  // a step
    climbingDir = way;
    // Way counts as -1, 0 or 1, so at a climbSpeed of 6 he moves at -6, 0 or 6 along the up axis.
    // Sideways velocity is gone; followLadder shifts him instead.
    body->setVelocity(axis::up * climbSpeed * float(int(way)));
    if (way == Way::still)
        directionTween = blend(directionTween, middle, backToMiddle);
    else
        directionTween =
            moveTowards(directionTween, way == Way::up ? 1 : 0, poseChange * Clock::stepTime);
}

void LadderClimber::followLadder() {
    constexpr float closer = 0.2f;  // a step
    constexpr float fromLadder = 0.5f;
    const SceneObject& ladder = currentLadder->object();
    const Vec3 here = object().position();
    const Vec3 goal = ladder.position() + ladder.forward() * fromLadder;
    // Goes a fifth of the remaining way at each step and keeps his own height, which belongs to
    // the velocity set in go.
    object().setPose(blend(here, Vec3(goal.x, here.y, goal.z), closer),
                     blend(object().rotation(), ladder.rotation(), closer));
    // Stored because endClimb needs the direction when currentLadder is already null.
    exitVector = -ladder.forward();
}

/// Twice in a cycle of the pose, when a hand and a foot take hold.
void LadderClimber::soundStep(float phase) {
    constexpr float newCycle = 0.5f;  // a greater difference isn't a movement
    const float before = std::exchange(lastPhase, phase);
    // From 0.98 to 0.02 the phase has merely begun a new cycle; the difference of 0.96 must not
    // sound as if both holds were passed. From 0.28 to 0.33 it passes 0.3 and gives one step.
    if (climbingDir == Way::still || std::abs(phase - before) > newCycle) return;
    for (const float hold : {0.3f, 0.8f})
        if ((before < hold) != (phase < hold)) SoundEngine::Event("Step", &object());
}

void LadderClimber::StartClimbOffTop() {
    // From here climb goes up whatever the stick says, and Ladder::offer leaves him alone, so the
    // ladder he is leaving can't be set again. Once it is lost, endClimb releases the input paused
    // here.
    climbingOffTop = true;
    PlayerGlobal::instance->PauseInput(*this);
    anim->ClimbOffTopOfLadder(true);
    PlayerGlobal::instance->SetLastInput(exitVector);
}

// --- Back on the ground

void LadderClimber::letGo() {
    PlayerGlobal::instance->SetImmovable(false);
    // When climb calls this at the foot, no pause of the input is left behind: going over the top
    // forces the way up, and the foot is asked about on the way down.
    isClimbing = climbingOffTop = false;
    control->setEnabled(true);
    anim->EndClimb();
}

/// The ladder was lost, as a rule over its top.
void LadderClimber::endClimb() {
    letGo();
    body->setVelocity(exitVector);
    anim->ClimbOffTopOfLadder(false);
    PlayerGlobal::instance->SetLastInput(exitVector);
    PlayerGlobal::instance->UnPauseInput(*this);
}
