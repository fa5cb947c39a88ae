#pragma once
#include "engine/engine.h"

class Image;

/// One block of an energy bar: holds a point or none. Blocks fill one after the other from the left
/// and drain twice as fast.
class UIEnergyBlock : public Component {
public:
    // Set by the template.
    Ref<SceneObject> empty;  // shows while the block holds nothing
    float fillTime = 0.3f;   // seconds
    float pulseScale = 0.1f;

    Colour color = Colour::white;
    bool charged = true;
    bool isLast = false;  // the last one that holds a point: glows
    bool shouldPulse = false;
    float fillTween = 0;

    void GainCharge();
    void UseCharge();
    void SetColor(Colour colour);
    /// With `oneHp` it pulses, too.
    void SetIsLast(bool last, bool oneHp);
    void setPulse(bool pulse);
    /// A flash that fades.
    void SetFullGlow(float value, float fadeTime);
    void SetPreviousBlock(UIEnergyBlock* block) { previousBlock = block; }
    bool HasCharge() const { return charged; }
    bool IsFull() const { return fillTween >= fullEnough; }

    void onStart() override;
    void onCreate() override;
    void onLateFrame() override;

private:
    static constexpr float fullEnough = 0.7f;  // for the next block to begin
    void fill(float time);
    void glow(float time);
    void draw();
    Ref<Image> image;
    Ref<UIEnergyBlock> previousBlock;  // to the left
    float glowValue = 0, glowFadeTime = 1;
    float reactionTween = 0;  // the new last block waits before it glows
    float lastTween = 0;
    float pulseTimer = 0;  // 1 to 0, again and again
};
