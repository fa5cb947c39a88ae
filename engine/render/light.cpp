/*
 * Lists lights in the scenery while they are in the world, and holds the one set of surroundings
 * that everybody shares.
 */
#include "engine/render/light.h"

#include "engine/render/scenery.h"

COMPONENT(Light, Component,
          FIELDS(kind, colour, intensity, range, angle, shadows, shadowStrength, shadowBias,
                 shadowNormalBias, shadowNearPlane, shadowResolution, cookie, cookieSize))

RECORD(Surroundings, FIELDS(ambient, ground, fog, fogStart, fogEnd, fogHeight, fogDepth))
COMPONENT(SceneSurroundings, Component, FIELDS(look))

void Light::joinWorld() { scenery().lights.push_back(this); }
void Light::leaveWorld() { std::erase(scenery().lights, this); }

Surroundings& surroundings() {
    static Surroundings now;
    return now;
}

// A copy: later changes to `look` don't show until it joins again, and leaving restores nothing.
void SceneSurroundings::joinWorld() { surroundings() = look; }
