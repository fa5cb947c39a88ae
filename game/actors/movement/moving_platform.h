#pragma once
#include "engine/engine.h"

class Body;
class CharacterMovementControl;
class GroundSensor;

/// Carries the player along. Its collider's object has the tag "MovingPlatform".
class MovingPlatform : public Component {
public:
    Ref<SceneObject> externalTransform;  // moves like this one instead of its own object
    bool forceYPos = false;              // who stands on it stays at its height

    /// Whose way it goes.
    SceneObject& followed() const { return externalTransform ? *externalTransform : object(); }
};

/// Lets a character ride on what his ground sensor finds below him.
class MovingPlatformRider : public Component {
public:
    Ref<MovingPlatform> platformBelow;

    bool IsOnMovingPlatform() const { return bool(platformBelow); }

    void onStart() override;
    void onStep() override;

private:
    void turnAlong(const SceneObject& platform);
    void keepHeight(float height);

    Ref<Body> body;
    Ref<CharacterMovementControl> mover;
    Ref<GroundSensor> gSensor;
    float seenTurn = 0;  // of the platform, in the latest step
};
