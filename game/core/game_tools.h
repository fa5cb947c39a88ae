#pragma once
#include "engine/engine.h"
#include "game/actors/damageable.h"

class Bullet;

/// Tools that the whole game uses. Coming alive, it loads and applies the settings.
class GameTools : public Component {
public:
    static inline Ref<GameTools> instance;

    /// How fast game time runs while nobody slows it; 1 is normal.
    static void SetGameTimeScale(float value);
    /// Game time runs as slowly as anybody wants who is still there; 1 lets go.
    static void SlowTime(Component& by, float scale);
    /// Game time and the physics stand still until everybody who holds them has let go or is gone.
    static void HoldTime(Component& by) { SlowTime(by, 0); }
    static void ReleaseTime(Component& by) { SlowTime(by, 1); }
    /// Hits ask for a moment of stillness here; the game doesn't give it.
    static void Wait(float /*seconds*/) {}
    static void WaitFrames(int /*frames*/) {}

    /// Where projectile `b` flying along `input` should fly: to a target it chooses from a fan of
    /// rays, or on along `input`.
    static Vec3 GetHomingVector(Bullet* b, Vec3 input, LayerMask layerMask, float homingAngle,
                                float maxDist, Damageable::DamageType type, float startOffset,
                                const Damageable* ignore);
    /// The first target in a fine fan of rays, or none.
    static Damageable* GetHomingObject(Vec3 startPos, Vec3 inputVector, LayerMask layerMask,
                                       float homingAngle, float maxDist, float startOffset,
                                       const Damageable* ignore);
    /// How fast a target crosses the line of sight.
    static float tangentSpeed(Vec3 observerPos, Vec3 targetPos, Vec3 targetVelocity);

    void onCreate() override;
    void onStart() override;
    void onFrame() override;  // who slowed the time may be gone
};
