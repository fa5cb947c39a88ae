#pragma once
#include "engine/engine.h"

/// The dark spot on the floor below somebody who leaps or hovers: it shows where he is, and where he
/// will come down. Begins as a child of his, and goes with him.
class FloorShadow : public Component {
public:
    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    Ref<SceneObject> owner;
    float height = 0;  // of the floor below him
};
