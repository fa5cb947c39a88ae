#pragma once
#include "engine/engine.h"

/// Lets copies of a template fall, one after another, and opens another scene when the last one
/// has had its time.
class Dripper : public Component {
public:
    Ref<SceneObject> drop;
    int count = 3;
    float interval = 1;     // seconds
    std::string nextScene;  // empty: stays

    void onStart() override { startRoutine(drip()); }

private:
    Routine drip();
};
