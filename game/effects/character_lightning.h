#pragma once
#include "engine/engine.h"

class LightningBolt;

/// Lightning runs from somebody's bones to the ground around him.
class CharacterLightning : public Component {
public:
    std::vector<Ref<SceneObject>> boneList;  // none: from his own place
    int maxLightningBolts = 3;
    Ref<LightningBolt> lightningBoltTemplate;
    float frequency = 0.3f;  // seconds; each bolt stays at most twice as long

    /// All of him flickers, as if lightning had struck him.
    void Flash();

    void onStart() override;
    void onLateFrame() override;

private:
    struct Bolt {
        Ref<LightningBolt> line;
        Ref<SceneObject> bone;
        float timer = 0;
    };
    Vec3 groundNear(Vec3 start) const;
    std::vector<Bolt> boltList;
};
