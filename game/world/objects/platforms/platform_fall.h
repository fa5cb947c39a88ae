#pragma once
#include "engine/engine.h"

/// How a platform drops away: ever faster, tumbling, and darker the deeper it is. It falls through
/// whatever is in its way, so that it can't get stuck on its neighbours.
class PlatformFall {
public:
    // Set by the scene.
    float minFallDistance = 0, maxFallDistance = 10;  // gets darker from there, over so much more

    void begin(SceneObject& platform);
    void step(SceneObject& platform);
    /// Nobody is where it belongs: it would close around him.
    bool canReturn(const SceneObject& platform) const;
    /// Back at its place.
    void undo(SceneObject& platform);

private:
    void darken(SceneObject& platform, float depth) const;
    Pose start;
    Vec3 tumble{0};  // the axis
    float speed = 0;
};
