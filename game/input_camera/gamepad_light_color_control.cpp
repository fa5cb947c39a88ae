/*
 * Works out one colour a frame for the pad's light and keeps it for GetColor. A running flash
 * comes first, then low health, then the weapon's colour; the setters only store what colourNow
 * goes by on later frames. storedColor holds the latest colour of a flash or of low health, and
 * from there the weapon's colour fades back in.
 */
#include "game/input_camera/gamepad_light_color_control.h"

#include "engine/ui/image.h"
#include "game/actors/player_global.h"
#include "game/input_camera/picture/vignette_control.h"

COMPONENT(GamepadLightColorControl, Component,
          FIELDS(debugImage, damageColor, healColor, swordColor, daggerColor, hammerColor,
                 umbrellaColor, greatswordColor, hitCurve, healCurve))

void GamepadLightColorControl::SetWeapon(std::string_view id) {
    if (!instance) return;
    const GamepadLightColorControl& light = *instance;
    const std::pair<std::string_view, Colour> colours[] = {{"sword", light.swordColor},
                                                           {"daggers", light.daggerColor},
                                                           {"hammer", light.hammerColor},
                                                           {"umbrella", light.umbrellaColor},
                                                           {"sword_heavy", light.greatswordColor}};
    // An id that isn't listed leaves the base colour as it is.
    for (const auto& [weapon, colour] : colours)
        if (weapon == id) return instance->SetBaseColor(colour);
}

void GamepadLightColorControl::GetHit() {
    if (instance) instance->SetEffectColor(instance->damageColor, flashTime, instance->hitCurve);
}

void GamepadLightColorControl::GetHealed() {
    if (instance) instance->SetEffectColor(instance->healColor, flashTime, instance->healCurve);
}

void GamepadLightColorControl::SetBaseColor(Colour colour) { startRoutine(lerpBaseColor(colour)); }

Routine GamepadLightColorControl::lerpBaseColor(Colour target) {
    constexpr float time = 0.2f;
    const Colour start = baseColor;
    for (float passed = 0; passed < 1;) {
        co_await nextFrame();
        // A share of the way, not seconds: a frame of 0.05 s adds 0.25, so four of them finish the
        // change.
        passed += Clock::unscaledFrameTime() / time;
        baseColor = blend(start, target, passed);
    }
}

void GamepadLightColorControl::SetEffectColor(Colour colour, float time, const Curve& curve) {
    effectColor = colour;
    effectMaxTime = time;
    // colourNow counts this from 0 to 1, so 0 starts the flash, and a new one replaces one still
    // running.
    effectTime = 0;
    effectCurve = curve;
}

void GamepadLightColorControl::onFrame() {
    calculatedColor = colourNow();
    if (debugImage) debugImage->colour = calculatedColor;
}

Colour GamepadLightColorControl::colourNow() {
    const float time = Clock::frameTime();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    lowHpMode = player && player->GetHealth() == 1;
    // The next spell of low health has to fade in from black again.
    if (!lowHpMode) lowHpFade = 0;
    if (effectTime < 1) {
        baseColorStrength = 0;
        // With 1.5 seconds, a frame of 0.03 s adds 0.02. A time of 0 or less ends the flash within
        // this frame instead of dividing by it.
        effectTime += effectMaxTime > 0 ? time / effectMaxTime : 1;
        return storedColor = blend(Colour::black, effectColor, effectCurve(effectTime));
    }
    if (lowHpMode) {
        lowHpFade = std::min(lowHpFade + time, 1.0f);
        baseColorStrength = 0;
        const VignetteControl* edge = VignetteControl::instance.get();
        // The light pulses with the vignette: at intensity 0.3, fully faded in, the share is 0.3 *
        // 2 + 0.1 = 0.7.
        const float share = edge ? (edge->GetIntensity() * 2 + 0.1f) * lowHpFade : lowHpFade;
        return storedColor = blend(Colour::black, damageColor, share);
    }
    baseColorStrength = std::min(baseColorStrength + time, 1.0f);
    // storedColor isn't written here, so the fade keeps a fixed start for the second it takes.
    return blend(storedColor, baseColor, baseColorStrength);
}
