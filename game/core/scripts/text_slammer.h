#pragma once
#include "engine/engine.h"

/// Shows the pieces of a text one after another, and in the end hides them all.
class TextSlammer : public Component {
public:
    std::vector<Ref<SceneObject>> objectList;
    std::vector<float> timers;  // seconds after the start: one for each piece, and the end

    void StartSlam() { started = true; }
    bool IsFinished() const { return index >= timers.size(); }

    void onFrame() override;

private:
    float mainTimer = 0;
    bool started = false;
    std::size_t index = 0;
};
