#pragma once
#include "engine/engine.h"

class BaseKey;

/// A bridge that slides away along its own x axis while its key is unlocked.
class SlideBridge : public Component {
public:
    // Set by the scene.
    Ref<BaseKey> key;
    Ref<SceneObject> bridgeMesh;  // what slides
    bool retracted = false;       // how it begins; the key decides if there is one
    float length = 0;             // how far it slides
    Curve tween;                  // how it does
    float timeToMove = 1;         // seconds

    void StartMovement(bool r);

    void onStart() override;
    void onStep() override;

private:
    void place();
    Vec3 pos{0};      // of the mesh when the bridge is out
    float timer = 1;  // 0 to 1 over the slide
};
