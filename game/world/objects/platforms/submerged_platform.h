#pragma once
#include <optional>

#include "game/world/signals/base_lock.h"

class MeshRenderer;
class ParticleSystem;

/// Rises out of the water when its lock opens, and stays up from then on.
class SubmergedPlatform : public BaseLock {
public:
    // Set by the scene.
    Ref<SceneObject> platform;  // stands where it rises to
    Ref<SceneObject> lowPoint;  // where it is before
    Curve curve;                // how it rises
    float timeToMove = 3;       // seconds
    float delay = 0;            // seconds from the opening until it rises
    Curve shakeCurve;           // of the picture, over the rise
    Ref<MeshRenderer> water;    // the surge above it
    Curve waterCurve;           // how much of the surge is seen

    void forceOpen() override;
    void doUnlock() override;

    void onStart() override;
    void onStep() override;

private:
    void rise();
    void surge();
    void showWater(bool isSeen);

    std::optional<Vec3> topPoint;     // known from its start on
    float tween = 0, waterTween = 0;  // 0 to 1
};
