#pragma once
#include "engine/engine.h"

/// Counts the time that is really played: it stands still in pauses and while scenes load.
class GameTimeTracker : public Component {
public:
    static inline Ref<GameTimeTracker> instance;

    double totalTime = 0;  // seconds; in a float the steps would get lost after some days

    void SetTime(float value);
    float GetTime() const { return float(totalTime); }

    void onCreate() override;
    void onStep() override;
};
