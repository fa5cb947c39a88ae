/*
 * Combines a usual scale with the slowest request whose component still exists, and passes the
 * product to the clock.
 */
#include "game/core/game_time.h"

namespace {

float usualScale = 1;

struct Slower {
    Ref<Component> by;
    float scale;
};
std::vector<Slower> slowers;

void apply() {
    std::erase_if(slowers, [](const Slower& one) { return !one.by; });
    float scale = 1;
    // Requests don't multiply: 0.5 and 0.2 give 0.2, which a usual scale of 2 turns into 0.4.
    for (const Slower& one : slowers) scale = std::min(scale, one.scale);
    Clock::setTimeScale(usualScale * scale);
}

}  // namespace

void GameTime::SetScale(float value) {
    usualScale = value;
    apply();
}

void GameTime::Slow(Component& by, float scale) {
    std::erase_if(slowers, [&](const Slower& one) { return one.by == &by; });
    if (scale < 1) slowers.push_back({&by, scale});
    apply();
}

void GameTime::Update() {
    if (!slowers.empty()) apply();
}
