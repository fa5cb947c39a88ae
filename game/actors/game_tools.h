#pragma once
#include "engine/engine.h"
#include "game/actors/damageable.h"
#include "game/core/game_time.h"

class Bullet;

/// Tools that the whole game uses. Coming alive, it loads and applies the settings.
class GameTools : public Component {
public:
    static inline Ref<GameTools> instance;

    static void SetGameTimeScale(float value) { GameTime::SetScale(value); }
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
    void onFrame() override { GameTime::Update(); }
};
