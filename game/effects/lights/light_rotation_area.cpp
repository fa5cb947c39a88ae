/*
 * Blends the level's light towards another by the player's height within a trigger. The trigger
 * events only set a flag; each frame moves `useStrength` and then writes rotation, colour and, if
 * wanted, ambient light. The source values are stored at the start, so each blend begins from them
 * and not from the last result.
 */
#include "game/effects/lights/light_rotation_area.h"

#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "game/actors/player_global.h"

COMPONENT(LightRotationArea, Component,
          FIELDS(lowHeight, maxHeight, sourceLight, targetLight, targetAmbience))

void LightRotationArea::onStart() {
    need(*this, sourceLight, targetLight);
    sourceAmbience = surroundings().ambient;
    sourceRotation = sourceLight->object().rotation();
    sourceColor = sourceLight->colour;
}

void LightRotationArea::onTriggerEnter(Collider& other) {
    if (other.object().tag == "Player") inside = true;
}

void LightRotationArea::onTriggerExit(Collider& other) {
    if (other.object().tag == "Player") inside = false;
}

void LightRotationArea::onFrame() {
    constexpr float pace = 0.4f;  // a second
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (inside && player) {
        const float height = player->object().position().y;
        // With heights 0 and 10, a player at 5 wants a strength of 0.5.
        const float wanted = (height - lowHeight) / (maxHeight - lowHeight);
        // Eases in: the further the strength is from the goal, the faster it moves.
        useStrength += (wanted - useStrength) * clamp01(Clock::frameTime() * pace);
        // Above `maxHeight` the wanted value passes 1, but the blend must stop at the target
        // light.
        useStrength = std::min(useStrength, 1.0f);
    } else if (useStrength > 0) {
        // Fades out evenly, in 2.5 seconds from full strength. The frame that reaches 0 still
        // updates the light, which puts the stored values back before the early return takes over.
        useStrength = std::max(useStrength - pace * Clock::frameTime(), 0.0f);
    } else {
        return;  // the light is the level's own, and others may change it
    }
    updateLight();
}

void LightRotationArea::updateLight() {
    sourceLight->object().setRotation(
        blend(sourceRotation, targetLight->object().rotation(), useStrength));
    sourceLight->colour = blend(sourceColor, targetLight->colour, useStrength);
    if (targetAmbience.a > 0)
        surroundings().ambient = blend(sourceAmbience, targetAmbience, useStrength);
}
