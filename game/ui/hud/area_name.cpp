/*
 * Brings the fade timer down to the given time, never up.
 */
#include "game/ui/hud/area_name.h"

COMPONENT(AreaName, Component)

void AreaName::ForceStop(float fadeTime) {
    if (instance) instance->fadeTimer = std::min(instance->fadeTimer, fadeTime);
}
