#pragma once
#include "engine/core/log.h"

/// The world is in day or in night. The state outlives the scenes and is part of the save record.
class LightNight {
public:
    static inline bool nightTime = false;

    static void SetNightState(bool value) {
        logInfo("Set Night State: ", value);
        nightTime = value;
    }
    static void Reset() { nightTime = false; }
};
