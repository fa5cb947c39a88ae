#pragma once
#include "engine/engine.h"
#include "engine/render/drawable.h"

/// Lets light run over the surface of everything below it, again and again, and shows its cracks.
class Shine : public Component {
public:
    // Set by the scene.
    float shineTime = 1;               // seconds of one run
    float shineDelay = 0;              // seconds between two
    float minValue = 0, maxValue = 1;  // where it begins and ends; backwards it only fades
    bool invert = false;

    /// 0 to 1.
    void SetCracked(float c) { _Cracked = c; }
    /// After the present run.
    void Stop() { stopped = true; }

    void onStart() override;
    void onFrame() override;

private:
    float sweep() const;  // how far the light is now
    void apply(float offset, float cracked);

    std::vector<Ref<Drawable>> renderers;
    float _Cracked = 0;
    float timerDelay = 0;
    float timerShine = 0;       // of the run, 0 to 1
    float cumulativeTimer = 0;  // of all runs
    bool stopped = false;
};
