#include "engine/ui/canvas.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvases.h"
#include "engine/ui/layout_box.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

COMPONENT(Canvas, Component, FIELDS(order, reference, inWorld))
COMPONENT(CanvasGroup, Component, FIELDS(alpha, takesPointer))
COMPONENT(CanvasElement, Component, FIELDS(colour, material, blocksPointer))

// --- Canvas

Canvas* Canvas::of(const SceneObject& element) {
    Canvas* outermost = nullptr;
    for (const SceneObject* at = &element; at; at = at->parent())
        if (Canvas* canvas = at->get<Canvas>()) outermost = canvas;
    return outermost;
}

bool Canvas::coversScreen() const { return !inWorld && of(object()) == this; }

float Canvas::scale() const {
    if (reference.x <= 0 || reference.y <= 0) return 1;
    const Vec2 ratio = screen::size() / reference;
    return std::max(std::min(ratio.x, ratio.y), 0.01f);
}

CanvasArea Canvas::area() const {
    if (!coversScreen()) return Rectangle::areaOf(object());
    const Vec2 half = screen::size() / (2 * scale());
    return {-half, half};
}

void Canvas::settle() {
    if (!coversScreen()) return;
    const Vec3 centre(screen::size() / 2.0f, object().position().z);
    const Vec3 wantedScale(scale(), scale(), 1);
    // Every change makes all below work out their places anew.
    if (object().localScale() != wantedScale) object().setLocalScale(wantedScale);
    if (object().position() != centre) object().setPosition(centre);
}

void Canvas::joinWorld() {
    canvases::all().push_back(this);
    settle();
}

void Canvas::leaveWorld() { std::erase(canvases::all(), this); }

float CanvasPass::pixelsPerUnit(const SceneObject& object) const {
    const Mat4& matrix = object.toWorld();
    if (!seenBy) return std::max(glm::length(Vec3(matrix[0])), glm::length(Vec3(matrix[1])));
    const Vec3 place(matrix[3]);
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
    if (!rectangle || rectangle->extent() == extent) return;
    rectangle->size += extent - rectangle->extent();
    changed = true;
}

/// What is as large as its contents gets its size, the innermost first.
void fitBelow(SceneObject& object, bool& changed) {
    for (SceneObject& child : object.children())
        if (child.isOn()) fitBelow(child, changed);
    if (const LayoutBox* box = object.get<LayoutBox>(); box && box->fits)
        resize(object.get<Rectangle>(), box->wantedSize(), changed);
    if (const Text* text = object.get<Text>(); text && text->fits) {
        Rectangle* rectangle = object.get<Rectangle>();
        const Vec2 needed = text->measured();
        const bool hasWidth = text->wraps && rectangle && rectangle->width() > 0;
        resize(rectangle, {hasWidth ? rectangle->width() : needed.x, needed.y}, changed);
    }
}

void arrangeBelow(SceneObject& object) {
    for (SceneObject& child : object.children()) {
        if (!child.isOn()) continue;
        if (AspectFitter* fitter = child.get<AspectFitter>(); fitter && fitter->isActive())
            fitter->fit();
        if (Rectangle* rectangle = child.get<Rectangle>()) rectangle->settle();
    }
    if (LayoutBox* box = object.get<LayoutBox>(); box && box->isActive()) box->arrange();
    for (SceneObject& child : object.children())
        if (child.isOn()) arrangeBelow(child);
}

}  // namespace

void canvases::arrange() {
    for (Canvas* canvas : all()) {
        if (Canvas::of(canvas->object()) != canvas) continue;
        canvas->settle();
        // A box that gives a text its width may have to grow with the text's new height.
        constexpr int mostRounds = 3;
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
        if (canvas->coversScreen() && Canvas::shownLayers.has(canvas->object().layer()))
            shown.push_back(canvas);
    std::sort(shown.begin(), shown.end(), [](const Canvas* a, const Canvas* b) {
        return a->order != b->order ? a->order < b->order : a->number < b->number;
    });
    return shown;
}
