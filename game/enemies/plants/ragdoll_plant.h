#pragma once
#include "engine/engine.h"

class Drawable;

/// What a plant leaves that was torn out: crumbles and is gone.
class RagdollPlant : public Component {
public:
    void onStart() override;
    void onFrame() override;

private:
    std::vector<Ref<Drawable>> meshes;
    float decay = 0;  // 0 to 2
};
