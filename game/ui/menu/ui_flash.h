#pragma once
#include "engine/engine.h"

class Image;

/// A short flash, and a target that swells for a moment, when an entry is clicked.
class UIFlash : public Component {
public:
    Curve flashCurve;
    Ref<SceneObject> target;
    Vec3 startScale{1};
    float flashOnTime = 0.15f;  // seconds
    float maxAlpha = 0.5f;
    float maxScale = 2;
    Ref<Image> img;
    float alpha = 0;  // what is left of the flash
    Colour flashColor{1, 1, 1, 0.4f};
    bool didInit = false;
    bool canFlash = true;

    void doFlash();
    void Flash() { doFlash(); }
    void SetCanFlash(bool value) { canFlash = value; }
    float getFlashTime() const { return flashOnTime; }
    void clear();

    void onEnable() override { clear(); }
    void onStart() override;
    void onFrame() override;
};
