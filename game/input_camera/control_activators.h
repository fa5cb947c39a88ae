#pragma once
#include "engine/engine.h"

/// Keeps the on-screen controls off as long as it lives: on the title screen.
class DisableTouchControlsOnTitleScreen : public Component {
public:
    void onFrame() override;
};

/// Stands on the player: the title has switched the on-screen controls off.
class StartTouchControlsOnAwake : public Component {
public:
    void onCreate() override;
};

/// Shows the explanation that fits the device in use.
class MobileControlTutorialActivator : public Component {
public:
    Ref<SceneObject> gamepadObject;
    Ref<SceneObject> touchObject;

    void onStep() override;
};

/// The same for mouse players, whom the game now tells of the pad, too.
class ControlActivator : public Component {
public:
    Ref<SceneObject> gamepadObject;
    Ref<SceneObject> mouseObject;

    void onStep() override;
};
