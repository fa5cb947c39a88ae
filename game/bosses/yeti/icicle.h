#pragma once
#include "engine/engine.h"

class MeshRenderer;

/// Ice that drops from the sky. Its shadow grows where it will land; what it leaves there does harm.
class Icicle : public Component {
public:
    float fallTime = 1.5f;  // seconds
    Ref<SceneObject> smashPrefab;
    Ref<SceneObject> shadow;
    Curve shadowScale;  // over the fall

    void Fall(Vec3 from, Vec3 to);

    void onStart() override;
    void onFrame() override;

private:
    void smash();

    std::vector<Ref<MeshRenderer>> mesh;
    Vec3 startPos{0}, endPos{0}, shadowPos{0};
    float timer = 0;      // 1: it has landed
    float killTimer = 0;  // seconds
};
