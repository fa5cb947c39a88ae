/*
 * Lets places draw the player's gaze. A point builds up strength while he is within its radius and
 * reports to the viewer in each step until that has faded; the viewer passes the latest report to
 * the IK in each frame.
 */
#include "game/actors/player/point_of_interest.h"

#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"

COMPONENT(PoiViewer, Component, FIELDS(lookIk))
COMPONENT(PointOfInterest, Component, FIELDS(radius))

void PoiViewer::onStart() { need(*this, lookIk); }

void PoiViewer::LookAt(Vec3 p, float power) {
    constexpr int stepsHeld = 2;
    lookingAtPoint = p;
    lookingAtPower = power;
    // One step would not do: a viewer that steps after the point would be back at 0 before the
    // frame.
    lookTimer = stepsHeld;
}

void PoiViewer::onStep() {
    if (lookTimer > 0) --lookTimer;
}

void PoiViewer::onFrame() {
    constexpr float letGo = 3;  // a second
    if (lookTimer > 0 && lookingAtPower > 0) {
        weight = lookingAtPower;
        return lookIk->LookAt(lookingAtPoint, lookingAtPower);
    }
    if (weight <= 0) return;
    weight = std::max(0.0f, weight - letGo * Clock::frameTime());
    lookIk->SetWeight(weight);
}

void PointOfInterest::onStep() {
    constexpr float change = 2;  // a second
    constexpr float strongest = 0.7f;
    if (!PlayerGlobal::instance) return;
    const float away = distance(PlayerGlobal::instance->object().position(), object().position());
    // Reaches 0.7 in 0.35 seconds and fades as slowly.
    percent = moveTowards(percent, away < radius ? strongest : 0, change * Clock::stepTime);
    if (percent > 0 && PoiViewer::instance)
        PoiViewer::instance->LookAt(object().position(), percent);
}
