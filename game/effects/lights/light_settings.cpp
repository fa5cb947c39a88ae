#include "game/effects/lights/light_settings.h"

#include "engine/animation/animator.h"
#include "engine/render/landscape.h"
#include "engine/render/light.h"
#include "game/effects/lights/light_distance_control.h"
#include "game/effects/wind/wind_objects.h"

COMPONENT(ShadowsOnlyRoomSwitch, Component, FIELDS(meshes, defaultMode))
COMPONENT(DirectionalLightModifier, Component, FIELDS(shadowBiasOverride))
COMPONENT(HardwareDisabler, Component,
          FIELDS(disableOnSwitch, disableOnSwitchOnly, enableOnSwitchOnly, disableAnimOnSwitch,
                 disableWindOnSwitch))
COMPONENT(HardwareLight, Component,
          FIELDS(cullShadowsOnLowEnd, cullShadowsOnXbox, cullLightOnXbox, cullLightOnSwitchSpecific,
                 cullLightOnLowEnd))
COMPONENT(TerrainDistanceForcer, Component, FIELDS(distance))

void ShadowsOnlyRoomSwitch::apply(ShadowCasting mode) {
    for (const Ref<Drawable>& mesh : meshes)
        if (mesh) mesh->shadowCasting = mode;
}

void DirectionalLightModifier::onCreate() {
    if (auto* light = object().get<Light>()) {
        light->shadowBias = shadowBiasOverride;
        light->shadowNearPlane = 1;
        light->shadowNormalBias = 0;
        light->shadowResolution = 2048;
    }
    setEnabled(false);
}

void HardwareDisabler::onEnable() {
    if (disableOnSwitch) object().setOn(false);
    if (disableWindOnSwitch)
        if (auto* wind = object().get<CardinalWindObject>()) wind->setEnabled(false);
    if (disableAnimOnSwitch)
        if (auto* anim = object().get<Animator>()) anim->setEnabled(false);
    if (disableOnSwitchOnly) object().setOn(false);
    if (enableOnSwitchOnly) object().setOn(true);
}

void HardwareLight::onCreate() {
    if (auto* light = object().get<Light>()) {
        if (cullShadowsOnLowEnd || cullShadowsOnXbox) light->shadows = false;
        if (cullLightOnXbox || cullLightOnSwitchSpecific || cullLightOnLowEnd)
            disableLightSource(*light);
    }
    setEnabled(false);
}

/// Who fades it would switch it on again.
void HardwareLight::disableLightSource(Light& light) {
    if (auto* fader = object().get<LightDistanceControl>()) {
        fader->setEnabled(false);
        fader->destroy();
    }
    light.setEnabled(false);
    light.destroy();
}

void TerrainDistanceForcer::onStart() {
    terrain = object().get<Terrain>();
    if (terrain) return;
    logError(path(), ": This gameobject is not terrain, disabling forced details distance");
    setEnabled(false);
}

void TerrainDistanceForcer::onFrame() {
    if (terrain) terrain->detailDistance = distance;
}
