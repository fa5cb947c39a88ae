/*
 * Fits canvases to their picture, lays out what stands below them and gives the matrices for
 * drawing. Canvases enter a shared list when they join the world and leave it with it. arrange()
 * takes the outermost ones from there, fits each to its picture first, then sizes and places its
 * elements; onScreen() picks and sorts those to be drawn on the screen. CanvasPass works in pixels
 * for a canvas before a camera, and goes back to world space only when it sets the matrix.
 */
#include "engine/ui/canvas.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvases.h"
#include "engine/ui/layout_box.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

COMPONENT(Canvas, Component, FIELDS(order, reference, inWorld, distance))
COMPONENT(CanvasGroup, Component, FIELDS(alpha, takesPointer))
COMPONENT(CanvasElement, Component, FIELDS(colour, material, blocksPointer))

// --- Canvas

Canvas* Canvas::of(const SceneObject& element) {
    // The climb goes on to the root, so a canvas within another counts as a part of the outer one.
    Canvas* outermost = nullptr;
    for (const SceneObject* at = &element; at; at = at->parent())
        if (Canvas* canvas = at->get<Canvas>()) outermost = canvas;
    return outermost;
}

bool Canvas::fillsPicture() const { return !inWorld && of(object()) == this; }

Camera* Canvas::camera() const {
    return distance > 0 && object().parent() ? object().parent()->get<Camera>() : nullptr;
}

Vec2 Canvas::pictureSize() const {
    const Camera* before = camera();
    return before ? before->pictureSize() : screen::size();
}

float Canvas::scale() const {
    if (reference.x <= 0 || reference.y <= 0) return 1;
    const Vec2 ratio = pictureSize() / reference;
    // The smaller ratio lets the whole reference fit: 2560 x 1080 pixels with 1920 x 1080 units
    // give min(1.33, 1) = 1, and area() then spans 2560 x 1080 units. The lower limit keeps area()
    // from dividing by zero.
    return std::max(std::min(ratio.x, ratio.y), 0.01f);
}

CanvasArea Canvas::area() const {
    if (!fillsPicture()) return Rectangle::areaOf(object());
    const Vec2 half = pictureSize() / (2 * scale());
    return {-half, half};
}

void Canvas::fitPicture() {
    if (!fillsPicture()) return;
    SceneObject& own = object();
    Vec3 place(screen::size() / 2.0f, own.position().z), size(scale(), scale(), 1);
    if (const Camera* before = camera()) {
        // For a perspective camera this is the cotangent of half the vertical angle. At 90 degrees
        // it is 1, so the picture is 10 units high at distance 5. An orthographic height doesn't
        // depend on the distance.
        const float lens = before->projection()[1][1];
        const float pictureHeight = 2 * (before->orthographic ? 1 : distance) / lens;
        place = own.parent()->pointToWorld({0, 0, distance});
        size = Vec3(pictureHeight * scale() / pictureSize().y);
    } else if (own.rotation() != noTurn) {
        own.setRotation(noTurn);  // it may belong to somebody who turns
    }
    // Every change invalidates the transforms of all children.
    if (own.localScale() != size) own.setLocalScale(size);
    if (own.position() != place) own.setPosition(place);
}

void Canvas::joinWorld() {
    canvases::all().push_back(this);
    if (distance > 0 && !camera()) logError(path(), ": no camera stands on the object above");
    fitPicture();
}

void Canvas::leaveWorld() { std::erase(canvases::all(), this); }

// --- CanvasPass

namespace {

/// From the canvas's own units to pixels.
Mat4 toPixels(const Canvas& canvas) {
    // Moves the area's lowest corner to pixel 0: with a minimum of (-1280, -540) at scale 1, the
    // canvas's centre lands on (1280, 540).
    const Mat4 centred = glm::translate(Mat4(1), Vec3(-canvas.area().min * canvas.scale(), 0));
    return glm::scale(centred, Vec3(canvas.scale()));
}

// The object must be the ancestor or stand below it, as the climb ends only there.
Mat4 matrixWithin(const SceneObject& ancestor, const SceneObject& object) {
    if (&object == &ancestor) return Mat4(1);
    const Mat4 local = glm::translate(Mat4(1), object.localPosition()) *
                       glm::mat4_cast(object.localRotation()) *
                       glm::scale(Mat4(1), object.localScale());
    return matrixWithin(ancestor, *object.parent()) * local;
}

}  // namespace

