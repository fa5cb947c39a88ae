#pragma once
#include "engine/engine.h"

/// A counter of the player's display: souls or seeds.
class UICount : public Component {
public:
    int realCount = 0;
    float showTimer = 0;  // seconds left on the screen

    void UpdateCount(int newCount, float timeToShow);
    int GetValue() const { return realCount; }
};
