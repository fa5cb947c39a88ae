#pragma once
#include "engine/engine.h"

/// What the picture is focused on, from one camera of a talk to the next.
class DofFocusList : public Component {
public:
    std::vector<Ref<SceneObject>> dofFocus;
    float speed = 1;

    /// Past the last one there is none.
    void NextDofFocus();

private:
    std::size_t index = 0;
};
