#pragma once
#include "engine/engine.h"

class Animator;
class DofFocusList;
class NPCIKControl;
class VirtualCamera;

// What goes with a speaker's words. Both stand beside his speech bubble, whose lines call for the
// next entry of their lists.

/// "[camera]": shows him through the next camera. Those whose objects are off are passed over.
class NPCCameraControl : public Component {
public:
    std::vector<Ref<VirtualCamera>> camList;
    Ref<SceneObject> playerForcePos;  // where the player stands in all of them; may be none

    void NextCamera();
    void Reset();

private:
    void show(std::size_t camera, bool live) const;
    std::size_t currentIndex = 0;
};

/// "[anim]": fires the animator's next trigger.
class NPCAnimator : public Component {
public:
    Ref<Animator> anim;
    std::vector<std::string> animationList;
    Ref<NPCIKControl> ikControl;  // he looks around only in "idle"
    bool single = false;          // always the same one

    void NextAnimation();

private:
    std::size_t index = 0;
};
