#pragma once
#include <array>

#include "engine/engine.h"

class Image;

/// The one full-screen fader of the game: an image above the user interface and one beneath it.
/// A fade in goes from the colour to clear, a fade out from clear to the colour.
///
/// Its users share it by three agreements: a colour that survives scene loads, a lock that makes
/// it deaf to new colours and fade-outs until the next fade in has ended, and an override that
/// tells rooms to switch without a fade.
class ScreenFade : public Component {
public:
    static inline Ref<ScreenFade> instance;
    static inline Colour storedFadeColor;  // set while its alpha is above 0
    static inline bool fadeLocked = false;

    /// Of the player's display, behind all of it and all that people say.
    static inline Ref<Image> underDisplay;

    Ref<Image> underUI;  // where there is no display
    Ref<Image> img;      // above the interface; by default the image on the fader's own object

    Colour fadeColor;
    bool additive = false;
    float timer = 0;  // seconds left of the running fade
    float percent = 0;
    float maxTime = 0;
    bool fadeIn = false;
    Curve useCurve;
    bool isInitialised = false;
    int firstFrame = 0;  // frames of a fade that don't count down yet
    bool overrideFade = false;

    /// The curve shapes the opacity; without one it changes evenly.
    void FadeIn(float time, bool overUi, const Curve& curve = {});
    void FadeOut(float time, bool overUi, const Curve& curve = {});
    void FadeOutBlack(float time);
    void SetColor(Colour colour, bool isAdditive);
    /// The colour lies over everything and clears within so many seconds.
    static void Flash(Colour colour, float time);

    void LockFade() { fadeLocked = true; }
    void UnLockFade() { fadeLocked = false; }
    bool IsFadeLocked() const { return fadeLocked; }
    void SetOverrideFade(bool value);
    void ClearStoredFadeColor() { storedFadeColor = {}; }

    /// The rest of the game manager goes; this one fades on until the next manager brings another,
    /// which takes over from it.
    void StayForTheNext();

    bool IsFading() const { return timer > 0; }
    bool IsFadingIn() const { return timer > 0 && fadeIn; }
    bool IsFadingOut() const { return timer > 0 && !fadeIn; }
    bool IsFaded() const;
    bool IsFaderVisible() const;

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

private:
    void takeOver(const ScreenFade& last);
    void show(bool overUi);
    void draw(float opacity);
    void finishFadeIn();
    bool covers() const;
    std::array<Ref<Image>, 3> images() const { return {img, underUI, underDisplay}; }
    bool isUnseen = false;  // a flash, and the player's settings forbid those
    bool waitsForTheNext = false;
};
