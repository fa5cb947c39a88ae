#pragma once
#include "engine/engine.h"
#include "engine/scene/call_list.h"
#include "game/core/save_key.h"

class BaseKey;

// Set a scene up as the story stands: the last stage that the player has reached is shown, and those
// before it are over. Each stage does its work once while the scene is open.

struct StoryStage {
    Ref<SceneObject> turnOn, turnOff;  // each may be none
    CallList triggerEvent;
    bool used = false;

    void begin(bool callsFirst);
    void end();
};

/// Asks the flags of the save record.
class CutsceneControl : public Component {
public:
    struct CutsceneStage : StoryStage {
        SaveKey keyId;  // none: always reached
    };
    std::vector<CutsceneStage> stages;
    bool onLoadOnly = false, onEnableOnly = false;  // else in every frame

    void onStart() override;
    void onEnable() override;
    void onFrame() override;

private:
    void check();
};

/// Asks the keys of the level.
class CutsceneControlRealKeys : public Component {
public:
    struct CutsceneStage : StoryStage {
        Ref<BaseKey> key;  // none: always reached
    };
    std::vector<CutsceneStage> stages;
    bool onLoadOnly = false;

    /// By the save record, while the scene comes alive.
    void ForceCheck();

    void onStart() override;
    void onFrame() override;

private:
    void check();
};
