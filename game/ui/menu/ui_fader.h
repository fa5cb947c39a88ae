#pragma once
#include "engine/engine.h"

class Image;

/// The menus' own full-screen fader: fades to a colour, in real time, and stays there until its
/// scene goes.
class UIFader : public Component {
public:
    static inline Ref<UIFader> instance;

    Colour fadeColor = Colour::black;
    Ref<Image> img;
    float timer = 0;
    float maxTime = 0;
    float percent = 0;
    bool fadeIn = false;

    void FadeIn(float) {}
    void FadeOut(float time, bool overUi = false, const Curve* curve = nullptr);
    void FadeOutBlack(float time);
    void SetColor(Colour colour, bool = false) { fadeColor = colour; }
    bool IsFading() const;
    bool IsFadingOut() const { return timer > 0 && !fadeIn; }
    /// Also while it fades.
    bool IsFaded() const;

    void onCreate() override { instance = this; }
    void onStart() override;
    void onFrame() override;
};
