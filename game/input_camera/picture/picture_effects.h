#pragma once
#include "engine/render/camera.h"
#include "engine/render/screen_effects.h"

/// Takes the colours out of the picture.
class Grayscale : public ImageEffect {
public:
    float blend = 0.5f;  // 1: all of them

    void draw(Camera& camera, const Texture& from, const Texture& to) override;
};

/// Shows how far away things are, instead of the picture.
class RenderDepth : public ImageEffect {
public:
    float depthLevel = 0.5f;

    RenderDepth() { early = true; }
    void draw(Camera& camera, const Texture& from, const Texture& to) override;
};

/// Lays a blurred copy of some of the picture over it: mat chooses, blurMaterial blurs.
class BlackVoidRenderEffect : public ImageEffect {
public:
    Material mat, blurMaterial;

    void draw(Camera& camera, const Texture& from, const Texture& to) override;

private:
    Texture rTex;  // half as large
};
