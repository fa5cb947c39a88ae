#pragma once
#include "engine/engine.h"

class CanvasElement;

/// Shows logos one after another, each growing a little while it comes and goes.
class SetupLogoDisplay : public Component {
public:
    std::vector<Ref<CanvasElement>> logos;
    float fadeTime = 4;  // seconds for each logo
    float maxAddScale = 0.2f;
    bool started = false;
    bool finished = false;
    Curve alphaCurve;
    float timer = 0;  // 0 to 1 over the present logo
    int index = 0;
    Colour fadeColor = Colour::white;

    void Play();
    bool IsFinished() const { return finished; }

    void onFrame() override;

private:
    void showNext();
    int hitches = 0;  // frames in a row that took too long
};
