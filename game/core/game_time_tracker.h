#pragma once
#include "engine/engine.h"

/// Counts the time that is really played: it stands still in pauses and while scenes load.
class GameTimeTracker : public Component {
public:
    static inline Ref<GameTimeTracker> instance;

    float totalTime = 0;  // seconds

    void SetTime(float value);
    float GetTime() const { return totalTime; }

    void onCreate() override;
    void onStep() override;
    void onDestroy() override;
};
