#pragma once
#include "engine/engine.h"

/// Shows the name of the area that the player enters.
class AreaName : public Component {
public:
    static inline Ref<AreaName> instance;

    float fadeTimer = 0;

    /// Ends a title that is showing.
    static void ForceStop(float fadeTime);

    void onCreate() override { instance = this; }
};
