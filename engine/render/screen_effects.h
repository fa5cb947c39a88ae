#pragma once
#include "engine/render/material.h"
#include "engine/scene/component.h"

class Camera;

/// Changes the whole picture of the cameras at or below its object. An effect counts while its
/// component is active and `inUse` is set: two switches, because two different parts of the game
/// may turn one.
///
/// In this order: ambient occlusion, early image effects, depth of field, bloom, chromatic
/// aberration, colour grading, vignette, grain, anti-aliasing, late image effects.
class ScreenEffect : public Component {
public:
    bool inUse = true;

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// Corners and folds get darker.
class AmbientOcclusion : public ScreenEffect {
public:
    struct Settings {
        float radius = 0.6f;
        float strength = 1;
        Colour baseColour = Colour::black;  // what the dark places turn to
    };
    Settings settings;
};

/// What is far from the focus blurs: the more, the longer the focal length.
class DepthOfField : public ScreenEffect {
public:
    float focusDistance = 10;
    float focalLength = 50;  // in millimetres
    float aperture = 5.6f;
};

/// Bright places shine beyond their edges.
class Bloom : public ScreenEffect {
public:
    float strength = 0.5f;
    float threshold = 1;  // brightness above which a place shines
    float spread = 0.7f;  // 0 to 1
};

/// Colours come apart towards the edges.
class ChromaticAberration : public ScreenEffect {
public:
    float intensity = 0.1f;
};

/// From the light that was counted to the picture that is shown.
class ColourGrading : public ScreenEffect {
public:
    bool filmic = true;  // bright colours bend towards white instead of being cut off
    float exposure = 1;
    float contrast = 1;
    float saturation = 1;
    Colour filter = Colour::white;
    Colour shadows{0.5f, 0.5f, 0.5f}, highlights{0.5f, 0.5f, 0.5f};  // grey leaves them alone
};

class Vignette : public ScreenEffect {
public:
    Colour colour = Colour::black;
    float intensity = 0.25f;
    float smoothness = 0.3f;
    float roundness = 0.7f;
};

class Grain : public ScreenEffect {
public:
    float intensity = 0.1f;
};

class AntiAliasing : public ScreenEffect {
public:
    enum class Mode { none, fast };
    Mode mode = Mode::fast;
};
ENUM_NAMES(AntiAliasing::Mode, "none", "fast")

/// A pass over the picture that the game writes. `draw` gets called for every picture, also in a
/// run that shows none, so timers may count in it.
class ImageEffect : public ScreenEffect {
public:
    /// Early ones see the light as counted, without limits, and its depth; late ones the picture.
    bool early = false;

    /// Has to fill `to`; the base copies.
    virtual void draw(Camera& camera, const Texture& from, const Texture& to);
};

/// Copies a picture through a material whose shader has `kind screen`; it finds the picture in
/// _MainTex. Without a material it is copied as it is.
void drawThrough(const Material& material, const Texture& from, const Texture& to);
