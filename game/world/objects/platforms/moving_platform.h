#pragma once
#include "engine/engine.h"

class CharacterMovementControl;
class GroundSensor;

/// Carries the player along. Its collider's object has the tag "MovingPlatform".
class MovingPlatform : public Component {
public:
    Ref<SceneObject> externalTransform;  // moves like this one instead of its own object
    bool forceYPos = false;              // who stands on it stays at its height

    // Since the step before.
    Vec3 deltaPos{0};
    float deltaRot = 0;

    /// Whose way it goes.
    const SceneObject& followed() const {
        return externalTransform ? *externalTransform : object();
    }

    void onStart() override;
    void onStep() override;

private:
    Vec3 oldPos{0};
    float oldRot = 0;
};

/// Lets a character ride on what his ground sensor finds below him.
class MovingPlatformRider : public Component {
public:
    Ref<MovingPlatform> platformBelow;

    bool IsOnMovingPlatform() const { return bool(platformBelow); }

    void onStart() override;
    void onStep() override;

private:
    Ref<CharacterMovementControl> mover;
    Ref<GroundSensor> gSensor;
    // Of the platform, as this one saw it last: it may move before or after him in a step.
    Vec3 seenPos{0};
    float seenRot = 0;
};
