#pragma once
#include "engine/engine.h"

class Rectangle;

/// What somebody calls out in passing: a bubble on the screen that goes along with him. Nobody has
/// to read it to the end, and nothing waits for it. It is gone while somebody talks with the player.
class SpeechBubble : public Component {
public:
    Ref<SceneObject> npc;  // who calls; it goes with him
    Ref<Rectangle> bubble, tail;
    bool anchorRight = true;  // the bubble lies to the left of him, its right end over him

    void SetSize(Vec3 size);  // its z says nothing
    /// Shrinks, and is gone.
    void FlagForDelete() { deleteSelf = true; }

    void onStart() override;
    void onLateFrame() override;

private:
    static bool isHushed();
    void checkAnchor(bool force);

    float fullSize = 1;
    bool currentAnchor = false;
    bool deleteSelf = false;
};
