#pragma once
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/picture_atlas.h"

/// Collects the quads of one element and draws them together.
class Brush {
public:
    explicit Brush(const CanvasPass& pass) : to(pass.to) {}
    ~Brush() { send(); }
    Brush(const Brush&) = delete;

    void quad(const Texture& from, CanvasArea place, CanvasArea uv, Colour colour);
    /// A triangle fan around the first corner, for shapes that aren't rectangles.
    void fan(const Texture& from, std::span<const CanvasVertex> corners);
    /// A plain area with the edges that image.h describes.
    struct Edge {
        float rounding = 0, softness = 0, border = 0;
    };
    void area(CanvasArea place, Edge edge, float pixelsPerUnit, Colour colour);

private:
    void startWith(const Texture& next, std::size_t corners);
    void send();

    CanvasDrawing& to;
    Texture texture;
    // Reused for every element to avoid allocations.
    static inline std::vector<CanvasVertex> corners;
    static inline std::vector<std::uint16_t> indices;
};
