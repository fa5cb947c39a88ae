#pragma once
#include "game/actors/damageable.h"

class BaseKey;
class Light;

/// Hangs until something hits it, then comes down with its light. With a key on its object it stays
/// down.
class ChandelierDrop : public Damageable {
public:
    // Set by the scene.
    Ref<SceneObject> standardModel, droppedModel;  // as it hangs, and its wreck
    Ref<SceneObject> endPos;                       // where it lands
    float fallTime = 1;                            // seconds
    Curve fallPosition;                            // how it falls
    Ref<SceneObject> impactTemplate;               // the effect where it lands; may be none
    Ref<Light> lightSource, belowLight;
    Ref<SceneObject> lightEndPos;  // where the light comes to rest

    bool fallen = false;  // it falls, or has

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onFrame() override;

private:
    void place(float share);
    void showWreck();
    void land();

    Ref<BaseKey> theKey;
    Vec3 startPos{0}, lightStartPos{0};
    float timer = 0;  // 0 to 1 over the fall
};
