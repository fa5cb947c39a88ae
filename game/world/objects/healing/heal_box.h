#pragma once
#include "engine/engine.h"

/// Heals the player who touches it, and is gone.
class HealBox : public Component {
public:
    float timeFromStartToExist = 0;  // seconds; 0: until he comes

    void onStep() override;
    void onTriggerStay(Collider& other) override;
};
