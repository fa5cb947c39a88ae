#pragma once
#include "engine/engine.h"

class Camera;

/// Marks the ground below the pointer while the player has the mouse in his hand. Near the picture's
/// edge it looks ahead that way.
class MouseCursor : public Component {
public:
    static inline Ref<MouseCursor> instance;

    Ref<SceneObject> mark;
    Vec3 playerDiff{0};  // from the player to the mark
    bool isLookingAhead = false;

    Vec3 GetAimVector() const { return unit(playerDiff); }
    /// Not by a pad or by touch.
    static bool IsMouseControlled();

    void onCreate() override { instance = this; }
    void onStart() override;
    void onLateFrame() override;

private:
    bool isInHand();
    static Vec3 pointedAt(const Camera& camera, float height);
    void lookAhead();

    Vec2 lastPlace{0};
    float restTimer = 0;  // seconds until a mouse that lies still counts as put away
};
