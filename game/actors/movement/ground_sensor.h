#pragma once
#include "engine/engine.h"
#include "engine/physics/physics.h"

class MovingPlatform;

/// Tells a character whether it stands on the floor and how that is tilted, by short rays around
/// its feet. For the player it also knows the floor's material, the height above it, and the last
/// place that was safe: where a fall or a drowning leads back to.
class GroundSensor : public Component {
public:
    // Set by the scene.
    float raycastSpread = 0.4f;      // of the outer rays from the centre
    float heightStartOffset = 0.5f;  // the rays start this far above the feet
    float timeBetweenChecks = 0;     // seconds; 0: every step
    bool oneRay = false;             // only the centre
    bool twoRays = false;            // the centre and one ahead

    float raycastDistance = 1.2f;
    Vec3 surfaceNormal{0};  // the average; up in the air
    bool onGround = false;
    float groundDistance = 0;  // the player's; 10 when there is nothing within 10
    float coyoteTime = 0;      // seconds in which it counts as standing, whatever is below
    bool isSafe = false;
    std::string groundMaterial;  // the player's
    Ref<MovingPlatform> currentMovingPlatform;

    bool IsOnGround() const { return onGround || coyoteTime > 0; }
    void SetIsOnGround(bool value) { onGround = value; }
    void SetCoyoteTime(float seconds);
    Vec3 GetSurfaceNormal() const { return surfaceNormal; }
    float GetGroundDistance() const { return groundDistance; }
    /// How much higher a level floor lies just ahead; 0 where there is no kerb to step on.
    float GetKerbAhead(Vec3 way) const;
    /// He stands, and one pace farther he would fall.
    bool IsAtEdge(Vec3 way) const;
    Vec3 GetLastOnGroundPosition() const { return lastOnGroundPosition; }
    MovingPlatform* GetCurrentMovingPlatform() const { return currentMovingPlatform.get(); }
    const std::string& GetGroundMaterialID() const { return groundMaterial; }

    Vec3 GetLastSafePos() const { return lastSafePos; }
    bool IsSafe() const { return isSafe; }
    void SetSafePos(Vec3 position);
    /// The same without a line in the log.
    void OverrideSafePos(Vec3 position) { lastSafePos = position; }
    /// Whether one of these layers is below the present ray's place.
    bool DoGroundCheck(LayerMask layers) const;

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    bool isPlayer() const { return object().tag == "Player"; }
    /// None when the nearest thing is a trigger.
    std::optional<physics::Hit> floorBelow(Vec3 from, float length, LayerMask layers) const;
    void probe(Vec3 from);
    void calcAverageSlope();
    void checkSafePosition();
    void readGroundMaterial();
    bool isSafeHere();

    Vec3 offset{0};  // of the present ray from the position
    Vec3 normalSum{0};
    int normalCount = 0;
    float checkTimer = 0;
    float safeCheckTimer = 0;
    Vec3 lastSafePos{0};
    Vec3 lastOnGroundPosition{0};
};
