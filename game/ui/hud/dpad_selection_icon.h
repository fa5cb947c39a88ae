#pragma once
#include "engine/engine.h"

class Image;
class Rectangle;

/// One of the four ranged powers on the direction pad: larger and coloured while it is selected.
class DpadSelectionIcon : public Component {
public:
    // Set by the scene. The icons fill the object's rectangle.
    std::string weaponId;
    Vec2 baseSize{126}, maxSize{160};
    Curve curve;
    float tweenTime = 0.15f;  // seconds
    Ref<Image> icon, iconUpgraded, dot, border;
    Colour baseColor{1, 1, 1, 0.6f}, highlightColor = Colour::white,
                                     upgradedHighlightColor = Colour::white;

    bool highlighted = false;
    bool isUpgraded = false;
    float tween = 0;

    void SetHighlighted(bool value);
    void ForceOff();
    void SetUnlocked(bool value);
    void SetUpgraded();

    void onStart() override;
    void onFrame() override;

private:
    void show(float share);
};
