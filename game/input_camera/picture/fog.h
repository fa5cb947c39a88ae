#pragma once
#include "engine/render/screen_effects.h"

/// Fog in the depths below the camera, and a colour for where there is nothing. Rooms set it through
/// PostprocessingControl.
class Fog : public ImageEffect {
public:
    Colour color = Colour::white, voidColor = Colour::black;
    Texture texture;  // of its billows; none: the shader's own
    float startDist = 280,
          maxDist = 40;        // units below the camera where it begins, and from there to full
    float rotationValue = 40;  // how large its billows are

    Fog();
    void draw(Camera& camera, const Texture& from, const Texture& to) override;
};
