#pragma once
#include "game/world/objects/platforms/platform_fall.h"

class MeshRenderer;
class TemporaryParticles;

/// Shakes when the player lands on it, drops away, and forms again at its place later. Its visible
/// part is a child.
class FallingPlatform : public Component {
public:
    // Set by the scene.
    float shakeDelay = 0;   // seconds from the landing until it shakes
    float shakeTime = 1;    // seconds until it falls
    float shakePower = 0;   // how far it shakes, in units
    float respawnTime = 3;  // seconds from the fall until it forms again
    PlatformFall fall;

    /// Back in place at once, and for a moment it doesn't fall.
    void ForceReset();
    void startCollapse();
    bool isInPlace() const { return phase == Phase::resting; }

    void onStart() override;
    void onStep() override;
    void onDisable() override;
    void onCollisionEnter(const Collision& collision) override;

private:
    enum class Phase { resting, delayed, shaking, falling, forming };
    void go(Phase next, float seconds);
    void finishPhase();
    void shake();
    void showDissolve(float share);
    void reset();

    Phase phase = Phase::resting;
    float timer = 0;               // seconds left of the phase
    float cannotFallCooldown = 0;  // seconds in which landings don't count
    Ref<MeshRenderer> mesh;
    Ref<TemporaryParticles> dust;
};
