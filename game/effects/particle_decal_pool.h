#pragma once
#include "engine/render/particle_system.h"

/// Marks that stay where particles have hit the level: blood, as long as it isn't told otherwise.
/// Their number is limited: the oldest one goes for a new one. Stands beside the particle system
/// that draws them.
class ParticleDecalPool : public Component {
public:
    static inline Ref<ParticleDecalPool> currentDecalPoolInstance;

    int maxDecals = 100;
    bool nonBlood = false;

    void ParticleHit(const ParticleSystem::Contact& contact, Colour colour, float size);

    void onStart() override;
    void onStep() override;
    void onEnable() override;
    void onDisable() override;

private:
    Ref<ParticleSystem> decalParticleSystem;
    std::size_t particleDecalDataIndex = 0;  // of the next mark
};

/// Stands beside particles that leave marks in the current pool.
class SplatOnCollision : public Component {
public:
    Colour particleColor = Colour::white;
    float minParticleSize = 0.2f, maxParticleSize = 0.5f;

    void onParticleCollision(SceneObject& other) override;

protected:
    virtual ParticleDecalPool* marks() const;
    virtual void splash(const ParticleSystem::Contact& /*contact*/) {}
};

/// The same with a pool of its own, and particles that splash up from where others have hit.
class ParticleLauncher : public SplatOnCollision {
public:
    Ref<ParticleDecalPool> pool;  // none: the current one
    Ref<ParticleSystem> splatterParticles;
    int particleCountMin = 3, particleCountMax = 3;

protected:
    ParticleDecalPool* marks() const override;
    void splash(const ParticleSystem::Contact& contact) override;
};
