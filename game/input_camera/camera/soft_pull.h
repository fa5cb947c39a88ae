#pragma once
#include "engine/render/virtual_camera.h"

/// Beside the lens that follows the player: where a focus point begins or ends to pull the rig with
/// its whole strength at once, the picture goes there softly. A jump of the player stays a cut.
class SoftPull : public VirtualCameraExtension {
public:
    float easeTime = 0.8f;  // seconds

    void afterAim(CameraState& state) override;

private:
    Vec3 player{0}, pull{0};  // in the latest frame
    Vec3 pulled{0};           // in that frame
    Vec3 behind{0};           // where the picture was when the latest jump came
    float progress = 1;
};
