#pragma once
#include "engine/render/canvas_drawing.h"
#include "engine/scene/scene_object.h"

/// Size, anchors and pivot of an interface element.
///
/// The object's position is that of the element's pivot. In scene data it counts from the anchor:
/// [0, 0, 0] sits on it, wherever that comes to lie on this screen. On a running canvas the
/// object's world position is a place in pixels, like every other object's a place in the world,
/// and can be read and written at any time; its depth is kept.
class Rectangle : public Component {
public:
    Vec2 size{100};  // in the canvas's units; where the anchors differ, what is added to their span
    Vec2 anchorMin{0.5f},
        anchorMax{0.5f};  // of the parent: 0 left and lower, 1 right and upper edge
    Vec2 pivot{0.5f};     // of this element, likewise

    /// From the anchor to the pivot: stays the same when the parent changes its size.
    Vec2 place() const;
    void setPlace(Vec2 place);

    /// The size it really has. On the object of a canvas that fills a picture it is the picture's.
    Vec2 extent() const;
    float width() const { return extent().x; }
    float height() const { return extent().y; }
    /// Its edges, seen from the object.
    CanvasArea area() const;
    bool contains(Vec2 localPoint) const;

    /// That of an object's rectangle or canvas; empty when it has neither.
    static CanvasArea areaOf(const SceneObject& object);

    /// Moves the object along when the anchor has moved. The canvas does it once a frame.
    void followAnchor();

    /// Where the anchor lay in the parent when the object was last moved with it. A field only so that
    /// copies know it, too.
    Vec2 anchoredAt{0};

protected:
    void joinWorld() override { followAnchor(); }

private:
    Vec2 anchor() const;
    Ref<SceneObject> anchoredIn;
    bool isAnchored = false;
};

/// Keeps an element's shape while it fills as much of its parent as it can.
class AspectFitter : public Component {
public:
    float aspect = 16.0f / 9;  // width by height

    void fit();
};
