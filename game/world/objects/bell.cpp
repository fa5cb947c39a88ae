/*
 * Makes a struck object swing and switches the global night flag. The blow sets the spin and
 * onStep wears it down, while the flag changes together with a flash, a shake and a sound. A fade
 * that is still running blocks the next change, but not the swing.
 */
#include "game/world/objects/bell.h"

#include "engine/physics/body.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/light_night.h"

COMPONENT(Bell, Damageable, FIELDS(hitPower, friction, fadeCurve, flashTime, flashColor))

void Bell::onStart() {  // instead of Damageable's: nothing hurts it
    body = object().get<Body>();
}

void Bell::onStep() {  // instead of Damageable's
    // What is left shrinks by a factor: with 0.9, a spin of 1 is 0.81 after two steps.
    if (body) body->setAngularVelocity(body->angularVelocity() * friction);
}

bool Bell::ReceiveDamage(const Hit& hit) {
    logInfo("BELL TYPE: ", enumName(hit.type));
    const Vec3 away = unit(flat(object().position() - hit.from));
    // The axis is level and at right angles to the blow. The new spin replaces the old one, so
    // quick blows don't add up.
    if (body) body->setAngularVelocity(turnAbout(axis::up, -90) * away * hitPower);
    logInfo("BELL HIT");
    toggleTime();
    return true;
}

/// Once in a flash.
void Bell::toggleTime() {
    constexpr float shakePower = 6, shakeShare = 0.9f, stepsPerSecond = 60;
    ScreenFade* fader = ScreenFade::instance.get();
    if (fader && fader->IsFading()) return SoundEngine::Event("BellHitNoChange", &object());
    LightNight::nightTime = !LightNight::nightTime;
    if (fader) {
        fader->SetColor(flashColor, false);
        fader->FadeIn(flashTime, true, fadeCurve);
    }
    // The shake ends a little before the flash: 2 seconds of flash give about 108 steps, or 1.8
    // seconds.
    ScreenShake::Shake(shakePower, int(flashTime * shakeShare * stepsPerSecond), 0);
    SoundEngine::Event(LightNight::nightTime ? "BellHitChangeToNight" : "BellHitChangeToDay",
                       &object());
}
