/*
 * Plays the sealing of a crack and the blows that spread one. CrackSeal derives its light from
 * alpha each late frame, and once collapse is set it also draws the cracks in. PulseCrack counts
 * blows in Trigger, and onFrame turns that count into a radius and, later, into a tremble. Both
 * leave the shaking of the picture to ScreenShake.
 */
#include "game/effects/veilgate/cracks.h"

#include "engine/core/living.h"
#include "engine/core/looks.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/effects/veilgate/veilgate.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(CrackSeal, Component,
          FIELDS(alpha, shakeAmount, ambientColor, singularity, singulartyCurve, mainLight,
                 baseLightIntensity, blackout, cracks) CALLS(ClearSingularity, CollapseSingularity))
COMPONENT(PulseCrack, Component,
          FIELDS(matList, hitPos, curve, maxTime, final) CALLS(Trigger, ShakeX, ShakeY, EndShake))

// --- CrackSeal

void CrackSeal::onCreate() { startAmbientColor = surroundings().ambient; }

void CrackSeal::ClearSingularity() {
    if (singularity) singularity->setOn(false);
}

void CrackSeal::CollapseSingularity() {
    collapse = true;
    ScreenShake::StopShake();
}

void CrackSeal::onStep() {
    // Asked for anew at each step, so the shake follows shakeAmount as it changes.
    if (shakeAmount > 0) ScreenShake::Shake(shakeAmount, 30, 0);
}

void CrackSeal::onLateFrame() {
    // The light falls as the rest rises: alpha 0.25 takes the ambient three quarters of the way to
    // ambientColor and leaves a base intensity of 3.5 at 0.875.
    surroundings().ambient = blend(startAmbientColor, ambientColor, 1 - alpha);
    if (mainLight) mainLight->intensity = alpha * baseLightIntensity;
    if (blackout) blackout->properties.set("_Color", Colour::black.withAlpha(1 - alpha));
    // A collapse takes the size out of the curve's hands; otherwise the curve would overwrite what
    // shrink has reached.
    if (collapse)
        shrink();
    else if (singularity)  // it flickers
        singularity->setLocalScale(Vec3(singulartyCurve(1 - alpha) * looks().range(0.5f, 1.0f)));
}

void CrackSeal::shrink() {
    constexpr float pace = 2, left = 0.5f;  // a second; size of the singularity
    constexpr float crackHeight = 6, crackRange = 0.8f;
    // Goes from 1 to 0 in half a second and stays there, which leaves the cracks with neither
    // height nor width.
    collapseValue = std::max(collapseValue - pace * Clock::frameTime(), 0.0f);
    for (VeilgateCracked& crack : living(cracks)) {
        crack.height = crackHeight * collapseValue;
        crack.rangeMax = crackRange * collapseValue;
    }
    if (singularity)
        singularity->setLocalScale(
            Vec3(blend(singularity->localScale().x, left, pace * Clock::frameTime())));
}

// --- PulseCrack

void PulseCrack::onStart() {
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) renderers.push_back(one);
    root = object().child(0);
    need(*this, root);
}

void PulseCrack::Trigger() {
    triggered = true;
    tween = 0;
    if (matList.empty()) return;
    // The index still counts the earlier blows here, so the first blow takes entry 0. With three
    // materials the fifth blow takes entry 2, the last. An empty list has returned above, without
    // counting the blow.
    const Material& next = matList[std::min(std::size_t(index), matList.size() - 1)];
    for (Drawable& one : living(renderers)) one.setMaterial(next);
    ++index;
    logInfo(" - CRACK MAT: ", index);
}

void PulseCrack::ShakeX() { ScreenShake::ShakeXY(20, 4, 16, 0); }
void PulseCrack::ShakeY() { ScreenShake::ShakeXY(4, 20, 16, 0); }
void PulseCrack::EndShake() {
    final = false;
    if (PostprocessingControl::instance) PostprocessingControl::instance->ShakeChromatic(1, 4);
}

void PulseCrack::onFrame() {
    constexpr int calmBlows = 2;
    if (triggered) pulse();
    // Starts with the third counted blow, or earlier while `final` is set.
    if (index > calmBlows || final) tremble();
}

void PulseCrack::pulse() {
    constexpr float perBlow = 3;  // units
    tween = std::min(tween + Clock::frameTime() / maxTime, 1.0f);
    triggered = tween < 1;
    for (Drawable& one : living(renderers)) {
        // Trigger has already counted this blow, so the first pulse runs from 3 units and the
        // second from 6, each plus the curve.
        one.properties.set("_Radius", final ? 1 : curve(tween) + perBlow * float(index));
        if (hitPos) one.properties.set("_SourcePoint", hitPos->position());
    }
}

void PulseCrack::tremble() {
    constexpr float rise = 5, reach = 0.04f;  // seconds; units
    // Never set back, so the tremble keeps its strength once it has built up over five seconds.
    endTween = std::min(endTween + Clock::frameTime() / rise, 1.0f);
    const auto some = [] { return looks().range(-1.0f, 1.0f); };
    // Replaces the local position, so the root trembles about its parent's origin, by up to 0.04
    // units on each axis.
    root->setLocalPosition(Vec3(some(), some(), some()) * endTween * reach);
}
