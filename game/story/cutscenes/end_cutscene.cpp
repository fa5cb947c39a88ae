/*
 * Plays an ending in which a body cracks, glows and dissolves while a key hole loses its power and
 * the world its colours. onStart gathers the drawables and lights once, along with the lights' own
 * colours, so anything added later is left out. The timeline's calls mostly set a flag or a tween,
 * and onFrame turns these into material values and light colours. Cracks need no call; the
 * dissolve, the key hole's fade and the going out of the lights each wait for theirs.
 */
#include "game/story/cutscenes/end_cutscene.h"

#include "engine/core/living.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(EndCutscene, Component,
          FIELDS(glowCurve, dissolveCurve, glowTime, dissolveTime, dripParticles, dissolveParticles,
                 keyHole, pinkKeyColor, blueKeyColor, keyHoleLight, world)
              CALLS(StartDissolve, Anim_Drop, LoseSoulPower, LightsOut))

namespace {

/// One step from 0 to 1; true on the one that arrives.
bool arrives(float& share, float step) {
    // Returns true in a single call, so one-off actions can hang on it: 0.9 plus 0.25 stops at 1
    // and returns true, and the next call returns false.
    if (share >= 1) return false;
    share = std::min(share + step, 1.0f);
    return share >= 1;
}

Colour greyOf(Colour c) {
    // The weights add up to 1, so white stays white; pure green becomes a grey of 0.59.
    const float light = 0.3f * c.r + 0.59f * c.g + 0.11f * c.b;
    return {light, light, light, c.a};
}

const ValueName allColour = "_FinalSaturation";

}  // namespace

void EndCutscene::onStart() {
    for (Drawable* one : object().getAllInChildren<Drawable>(true))
        if (!one->object().get<ParticleSystem>()) renderers.push_back(one);  // dust has no cracks
    for (const SceneObject& place : living(world)) {
        for (Drawable* one : place.getAllInChildren<Drawable>(true))
            if (one->materials[0].knows(allColour)) worldRenderers.push_back(one);
        // The key hole's light is left out because drain would overwrite the colour that flicker
        // has just given it.
        for (Light* one : place.getAllInChildren<Light>())
            if (keyHoleLight != one) worldLights.emplace_back(one, one->colour);
    }
    if (keyHole) keyHoleMesh = keyHole->getInChildren<Drawable>(true);
}

// --- What the timeline tells

void EndCutscene::StartDissolve() {
    startedDissolve = true;
    stopDripping();
    for (ParticleSystem& one : living(dissolveParticles)) one.play();
}

void EndCutscene::Anim_Drop() { ScreenShake::ShakeXY(4, 12, 16, 0); }

void EndCutscene::LoseSoulPower() {
    keyHoleFadeTween = 1;
    stopDripping();
}

void EndCutscene::stopDripping() const {
    for (ParticleSystem& one : living(dripParticles)) one.stop();
}

// --- What is seen

void EndCutscene::onFrame() {
    const float time = Clock::frameTime();
    updateBody(time);
    updateKeyHole(time);
    // The flicker comes after updateKeyHole, so it has the last word on the key hole's colour even
    // if that fade is still running.
    if (!flashOff) return;
    flicker(time);
    drain(time);
}

void EndCutscene::updateBody(float time) {
    constexpr float crackTime = 3;
    static const ValueName glowName = "_Glow", amount = "_DissolveAmount", cracks = "_CrackAmount";
    // Starts at 0.01, so the cracks are complete after 2.97 seconds rather than 3.
    arrives(crackValue, time / crackTime);
    if (startedDissolve) {
        // The step stands first in the condition so that the glow also advances without a key
        // hole.
        if (arrives(glow, time / glowTime) && keyHole) keyHole->setOn(false);
        arrives(dissolve, time / dissolveTime);
    }
    for (Drawable& one : living(renderers)) {
        one.properties.set(glowName, glowCurve(glow));
        one.properties.set(amount, dissolveCurve(dissolve));
        one.properties.set(cracks, crackValue);
    }
}

void EndCutscene::updateKeyHole(float time) {
    constexpr float fadeTime = 2, brightness = 2.5f;
    if (keyHoleFadeTween <= 0) return;
    // The last step may fall below 0; the clamp turns that into exactly the blue colour, and the
    // next frame returns early.
    keyHoleFadeTween -= time / fadeTime;
    lightKeyHole(blend(blueKeyColor, pinkKeyColor * brightness, clamp01(keyHoleFadeTween)));
}

void EndCutscene::lightKeyHole(Colour colour) const {
    static const ValueName emission = "_EmissionColor";
    if (keyHoleMesh) keyHoleMesh->properties.set(emission, colour);
    if (keyHoleLight) keyHoleLight->colour = colour;
}

/// Ever faster, then it is dark.
void EndCutscene::flicker(float time) {
    constexpr float flickerTime = 1.5f, shortest = 0.1f, more = 0.2f, dim = 0.25f, speed = 30;
    arrives(flashTween, time / flickerTime);
    flashTimer += time;
    if (flashTween >= 1) {
        flashPower = targetFlashPower = 0;
    } else if (flashTimer >= flashFreq) {
        flashTimer = 0;
        // The longest wait shrinks as the tween grows: 0.1 to 0.3 seconds at first, 0.1 to 0.2
        // halfway, and 0.1 at the end.
        flashFreq = chance().range(shortest, shortest + more * (1 - flashTween));
        targetFlashPower = flashState ? dim : 1;
        flashState = !flashState;
    }
    flashPower = blend(flashPower, targetFlashPower, time * speed);
    lightKeyHole(blueKeyColor * flashPower);
}

/// The colours begin to go shortly before the light does.
void EndCutscene::drain(float time) {
    constexpr float from = 0.8f, drainTime = 3, colour = 0.5f, tint = 0.15f;
    static const ValueName body = "_Saturation", second = "_Blend";
    // Read only until the drain begins; after that the ambient light holds this method's own
    // result, and reading it back would grey it twice.
    if (saturation <= 0) ambience = surroundings().ambient;
    // Begins 1.2 seconds after LightsOut (0.8 of 1.5) and takes 3 seconds.
    if (flashTween > from) arrives(saturation, time / drainTime);
    const float left = 1 - saturation;
    for (Drawable& one : living(renderers)) {
        one.properties.set(body, left * colour);
        one.properties.set(allColour, left);
        one.properties.set(second, left * tint);
    }
    for (Drawable& one : living(worldRenderers)) one.properties.set(allColour, left);
    // Blends from the remembered colour, not the present one, so that the loss doesn't add up from
    // frame to frame.
    for (const auto& [light, own] : worldLights)
        if (light) light->colour = blend(greyOf(own), own, left);
    if (!world.empty()) surroundings().ambient = blend(greyOf(ambience), ambience, left);
}
