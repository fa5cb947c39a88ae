#pragma once
#include "engine/engine.h"

class Body;

/// Goes to and fro between its place and another one.
class Lift : public Component {
public:
    Vec3 way{0, 4, 0};
    float time = 8;  // there and back

    void onStart() override;
    void onStep() override;

private:
    Ref<Body> body;
    Vec3 start{0};
};
