#pragma once
#include "engine/engine.h"

class Rectangle;

/// What somebody calls out in passing: a bubble on the screen that goes along with him. Nobody has
/// to read it to the end, and nothing waits for it.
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
    void checkAnchor(bool force);

    bool currentAnchor = false;
    bool deleteSelf = false;
};
