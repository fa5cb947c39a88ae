/*
 * Runs four short effects, each from a timer or value of its own that moves with the frame time
 * and is written to a drawable's properties or the object's scale. They differ in how they end:
 * ScaleOut destroys its object, SparkRing switches its own off and starts over when enabled,
 * Dissolver does one or the other, and BloodShading just stops changing.
 */
#include "game/effects/short_effects.h"

#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/game_config.h"
#include "game/core/globals.h"
#include "game/core/scripts/switching.h"

COMPONENT(Dissolver, Component,
          FIELDS(delayTime, randomDelay, dissolveTime, autoTrigger) CALLS(Trigger))
COMPONENT(ScaleOut, Component, FIELDS(curve, maxTime))
COMPONENT(SparkRing, Component, FIELDS(maxSize, maxTime, speed, alphaCurve))
COMPONENT(BloodShading, Component,
          FIELDS(bloodSpeed, speed, startBloodValue, scaleVector, scaleSpeed, scaleModifier)
              CALLS(Trigger))

// --- Dissolver

void Dissolver::onStart() {
    timer = dissolveTime;
    delayTime += chance().range(0.0f, randomDelay);
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) renderers.push_back(one);
}

void Dissolver::onFrame() {
    static const ValueName amount = "_DissolveAmount";
    // The delay doesn't run before the trigger either, so a late Trigger still waits the whole of
    // it.
    if (!autoTrigger || timer <= 0) return;
    if (delayTime > 0) {
        delayTime -= Clock::frameTime();
        return;
    }
    const bool isOver = countDown(timer, Clock::frameTime());
    // With 0.5 of 2 seconds left the amount is 0.75. It is written before the end is handled, so
    // the last frame gets its value, too.
    for (Drawable& one : living(renderers)) one.properties.set(amount, 1 - timer / dissolveTime);
    if (!isOver) return;
    if (object().get<TimedDelete>())
        object().destroy();
    else
        object().setOn(false);
}

// --- ScaleOut

void ScaleOut::onStart() {
    need(*this, meshRenderer);
    // Up to a tenth shorter or longer, so that several started together don't stay in step.
    maxTime *= chance().range(0.9f, 1.1f);
}

void ScaleOut::onFrame() {
    constexpr float flash = 0.02f;  // of its life
    if (Globals::instance)
        meshRenderer->properties.set(
            "_EmissionColor", timer < flash ? Globals::instance->flashColor0 : Colour::black);
    // Counts in shares of the life: at a maxTime of 2, a frame of 0.02 seconds adds 0.01. The
    // colour above is chosen before this, so the first frame shows the flash.
    timer += Clock::frameTime() / maxTime;
    object().setLocalScale(Vec3(curve(timer)));
    if (timer >= 1) object().destroy();
}

// --- SparkRing

void SparkRing::onStart() {
    need(*this, renderer);
    lightSource = object().getInChildren<Light>();
}

// The reset stands here and not in onStart because the ring is switched on again for each use.
void SparkRing::onEnable() {
    constexpr float smallest = 0.1f;
    scale = smallest;
    timer = maxTime;
}

void SparkRing::onFrame() {
    constexpr float visible = 0.7f, brightness = 1.6f, reach = 10;
    if (timer <= 0) return object().setOn(false);
    timer -= Clock::frameTime();
    // Covers a share of what is still missing, so growth slows towards maxSize: from 0.1 to 1 at
    // speed 5, a frame of 0.02 seconds adds 0.09.
    scale += (maxSize - scale) * Clock::frameTime() * speed;
    object().setLocalScale(Vec3(scale));
    const float alpha = alphaCurve(1 - timer / maxTime) * visible;
    renderer->properties.set("_Color", Colour::white.withAlpha(alpha));
    if (!lightSource) return;
    lightSource->intensity = alpha * brightness;
    // The range follows the intensity: a curve value of 1 gives alpha 0.7, intensity 1.12 and
    // range 11.2.
    lightSource->range = lightSource->intensity * reach;
}

// --- BloodShading

void BloodShading::onStart() {
    need(*this, surface);
    if (!GameConfig::ShowBlood()) object().setOn(false);
    Trigger();
}

void BloodShading::Trigger() {
    bloodValue = startBloodValue;
    scale = scaleVector;
    object().setLocalScale(scale);
}

void BloodShading::onFrame() {
    constexpr float stepsPerSecond = 1 / Clock::stepTime;
    // Above 1 the pool is finished and keeps its last look until Trigger sets it back. At exactly
    // 1 the value rests, but the scale goes on growing.
    if (bloodValue > 1) return;
    const float steps = Clock::frameTime() * stepsPerSecond;
    if (bloodValue < 1) bloodValue += bloodSpeed * speed * steps;
    if (bloodValue > 1) return;
    surface->properties.set("_SliceAmount", bloodValue);
    scale += scaleSpeed * speed * steps;
    object().setLocalScale(scale * scaleModifier);
}
