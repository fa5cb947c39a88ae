#pragma once
#include "engine/engine.h"

/// Keeps its back turned to the target.
class Aimer : public Component {
public:
    Ref<SceneObject> target;  // none: the player

    float angle = 0;  // its yaw

    void onFrame() override;
};

/// Cloth and hair that lean to where their owner goes, and hang down again once he stands.
class MageBones : public Component {
public:
    std::vector<Ref<SceneObject>> bones;
    float strength = 1;     // how far they lean: 1 all the way
    float angleOffset = 0;  // degrees to the side

    float power = 0;         // how much of it shows now
    Vec3 pointDirection{0};  // the last way that he went

    void onStart() override;
    void onLateFrame() override;

private:
    void lean();

    Vec3 oldPos{0};
};
