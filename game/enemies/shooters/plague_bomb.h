#pragma once
#include "game/actors/hitters/explosion.h"

class MeshRenderer;

/// What a plague bomb leaves where it lands: a canister that rattles and glows, and then bursts into
/// a cloud.
class PlagueCannister : public Component {
public:
    Ref<SceneObject> can;  // what rattles
    float maxTime = 2;     // seconds until it bursts
    Curve shakeCurve;      // over that time
    Ref<SceneObject> explosionTemplate;
    float shakePower = 2;  // degrees

    float timer = 0;  // 0 to 1

    void startExplode();

    void onStart() override;
    void onFrame() override;

private:
    void showDecay(float amount);

    Ref<ParticleSystem> pSys;
    std::vector<Ref<MeshRenderer>> mRend;
    float deadTimer = 0;  // above 0 it has burst
};

/// A cloud that poisons whoever stays in it, once.
class PlagueExplosion : public Explosion {
public:
    Colour vignetteShift;  // colours the picture of who is poisoned
    bool active = true;

    void onStep() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;
    void onDestroy() override;

private:
    struct Breathing {
        Ref<Damageable> who;
        int colliders = 0;  // of his that are inside
    };
    std::vector<Breathing> dmgList;
};
