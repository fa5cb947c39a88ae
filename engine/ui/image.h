#pragma once
#include "engine/render/texture.h"
#include "engine/ui/canvas.h"

/// A picture or a plain, perhaps rounded and soft area, as large as the object's Rectangle.
class Image : public CanvasElement {
public:
    Texture texture;          // none: plain colour
    Vec4 part{0, 0, 1, 1};    // of the texture: left, lower, right and upper edge
    Vec4 frame{0};            // likewise, edges in pixels of the texture that aren't stretched
    bool keepsShape = false;  // the picture's own, within the rectangle

    // Of a plain area, in the canvas's units.
    float rounding = 0;  // radius of the corners
    float softness = 0;  // how wide the edge fades: for shadows and glows
    float border = 0;    // above 0 only an edge this wide is drawn

    enum class Fill { whole, rightwards, leftwards, upwards, downwards, clockwise };
    Fill fill = Fill::whole;
    float amount = 1;  // how much of it shows when it isn't whole

    void draw(const CanvasPass& pass) override;
};
ENUM_NAMES(Image::Fill, "whole", "rightwards", "leftwards", "upwards", "downwards", "clockwise")
