#pragma once
#include "engine/engine.h"

class Rectangle;

/// A panel that grows from a cell of a menu to a large view, and back twice as fast.
class MagnifierUi3D : public Component {
public:
    // Set by the scene.
    Ref<Rectangle> targetEndPos;
    Curve openCurve;
    float openTime = 0.3f;  // seconds

    void Scale(Rectangle& cell);
    void Close() { open = false; }
    /// At once.
    void ForceClosed();
    bool IsOpen() const { return tween > 0 && object().isOn(); }
    float GetTween() const { return tween; }
    float GetCurveTween() const { return openCurve(tween); }
    Vec3 GetCalcPos() const;

    void onStart() override;
    void onFrame() override;

private:
    void init();
    void pose();
    Ref<Rectangle> startTransform, own;
    Vec2 endSize{0};
    float tween = 0;
    bool open = false;
    bool didInit = false;
};
