/*
 * Lights a lamp, lets it burn down after its time and keeps its key in step. Two flags hold the
 * state: `on` with `hasBeenLit` burns, `hasBeenLit` alone smoulders, neither is out. TurnOn() sets
 * both, TurnOff() clears only the first, deactivate() clears both and locks the key. In a frame
 * the timers run first, then glow() moves the light towards what the flags say, and updateSine()
 * moves the top.
 */
#include "game/rooms/fire_lamp.h"

#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"

COMPONENT(FireLamp, Component,
          FIELDS(top, smoke, fire, poof, lightSource, maxRange, lightCurve, lightTime, startLit,
                 burnTime, completeKey, masterStopResetKey, timedSuccessColor, on, hasBeenLit)
              CALLS(TurnOn, TurnOff, ArrowTrigger))

// --- It comes alive, perhaps lit

void FireLamp::onCreate() { key = object().get<BaseKey>(); }

void FireLamp::onEnable() {
    if (!startLit && !hasBeenLit) return;
    // TurnOn() does nothing while `on` is set, so it is cleared first. The burn time starts anew,
    // too.
    TurnOff();  // its flame has stopped with the object
    TurnOn(true);
}

void FireLamp::onStart() {
    if (top) topStartPos = top->localPosition();
    if (!completeKey) completeKey = key;
    // When completeKey is a different key, the own one can still be unlocked here; a lamp that
    // burns down then locks it below.
    if (completeKey && completeKey->IsUnlocked()) startLit = true;
    if (startLit)
        TurnOn(true);
    else if (key && burnTime > 0)
        key->Lock();  // it burnt when the player left
}

// --- On and off

void FireLamp::TurnOn(bool silent) {
    constexpr float justLit = 0.2f;
    constexpr int puff = 12;
    if (on) return;
    wasLitTimer = justLit;
    if (key) key->Unlock();
    hasBeenLit = true;
    if (lightSource) lightSource->object().setOn(true);
    if (!silent) {
        if (poof) poof->emit(puff);
        SoundEngine::Event("LanternLit", &object());
    }
    if (fire) fire->play();
    on = true;
    adjustParticles(true);
    resetTimer = std::max(burnTime, 0.0f);
    didTurnOn(silent);
}

void FireLamp::TurnOff() {
    // The burn timer and the key are left alone, so a smouldering lamp still burns down.
    if (!std::exchange(on, false)) return;
    adjustParticles(false);
}

void FireLamp::deactivate() {
    if (key) key->Lock();
    hasBeenLit = on = false;
    if (smoke) smoke->stop();
    if (fire) fire->stop();
    adjustParticles(false);
    resetTimer = 0;
}

void FireLamp::adjustParticles(bool isLit) {
    constexpr float flames = 100, embers = 20;  // a second
    constexpr float flameRadius = 0.8f, emberRadius = 0.2f;
    if (!fire) return;
    const float scale = object().localScale().x;
    fire->rate = isLit ? flames * scale : embers;
    fire->shapeRadius = isLit ? flameRadius * scale : emberRadius;
}

// --- Every frame

void FireLamp::onFrame() {
    countDown(wasLitTimer, Clock::frameTime());
    if (resetTimer > 0) burnDown();
    glow();
    updateSine(sineScale);
}

void FireLamp::burnDown() {
    if (masterStopResetKey && masterStopResetKey->IsUnlocked()) return keepBurning();
    if (countDown(resetTimer, Clock::frameTime())) deactivate();
}

/// All that had to burn at once do. Who was lit earlier flares up once more in the new colour.
void FireLamp::keepBurning() {
    resetTimer = 0;
    for (ParticleSystem& one : living({fire, poof}))
        one.startColour = one.otherStartColour = timedSuccessColor;
    if (lightSource) lightSource->colour = timedSuccessColor;
    if (wasLitTimer > 0) return;
    // TurnOn() refuses a burning lamp, hence the false. It also restarts resetTimer, which leads
    // here again in the next frame; wasLitTimer, set to 0.2 seconds, is then still running and
    // ends that pass before a second flare.
    on = false;
    TurnOn(false);
}

void FireLamp::glow() {
    constexpr float smouldering = 0.5f;  // of the power, and of the top's movement
    constexpr float calming = 2;         // a second
    const float time = Clock::frameTime();
    float share = power;
    if (on) {
        sineScale = std::min(sineScale + time, 1.0f);
        if (power < 1) power += lightTime > 0 ? time / lightTime : 1;
        share = lightCurve(power);
    } else {
        // Power falls by 1 a second: from 1 to 0.5 takes half a second, and the light ends at half
        // of maxRange, 7.5 of 15. A lamp below its rest is not raised to it.
        const float rest = hasBeenLit ? smouldering : 0;
        if (sineScale > rest) sineScale = moveTowards(sineScale, rest, calming * time);
        if (power > rest) power = moveTowards(power, rest, time);
        share = power;
    }
    if (!lightSource) return;
    lightSource->range = share * maxRange;
    if (!on && share <= 0) lightSource->object().setOn(false);  // and what is heard of it
}

void FireLamp::updateSine(float s) {
    constexpr float rise = 0.5f;
    constexpr float spin = -30, rock = 3;  // degrees
    sineValues += Vec3(1, 2, 3) * s * Clock::frameTime();
    if (!top) return;
    // The sine plus 1 is never negative, so the top floats between its start and `s` units above
    // it.
    top->setLocalPosition(topStartPos + axis::up * (std::sin(sineValues.x) + 1) * rise * s);
    top->setLocalRotation(fromEuler({rock * s * std::sin(sineValues.y), spin * sineValues.x,
                                     rock * s * std::sin(sineValues.z)}));
}
