#pragma once
#include "engine/render/canvas_drawing.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

/// A menu blurs the level behind it, but not its letters: so much is left of all that stands in the
/// world, and of the canvases on the screen with a lower order than the menu's.
struct BehindMenu {
    int order = 0;
    float alpha = 1;
};

/// Shows the interface elements below its object, parents before children, siblings in their
/// order. A canvas below another is a part of it that can be switched on its own.
class Canvas : public Component {
public:
    int order = 0;  // canvases on the screen with higher ones lie above the others
    /// The units that fit on every screen, centred; a longer screen shows more at its ends.
    /// Zero: a unit is a pixel.
    Vec2 reference{1920, 1080};
    /// Stands where its object does, as large as its Rectangle, and things in front hide it. The
    /// pointer doesn't reach it.
    bool inWorld = false;
    /// Above 0 it stands in the world, too, but so many units before the camera on the object above
    /// it, whose picture it fills like a screen. No other camera shows it.
    float distance = 0;

    /// Canvases on the screen whose object is on another layer are neither drawn nor pointed at.
    static inline LayerMask shownLayers = LayerMask::all();

    static inline BehindMenu behindMenu;

    /// Pixels a unit, on the screen.
    float scale() const;
    CanvasArea area() const;
    /// The outermost one above an element, or none.
    static Canvas* of(const SceneObject& element);
    /// It is as large as a picture: the screen's, or that of the camera that it stands before.
    bool fillsPicture() const;
    Camera* camera() const;  // none: the screen

    /// Puts the object where the picture is now. Done once a frame.
    void fitPicture();
    const int number = ++made;  // in the order of their making

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    Vec2 pictureSize() const;
    static inline int made = 0;
};

/// What holds for all elements of its object and below.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    bool takesPointer = true;  // else it goes through to what lies behind
};

/// Drawing state of a canvas: target, camera and opacity.
struct CanvasPass {
    CanvasDrawing& to;
    const Camera* seenBy = nullptr;  // none: the canvas fills the picture, and places are pixels
    float alpha = 1;                 // of the groups above
    const Canvas* beforeCamera = nullptr;

    /// From object space to pixels, or to world space.
    Mat4 matrixOf(const SceneObject& object) const;
    /// Draws in the space of this object from now on.
    void setMatrix(const Mat4& matrix) const;
    /// How large a unit of the object appears.
    float pixelsPerUnit(const SceneObject& object) const;
};

/// Base class of all visible elements. Drawn only below a Canvas.
class CanvasElement : public Component {
public:
    Colour colour = Colour::white;
    Material material;           // none: plain
    bool blocksPointer = false;  // the pointer doesn't reach elements behind it

    /// Called by the canvas for each picture; never in a run without pictures.
    virtual void draw(const CanvasPass& pass) = 0;
};
