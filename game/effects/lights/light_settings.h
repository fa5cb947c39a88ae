#pragma once
#include "engine/render/drawable.h"

class Light;
class Terrain;

// What a scene saves on weaker machines, and how it draws its shadows. All flags count here.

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

class HardwareDisabler : public Component {
public:
    bool disableOnSwitch = false, disableOnSwitchOnly = false;  // the object
    bool enableOnSwitchOnly = false;
    bool disableAnimOnSwitch = false, disableWindOnSwitch = false;

    void onEnable() override;
};

class HardwareLight : public Component {
public:
    bool cullShadowsOnLowEnd = false, cullShadowsOnXbox = false;
    bool cullLightOnXbox = false, cullLightOnSwitchSpecific = false, cullLightOnLowEnd = false;

    void onCreate() override;

private:
    void disableLightSource(Light& light);
};

/// How far away the grass of a terrain is drawn.
class TerrainDistanceForcer : public Component {
public:
    float distance = 250;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Terrain> terrain;
};
