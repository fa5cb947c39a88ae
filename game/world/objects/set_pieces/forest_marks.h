#pragma once
#include "engine/engine.h"
#include "game/core/save_key.h"

class Drawable;

/// A horn that vanishes in a flash once its flag is set, and is gone on later visits.
class ForestHorn : public Component {
public:
    SaveKey keyId;
    Ref<Drawable> hornMesh;

    void onStart() override;
    void onStep() override;

private:
    bool isDone() const;
};

/// A checkpoint that nobody passes but the spirits of the forest.
class TSACheckpoint : public Component {
public:
    Ref<SceneObject> cross, tick;

    void onStart() override { show(nullptr); }
    void onStep() override;
    void onTriggerEnter(Collider& other) override;

private:
    /// One of the two, or none.
    void show(const SceneObject* sign);
    bool shows(const Ref<SceneObject>& sign) const { return timer > 0 && sign && sign->isOn(); }

    float timer = 0;  // seconds for which the sign is seen
};
