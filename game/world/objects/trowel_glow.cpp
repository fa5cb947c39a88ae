/*
 * Drives the rim strength of the mesh's first material along a sine between 0.2 and 1. By day or
 * without seeds both strength and phase go to 0, so each new glow starts near the middle, at about
 * 0.6.
 */
#include "game/world/objects/trowel_glow.h"

#include "engine/render/drawable.h"
#include "game/rooms/light_night.h"
#include "game/world/objects/drop_item.h"

COMPONENT(TrowelGlow, Component, FIELDS(sinSpeed))

void TrowelGlow::onStart() {
    need(*this, mesh);
    glow(0);
}

void TrowelGlow::glow(float strength) {
    if (!mesh->materials.all.empty()) mesh->materials.all[0].set("_RimTween", strength);
}

void TrowelGlow::onFrame() {
    constexpr float least = 0.2f, wholeTurn = glm::radians(360.0f);
    const std::size_t seeds = DropItem::activeSeedList.size();
    if (!LightNight::nightTime || seeds == 0) {
        tween = 0;
        return glow(0);
    }
    logTrace("seed count: ", seeds);
    // Unscaled time keeps the rhythm steady when the game's time is slowed.
    tween = std::fmod(tween + sinSpeed * Clock::unscaledFrameTime(), wholeTurn);
    glow(least + (1 - least) * (std::sin(tween) + 1) / 2);
}
