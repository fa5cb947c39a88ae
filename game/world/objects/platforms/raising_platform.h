#pragma once
#include "engine/audio/sound_name.h"
#include "game/world/signals/base_lock.h"

class MeshRenderer;

/// Goes up while its lock is open, and down while it is closed. An inverted one begins above.
class RaisingPlatform : public BaseLock {
public:
    // Set by the scene.
    Ref<SceneObject> point1, point2;  // below and above
    Curve curve;                      // how it travels
    float maxTime = 1;                // seconds
    Ref<SceneObject> bottomPart;      // comes along for the first part of the way
    float maxBotDistance = 2;         // which is so long
    float stickTime = 0.1f;  // seconds for which all stands still when that part stays behind
    std::vector<Ref<MeshRenderer>> meshes;  // glow when it is above
    float maxGlow = 0;
    bool invertGlowDirection = false;  // glow when it is below
    SoundName moveUpSound, moveDownSound;

    float tween = 0;  // 0 below, 1 above

    void onStart() override;
    void onStep() override;

private:
    void travel();
    void showGlow();
    void moveBottomPart(Vec3 place);

    Vec3 p1{0}, p2{0};
    Vec3 bottomStartPos{0};
    bool above = false;    // higher than its bottom part goes
    float shakeTween = 0;  // seconds left in which it sticks
    float glow = 0;
};
