/*
 * Carries one pulse of the chromatic effect from its start to its end. Pulse() stores the shape
 * and sets chroma to 1; onFrame() counts it down, passes the strength to PostprocessingControl and
 * switches the effect off on the last frame. A new pulse replaces one that is still running.
 */
#include "game/bosses/lord_of_doors/chromatic_pulse.h"

#include "game/input_camera/picture/postprocessing_control.h"

COMPONENT(ChromaticPulse, Component, FIELDS(decayCurve) CALLS(BasicPulse))

void ChromaticPulse::Pulse(float power, float time, float osc, float oscFreq) {
    sineValue = 0;
    oscValue = osc;
    oscFreqValue = oscFreq;
    maxPower = power;
    decayTime = time;
    chroma = 1;
}

void ChromaticPulse::onFrame() {
    constexpr float least = 0.03f;
    if (chroma <= 0) return;
    const float time = Clock::frameTime();
    // A time of 0 ends the pulse in this frame instead of dividing by it.
    chroma = decayTime > 0 ? chroma - time / decayTime : 0;
    const float strength = decayCurve(1 - chroma);
    // The phase grows with the strength, so the trembling slows as the curve falls.
    sineValue += strength * time * oscFreqValue;
    const float value = strength * maxPower * (oscValue * std::sin(sineValue) + 1);
    PostprocessingControl* picture = PostprocessingControl::instance.get();
    if (!picture) return;
    picture->SetChromaticValue(std::max(value, least));
    picture->SetChromatic(chroma > 0);
}

/// Who leaves in the middle of it takes it with him.
void ChromaticPulse::onDisable() {
    if (std::exchange(chroma, 0.0f) > 0 && PostprocessingControl::instance)
        PostprocessingControl::instance->SetChromatic(false);
}
