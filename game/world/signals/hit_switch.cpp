/*
 * Runs what switches worked by a blow have in common: the key holds the state, and glow, light and
 * pulse follow it. onFrame asks the key anew each time, so a change made elsewhere shows without a
 * call to this class. Derived classes draw the result in showGlow().
 */
#include "game/world/signals/hit_switch.h"

#include "engine/render/light.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(HitSwitch, Damageable,
          FIELDS(startUnlocked, glowColor, glowStrength, pulseSpeed, canBeHit)
              CALLS(Lock, CanBeHit, ExternallyUnlock))

void HitSwitch::onStart() {
    Damageable::onStart();
    key = object().get<BaseKey>();
    sparkOnHit = false;
    lightSource = object().get<Light>();
    showGlow(0);
    visualLock();
    if (startUnlocked && key) key->Unlock();
    if (IsUnlocked()) visualUnlock();
}

// --- Its key

void HitSwitch::Lock() {
    if (!key) return;
    key->Lock();
    visualLock();
}

// Without a key it counts as locked, so it glows and shines on.
bool HitSwitch::IsLocked() const { return !key || key->IsLocked(); }

void HitSwitch::ExternallyUnlock() {
    if (!key) return;
    key->Unlock();
    visualUnlock();
}

// --- Blows

void HitSwitch::answerBlow() {
    ScreenShake::ShakeXY(8, 8, 12, 0);
    SoundEngine::Event("ButtonActivate", &object());
}

bool HitSwitch::toggle() {
    constexpr float oneBlow =
        0.15f;  // a bomb strikes it and bursts, a hammer shakes the ground first
    if (IsInvul()) return false;
    // Until onFrame has counted this down, a second part of the same blow is refused; else it
    // would turn the switch straight back.
    invulTimer = oneBlow;
    answerBlow();
    if (IsUnlocked())
        Lock();
    else
        ExternallyUnlock();
    return true;
}

// --- Every frame

void HitSwitch::onFrame() {
    // One of the two runs each frame, so overrides must bear being repeated.
    if (IsUnlocked())
        visualUnlock();
    else
        visualLock();
    shine();
    updateGlow();
    countDown(invulTimer, Clock::frameTime());
}

void HitSwitch::shine() {
    constexpr float farthest = 10, off = 0.2f;
    constexpr float speed = 3;  // share of the way a second
    if (!lightSource) return;
    const bool waits = IsLocked();
    lightSource->range =
        blend(lightSource->range, waits ? farthest : 0, speed * Clock::frameTime());
    // The blend merely nears 0, so the light goes off below this rest.
    lightSource->setEnabled(waits || lightSource->range >= off);
}

void HitSwitch::updateGlow() {
    constexpr float speed = 10;  // share of the way a second
    constexpr float pulses = 0.5f, pulseStrength = 0.25f;
    const float time = Clock::frameTime();
    currentGlow = blend(currentGlow, targetGlow, speed * time);
    if (targetGlow < currentGlow) currentGlow = std::max(currentGlow - time, targetGlow);
    sineMulti = blend(sineMulti, targetGlow > pulses ? 1 : 0, time);
    showGlow(currentGlow + sineMulti * std::sin(sineValue) * pulseStrength);
    sineValue += time * pulseSpeed;
}
