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

/// Darkens corners and creases.
class AmbientOcclusion : public ScreenEffect {
public:
    struct Settings {
        float radius = 0.6f;
        float strength = 1;
        Colour baseColour = Colour::black;  // what the dark places turn to
    };
    Settings settings;
};

/// Blurs what is out of focus: the more, the longer the focal length.
class DepthOfField : public ScreenEffect {
public:
    float focusDistance = 10;
    float focalLength = 50;  // in millimetres
    float aperture = 5.6f;
};

/// Bright places glow beyond their edges.
class Bloom : public ScreenEffect {
public:
    float strength = 0.5f;
    float threshold = 1;  // brightness above which a place shines
    float spread = 0.7f;  // 0 to 1
};

/// Colour fringes towards the picture's edges.
class ChromaticAberration : public ScreenEffect {
public:
    float intensity = 0.1f;
};

/// Tone mapping and colour correction.
class ColourGrading : public ScreenEffect {
public:
    bool filmic = true;  // tone curve that keeps detail in bright places
    float exposure = 1;
    float contrast = 1;
    float saturation = 1;
    Colour filter = Colour::white;
    Colour shadows{0.5f, 0.5f, 0.5f}, highlights{0.5f, 0.5f, 0.5f};  // grey: neutral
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

/// Base of the game's own full-screen effects. `draw` is called for every frame, also in headless
/// runs, so timers may count in it.
class ImageEffect : public ScreenEffect {
public:
    /// Early ones get the linear HDR picture and the depth, late ones the final colours.
    bool early = false;

    /// Must fill `to`; the default copies.
    virtual void draw(Camera& camera, const Texture& from, const Texture& to);
};

/// Copies a picture through a material whose shader has `kind screen`; it finds the picture in
/// _MainTex. Without a material it is copied as it is.
void drawThrough(const Material& material, const Texture& from, const Texture& to);
