#include "game/input_camera/picture/vignette_control.h"

#include "engine/render/screen_effects.h"
#include "game/core/game_config.h"

COMPONENT(VignetteControl, Component,
          FIELDS(damageColor, coreIntensity, baseSmoothness, damageSineSpeed, damageSineStrength,
                 weightedSineCurve, damageVignetteOn) CALLS(DamageFlash))

void VignetteControl::onStart() { need(*this, settings); }

void VignetteControl::LerpTo(Colour target, float intensity, float smoothness, float tween) {
    targetColor = target;
    targetIntensity = intensity;
    lerp = tween;
    didLerp = true;
    settings->colour = blend(baseColor, target, tween);
    settings->intensity = blend(baseIntensity, intensity, tween);
    settings->smoothness = blend(baseSmoothness, smoothness, tween);
}

float VignetteControl::pulse() const {
    return coreIntensity + weightedSineCurve(phase) * coreIntensity * damageSineStrength;
}

void VignetteControl::DamageFlash(float t) {
    if (GameConfig::CanFlashFullscreen()) timer = maxTime = t;
}

void VignetteControl::SetPlayerHP(int hp) {
    if (!damageVignetteOn) return;
    playerHp = hp;
    if (hp <= 1 && oldHp > 1) {
        baseLerp = 1;
        phase = 0.25f;
        baseIntensity = damageIntensity = pulse();
        logInfo("Start Damage vignette");
    } else if (hp > 1 && oldHp == 1) {
        healLerp = 1;
        logInfo("End Damage vignette");
    }
    oldHp = hp;
}

void VignetteControl::onFrame() {
    if (!std::exchange(didLerp, false)) lerp = std::max(lerp - Clock::frameTime(), 0.0f);
    if (damageVignetteOn) updatePulse();
    constexpr float flashIntensity = 0.45f;
    countDown(timer, Clock::frameTime());
    const float flash = timer > 0 ? timer / maxTime : 0;
    settings->colour = blend(blend(baseColor, targetColor, lerp), damageColor, flash);
    settings->intensity = blend(blend(baseIntensity, targetIntensity, lerp), flashIntensity, flash);
}

void VignetteControl::updatePulse() {
    constexpr float enterSpeed = 2, follow = 5;
    const float time = Clock::frameTime();
    if (baseLerp > 0) {
        baseLerp -= enterSpeed * time;
        baseColor = blend(damageColor, baseColor, baseLerp);
    } else if (healLerp > 0) {
        healLerp -= time;
        baseColor = blend(Colour::black, damageColor, healLerp);
        baseIntensity = blend(coreIntensity, damageIntensity, healLerp);
    } else if (playerHp == 1) {
        phase = repeat(phase + time * damageSineSpeed, 1);
        damageIntensity = pulse();
        baseIntensity = blend(baseIntensity, damageIntensity, follow * time);
    }
}
