/*
 * Runs a cycle of blow, shrinking and regrowth on two timers. ReceiveDamage starts hitTimer;
 * onFrame shrinks the mushroom while that runs, and its end sets timer to 1, which drives the
 * regrowth. Scale carries the result to the last line of onFrame and also decides whether the next
 * blow counts.
 */
#include "game/world/objects/plants/mushroom.h"

#include "game/core/sound_engine.h"

COMPONENT(Mushroom, DamageSingle,
          FIELDS(timeBeforeRespawn, respawnTime, popTemplate, growCurve, wobbleSpeed, wobbleAmount,
                 scale))

static constexpr float never = 999;

void Mushroom::onStart() {
    maxHealth = never;  // it never dies
    DamageSingle::onStart();
    baseScale = object().localScale();
    sinVal = chance().range(0.0f, 360.0f);
}

bool Mushroom::ReceiveDamage(const Hit& hit) {
    constexpr float smallest = 0.5f;
    if (scale <= smallest) return false;
    SoundEngine::Event("MushroomHit", &object());
    DamageSingle::ReceiveDamage(hit);
    currentHealth = never;
    hitTimer = timeBeforeRespawn;
    spawn(popTemplate, object().position(), object().rotation());
    // Keeps further blows out until grow has reached half size and sets this back to 0.
    invulTimer = never;
    return true;
}

void Mushroom::onFrame() {
    const float time = Clock::frameTime();
    DamageSingle::onFrame();
    sinVal += time * wobbleSpeed;
    if (hitTimer > 0) shrink(time);
    if (timer > 0) grow(time);
    const Vec3 wave(std::sin(sinVal), std::cos(sinVal), std::sin(sinVal));
    object().setLocalScale(baseScale * (Vec3(1) + wave * wobbleAmount) * scale);
}

void Mushroom::shrink(float time) {
    constexpr float delay = 0.1f, speed = 10;
    // After 0.1 seconds unchanged, a scale of 1 is gone within another 0.1; the rest of hitTimer
    // passes at 0.
    if (hitTimer < timeBeforeRespawn - delay) scale = std::max(scale - speed * time, 0.0f);
    if (!countDown(hitTimer, time)) return;
    timer = 1;
    SoundEngine::Event("MushroomRespawn", &object());
}

void Mushroom::grow(float time) {
    constexpr float canBeHit = 0.5f;
    countDown(timer, time / respawnTime);
    scale = clamp01(growCurve(1 - timer));
    if (scale >= canBeHit) invulTimer = 0;
}
