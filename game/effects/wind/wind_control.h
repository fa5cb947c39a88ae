#pragma once
#include "engine/engine.h"

class WindZone;

/// The wind of a level, along its object's forward axis. The zone below it, which moves trees and
/// grass, rests at night.
class WindControl : public Component {
public:
    static inline Ref<WindControl> instance;

    float windStrength = 1;  // by day

    float GetStrength() const;

    void onCreate() override { instance = this; }
    void onStart() override;
    void onFrame() override;

private:
    Ref<WindZone> windZone;
};
