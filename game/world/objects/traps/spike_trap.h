#pragma once
#include "engine/engine.h"

class BaseKey;
class SingleSpike;

/// A field of spikes that thrust all at once, or row after row. It makes its spikes itself, one on
/// each square unit, to the right and ahead.
class SpikeTrap : public Component {
public:
    // Set by the scene.
    Ref<SingleSpike> spikeTemplate;
    int xSize = 1, zSize = 1;
    float spikeSpeed = 0.2f;  // seconds from one row of a wave to the next
    float spikeTime = 1;      // seconds of a thrust
    float delay = 0;          // seconds before the first one
    float repeatTime = 0;     // seconds from one to the next; 0: only when it is told to
    bool autoWaveX = false, autoWaveZ = false;  // row after row along this axis
    Ref<BaseKey> triggerKey;                    // it rests while this one is locked
    Ref<BaseKey> stopKey;                       // ends it for good

    void TriggerAll();
    void TriggerWaveX();
    void TriggerWaveZ();

    void onStart() override { Generate(); }
    void onFrame() override;

private:
    void Generate();
    void fire();
    void stopAll();
    void soundFall();
    template <class Run>
    void forEach(Run run) const;

    std::vector<Ref<SingleSpike>> spikeList;  // row by row along x
    float triggerTimer = 0;
    bool dead = false;
    bool trackAll = false;  // has thrust as a whole: it sounds when it sinks
    bool playedDropSound = false;
};
