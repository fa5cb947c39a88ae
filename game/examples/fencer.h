#pragma once
#include "engine/engine.h"

/// Swings when asked to. The swing's clip opens and closes the time in which the blade hits.
class Fencer : public Component {
public:
    Ref<SceneObject> blade;
    float reach = 0.4f;  // around the blade
    int hits = 0;
    int salutes = 0;

    void OpenHitWindow() { isOpen = true; }
    void CloseHitWindow() { isOpen = false; }
    void Salute() { ++salutes; }

    void onStep() override;

private:
    void checkHit();
    bool isOpen = false;
};
