#pragma once
#include "game/actors/damageable.h"

class BaseKey;
class Body;
class Drawable;
class NavMeshCut;

/// A cracked block that only an explosion breaks, or a shell that runs into it. Its pieces are
/// children with bodies. With a key it stays broken.
class SmashCube : public Damageable {
public:
    // Set by the scene.
    Ref<BaseKey> key;                // unlocked when it breaks
    Ref<Drawable> shineMesh;         // seen while it is whole
    Ref<Drawable> hiddenSecret;      // seen when it is broken
    Ref<SceneObject> solidSecret;    // gone then
    bool destroyCompletely = false;  // its pieces vanish, too

    bool destroyed = false;

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onFrame() override;

private:
    void open();
    void hurl(Vec3 from);

    std::vector<Ref<Body>> pieces;
    float shrinkTween = 1;  // their size
};
