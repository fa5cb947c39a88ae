#pragma once
#include "engine/engine.h"

class Drawable;

/// Lets an item glow in a slow rhythm at night, as long as there are seeds to find. Everything of
/// the same material glows with it.
class TrowelGlow : public Component {
public:
    float sinSpeed = 2;  // radians a second

    void onStart() override;
    void onFrame() override;

private:
    void glow(float strength);
    Ref<Drawable> mesh;
    float tween = 0;  // radians
};
