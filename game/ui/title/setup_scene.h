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

/// The first scene of every run: brings the service up, shows the logos, reads the save slots and
/// hands over to the title screen.
class SetupScene : public Component {
public:
    static constexpr const char* titleScreen = "TitleScreen";
    /// Whoever wants to start elsewhere sees no logos.
    static inline std::string nextScene = titleScreen;
    static inline bool withTools = false;  // the developer's console and displays

    Ref<SetupLogoDisplay> halvaneLogoDisplay;
    Ref<SetupLogoDisplay> logoDisplay;

    void onCreate() override;
    void onStart() override;

private:
    Routine startUp();
    Routine showLogos(Ref<SetupLogoDisplay> display, std::string whenSkipped);
};
