/*
 * Takes the sign through a short random wait, growth, a hold and a fade, and writes cutoff and
 * glow to the drawable after each step. The phase follows from two members: lifeTimer at its
 * maximum means fading and is tested first, otherwise `done` tells holding from growing. End and
 * DidSpawnEnemy steer by setting these, so the change shows in the next onFrame.
 */
#include "game/effects/spawn_effect.h"

#include "game/core/sound_engine.h"

COMPONENT(SpawnEffect, Component,
          FIELDS(mRend, maxScale, maxLifeTime, fadeOutTime, baseGlow, glowPulse, glowCurve)
              CALLS(End, DidSpawnEnemy))

void SpawnEffect::onStart() {
    SoundEngine::Event("WaveBattleSpawnGlyph", &object());
    randomMultiplier = chance().range(0.95f, 1.05f);
    randomDelay = chance().range(0.0f, 0.1f);
    object().setLocalScale(object().localScale() * maxScale);
    show();
}

void SpawnEffect::End() { lifeTimer = maxLifeTime; }

void SpawnEffect::DidSpawnEnemy() {
    constexpr float remainder = 0.25f, quickFade = 0.75f;
    // A sign that already fades isn't brought back.
    if (lifeTimer >= maxLifeTime) return;
    done = true;
    // Leaves a quarter of a second of holding, however much was left before; a sign still growing
    // skips the rest of its growth.
    lifeTimer = maxLifeTime - remainder;
    glow = glowPulse;
    fadeOutTime = quickFade;
}

void SpawnEffect::onFrame() {
    const float time = Clock::frameTime();
    if (randomDelay > 0) {
        randomDelay -= time;
        return;
    }
    if (lifeTimer >= maxLifeTime)
        fade(time);
    else if (!done)
        grow(time);
    else
        hold(time);
    show();
}

namespace {

constexpr float glowUpTime = 0.3f, glowDownTime = 0.2f;

}  // namespace

void SpawnEffect::grow(float time) {
    constexpr float glowsFrom = 0.5f;
    tween += time * randomMultiplier;
    done = tween >= 1;
    if (tween > glowsFrom && glowAdditive < 1) glowAdditive += time / glowUpTime;
}

void SpawnEffect::hold(float time) {
    if (glowAdditive < 1) glowAdditive += time / glowUpTime;
    lifeTimer += time;
    // A sign cut short in its growth is made whole here, so that the fade starts from 1.
    if (lifeTimer >= maxLifeTime) tween = 1;
}

void SpawnEffect::fade(float time) {
    if (glowAdditive > 0) glowAdditive -= time / glowDownTime;
    tween -= time / fadeOutTime * randomMultiplier;
    glow = glowCurve(tween) * glowPulse;
    if (tween <= 0) object().destroy();
}

void SpawnEffect::show() {
    static const ValueName cutoff = "_Cutoff", glowName = "_Glow";
    if (!mRend) return;
    mRend->properties.set(cutoff, tween);
    // With a baseGlow of 1.4 it starts at 1.4; the flash, with glowAdditive at 1 and glow at 4,
    // gives 7.
    mRend->properties.set(glowName, baseGlow * (glowAdditive + glow));
}
