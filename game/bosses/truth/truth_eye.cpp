/*
 * Drives the look of a giant eye with three components that share no state. TruthEye sets pupil,
 * gaze and colour shift each frame, and one timer sets off both a jump of the gaze and a new goal
 * for the pupil. TruthPreEye turns a clip's tween into a dissolve value on a mesh.
 * TruthParticleLines sends a fixed set of lines to the centre, one after the other.
 */
#include "game/bosses/truth/truth_eye.h"

#include "engine/animation/animator.h"
#include "engine/render/line_renderer.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(TruthEye, Component,
          FIELDS(lookTargetTwitch, lookTargetTwitchLerp, twitchLerp, twitchMaxDist, twitchMinTime,
                 twitchMaxTime, chromaCurve, rotSpeed, dilation, canAutoDilate)
              CALLS(SetRotSpeed, SetDilation, PulseChromatic, Cut))
COMPONENT(TruthPreEye, Component, FIELDS(mesh, startDissolve, endDissolve, curve, tween))
COMPONENT(TruthParticleLines, Component,
          FIELDS(lines, maxRadius, timeBetweenPulses, maxTime, maxWidth))

namespace {

void setChromatic(float value) {
    if (PostprocessingControl::instance) PostprocessingControl::instance->SetChromaticValue(value);
}

}  // namespace

// --- TruthEye

void TruthEye::onStart() {
    need(*this, anim, lookTargetTwitch, lookTargetTwitchLerp);
    SetRotSpeed(rotSpeed);
}

void TruthEye::SetRotSpeed(float value) {
    rotSpeed = value;
    anim->setFloat("rot_speed", value);
}

// Stores nothing. dilate calls this each frame with dilation or dilationInternal, so a lasting
// change has to go through those.
void TruthEye::SetDilation(float value) {
    constexpr int pupil = 2;
    anim->playAt("TRUTH_Dilation", value, pupil);
}

void TruthEye::PulseChromatic() {
    ScreenShake::ShakeXY(12, 8, 35, 0);
    chromaTween = 1;
    setChromatic(1);
}

void TruthEye::Cut() { lookTargetTwitchLerp->setPosition(lookTargetTwitch->position()); }

void TruthEye::onFrame() {
    dilate();
    twitch();
    fadeChroma();
}

/// The eye goes on from where a clip has left its pupil.
void TruthEye::dilate() {
    constexpr float easing = 10;
    if (!canAutoDilate) {
        wasCutsceneDilating = true;
        return SetDilation(dilation);
    }
    // Taken over once, in the first frame that the eye is on its own. The value is shown before it
    // is eased, so the pupil does not jump.
    if (std::exchange(wasCutsceneDilating, false)) dilationInternal = dilation;
    SetDilation(dilationInternal);
    dilationInternal = blend(dilationInternal, targetDilation, easing * Clock::frameTime());
}

void TruthEye::twitch() {
    constexpr float widest = 0.4f;
    const float time = Clock::frameTime();
    // The first wait is 0, so the gaze jumps in the very first frame.
    if (twitchTimer < currTwitchWait) {
        twitchTimer += time;
    } else {
        twitchTimer = 0;
        currTwitchWait = chance().range(twitchMinTime, twitchMaxTime);
        const auto some = [] { return chance().range(-1.0f, 1.0f); };
        const Vec3 way = unit(Vec3(some(), some(), some()));
        lookTargetTwitch->setLocalPosition(way * chance().range(0.0f, twitchMaxDist));
        targetDilation = chance().range(0.0f, widest);
    }
    // With a twitchLerp of 12 and 60 frames a second, a fifth of the remaining way is covered each
    // frame.
    lookTargetTwitchLerp->setPosition(
        blend(lookTargetTwitchLerp->position(), lookTargetTwitch->position(), time * twitchLerp));
}

void TruthEye::fadeChroma() {
    constexpr float fadeTime = 3;
    if (chromaTween <= 0) return;
    chromaTween -= Clock::frameTime() / fadeTime;
    // The curve is read from 0 to 1 over three seconds, at 0.5 after 1.5. Nothing sets the value
    // back afterwards, so what the curve ends on stays.
    setChromatic(chromaCurve(1 - chromaTween));
}

// --- TruthPreEye

void TruthPreEye::onStart() { need(*this, mesh); }

void TruthPreEye::onFrame() {
    static const ValueName dissolve = "_Dissolve";
    const float value = blend(startDissolve, endDissolve, curve(tween));
    logTrace("Set Dissolve: ", value);
    mesh->properties.set(dissolve, value);
}

// --- TruthParticleLines

void TruthParticleLines::onStart() { rays.resize(lines.size()); }

void TruthParticleLines::onFrame() {
    if (rays.empty()) return;
    timer += Clock::frameTime();
    if (timer >= timeBetweenPulses) {
        // The rest is carried over, so the pulses keep their pace. By default a line lives 1
        // second and one starts every 0.25, so four are under way; with fewer lines the oldest
        // begins anew before its end.
        timer -= timeBetweenPulses;
        startLine();
    }
    for (std::size_t i = 0; i < rays.size(); ++i)
        if (lines[i] && rays[i].life > 0) move(rays[i], *lines[i]);
}

void TruthParticleLines::startLine() {
    const Vec3 way{chance().range(-1.0f, 1.0f), chance().range(-1.0f, 1.0f), 0};
    rays[index] = {1, unit(way) * maxRadius};
    index = (index + 1) % rays.size();
}

/// Its head is in the centre after half its life, and its tail at the end.
void TruthParticleLines::move(Ray& ray, LineRenderer& line) const {
    constexpr float narrowest = 0.2f, headStart = 0.5f, taper = 0.6f;
    ray.life -= Clock::frameTime() / maxTime;
    // Tail and head for a radius of 10: at 10 and 5 with life 1, at 5 and 0 with 0.5. clamp01
    // keeps both from passing the centre.
    line.points = {ray.start * clamp01(ray.life), ray.start * clamp01(ray.life - headStart)};
    line.band.width = (narrowest + (1 - narrowest) * ray.life) * maxWidth;
    line.band.widthAlong = Curve::line(0, 1, 1, taper);
}
