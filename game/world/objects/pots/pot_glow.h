#pragma once
#include "engine/engine.h"

class MeshRenderer;

/// The glow of a haunted pot, which comes and goes.
class PotGlow : public Component {
public:
    // Set by the scene.
    float maxTime = 2;  // seconds of one run through the curve
    float maxGlow = 3;
    Curve curve;

    void onStart() override;
    void onFrame() override;

private:
    Ref<MeshRenderer> mesh;
    float timer = 0;  // 0 to 1
};

/// A flash over the whole picture as a pot's ghost comes alive.
class PotKeyGhost : public Component {
public:
    Colour flashColor{0.6f, 0.9f, 1, 0.5f};

    void onStart() override;
};
