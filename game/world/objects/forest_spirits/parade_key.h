#pragma once
#include "game/core/base_key.h"

/// Unlocked while so many spirits dance after the player close to it.
class ParadeKey : public BaseKey {
public:
    int requiredCount = 5;
    float range = 8;

    bool NeverHasId() const override { return true; }

    void onStep() override;

private:
    int countDancers() const;
};
