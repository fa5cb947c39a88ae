#pragma once
#include "engine/engine.h"

class Camera;

/// Keeps a thing in front of the camera where an element of the interface is on the screen.
class Copy2DPos : public Component {
public:
    Ref<SceneObject> target;
    Ref<Camera> cam;
    Vec3 posOffset{0};
    Ref<SceneObject> blackout;  // lies behind the thing while that is magnified

    void SetTarget(const Ref<SceneObject>& element);
    void UpdateBlackout();
    void DoClose();

    void onFrame() override { follow(); }
    /// Again: the first layout of its element has come since.
    void onCameraBegin(Camera& camera) override {
        if (cam == &camera) follow();
    }

private:
    void follow();
};
