#pragma once
#include "engine/engine.h"

class LookAtSolver;

/// Turns a character's head to what is interesting.
class AILookAtIK : public Component {
public:
    // Set by the scene.
    Ref<LookAtSolver> solver;  // none: the one on this object
    float range = 0;           // above 0.1: what is farther away doesn't count
    float lookSpeed = 8;       // share of the way a second
    Vec3 lookOffset{0};        // added to every place
    bool inverted = false;     // looks away instead
    bool onlyForward = false;  // the less, the farther behind it is

    void LookAt(Vec3 position, float weight);
    void SetWeight(float weight);

    void onStart() override;

private:
    Ref<SceneObject> lookTarget;
};
