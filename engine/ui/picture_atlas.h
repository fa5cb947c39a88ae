#pragma once
#include <array>
#include <deque>
#include <unordered_map>

#include "engine/render/canvas_drawing.h"
#include "engine/ui/face.h"

/// Texture atlas of glyphs and rounded corners, so that a canvas needs few draw calls. They are
/// rasterised at first use, at their size on the screen.
class PictureAtlas {
public:
    struct Picture {
        const Texture* texture = nullptr;
        Vec2 offset{0};  // of its lower left corner, in pixels
        Vec2 size{0};
        CanvasArea uv;
    };
    /// A plain area's lower left corner. Beyond it the edges go on unchanged.
    struct Corner {
        float rounding = 0, softness = 0, border = 0;  // in pixels
        friend bool operator==(const Corner&, const Corner&) = default;
    };

    static PictureAtlas& get();

    /// `quarter`: subpixel position in quarters of a pixel.
    const Picture& letter(Face& face, std::uint32_t glyph, float pixelSize, int quarter);
    const Picture& corner(const Corner& corner);
    const Picture& plain() { return corner({}); }

    /// Clears the atlas when it has grown too large. Only between two frames, since this one's draw
    /// calls still use it.
    void tidy();
    void clear();

private:
    struct Page {
        Texture texture;
        int left = 0, top = 0, rowHeight = 0;
    };
    struct Key {
        const void* face = nullptr;  // none: a corner
        std::uint32_t glyph = 0;
        std::array<float, 3> measures{};
        friend bool operator==(const Key&, const Key&) = default;
    };
    struct KeyHash {
        std::size_t operator()(const Key& key) const;
    };
    Picture add(int width, int height, const std::uint8_t* pixels);

    std::deque<Page> pages;
    std::unordered_map<Key, Picture, KeyHash> pictures;
    std::vector<std::uint8_t> drawing;
};
