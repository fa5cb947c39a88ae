/*
 * A blow's push is stored with its duration; each step then scales it by the curve and hands the
 * result to the movement control, which adds it to the character's own velocity.
 */
#include "game/actors/movement/character_knock_back.h"

#include "game/actors/movement/character_movement_control.h"

COMPONENT(CharacterKnockBack, Component, FIELDS(externalVelocityCurve))

void CharacterKnockBack::onStart() { need(*this, control); }

void CharacterKnockBack::ApplyExternalVelocity(Vec3 vector, float time, const Curve& curve) {
    if (time <= 0) return;
    externalVelocityVector = vector;
    externalVelocityMaxTime = externalVelocityTimer = time;
    overrideCurve = curve;
}

void CharacterKnockBack::onStep() {
    if (externalVelocityTimer <= 0) return;
    const Curve& curve = overrideCurve.empty() ? externalVelocityCurve : overrideCurve;
    // With 0.2 of 0.5 seconds left the curve is read at 0.6.
    const float share = curve(1 - externalVelocityTimer / externalVelocityMaxTime);
    const bool isOver = countDown(externalVelocityTimer, Clock::stepTime);
    // Zero at the end: the control would keep the last push.
    externalForceVelocity = isOver ? Vec3(0) : externalVelocityVector * share;
    control->SetExternalVelocity(externalForceVelocity);
}
