#pragma once
#include "game/world/objects/pots/hurl_pot.h"

class MeshRenderer;
class ParticleSystem;

/// What is lobbed, swells in flight, and bursts where it lands.
class HurlSpore : public HurlPot {
public:
    // --- Set by the template.
    Ref<SceneObject> explosionPrefab;  // where it lands: it does the harm
    float maxScale = 2;                // of its mesh
    float deleteTimer = 0;             // seconds for which it lingers, unseen; 0: gone at once

    void onStart() override;
    void onFrame() override;

protected:
    void land() override;
    virtual void updateDeletion();
    virtual void handleParticlesOnLanding();

    Ref<MeshRenderer> mesh;
    Ref<ParticleSystem> pSys;
    Vec3 scale{0};  // of the mesh now
    bool landed = false;
};
