/*
 * Changes the light around a gate with the camera's distance, redraws jagged crack lines, and
 * darkens the scene for an opening. Veilgate borrows the shared ambient colour and the main light:
 * begin saves them, onFrame blends them, and end gives them back. VeilgateOpener sets the same
 * ambient colour outright and restores nothing.
 */
#include "game/effects/veilgate/veilgate.h"

#include "engine/core/living.h"
#include "engine/core/looks.h"
#include "engine/render/light.h"
#include "engine/render/line_renderer.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(Veilgate, Component,
          FIELDS(maxDistance, minDistance, ambientColor, mainLight, endLightIntensity,
                 veilgateLight, boxMesh, boxColor))
COMPONENT(VeilgateCracked, Component, FIELDS(height, maxPoints, rangeMax, curve, updateFreq))
COMPONENT(VeilgateOpener, Component, FIELDS(lights) CALLS(Trigger))

// --- Veilgate

void Veilgate::onFrame() {
    constexpr float brightest = 15;
    const auto* rig = CameraMovementControl::instance.get();
    if (!rig) return;
    const float away = distance(rig->object().position(), object().position());
    // 1 at maxDistance, 0 at minDistance and negative nearer still: with 30 and 10, a distance of
    // 15 gives 0.25.
    const float share = (away - minDistance) / (maxDistance - minDistance);
    if (share >= 1) return end();
    // Must come before the blending, which would otherwise overwrite the colour and intensity that
    // begin saves.
    begin();
    shownAmbient = blend(ambientColor, ambientStartColor, share);
    surroundings().ambient = shownAmbient;
    if (mainLight) mainLight->intensity = blend(endLightIntensity, startLightIntensity, share);
    if (veilgateLight) veilgateLight->intensity = (1 - clamp01(share)) * brightest;
    showBox(1 - clamp01(share));
}

// Without this, a gate switched off while the camera is near would leave its light behind.
void Veilgate::onDisable() { end(); }

void Veilgate::begin() {
    // A bell may have made it night meanwhile.
    if (!active || surroundings().ambient != shownAmbient)
        ambientStartColor = surroundings().ambient;
    // The rest is done once per approach. Read again in a later frame, the main light would give
    // its already blended intensity as the start.
    if (std::exchange(active, true)) return;
    if (mainLight) startLightIntensity = mainLight->intensity;
    if (veilgateLight) veilgateLight->object().setOn(true);
    if (boxMesh) boxMesh->object().setOn(true);
}

void Veilgate::end() {
    // The saved values count only while active, so a second call, or one before any approach,
    // changes nothing.
    if (!std::exchange(active, false)) return;
    // A colour set by others in the meantime is left as it is.
    if (surroundings().ambient == shownAmbient) surroundings().ambient = ambientStartColor;
    if (mainLight) mainLight->intensity = startLightIntensity;
    if (veilgateLight) veilgateLight->object().setOn(false);
    if (boxMesh) boxMesh->object().setOn(false);
}

void Veilgate::showBox(float alpha) {
    if (boxMesh) boxMesh->properties.set("_Color", boxColor.withAlpha(alpha));
}

// --- VeilgateCracked

void VeilgateCracked::onStart() { need(*this, lines); }

void VeilgateCracked::onFrame() {
    timer -= Clock::frameTime();
    if (timer >= 0 || maxPoints <= 1) return;
    // A wait in seconds, despite its name: a larger value redraws the line less often.
    timer = updateFreq;
    lines->points.resize(std::size_t(maxPoints));
    const Vec3 foot = object().position() - axis::up * height / 2.0f;
    lines->points[0] = foot;
    for (int i = 1; i < maxPoints; ++i) {
        // Five points at height 5 stand 0, 1, 2, 3 and 4 above the foot; the curve sets how far
        // each may stray sideways.
        const float up = float(i) / float(maxPoints), reach = curve(up) * rangeMax;
        lines->points[std::size_t(i)] =
            foot + Vec3(looks().range(-reach, reach), height * up, looks().range(-reach, reach));
    }
}

// --- VeilgateOpener

void VeilgateOpener::onStart() {
    need(*this, thisLight);
    Trigger();
}

void VeilgateOpener::Trigger() {
    surroundings().ambient = Colour::black;
    for (Light& light : living(lights)) light.setEnabled(false);
    // Comes after the loop, so this light stays on even if it is in the list.
    thisLight->setEnabled(true);
    ScreenShake::ShakeXY(4, 20, 20, 0);
    if (PostprocessingControl::instance) PostprocessingControl::instance->SetChromaticValue(1);
}
