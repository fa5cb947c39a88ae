#pragma once
#include "engine/engine.h"

/// Marks the ground below the pointer while the player plays with the mouse. A pointer near the
/// picture's edge looks ahead that way.
class MouseCursor : public Component {
public:
    static inline Ref<MouseCursor> instance;

    Ref<SceneObject> mark;
    Vec3 playerDiff{0};  // from the player to the mark

    Vec3 GetAimVector() const { return unit(playerDiff); }
    /// And neither by a pad nor by touch.
    static bool IsMouseControlled();

    void onCreate() override { instance = this; }
    void onLateFrame() override;

private:
    static void lookAhead();
};
