#pragma once
#include "engine/engine.h"
#include "game/core/text_id.h"

class ButtonPrompt;
class LadderClimber;
class LadderTop;

/// A ladder of one-unit sections. The player's LadderClimber does the climbing; the ladder tells it
/// that he stands before it, and shows a prompt.
class Ladder : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> ladderPieceTemplate;  // one section
    int height = 4;                        // sections
    std::string heightParameter;           // of the sound: 1 at the foot, 0 at the top
    bool climbable = true;
    Ref<SceneObject> buttonPromptTemplate;
    Ref<SceneObject> buttonPos;  // where the prompt hangs
    TextId prompt{"prompt_climb"};

    bool unlocked = true;
    std::vector<Ref<SceneObject>> sections;  // from the foot up
    Ref<LadderTop> topPart;

    void StartedToClimb();
    bool IsClimbable() const { return climbable; }
    bool IsPointInside(Vec3 point) const;

    void onCreate() override;
    void onFrame() override;
    void onEnable() override { showPrompt(false); }
    void onDisable() override;
    void onDestroy() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerStay(Collider& other) override;
    void onStep() override;

private:
    void Generate();
    void offer(LadderClimber* climber, bool isPlayer);
    void playerLeft();
    void showPrompt(bool on);
    Ref<ButtonPrompt> button;
    int insideCount = 0;  // steps until the player counts as gone
    Ref<LadderClimber> lastLadderClimber;
};

/// The trigger volume at the upper end.
class LadderTop : public Component {
public:
    void onTriggerEnter(Collider& other) override;
};
