#pragma once
#include "game/input_camera/camera/camera_movement_control.h"

// Where the player's camera shall not look. LevelPlan lays walls along its own sides.

/// A soft wall: the picture's middle goes at most `falloff` behind it, and the slower the farther.
/// The object looks to the side that may be seen.
class CameraPlane : public Component {
public:
    // Set by the scene.
    float size = 10;  // the wall's width
    float falloff = 10;
    Curve curve;           // how far behind the wall, 0 to 1, by how far it would be
    float hardCut = 0;     // so much behind the falloff the wall still holds with all its strength
    float tweenPower = 1;  // share of the way a second in which it takes hold

    /// How far it draws a picture back whose middle would be there. For the rig, once a frame.
    Vec3 HoldBack(Vec3 focus, bool atOnce);

    void onFrame() override;

private:
    float influenceAt(Vec3 focus) const;

    float useInfluence = 0;
};

/// Measures how far the picture's middle has left its box collider. It holds nothing back.
class CameraBox : public Component {
public:
    float falloff = 10;

    Vec3 inner{0}, outer{0};  // the nearest points of the box, and of the falloff around it

    void onFrame() override;
};

/// Marks a way for the camera. The rig doesn't follow it.
class CameraPath : public Component {
public:
    void GainFocus() {}
    void LoseFocus() {}
};
