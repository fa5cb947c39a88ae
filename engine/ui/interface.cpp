#include "engine/ui/interface.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvases.h"
#include "engine/ui/picture_atlas.h"

namespace {

int preparedFrame = -1;
Vec2 preparedSize{0};

/// Everything is laid out once a frame, before the first picture of it is drawn.
void prepare() {
    if (preparedFrame == Clock::frameCount()) return;
    preparedFrame = Clock::frameCount();
    canvases::arrange();
    // After a change of resolution all glyphs are rasterised anew. Clearing the atlas first keeps
    // them in few textures.
    if (std::exchange(preparedSize, screen::size()) != screen::size()) PictureAtlas::get().clear();
    PictureAtlas::get().tidy();
}

void paint(Canvas& canvas, const CanvasPass& pass) {
    const auto draw = [&](SceneObject& object, float alpha, bool) {
        alpha *= pass.alpha;
        if (alpha <= 0) return;
        const CanvasPass own{pass.to, pass.seenBy, alpha, pass.beforeCamera};
        for (Component* part : object.components())
            if (part->isActive() && part->type().isA(typeOf<CanvasElement>()))
                guarded(*part, [&](Component& c) { static_cast<CanvasElement&>(c).draw(own); });
    };
    canvases::walk(canvas.object(), draw);
}

}  // namespace

class Interface::Painter final : public CanvasPainter {
public:
    void paintInWorld(CanvasDrawing& to, Camera& seenBy) override {
        prepare();
        standing.clear();
        for (Canvas* canvas : canvases::all())
            if (isSeen(*canvas, seenBy)) standing.push_back({-depth(*canvas, seenBy), canvas});
        // Back to front, since they are transparent.
        std::sort(standing.begin(), standing.end());
        for (const auto& [far, canvas] : standing)
            canvas->inWorld
                ? paint(*canvas, {.to = to, .seenBy = &seenBy, .alpha = Canvas::behindMenu.alpha})
                : paint(*canvas, {.to = to, .beforeCamera = canvas});
    }

    void paintOnScreen(CanvasDrawing& to) override {
        prepare();
        const BehindMenu& behind = Canvas::behindMenu;
        for (Canvas* canvas : canvases::onScreen())
            paint(*canvas, {.to = to, .alpha = canvas->order < behind.order ? behind.alpha : 1});
    }

private:
    static bool isSeen(const Canvas& canvas, const Camera& by) {
        return Canvas::of(canvas.object()) == &canvas && by.layers.has(canvas.object().layer()) &&
               (canvas.inWorld || canvas.camera() == &by);
    }
    static float depth(const Canvas& canvas, const Camera& camera) {
        return glm::dot(canvas.object().position() - camera.object().position(),
                        camera.object().forward());
    }
    std::vector<std::pair<float, Canvas*>> standing;
};

Interface::Interface() : painter(std::make_unique<Painter>()) {
    preparedFrame = -1;
    Canvas::behindMenu = {};
}
Interface::~Interface() {
    // The next window would not know the pictures that this one was given.
    PictureAtlas::get().clear();
}
void Interface::present() {
    // For Camera::render, which may come before this frame's layout.
    preparedFrame = -1;
    prepare();
}
