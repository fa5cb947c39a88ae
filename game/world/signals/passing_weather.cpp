/*
 * Moves strength towards 1 while the lock is open and towards 0 otherwise, and scales rain and
 * lights by it. onStart must note their full values before show() changes them.
 */
#include "game/world/signals/passing_weather.h"

#include "engine/render/light.h"
#include "engine/render/particle_system.h"

COMPONENT(PassingWeather, BaseLock, FIELDS(weather, darkens, changeTime, strength))

void PassingWeather::onStart() {
    need(*this, weather);
    for (ParticleSystem* one : weather->getAllInChildren<ParticleSystem>(true))
        rains.push_back({one, one->rate});
    // A missing light gets a 0, so that the indices match those of darkens.
    for (const Ref<Light>& one : darkens) brightness.push_back(one ? one->intensity : 0);
    show();
}

void PassingWeather::onFrame() {
    BaseLock::onFrame();
    const float goal = unlocked ? 1.0f : 0.0f;
    if (strength == goal) return;
    strength = moveTowards(strength, goal, Clock::frameTime() / changeTime);
    show();
}

void PassingWeather::show() {
    for (const Rain& one : rains)
        if (one.drops) one.drops->rate = one.rate * strength;
    // At strength 0.25, a light of 2 shines with 1.5.
    for (std::size_t i = 0; i < darkens.size(); ++i)
        if (darkens[i]) darkens[i]->intensity = brightness[i] * (1 - strength);
    weather->setOn(strength > 0);
}
