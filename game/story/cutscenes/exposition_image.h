#pragma once
#include "engine/engine.h"

class Drawable;

/// A picture of a story: takes shape, and dissolves when it is told to.
class ExpositionImage : public Component {
public:
    // Set by the scene.
    float fadeInTime = 1, fadeOutTime = 1;  // seconds

    float fade = 0;  // how much of it is there
    bool fadeIn = true, fadeOut = false;

    void FadeOut();

    void onStart() override;
    void onFrame() override;

private:
    void apply();
    std::vector<Ref<Drawable>> meshes;
};
