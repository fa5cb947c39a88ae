#pragma once
#include "engine/render/graphics.h"
#include "engine/render/screen_effects.h"
#include "engine/render/view.h"

/// A full-screen pass with a shader program of the renderer's own. `text` is the fragment shader's
/// main function with its uniforms; `uv` and the view's uniforms are declared already.
class ScreenPass {
public:
    explicit ScreenPass(const char* text) : text(text) {}
    /// Binds program and target for the calls of `set` and `draw` that follow.
    void begin(const graphics::Target& to);
    void set(const char* name, float value);
    void set(const char* name, Vec2 value);
    void set(const char* name, Vec4 value);
    void setPicture(const char* name, GLuint picture);
    void draw() { graphics::drawOverAll(); }

private:
    const char* text;
    GLuint program = 0;
    ViewPlace view;
    int unit = 0;
};

/// Applies the screen effects to one camera's picture.
class EffectChain {
public:
    /// After the solid objects and before the transparent ones.
    void drawAmbientOcclusion(const Camera& camera, const graphics::Target& light);
    /// From the HDR target to the finished picture. None when an effect has destroyed the camera.
    graphics::TargetLoan finish(Camera& camera, const graphics::Target& light);
    /// In headless runs: calls the image effects, whose timers may count in `draw`.
    static void callImageEffects(Camera& camera);

private:
    // They return an empty loan when the camera has no such effect.
    graphics::TargetLoan runImageEffects(Camera& camera, bool early,
                                         const graphics::Target& picture, GLuint depth);
    graphics::TargetLoan drawDepthOfField(const Camera& camera, const graphics::Target& light,
                                          GLuint depth);
    graphics::TargetLoan drawBloom(const Camera& camera, const graphics::Target& light);

    graphics::TargetLoan openness;  // of a quick picture's corners, until `finish` darkens them
};

/// `over`: blends with what the target shows, by the picture's alpha.
void copyPicture(const graphics::Target& from, GLuint frame, int width, int height, bool over);
