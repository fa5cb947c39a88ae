/*
 * Swings a row of bones on one shared sine, each with its own delay and reach. Gusts set the
 * strength to full, after which it dies down to a faint sway.
 */
#include "game/effects/wind/hanging_props.h"

#include <numbers>

#include "engine/core/looks.h"
#include "game/core/sound_engine.h"

COMPONENT(HangPost, Component,
          FIELDS(bones, delay, swingDistance, timePerSwing, timeBetweenWindBursts,
                 randomRangeOnWindBurstTimer, swingDecay))

void HangPost::onFrame() {
    constexpr float calm = 0.1f, ease = 0.5f;
    constexpr float round = 2 * std::numbers::pi_v<float>;
    const float passed = Clock::frameTime();
    // Starts at 0, so the first frame brings a gust.
    windTimer -= passed;
    if (windTimer <= 0) {
        windTimer = timeBetweenWindBursts + looks().range(0.0f, randomRangeOnWindBurstTimer);
        swingMultiplier = 1;
        SoundEngine::Event("CageSwing", &object());
    }
    // From 1 at 0.2 a second, calm is reached after 4.5 seconds. The bones use the eased value
    // below, so a gust swells instead of jerking them.
    swingMultiplier = std::max(swingMultiplier - swingDecay * passed, calm);
    useSwingMultiplier = blend(useSwingMultiplier, swingMultiplier, ease * passed);
    swingValue = repeat(swingValue + passed / timePerSwing * round, round);
    for (std::size_t i = 0; i < bones.size(); ++i) {
        if (!bones[i]) continue;
        const float reach = i < swingDistance.size() ? swingDistance[i] * useSwingMultiplier : 1;
        const float late = i < delay.size() ? delay[i] : 0;
        bones[i]->setLocalRotation(fromEuler({reach * std::sin(swingValue + late), 0, 0}));
    }
}
