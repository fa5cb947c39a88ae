#pragma once
#include "engine/engine.h"

/// Colours part at the edges of the picture for a moment, and tremble: a snap of the fingers, a clap.
class ChromaticPulse : public Component {
public:
    Curve decayCurve;  // its strength over the pulse

    /// `osc` is how much it trembles, `oscFreq` how fast.
    void Pulse(float power, float time, float osc, float oscFreq);
    void BasicPulse(float time) { Pulse(1, time, 0, 1); }

    void onFrame() override;
    void onDisable() override;

private:
    float decayTime = 1;  // seconds
    float chroma = 0;     // what is left of the pulse, from 1 down
    float maxPower = 0, oscValue = 0, oscFreqValue = 0, sineValue = 0;
};
