/*
 * Sets how shadows are cast: a list of meshes changes mode as its component goes on and off, while
 * a light gets its shadow values once.
 */
#include "game/effects/lights/light_settings.h"

#include "engine/core/living.h"
#include "engine/render/light.h"

COMPONENT(ShadowsOnlyRoomSwitch, Component, FIELDS(meshes, defaultMode))
COMPONENT(DirectionalLightModifier, Component, FIELDS(shadowBiasOverride))

void ShadowsOnlyRoomSwitch::apply(ShadowCasting mode) {
    for (Drawable& mesh : living(meshes)) mesh.shadowCasting = mode;
}

void DirectionalLightModifier::onCreate() {
    if (auto* light = object().get<Light>()) {
        light->shadowBias = shadowBiasOverride;
        light->shadowNearPlane = 1;
        light->shadowNormalBias = 0;
        light->shadowResolution = 2048;
    }
    // Nothing is left to do after creation.
    setEnabled(false);
}
