/*
 * Gives the strength of the level's wind and switches its wind zone by day and night. At night
 * LightNight's strength counts, or the daytime one if there is no LightNight.
 */
#include "game/effects/wind/wind_control.h"

#include "engine/render/landscape.h"
#include "game/rooms/light_night.h"

COMPONENT(WindControl, Component, FIELDS(windStrength))

void WindControl::onStart() { windZone = object().getInChildren<WindZone>(true); }

float WindControl::GetStrength() const {
    const LightNight* sky = LightNight::nightTime ? LightNight::instance.get() : nullptr;
    return sky ? sky->nightWindStrength : windStrength;
}

void WindControl::onFrame() {
    if (windZone) windZone->object().setOn(!LightNight::nightTime);
}
