#pragma once
#include "engine/engine.h"

class Light;

/// The higher the player climbs inside its trigger, the more the level's light becomes another one.
class LightRotationArea : public Component {
public:
    float lowHeight = 0, maxHeight = 10;  // where the change begins, and where it is done
    Ref<Light> sourceLight;               // that of the level
    Ref<Light> targetLight;               // gives angle and colour
    Colour targetAmbience;                // counts while its alpha is above 0

    void updateLight();

    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    bool inside = false;
    float useStrength = 0;
    Quat sourceRotation = noTurn;
    Colour sourceColor, sourceAmbience;
};
