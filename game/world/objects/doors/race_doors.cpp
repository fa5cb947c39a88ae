/*
 * Runs a race through gates against a timer. Passing a gate only marks it and starts its fade; the
 * control reads these marks each step. The first gate starts the timer and shows the others.
 * Running out of time resets them all and brings back the first, while a full set of marks unlocks
 * the key and ends racing.
 */
#include "game/world/objects/doors/race_doors.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/base_key.h"

COMPONENT(RaceDoor, Component, CALLS(TurnOn, Despawn, deactivateDoor, Pulse))
COMPONENT(RaceDoorControl, Component,
          FIELDS(maxTime, pulseInterval, fastPulseInterval, fastPulseUnderTime))

// --- A gate

void RaceDoor::onStart() { theRenderer = object().getInChildren<MeshRenderer>(); }

void RaceDoor::onEnable() {
    tweenOn = true;
    tween = 0;
}

void RaceDoor::TurnOn() {
    triggered = false;
    // Called directly, so that a gate that is still on while it fades also starts again from
    // nothing.
    onEnable();
    object().setOn(true);
}

void RaceDoor::deactivateDoor() {
    // The fade starts from fully visible, even if the gate was still appearing, and takes a
    // second.
    tween = 1;
    tweenOn = false;
}

void RaceDoor::Despawn() {
    triggered = false;
    deactivateDoor();
}

void RaceDoor::onTriggerEnter(Collider&) {
    if (triggered || !tweenOn) return;
    triggered = true;
    deactivateDoor();
    logInfo("Trigger Door!");
}

void RaceDoor::onFrame() {
    static const ValueName cutoff = "_Cutoff", glow = "_Glow";
    constexpr float pulseTime = 0.2f;
    tween = moveTowards(tween, tweenOn ? 1.0f : 0.0f, Clock::frameTime());
    // A pulse lasts 0.2 seconds, in which the glow falls from 6 to 4.
    countDown(pulseTween, Clock::frameTime() / pulseTime);
    if (theRenderer) {
        theRenderer->properties.set(cutoff, 1 - tween);
        theRenderer->properties.set(glow, 2 * pulseTween + 4);
    }
    if (!tweenOn && tween <= 0) object().setOn(false);
}

// --- The race

void RaceDoorControl::onStart() {
    need(*this, key);
    for (RaceDoor* one : object().getAllInChildren<RaceDoor>(true)) doors.push_back(one);
    const bool wasWon = key->IsUnlocked();
    // Only the first gate is shown, and none if the race was won before.
    for (const Ref<RaceDoor>& one : doors) one->object().setOn(!wasWon && one == doors.front());
}

void RaceDoorControl::onStep() {
    // Time is checked before the win, so a last gate passed in the very step in which it runs out
    // is too late.
    if (countDown(timer, Clock::frameTime())) return end();
    if (timer > 0 && checkWin()) return win();
    if (key->IsUnlocked()) return;
    if (timer <= 0 && !doors.empty() && doors.front() && doors.front()->triggered) begin();
}

void RaceDoorControl::begin() {
    timer = maxTime;
    // The first gate is left out: TurnOn would clear its mark, which checkWin needs.
    for (RaceDoor& one : living(doors))
        if (&one != doors.front()) one.TurnOn();
}

void RaceDoorControl::end() {
    for (RaceDoor& one : living(doors)) one.Despawn();
    // Has to follow the loop, which sends the first gate away too. There is a first gate, since
    // onStep begins no race without one.
    if (doors.front()) doors.front()->TurnOn();
}

void RaceDoorControl::win() {
    timer = 0;
    key->Unlock();
}

void RaceDoorControl::onFrame() {
    if (timer <= 0) return;
    pulseTimer -= Clock::frameTime();
    if (pulseTimer > 0) return;
    pulseTimer = timer < fastPulseUnderTime ? fastPulseInterval : pulseInterval;
    pulse();
}

void RaceDoorControl::pulse() {
    for (RaceDoor& one : living(doors))
        if (&one != doors.front() && !one.triggered) one.Pulse();
}

bool RaceDoorControl::checkWin() const {
    // A gate that no longer exists counts as not passed.
    return std::ranges::all_of(doors,
                               [](const Ref<RaceDoor>& one) { return one && one->triggered; });
}
