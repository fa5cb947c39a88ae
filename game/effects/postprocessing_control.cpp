/*
 * Finds each effect on its own object at the moment of the call and keeps no copy of its state.
 * Where an effect is absent, the setters do nothing and the getters answer false.
 */
#include "game/effects/postprocessing_control.h"

#include "engine/render/screen_effects.h"

COMPONENT(PostprocessingControl, Component)

void PostprocessingControl::onCreate() { instance = this; }

// Changes the mode and leaves the component enabled, which is why GetAAState compares modes, too.
void PostprocessingControl::SetAAState(bool on) {
    if (auto* effect = object().get<AntiAliasing>())
        effect->mode = on ? AntiAliasing::Mode::fast : AntiAliasing::Mode::none;
}

bool PostprocessingControl::GetAAState() const {
    const auto* effect = object().get<AntiAliasing>();
    // Any mode but none counts as on, not just the fast one that SetAAState chooses.
    return effect && effect->mode != AntiAliasing::Mode::none;
}

void PostprocessingControl::SetAOState(bool on) {
    if (auto* effect = object().get<AmbientOcclusion>()) effect->setEnabled(on);
}

bool PostprocessingControl::GetAOState() const {
    const auto* effect = object().get<AmbientOcclusion>();
    return effect && effect->isEnabled();
}

bool PostprocessingControl::GetDofState() const {
    const auto* effect = object().get<DepthOfField>();
    return effect && effect->inUse;
}

void PostprocessingControl::SetChromatic(bool on) {
    if (auto* effect = object().get<ChromaticAberration>()) effect->inUse = on;
}
