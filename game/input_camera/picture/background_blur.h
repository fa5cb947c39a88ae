#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"
#include "engine/render/screen_effects.h"

/// Blurs the level behind a menu. It sits on the level's camera, so the menu itself stays sharp.
class BackgroundBlur : public ImageEffect {
public:
    static inline Ref<BackgroundBlur> instance;

    /// From 0 to 1.
    static void SetSize(float size);

    void draw(Camera& camera, const Texture& from, const Texture& to) override;
    void onEnable() override;

private:
    float size = 0;
    Material across, upwards;
    Texture first, second;  // smaller than the screen: that blurs, too
};
