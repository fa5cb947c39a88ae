#include "game/effects/wind/wind_control.h"

#include "engine/render/landscape.h"
#include "game/rooms/light_night.h"

COMPONENT(WindControl, Component, FIELDS(windStrength))

void WindControl::onStart() { windZone = object().getInChildren<WindZone>(true); }

void WindControl::onFrame() {
    if (windZone) windZone->object().setOn(!LightNight::nightTime);
}
