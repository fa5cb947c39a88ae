#pragma once
#include "engine/core/log.h"

/// A flat surface that mirrors the scene.
class PlanarRealtimeReflection {
public:
    /// Only the surfaces marked always-on reflect in this edition.
    static inline bool configReflections = false;

    static void SetGameConfigReflections(bool value) {
        logInfo("Set config reflect: ", value);
        configReflections = false;
    }
};
