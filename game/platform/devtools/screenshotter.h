#pragma once
#include "engine/engine.h"

class Camera;

/// A camera that flies where the mouse leads it, while the game stands still: for pictures.
///
/// F3 begins and ends it. The right mouse button turns, the left one moves, the wheel zooms; with the
/// left shift key all of it slowly. 9 writes a picture to the data folder, 0 lets one step of game time
/// pass, minus lets the game run slowly.
class Screenshotter : public Component {
public:
    float mouseSpeed = 0.1f;
    float shiftModifier = 0.1f;
    float zoomSpeed = 1;  // degrees a notch

    bool camModeOn = false;

    void onFrame() override;
    void onStep() override;

private:
    void startCamMode();
    void endCamMode();
    void fly(float speed);
    void takePicture() const;

    Ref<SceneObject> mainCam;  // what carries the game's camera
    Ref<Camera> realCam;
    Quat camRot = noTurn;
    Vec3 camPos{0};
    Vec3 mouseOffset{0}, mouseOffset2{0};  // turned by, and moved by
    Vec2 oldMousePos{0};
    bool stepFrame = false;
};
