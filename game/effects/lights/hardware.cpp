/*
 * Takes costly things out of a scene by the flags set on components, without asking here which
 * machine it runs on. One component works each time it is enabled and can switch off wind,
 * animation or its whole object. The one for lamps works once, on creation, and then disables
 * itself.
 */
#include "game/effects/lights/hardware.h"

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "game/effects/lights/light_distance_control.h"
#include "game/effects/wind/wind_objects.h"

COMPONENT(HardwareDisabler, Component,
          FIELDS(disableOnSwitch, disableOnSwitchOnly, disableWindOnSwitch, disableAnimOnSwitch,
                 enableOnSwitchOnly))
COMPONENT(HardwareLight, Component,
          FIELDS(cullShadowsOnLowEnd, cullShadowsOnXbox, cullLightOnLowEnd, cullLightOnXbox,
                 cullLightOnSwitchSpecific))
COMPONENT(TerrainDistanceForcer, Component, FIELDS(distance))

void HardwareDisabler::onEnable() {
    auto* wind = disableWindOnSwitch ? object().get<CardinalWindObject>() : nullptr;
    auto* animator = disableAnimOnSwitch ? object().get<Animator>() : nullptr;
    if (wind) wind->setEnabled(false);
    if (animator) animator->setEnabled(false);
    // `enableOnSwitchOnly` outweighs both flags for the whole object, but not those for wind and
    // animation, which are handled above.
    if ((disableOnSwitch || disableOnSwitchOnly) && !enableOnSwitchOnly) object().setOn(false);
}

void HardwareLight::onCreate() {
    // Any one flag against the light is enough, and then the shadows no longer matter.
    if (cullLightOnLowEnd || cullLightOnXbox || cullLightOnSwitchSpecific)
        disableLightSource();
    else if (Light* light = object().get<Light>();
             light && (cullShadowsOnLowEnd || cullShadowsOnXbox))
        light->shadows = false;
    setEnabled(false);
}

void HardwareLight::disableLightSource() {
    // The distance control enables or disables its light in every frame, so it has to stop too, or
    // the lamp would come back as the camera gets near.
    if (auto* control = object().get<LightDistanceControl>()) control->setEnabled(false);
    if (Light* light = object().get<Light>()) light->setEnabled(false);
}

void TerrainDistanceForcer::onStart() {
    logError(object().path(),
             ": This gameobject is not terrain, disabling forced details distance");
    setEnabled(false);
}
