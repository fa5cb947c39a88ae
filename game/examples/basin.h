#pragma once
#include "engine/engine.h"

/// Counts the bodies inside its trigger.
class Basin : public Component {
public:
    int inside = 0;
    int caught = 0;  // since the start

    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;
};
