#pragma once
#include "game/core/text_id.h"
#include "game/story/dialogue/npc_speech_bubble.h"

/// Lists what the player may answer. The stick and the D-pad go up and down the list, "Action" takes
/// what is highlighted; a mouse or a finger takes what it touches.
class PlayerResponseBubble : public NPCSpeechBubble {
public:
    static inline Ref<PlayerResponseBubble> instance;
    static inline int responseValue = -1;  // the answer that was taken; -1: none yet

    std::vector<TextId> responseIdList;
    int selectedIndex = 0;
    float responseSize = 60;          // of the highlighted answer's letters
    Ref<NPCSpeechBubble> fromBubble;  // asks; may be none

    /// False when there is nothing to choose from.
    static bool Show(const std::vector<TextId>& responseList, const Ref<NPCSpeechBubble>& from);
    /// Whoever asked is gone.
    static void Hide();
    /// Over a place in the world.
    void SetPosition(SceneObject* place);
    void TakePointed();

    void onCreate() override;
    void onStep() override;
    void onFrame() override;

private:
    void parseResponses();
    void showText();
    std::string showResponses(float size) const;
    void select(int index);
    void take();
    static bool moveUp();
    static bool moveDown();
    static bool selectedOption();

    std::vector<std::string> responses;
    bool buttonDown = false, stickHeld = false;  // each press and each push does one thing
    float closeTimer = 0, defoOpenTimer = 0;     // seconds
};
