/*
 * Drives the rate of a particle system along a curve for a given time. Emit sets the time and
 * passes it on to the linked ones, onFrame does the work, and Stop ends this one alone.
 */
#include "game/effects/temporary_particles.h"

#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(TemporaryParticles, Component,
          FIELDS(rate, rateOverTime, linked) CALLS(Emit, Stop, Shake))

void TemporaryParticles::onStart() {
    need(*this, pSys);
    // Takes the attraction out of the system, so that it acts only between Emit and the end.
    attraction = std::exchange(pSys->attraction, 0.0f);
}

void TemporaryParticles::Emit(float t) {
    // If A and B link to each other, B's call back to A returns here instead of going round
    // forever.
    if (std::exchange(isTelling, true)) return;  // they are linked in a circle
    timer = 0;
    maxTime = t;
    for (TemporaryParticles& one : living(linked)) one.Emit(t);
    isTelling = false;
}

void TemporaryParticles::Stop() {
    timer = maxTime = 0;
    pSys->rate = 0;
    attract(false);
}

void TemporaryParticles::attract(bool on) { pSys->attraction = on ? attraction : 0; }

void TemporaryParticles::Shake(float p) { ScreenShake::ShakeXY(2 * p, 6 * p, int(6 * p), 0); }

void TemporaryParticles::onFrame() {
    if (timer >= maxTime) return;
    timer += Clock::frameTime();
    pSys->rate = rateOverTime(timer / maxTime) * rate;
    attract(timer < maxTime);
}
