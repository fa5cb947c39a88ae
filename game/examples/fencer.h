#pragma once
#include "engine/engine.h"

class Animator;
class TrailRenderer;

/// Swings its blade when the player attacks. The swing's clip opens and closes the time in which
/// the blade hits.
class Fencer : public Component {
public:
    Ref<TrailRenderer> blade;  // on the middle of it
    float reach = 0.5f;        // around that
    int hits = 0;
    int salutes = 0;

    void OpenHitWindow();
    void CloseHitWindow();
    void Salute(SceneObject* whom);  // if it has an eye on them

    void onStart() override;
    void onStep() override;

private:
    void checkHit();

    Ref<Animator> animator;
    Ref<SceneObject> head;
    bool canHit = false;
};
