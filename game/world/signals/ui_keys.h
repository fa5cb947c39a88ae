#pragma once
#include "engine/engine.h"
#include "game/core/key_type.h"

class Image;

/// A key that the player holds.
class UIKeyIcon : public Component {
public:
    Curve curve, fadeCurve;  // its size while it appears, and while it goes
    float showTime = 1;      // seconds
    float tween = 0;
    bool showing = false;

    void Show(bool show) { showing = show; }

    void onStart() override;
    void onFrame() override;

private:
    void scale(float size);
    Ref<Image> image;
};

/// Shows as many of the icons below it as the player holds keys of the level's kind.
class UI_Keys : public Component {
public:
    KeyType currentType = KeyType::None;
    std::vector<Ref<UIKeyIcon>> icons;

    void onStart() override;
    void onFrame() override { checkKeys(); }

private:
    void checkKeys();
};
