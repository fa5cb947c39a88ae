/*
 * Runs a charged blast in two phases, split by the flag phase: Begin starts grow, Trigger switches
 * to burst. slice measures the dissolving and ends the blast, while charge drives the room's
 * lighting through applyCharge. Begin must come before Trigger, since it stores the ambience that
 * applyCharge and ResetAll return to.
 */
#include "game/bosses/lord_of_doors/mega_sphere.h"

#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player/damageable_player.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(MegaSphere, Component,
          FIELDS(maxRadius, ambientEndColor, mainLight, dissapationCurve)
              CALLS(Begin, Trigger, ResetAll))

namespace {

constexpr float gone = 2;  // dissolved so far

}  // namespace

void MegaSphere::onStart() {
    findParts();
    need(*this, sphereLight, mRend);
    // Begin may switch the object on before this has run; without the test the sphere would be
    // turned off again just as it starts to charge.
    if (!isCharging) object().setOn(false);
}

void MegaSphere::findParts() {
    if (!mRend) mRend = object().getInChildren<MeshRenderer>(true);
    if (sphereLight) return;
    sphereLight = object().getInChildren<Light>(true);
    // Done only when the light is first found, so a later call does not put out a light in use.
    if (sphereLight) sphereLight->setEnabled(false);
}

void MegaSphere::Begin() {
    findParts();
    ambientStartColor = surroundings().ambient;
    didDmg = flagDmg = phase = false;
    isCharging = true;
    scale = charge = lightScale = 0;
    object().setLocalScale(Vec3(0));
    setSlice(0);
    object().setOn(true);
    sphereLight->setEnabled(true);
    sphereLight->range = 0;
    SoundEngine::Event("Lord_OrbBlastStart", &object());
}

void MegaSphere::Trigger() {
    phase = true;
    setSlice(0.5f);
    // Above 1 on purpose: applyCharge clamps it, so when charge falls at 2 a second, the room
    // stays fully dark for another quarter of a second.
    charge = 1.5f;
    applyCharge(1);
    ScreenShake::Shake(16, 40, 0);
    rumble(0.8f, 0.8f, RumbleShake::RumbleCurve::Slow);
}

void MegaSphere::setSlice(float value) {
    slice = value;
    mRend->properties.set("_SliceAmount", slice);
}

void MegaSphere::onFrame() {
    const float time = Clock::frameTime();
    sphereLight->range = lightScale;
    phase ? burst(time) : grow(time);
}

void MegaSphere::grow(float time) {
    constexpr float held = 2;  // its scale between his hands
    scale = blend(scale, held, time * 1.5f);
    // Only the shown size jitters by a fifth, from 1.6 to 2.4 once scale is near 2; scale itself
    // grows smoothly.
    object().setLocalScale(Vec3(scale * chance().range(0.8f, 1.2f)));
    if (!isCharging) return;
    // Full after four seconds, and with it the shaking and the darkness.
    if (charge < 1) charge += time * 0.25f;
    applyCharge(charge);
    lightScale += time * 30;
    ScreenShake::Shake(charge * 3 + 1, 5, 0);
    rumble(charge * 0.5f, 0.1f, RumbleShake::RumbleCurve::Linear);
}

void MegaSphere::burst(float time) {
    constexpr float nearlyWhole = 0.85f;  // of its radius
    constexpr float harmless = 1.1f;      // dissolved so far
    sphereLight->range = slice * 40;
    if (scale < nearlyWhole * maxRadius) {
        scale = blend(scale, maxRadius, time * 20);
    } else {
        scale = blend(scale, maxRadius, time * 5);
        if (slice < gone) setSlice(slice + time * 1.25f);
        // The player can be hurt from 85% of the radius until slice reaches 1.1. From 0.5 at 1.25
        // a second that is about 0.48 seconds, or less if a hit lands.
        flagDmg = !didDmg && slice < harmless;
    }
    object().setLocalScale(Vec3(scale * dissapationCurve(slice * 0.5f)));
    // The light returns in the second half of the dissolving. Charge needs 0.75 seconds from 1.5
    // to 0, slice 0.8 from 1 to 2, so the room is restored just before the object goes off. Keep
    // that margin when changing either rate.
    if (charge > 0 && slice > 1) {
        charge -= 2 * time;
        applyCharge(charge);
    }
    lightScale += time * 50;
    if (slice >= gone) object().setOn(false);
}

void MegaSphere::applyCharge(float c) {
    constexpr float least = 0.03f, brightest = 5;
    c = clamp01(c);
    // The two lights trade places: at 0.4 the main light has 0.6 and the sphere's 2.
    if (mainLight) mainLight->intensity = 1 - c;
    surroundings().ambient = blend(ambientStartColor, ambientEndColor, c);
    if (PostprocessingControl::instance)
        PostprocessingControl::instance->SetChromaticValue(std::max(c, least));
    sphereLight->intensity = brightest * c;
    if (c <= 0) sphereLight->setEnabled(false);
}

void MegaSphere::ResetAll() {
    if (PostprocessingControl::instance) PostprocessingControl::instance->SetChromaticValue(0);
    // If Begin has never run, this writes the default grey of ambientStartColor.
    surroundings().ambient = ambientStartColor;
    if (mainLight) mainLight->intensity = 1;
}

void MegaSphere::onTriggerStay(Collider& other) {
    if (!flagDmg || other.object().tag != "Player") return;
    auto* player = other.object().get<DamageablePlayer>();
    if (player &&
        player->ReceiveDamage({.from = object().position(), .at = player->object().position()})) {
        didDmg = true;
        flagDmg = false;
    }
}
