#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"

/// Shadows that move over the ground, as those of clouds and leaves: draws a picture through a
/// material, anew for each frame, and lets the light shine through it.
class CookieGenerator : public Component {
public:
    Material cookieGenMaterial;
    Texture baseTexture;
    int size = 256;      // of the picture that is drawn, in pixels
    float sinSpeed = 1;  // radians a second, and how far it swings
    float cutoff = -99;  // -1 and below: as the material has it
    float xScroll = 0.25f;

    void SetCutoff(float value) { cutoff = value; }

    void onStart() override;
    void onFrame() override;
    void onCameraBegin(Camera& camera) override;

private:
    Texture targetTexture;
    float sinTime = 0;
};
