/*
 * Gives a fighter a rolling attack: once the player is in sight at a middle distance and the dash
 * is ready, he ducks for a moment and then launches AI_Dash. onStep decides, and keeps the brain
 * switched off from the duck to the end of the dash so that the two don't steer at once. onFrame
 * merely shapes the figure from that same state.
 */
#include "game/enemies/fighters/tumbler.h"

#include "game/actors/movement/character_movement_control.h"
#include "game/ai/ai_brain.h"
#include "game/core/sound_engine.h"
#include "game/enemies/rollers/ai_dash.h"

COMPONENT(Tumbler, Component, FIELDS(nearest, farthest, duckTime, figure, figureMiddle))

void Tumbler::onStart() { need(*this, brain, dash, control, figure); }

bool Tumbler::isOnHisWay() const {
    return brain->state == AI_Brain::AIState::Chase ||
           brain->state == AI_Brain::AIState::ChaseToAttack;
}

bool Tumbler::wantsToRoll() const {
    const float distance = brain->playerDistance();
    return dash->timer <= 0 && isOnHisWay() && distance > nearest && distance < farthest &&
           brain->CanSeePlayer(false);
}

/// His brain rests meanwhile. A stagger ends what he was about to do.
void Tumbler::onStep() {
    if (brain->IsPaused()) return;
    const bool isBusy = dash->IsDashing() || ducking > 0;
    if (brain->isEnabled() == isBusy) brain->setEnabled(!isBusy);
    if (!brain->IsAlive() || !brain->IsInCombat()) return;
    if (!isBusy) dash->charge();
    // If the brain has left its chase during the duck, the roll is dropped, and the next step
    // switches the brain on again.
    if (ducking > 0) return isOnHisWay() ? roll() : void(ducking = 0);
    if (isBusy || !wantsToRoll()) return;
    ducking = duckTime;
    SoundEngine::Event("Grunt_TumblePrep", &object());
}

void Tumbler::roll() {
    const Vec3 way = flat(brain->toPlayer());
    control->SetVelocity(Vec3(0));
    control->UpdateRotation(1, way, 180);
    if (!countDown(ducking, Clock::stepTime)) return;
    dash->dashVector = way;
    dash->DoAttack();
}

void Tumbler::onFrame() {
    constexpr float wholeTurn = 360, ducked = 0.72f, ease = 12;
    const bool isRolling = dash->IsDashing() && brain->IsAlive();
    const Quat turn =
        isRolling ? turnAbout(axis::right, wholeTurn * (1 - dash->DashPercent())) : noTurn;
    const float height = isRolling || ducking > 0 ? ducked : 1;
    figure->setLocalRotation(turn);
    // Shifts the figure so that it turns about its middle and not its feet: upside down, with a
    // middle of 0.7, it is lifted by 1.4.
    figure->setLocalPosition(axis::up * figureMiddle - turn * (axis::up * figureMiddle));
    figure->setLocalScale(
        blend(figure->localScale(), {1, height, 1}, clamp01(ease * Clock::frameTime())));
}
