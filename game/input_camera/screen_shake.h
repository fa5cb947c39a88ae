#pragma once
#include "engine/core/log.h"

class SceneObject;

/// Shakes the picture.
class ScreenShake {
public:
    /// How strongly, by the player's settings: 0 to 1.
    static inline float MasterShake = 1;

    static void SetMasterShake(float value) {
        logInfo("Master Screenshake set to: ", value);
        MasterShake = value;
    }
    static void StopShake() {}
    static void Shake(float, int, float, const SceneObject* = nullptr) {}
    static void ShakeXY(float, float, int, float, const SceneObject* = nullptr) {}
};
