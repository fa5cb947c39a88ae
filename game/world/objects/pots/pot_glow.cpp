/*
 * Pulses a material's glow along a repeating curve, and flashes the screen once as a second
 * component starts.
 */
#include "game/world/objects/pots/pot_glow.h"

#include "engine/render/mesh_renderer.h"
#include "game/core/screen_fade.h"

COMPONENT(PotGlow, Component, FIELDS(maxTime, maxGlow, curve))
COMPONENT(PotKeyGhost, Component, FIELDS(flashColor))

void PotGlow::onStart() { need(*this, mesh); }

void PotGlow::onFrame() {
    static const ValueName glow = "_Glow";
    timer = repeat(timer + Clock::frameTime() / maxTime, 1);
    // Rests at 1: with maxGlow 3, a curve value of 0.5 gives 2.5.
    mesh->ownMaterial().set(glow, curve(timer) * maxGlow + 1);
}

void PotKeyGhost::onStart() {
    constexpr float flashTime = 0.2f;
    ScreenFade::Flash(flashColor, flashTime);
}
