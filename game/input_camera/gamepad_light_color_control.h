#pragma once
#include "engine/engine.h"

class Image;

/// The colour of the pad's light: that of the weapon, of low health, or a flash after a hit.
class GamepadLightColorControl : public Component {
public:
    static inline Ref<GamepadLightColorControl> instance;

    // Set by the scene.
    Ref<Image> debugImage;  // shows the colour
    Colour damageColor = Colour::red, healColor{0.3f, 1, 0.4f, 1};
    Colour swordColor = Colour::white, daggerColor = Colour::white, hammerColor = Colour::white,
           umbrellaColor = Colour::white, greatswordColor = Colour::white;
    Curve hitCurve, healCurve;

    bool lowHpMode = false;  // one point of health is left

    static void SetWeapon(std::string_view id);
    static void GetHit();
    static void GetHealed();
    void SetBaseColor(Colour colour);
    /// Fades in from black along the curve, for `time` seconds.
    void SetEffectColor(Colour colour, float time, const Curve& curve);
    Colour GetColor() const { return calculatedColor; }

    void onCreate() override { instance = this; }
    void onFrame() override;

private:
    static constexpr float flashTime = 1.5f;
    Colour colourNow();
    Routine lerpBaseColor(Colour target);
    Colour baseColor = Colour::white, effectColor, storedColor, calculatedColor;
    float baseColorStrength = 1;  // share of the weapon's colour after a flash
    float lowHpFade = 0;
    float effectMaxTime = flashTime, effectTime = 1;
    Curve effectCurve;
};
