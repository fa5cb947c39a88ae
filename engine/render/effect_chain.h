#pragma once
#include "engine/render/graphics.h"
#include "engine/render/screen_effects.h"
#include "engine/render/view.h"

/// A program of the renderer's own that covers a whole picture. Its text is the fragment's main
/// function with its uniforms; `uv` and the view are there already.
class ScreenPass {
public:
    explicit ScreenPass(const char* text) : text(text) {}
    /// The following settings and the drawing are about this one.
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

/// The screen effects at work on one camera's picture.
class EffectChain {
public:
    /// Darkens folds and corners in the light counted so far: solid things only.
    void drawAmbientOcclusion(const Camera& camera, const graphics::Target& light);
    /// From the light to the finished picture; none when an effect has ended the camera.
    graphics::TargetLoan finish(Camera& camera, const graphics::Target& light);
    /// Without pictures: image effects get their call all the same.
    static void callImageEffects(Camera& camera);

private:
    // These answer nothing when there is nothing to do.
    graphics::TargetLoan runImageEffects(Camera& camera, bool early,
                                         const graphics::Target& picture, GLuint depth);
    graphics::TargetLoan drawDepthOfField(const Camera& camera, const graphics::Target& light,
                                          GLuint depth);
    graphics::TargetLoan drawBloom(const Camera& camera, const graphics::Target& light);
};

/// Copies a finished picture; `over` keeps what shows through it.
void copyPicture(const graphics::Target& from, GLuint frame, int width, int height, bool over);
