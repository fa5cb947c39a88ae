/*
 * Gives an enemy the player's dash and makes it hurt. doDash sets the direction, starts DashPower
 * and keeps dashingTimer running for the same time; meanwhile characters that enter the trigger
 * are struck. The other timer only counts when charge is called, and its end starts nothing here.
 */
#include "game/enemies/rollers/ai_dash.h"

#include "engine/physics/collider.h"
#include "game/actors/damageable_character.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player/dash_power.h"

COMPONENT(AI_Dash, Component,
          FIELDS(timeBetweenDashes, dashVector) CALLS(DoAttack, charge, resetTimer, endDash))

void AI_Dash::onStart() {
    need(*this, dashPower, control);
    resetTimer();
}

void AI_Dash::charge() { countDown(timer, Clock::frameTime()); }

// With timeBetweenDashes at 2, the wait is between 2 and 3 seconds.
void AI_Dash::resetTimer() { timer = timeBetweenDashes * chance().range(1.0f, 1.5f); }

float AI_Dash::DashPercent() const { return dashingTimer / dashPower->maxDashTime; }

void AI_Dash::doDash() {
    logInfo("Do Dash");
    resetTimer();
    dashVector = unit(dashVector);
    control->SetLastInput(dashVector);
    dashPower->Dash();
    dashingTimer = dashPower->maxDashTime;
}

void AI_Dash::onFrame() { countDown(dashingTimer, Clock::frameTime()); }

void AI_Dash::onTriggerEnter(Collider& other) {
    static const LayerMask struck = LayerMask::of({"Default", "Player"});
    SceneObject& touched = other.object();
    if (!isEnabled() || !IsDashing() || !struck.has(touched.layer())) return;
    // The blow is said to come from one unit behind the victim along the dash, wherever the dasher
    // is.
    if (auto* character = touched.get<DamageableCharacter>())
        character->ReceiveDamage(
            {.from = touched.position() - dashVector, .at = touched.position()});
}
