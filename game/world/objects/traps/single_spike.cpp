/*
 * Raises a spike along the up axis, one thrust for each wait that has run out. Spike() only adds
 * to waitList; each frame startWaiting() counts the waits down and sets off one that is due, then
 * onFrame() holds the tip at its warning height before it follows the curve. The trigger reads
 * spikeValue, which the last frame of a thrust left behind.
 */
#include "game/world/objects/traps/single_spike.h"

#include "engine/physics/collider.h"
#include "game/actors/damageable.h"
#include "game/core/sound_engine.h"

COMPONENT(SingleSpike, Component, FIELDS(tweenCurve, yMax, timeToSpike))
COMPONENT(SingleAutoSpike, SingleSpike)

void SingleSpike::Spike(float wait, bool playWaveSound) {
    constexpr std::size_t most = 8;
    prepDelay = 0;
    shouldPlayWaveSound = playWaveSound;
    if (waitList.size() < most) waitList.push_back(wait);
}

void SingleSpike::onFrame() {
    constexpr float warning = 0.2f, warningTime = 0.5f;
    startWaiting();
    if (!spiking) return;
    if (prepDelay < 1) {
        // spikeValue isn't touched here, so a tip that comes up from rest doesn't hurt yet.
        moveTo(warning);
        // A frame of 0.125 seconds adds 0.25, so four of them make up the warning.
        prepDelay += Clock::frameTime() / warningTime;
        if (prepDelay >= 1 && shouldPlayWaveSound) SoundEngine::Event("SpikeWaveRise", &object());
        return;
    }
    tween += Clock::frameTime() / timeToSpike;
    if (tween >= 1) {
        spiking = false;
        tween = 0;
    }
    // The end is set to 0 outright, so the spike sinks fully whatever the curve's last value is.
    spikeValue = spiking ? tweenCurve(tween) : 0;
    moveTo(spikeValue);
}

/// One a frame.
void SingleSpike::startWaiting() {
    for (float& wait : waitList) wait -= Clock::frameTime();
    const auto next =
        std::find_if(waitList.begin(), waitList.end(), [](float wait) { return wait <= 0; });
    // A second wait that has also run out stays in the list and starts the thrust over in the next
    // frame.
    if (next == waitList.end()) return;
    waitList.erase(next);
    spiking = true;
    tween = 0;
}

void SingleSpike::moveTo(float height) {
    object().setPosition(startPos + axis::up * yMax * clamp01(height));
}

void SingleSpike::onTriggerEnter(Collider& other) {
    if (spikeValue <= harmful || other.object().tag != "Player") return;
    const Vec3 here = object().position();
    if (Damageable* struck = Damageable::of(&other))
        struck->ReceiveDamage({.poise = 0, .from = here, .force = 0});
}

void SingleAutoSpike::onTriggerEnter(Collider& other) {
    SingleSpike::onTriggerEnter(other);
    // Whatever enters sets it off, not just the player. While a thrust runs or waits, further
    // entries add none.
    if (isIdle() && spikeValue < harmful) Spike(0, false);
}
