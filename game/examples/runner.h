#pragma once
#include "engine/engine.h"

class Body;

/// Runs where the stick points, rolls on "Dodge", and dives when that comes in the air.
class Runner : public Component {
public:
    float speed = 6, rollSpeed = 36, diveSpeed = 70;
    float rollTime = 0.12f;

    void onStart() override;
    void onStep() override;

private:
    Ref<Body> body;
    float rollLeft = 0;
    float fallSpeed = 0;
};
