#pragma once
#include <vector>

#include "engine/render/canvas_drawing.h"
#include "engine/render/graphics.h"

/// Batches the triangles of canvases: a draw call whenever texture, material or clip area change.
class CanvasBatch final : public CanvasDrawing {
public:
    /// After useView. `depth` is the depth texture that hides canvases in the world; 0: none.
    void begin(const graphics::Target& onto, GLuint depth);
    void end() { send(); }

    void setMatrix(const Mat4& matrix) override { toPixels = matrix; }
    void setClip(const std::optional<CanvasArea>& area) override;
    void setMaterial(const Material& material) override;
    void triangles(const Texture& texture, std::span<const CanvasVertex> corners,
                   std::span<const std::uint16_t> indices) override;

private:
    struct Point {
        Vec3 place;
        Vec2 uv;
        Vec4 colour;
        Vec2 canvasPlace;
    };
    void send();

    Mat4 toPixels{1};
    std::optional<CanvasArea> clip;
    Material worn;
    Texture picture;
    std::vector<Point> points;
    std::vector<std::uint32_t> corners;
    std::vector<Vec4> values;
    GLuint depth = 0;
    GLuint array = 0, pointBuffer = 0, cornerBuffer = 0, valueBuffer = 0;
};
