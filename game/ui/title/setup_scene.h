#pragma once
#include "engine/engine.h"

class SetupLogoDisplay;

/// The first scene of every run: brings the service up, shows the logos, reads the save slots and
/// hands over to the title screen.
class SetupScene : public Component {
public:
    static constexpr const char* titleScreen = "TitleScreen";
    /// Whoever wants to start elsewhere sees no logos.
    static inline std::string nextScene = titleScreen;

    Ref<SetupLogoDisplay> halvaneLogoDisplay;
    Ref<SetupLogoDisplay> logoDisplay;
    Ref<SceneObject> awaitsService, awaitsSaves;  // say what a dark screen waits for

    void onCreate() override;
    void onStart() override;

private:
    Routine startUp();
    Routine wait(bool (*isOver)(), Ref<SceneObject> words);
    Routine showLogos(Ref<SetupLogoDisplay> display, std::string whenSkipped);
};
