/*
 * Lifts a platform out of the water when its lock opens, with a splash, a shaking picture and a
 * surge that outlasts the rise. onStart notes the top and lowers the platform, doUnlock starts the
 * effects, and onStep waits out the delay and then runs both tweens to 1. Nothing runs them back:
 * locked midway, the platform stops where it is.
 */
#include "game/world/objects/platforms/submerged_platform.h"

#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/platforms/carry.h"

COMPONENT(SubmergedPlatform, BaseLock,
          FIELDS(platform, lowPoint, curve, timeToMove, delay, shakeCurve, water, waterCurve))

void SubmergedPlatform::onStart() {
    showWater(false);
    if (!platform || !lowPoint) return;
    topPoint = platform->position();
    // If forceOpen came before the start, tween is already 1 and the platform stays up where the
    // scene has it.
    if (tween < 1) platform->setPosition(lowPoint->position());
}

void SubmergedPlatform::forceOpen() {
    tween = waterTween = 1;
    if (platform && topPoint) platform->setPosition(*topPoint);
}

void SubmergedPlatform::doUnlock() {
    // Already up, also by forceOpen, it makes no splash or sound.
    if (tween >= 1) return;
    showWater(true);
    for (ParticleSystem* splash : object().getAllInChildren<ParticleSystem>()) splash->play();
    SoundEngine::Event("WaterSecret", &object());
}

void SubmergedPlatform::onStep() {
    if (!unlocked) return;
    if (delay > 0) {
        // Counts down the field itself, so the wait happens only once.
        countDown(delay, Clock::stepTime);
        return;
    }
    if (tween < 1) rise();
    if (waterTween < 1) surge();
}

void SubmergedPlatform::rise() {
    constexpr float shake = 1.5f;
    constexpr int shakeSteps = 8;
    ScreenShake::Shake(shakeCurve(tween) * shake, shakeSteps, 0, &object());
    tween = std::min(1.0f, tween + Clock::stepTime / timeToMove);
    if (platform && lowPoint && topPoint)
        carryTo(*platform, blend(lowPoint->position(), *topPoint, curve(tween)));
}

void SubmergedPlatform::surge() {
    // With a timeToMove of 3 seconds the surge lasts 4.2.
    constexpr float longer = 1.4f;
    waterTween = std::min(1.0f, waterTween + Clock::stepTime / (timeToMove * longer));
    if (water) water->properties.set("_Alpha", waterCurve(waterTween));
    if (waterTween == 1) showWater(false);
}

void SubmergedPlatform::showWater(bool isSeen) {
    if (water) water->setEnabled(isSeen);
}
