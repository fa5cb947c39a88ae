#pragma once
#include "engine/core/component.h"
#include "engine/render/canvas_drawing.h"
#include "engine/scene/layers.h"

/// Shows the interface elements below its object, parents before children, siblings in their
/// order. A canvas below another is a part of it that can be switched on its own.
class Canvas : public Component {
public:
    int order = 0;  // canvases on the screen with higher ones lie above the others
    /// The units that fit on every screen, centred; a longer screen shows more at its ends.
    /// Zero: a unit is a pixel.
    Vec2 reference{1920, 1080};
    /// Stands where its object does, as large as its Rectangle, and things in front hide it.
    bool inWorld = false;

    /// Canvases on the screen whose object is on another layer are neither drawn nor pointed at.
    static inline LayerMask shownLayers = LayerMask::all();

    /// Pixels a unit, on the screen.
    float scale() const;
    CanvasArea area() const;
    /// The outermost one above an element, or none.
    static Canvas* of(const SceneObject& element);

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// What holds for all elements of its object and below.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    bool takesPointer = true;  // else it goes through to what lies behind
};

/// The base of all that is seen on a canvas.
class CanvasElement : public Component {
public:
    Colour colour = Colour::white;
    Material material;           // none: plain
    bool blocksPointer = false;  // keeps it from what lies behind

    /// The canvas calls it: in the object's own places, with the alpha of the groups above.
    virtual void draw(CanvasDrawing& to, float alpha) = 0;
};
