#pragma once
#include "engine/engine.h"

class Light;

/// Leaves out of a scene what small machines can't carry: each flag that is set counts.
class HardwareDisabler : public Component {
public:
    bool disableOnSwitch = false, disableOnSwitchOnly = false;  // the whole object
    bool disableWindOnSwitch = false, disableAnimOnSwitch = false;
    bool enableOnSwitchOnly = false;

    void onEnable() override;
};

/// The same for a lamp: without its shadows, or none at all.
class HardwareLight : public Component {
public:
    bool cullShadowsOnLowEnd = false, cullShadowsOnXbox = false;
    bool cullLightOnLowEnd = false, cullLightOnXbox = false, cullLightOnSwitchSpecific = false;

    void onCreate() override;

private:
    void disableLightSource();
};

/// How far away the plants of a terrain are seen. Levels are built of plans and have none.
class TerrainDistanceForcer : public Component {
public:
    float distance = 250;

    void onStart() override;
};
