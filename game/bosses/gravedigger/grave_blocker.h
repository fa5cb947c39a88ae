#pragma once
#include "game/actors/damageable.h"

class AI_Gravedigger;
class MeshRenderer;

/// The slab that the gravedigger raises against an arrow. Any hit breaks it.
class GraveBlocker : public Damageable {
public:
    Ref<SceneObject> broken;  // its pieces, off until then
    float deathTimer = 0;     // seconds; 0: it stays until it is hit
    Vec3 pos{0};              // of its mesh, once it stands

    void SetMaster(AI_Gravedigger* m);
    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onFrame() override;

private:
    Ref<AI_Gravedigger> master;
    Ref<MeshRenderer> graveMesh;
    float spawnTimer = 0;  // 1: it stands
};