Mat4 CanvasPass::matrixOf(const SceneObject& object) const {
    if (!beforeCamera) return object.toWorld();
    // Not by way of the world, where the camera moves: letters would tremble by a pixel.
    return toPixels(*beforeCamera) * matrixWithin(beforeCamera->object(), object);
}

void CanvasPass::setMatrix(const Mat4& matrix) const {
    // Undoes toPixels() and then applies the canvas's place in the world. Before a camera the
    // matrix must therefore be in pixels, as matrixOf() gives it.
    to.setMatrix(beforeCamera ? beforeCamera->object().toWorld() *
                                    glm::inverse(toPixels(*beforeCamera)) * matrix
                              : matrix);
}

float CanvasPass::pixelsPerUnit(const SceneObject& object) const {
    const Mat4 matrix = matrixOf(object);
    if (!seenBy) return std::max(glm::length(Vec3(matrix[0])), glm::length(Vec3(matrix[1])));
    const Vec3 place(matrix[3]);
    // Steps sideways as the camera sees it, by the length of the object's unit, so that an object
    // turned away from the camera doesn't count as smaller.
    const Vec3 beside = place + Vec3(seenBy->object().right()) * glm::length(Vec3(matrix[1]));
    return distance(seenBy->worldToScreen(place), seenBy->worldToScreen(beside));
}

// --- All canvases

std::vector<Canvas*>& canvases::all() {
    static std::vector<Canvas*> joined;
    return joined;
}

namespace {

void resize(Rectangle* rectangle, Vec2 extent, bool& changed) {
    // Only a real difference sets the flag, which lets arrange() stop early.
    if (!rectangle || rectangle->extent() == extent) return;
    rectangle->size += extent - rectangle->extent();
    changed = true;
}

/// Sizes elements that fit their contents, innermost first.
void fitBelow(SceneObject& object, bool& changed) {
    for (SceneObject& child : object.children())
        if (child.isOn()) fitBelow(child, changed);
    if (const LayoutBox* box = object.get<LayoutBox>(); box && box->fits)
        resize(object.get<Rectangle>(), box->wantedSize(), changed);
    if (const Text* text = object.get<Text>(); text && text->fits) {
        Rectangle* rectangle = object.get<Rectangle>();
        const Vec2 needed = text->measured();
        // A wrapped text keeps the width it has and asks only for height; otherwise both follow
        // the measured text.
        const bool hasWidth = text->wraps && rectangle && rectangle->width() > 0;
        resize(rectangle, {hasWidth ? rectangle->width() : needed.x, needed.y}, changed);
    }
}

// Works from the outside in: children follow the size that their parent has now, then the parent's
// box places them, and only then are their own children arranged.
void arrangeBelow(SceneObject& object) {
    for (SceneObject& child : object.children()) {
        if (!child.isOn()) continue;
        if (AspectFitter* fitter = child.get<AspectFitter>(); fitter && fitter->isActive())
            fitter->fit();
        if (Rectangle* rectangle = child.get<Rectangle>()) rectangle->followAnchor();
    }
    if (LayoutBox* box = object.get<LayoutBox>(); box && box->isActive()) box->arrange();
    for (SceneObject& child : object.children())
        if (child.isOn()) arrangeBelow(child);
}

}  // namespace

void canvases::arrange() {
    for (Canvas* canvas : all()) {
        // Inner canvases are laid out together with their outermost one.
        if (Canvas::of(canvas->object()) != canvas) continue;
        canvas->fitPicture();
        // A box that gives a text its width may have to grow with the text's new height.
        constexpr int mostRounds = 3;
        // Ends after a round that resized nothing, or after the third, so a layout that never
        // settles can't hold up the frame.
        bool changed = true;
        for (int round = 0; round < mostRounds && changed; ++round) {
            changed = false;
            fitBelow(canvas->object(), changed);
            arrangeBelow(canvas->object());
        }
    }
}

const std::vector<Canvas*>& canvases::onScreen() {
    static std::vector<Canvas*> shown;
    shown.clear();
    for (Canvas* canvas : all())
        if (canvas->fillsPicture() && !canvas->camera() &&
            Canvas::shownLayers.has(canvas->object().layer()))
            shown.push_back(canvas);
    // Equal orders fall back on the order of making; std::sort alone wouldn't keep them steady
    // from frame to frame.
    std::sort(shown.begin(), shown.end(), [](const Canvas* a, const Canvas* b) {
        return a->order != b->order ? a->order < b->order : a->number < b->number;
    });
    return shown;
}
