#pragma once
#include "engine/render/drawable.h"

/// While it is on, its meshes aren't seen but still cast their shadows.
class ShadowsOnlyRoomSwitch : public Component {
public:
    std::vector<Ref<Drawable>> meshes;
    ShadowCasting defaultMode = ShadowCasting::twoSided;  // while it is off

    void onEnable() override { apply(ShadowCasting::only); }
    void onDisable() override { apply(defaultMode); }

private:
    void apply(ShadowCasting mode);
};

/// Gives the sun on its object the shadows that suit the high camera.
class DirectionalLightModifier : public Component {
public:
    float shadowBiasOverride = 0.3f;

    void onCreate() override;
};
