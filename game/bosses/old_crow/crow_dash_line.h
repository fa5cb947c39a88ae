#pragma once
#include "engine/engine.h"

class LineRenderer;
class ParticleSystem;

/// A chain across the old crow's arena along which he will shoot. Its first two children are its ends.
class CrowDashLine : public Component {
public:
    LayerMask sparksHit;  // what its sparks bounce off once he is on his way

    float tween = 1;   // how much of it is drawn
    float length = 0;  // units

    void StartGeneration();
    void StopGeneration() { tween = 1; }
    bool IsGenerating() const { return tween < 1; }
    Vec3 GetPosition(float t) const;
    Vec3 GetDirection() const;
    /// He has come so far: the chain behind him is gone.
    void UpdateParticles(float crowTween);
    /// From there through the player and far beyond him.
    void AimAtPlayer(Vec3 startPos, Vec3 normal);
    void EnableCollision();

    void onStart() override;
    void onCreate() override;
    void onFrame() override;

private:
    void measure();
    void placeParticles();
    void stretch(Vec3 from, Vec3 to);

    Ref<SceneObject> p1, p2;
    Ref<ParticleSystem> pSystem;
    Ref<LineRenderer> chain;
};
