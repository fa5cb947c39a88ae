#pragma once
#include <cstdint>
#include <optional>
#include <span>

#include "engine/core/maths.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"

class Camera;

/// One corner of a triangle on a canvas. The colour is multiplied with the texture's.
struct CanvasVertex {
    Vec3 place{0};
    Vec2 uv{0};
    Colour colour = Colour::white;
};

/// An area on a canvas.
struct CanvasArea {
    Vec2 min{0}, max{0};
};

/// Draws textured triangles in the order of the calls. Consecutive ones with the same texture,
/// material and clip area share a draw call, whatever their matrices: so put glyphs and images that
/// are drawn one after the other into one texture.
///
/// Whatever is set holds until it is set again or the painter returns.
class CanvasDrawing {
public:
    virtual ~CanvasDrawing() = default;

    /// From the canvas's own places to pixels (on the screen) or to the world (in the world).
    virtual void setMatrix(const Mat4& matrix) = 0;
    /// Only what lies inside is seen; in the canvas's own places, before the matrix, so it turns
    /// with the canvas.
    virtual void setClip(const std::optional<CanvasArea>& area) = 0;
    /// None: texture times colour. Other materials need a shader with `kind canvas`, which finds
    /// the texture in _MainTex.
    virtual void setMaterial(const Material& material) = 0;

    /// Three indices a triangle. No texture: plain colour.
    virtual void triangles(const Texture& texture, std::span<const CanvasVertex> corners,
                           std::span<const std::uint16_t> indices) = 0;
    void quad(const Texture& texture, CanvasArea place, Colour colour = Colour::white,
              CanvasArea uv = {{0, 0}, {1, 1}});
};

/// Draws canvases, called by the renderer once a frame. Nothing is called in a run without
/// pictures, so painters draw and do nothing else: measuring, layout and the state of buttons
/// belong into the frame.
///
/// Colours reach the screen exactly as given: canvases come after all effects.
class CanvasPainter {
public:
    /// Joins the painters for as long as it lives; they paint in the order of their joining.
    CanvasPainter();
    virtual ~CanvasPainter();
    CanvasPainter(const CanvasPainter&) = delete;

    /// Canvases that stand in the world, once for each camera. What is nearer hides them. The
    /// painter leaves out the layers that the camera doesn't see.
    virtual void paintInWorld(CanvasDrawing& /*to*/, Camera& /*seenBy*/) {}
    /// Over the finished picture, in pixels from the lower left corner (see screen.h).
    virtual void paintOnScreen(CanvasDrawing& /*to*/) {}
};
