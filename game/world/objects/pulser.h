#pragma once
#include "engine/engine.h"

/// Lets its object swell and shrink while it is enabled.
class Pulser : public Component {
public:
    float speed = 4;        // radians a second
    float strength = 0.1f;  // of the object's own size

    void onStart() override { size = object().localScale(); }
    void onFrame() override;
    void onDisable() override;

private:
    Vec3 size{0};
    float sine = 0;
};
