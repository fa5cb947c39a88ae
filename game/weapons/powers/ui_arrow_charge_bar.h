#pragma once
#include "engine/engine.h"

class Image;

/// One charge of the ranged powers.
class UIArrowChargeNode : public Component {
public:
    // Set by the template.
    Ref<Image> icon, highlightedIcon;
    Colour color = Colour::white;
    Curve curve;
    float tweenTime = 0.1f;  // seconds

    /// The next shot would spend it.
    void SetHighlighted(bool value);
    void SetFullCharge();
    void SetHalfCharge();
    void UseCharge();
    float GetCharge() const { return currentCharge; }

    void onFrame() override;

private:
    void change(float charge);
    float currentCharge = 0, prevCharge = 0;
    float tween = 1;
    float grown = 0, grownBefore = 0;  // how far the icon reaches up and down beyond its size
    float height = 0;
};

/// The charges that all ranged powers share: `currentCharge` is the pool itself, the nodes show it.
class UIArrowChargeBar : public Component {
public:
    static inline Ref<UIArrowChargeBar> instance;

    Ref<SceneObject> node;  // template
    float spacing = 34;     // from one node to the next
    std::vector<Ref<UIArrowChargeNode>> nodeList;
    float currentCharge = 4;
    float requiredChargesPerShot = 1;

    /// The first row is full; a later one is as full as the one before.
    void CreateBar(int nodes, float reqCharges, bool half);
    /// Hits in quick succession count once.
    void GainCharge(int charges);
    /// Nothing happens when there are fewer.
    void LoseCharge(int charges);
    /// Full a few steps from now, when a new row has been made.
    void SetMaxChargeDelayed();
    float GetChargeCount() const { return currentCharge; }

    void onCreate() override { instance = this; }
    void onStep() override;

private:
    void checkCharges();
    float cooldown = 0;
    int maxDelay = 0;  // steps
};
