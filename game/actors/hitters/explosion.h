#pragma once
#include "game/actors/damageable.h"

class GameRoom;
class Light;
class ParticleSystem;

/// Explodes when it starts, or when it is told to: hurts, shakes, shines and is gone.
class Explosion : public Component {
public:
    // Set by the template.
    float damage = 3;
    Damageable::DamageType dmgType = Damageable::DamageType::Explosion;
    float damageRadius = 0;
    LayerMask layerMask;
    float enemyOnlyDamageRadius = 0;  // for those with `useLargeExplosionRadius`
    LayerMask enemyLayerMask;
    bool canDamagePlayer = true;
    bool playerBomb = false;
    float maxTime = 1;  // seconds until it is gone
    Curve curve;        // how bright its light is over that time
    float screenShake = 1;
    SoundName soundId;
    bool pooled = false;            // waits for `ForceExplode` and is only switched off afterwards
    bool freezeFrames = false;      // asks for a moment of stillness
    bool postProcess = false;       // a flash over the whole picture, for which the room goes dark
    Ref<SceneObject> shadowCaster;  // its children throw shadows into that flash

    float timer = 0;  // seconds since it exploded

    void ForceExplode();
    void SetCanDamagePlayer(bool value) { canDamagePlayer = value; }

    void onStart() override;
    void onFrame() override;
    void onDisable() override { endFlash(); }

private:
    void flashPicture();
    void endFlash();
    void hurt(float radius, LayerMask mask, bool onlyLarge);
    Ref<Light> lightSource;
    Ref<GameRoom> darkRoom;
    float shakeTimer = 0;  // until the second shake
};

/// Its particles glow up, too.
class GlowExplosion : public Explosion {
public:
    float maxGlowTime = 0;  // seconds
    float maxGlow = 0;

    void onStart() override;
    void onFrame() override;

private:
    std::vector<Ref<ParticleSystem>> pSys;
    float gTimer = 0;
};
