/*
 * Carries a frame from the scene's cameras to the window or into a PNG. The constructor falls back
 * from a window to pictures without one and then to headless, where `gl` stays null; later methods
 * test it before they touch OpenGL. present() sorts the cameras and hands them to take(), which
 * runs the hooks around the drawing. Cameras without a target texture and the canvases share the
 * target from screenPicture(), which is cleared at its first use in a drawn frame and copied to
 * the window last.
 */
#include "engine/render/renderer.h"

#include <SDL.h>
#include <stb_image_write.h>

#include <algorithm>

#include "engine/core/links.h"
#include "engine/core/log.h"
#include "engine/render/camera_drawing.h"
#include "engine/render/canvas_batch.h"
#include "engine/render/draw_list.h"
#include "engine/render/effect_chain.h"
#include "engine/render/lighting.h"
#include "engine/render/scenery.h"
#include "engine/render/screen_state.h"
#include "engine/render/screenshot.h"

using graphics::TargetLoan;

static Renderer* running = nullptr;
Renderer* Renderer::current() { return running; }

/// The part that calls OpenGL. Like the context it lives until the process ends and is reused by
/// later renderers.
class Renderer::GlRenderer {
public:
    static GlRenderer& instance() {
        static GlRenderer& only = *new GlRenderer;
        return only;
    }
    void drawCamera(Camera& camera);
    void drawScreenCanvases();
    void showInWindow();

    /// The target that all cameras without a texture draw into, one over the other.
    const graphics::Target& screenPicture();

    Renderer::Counts counts;
    // Makes the next call of screenPicture() clear the target to black, whoever calls first.
    bool screenIsFresh = true;

private:
    TargetLoan drawLight(Camera& camera, shaderText::View& view, int width, int height);
    void paintInWorld(Camera& camera, shaderText::View& view, const graphics::Target& picture,
                      GLuint depth);

    DrawList seen;
    Lighting lighting;
    EffectChain effects;
    CanvasBatch canvases;
    TargetLoan onScreen;
};

Renderer::Renderer(const Start& start) : presentMode(start.mode) {
    screenState() = {};
    if (start.width > 0) screenState().wanted = {start.width, std::max(start.height, 1), 60};
    surroundings() = {};
    if (presentMode == Mode::window) {
        const std::string missing = graphics::openWindow(start.title, start.width, start.height,
                                                         start.fullScreen, start.maximised);
        if (missing.empty()) {
            screenState().wanted = screen::displayResolution();
            screen::setFullScreen(start.fullScreen);
            screen::setVsync(true);
            screen::showPointer(false);  // until there is a button
        } else {
            logInfo("No window: ", missing);
            presentMode = Mode::pictures;
        }
    }
    // Also reached when the window failed to open just above. A window that is still open from an
    // earlier renderer already has a context, so no second one is made.
    if (presentMode == Mode::pictures) {
        const std::string missing = graphics::window() ? "" : graphics::openWithoutWindow();
        if (!missing.empty()) {
            logError("No pictures: ", missing);
            presentMode = Mode::headless;
        }
    }
    screenState().fitPicture();
    graphics::inUse = presentMode != Mode::headless;
    if (graphics::inUse) gl = &GlRenderer::instance();
    cameraDrawing = this;
    running = this;
}

Renderer::~Renderer() {
    cameraDrawing = nullptr;
    running = nullptr;
    graphics::inUse = false;
}

const Renderer::Counts& Renderer::counts() const {
    static const Counts none;
    return gl ? gl->counts : none;
}

void Renderer::waitUntilDrawn() const {
    if (gl) glFinish();
}

// --- Window

void Renderer::takeEvents() {
    // With 0 SDL returns the subsystems that are running; none are in a headless run, and then
    // there are no events to fetch.
    if (!SDL_WasInit(0)) return;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) screenState().closeRequested = true;
        if (event.type == SDL_DROPTEXT || event.type == SDL_DROPFILE) {
            if (links::isLink(event.drop.file)) links::opened(event.drop.file);
            // SDL allocates the dropped text and leaves it to the receiver to free, whether or not
            // it was a link.
            SDL_free(event.drop.file);
        }
        if (event.type != SDL_WINDOWEVENT) continue;
        switch (event.window.event) {
            case SDL_WINDOWEVENT_CLOSE: screenState().closeRequested = true; break;
            case SDL_WINDOWEVENT_FOCUS_GAINED:
            case SDL_WINDOWEVENT_FOCUS_LOST:
                screenState().hasFocus = event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED;
                world().runHook(Hook::focus, screen::hasFocus());
                break;
            case SDL_WINDOWEVENT_SIZE_CHANGED: screenState().fitPicture(); break;
            // One may show 144 pictures a second, the next one 60.
            case SDL_WINDOWEVENT_DISPLAY_CHANGED: screen::setVsync(screen::isVsyncOn()); break;
            default: break;
        }
    }
}

// --- Frame

namespace {

// Passes the strongest wind to the shaders: its direction in xyz, its strength in w, or zeros
// without a wind zone. Of equals the first wins: with strengths 2, 5 and 5 it is the second zone.
// The value is set only when it has changed.
void blowWind() {
    static const ValueName name = "_Wind";
    const WindZone* strongest = nullptr;
    for (const WindZone* wind : scenery().winds)
        if (!strongest || wind->strength > strongest->strength) strongest = wind;
    const Vec4 now = strongest ? Vec4(strongest->object().forward(), strongest->strength) : Vec4(0);
    if (shaderWide::vector(name) != now) shaderWide::set(name, now);
}

}  // namespace

// Hooks, wind and property checks run even when nothing is drawn, so that the game behaves alike.
// The counters are reset before the first camera and read after the canvases, whose draw calls
// therefore count too.
void Renderer::present() {
    const bool draws = gl && drawsFrames && !graphics::isOutOfSight();
    if (draws) {
        graphics::drawCalls = 0;
        gl->counts = {};
        gl->screenIsFresh = true;
    }
    blowWind();
    for (Drawable* one : scenery().drawables) one->checkProperties();
    // Cameras with a target texture first: the others may show it.
    std::vector<Ref<Camera>>& cameras = camerasOfFrame;
    // A copy, as hooks may create or destroy cameras during the loop. The Refs of destroyed ones
    // turn null and are skipped.
    cameras.assign(scenery().cameras.begin(), scenery().cameras.end());
    // False sorts before true: a camera with a target and order 5 comes before a screen camera
    // with order -1. Among cameras of the same kind the lower order is drawn first and so lies
    // beneath.
    sortFew(cameras, [](const auto& a, const auto& b) {
        return std::pair(!a->target, a->order) < std::pair(!b->target, b->order);
    });
    for (const Ref<Camera>& camera : cameras)
        if (camera && camera->isActive()) take(*camera, draws);
    if (!draws) {
        if (gl) glFlush();  // what cameras were asked to draw all the same would pile up
        return;
    }
    gl->drawScreenCanvases();
    gl->showInWindow();
    gl->counts.drawCalls = graphics::drawCalls;
    graphics::reportErrors();
}

/// From Camera::render. Draws even when drawsFrames is false.
void Renderer::draw(Camera& camera) {
    if (!atWork)
        take(camera, gl != nullptr);
    else if (atWork != &camera)  // else endless recursion
        waiting.push_back(&camera);
}

void Renderer::take(Camera& camera, bool draws) {
    // Either hook may destroy the camera, so this is tested before each further use of it.
    const Ref<Camera> still(&camera);
    graphics::inUse = draws;
    world().runHook(Hook::cameraBegin, camera);
    if (!still) return;
    atWork = &camera;
    if (draws)
        gl->drawCamera(camera);
    else if (!gl)
        EffectChain::callImageEffects(camera);
    // Has to be null before the queue is worked off, else draw() would put the cameras back into
    // it.
    atWork = nullptr;
    if (still) world().runHook(Hook::cameraEnd, camera);
    // The exchange empties the member first: drawing a waiting camera may add new ones, which
    // would otherwise invalidate this loop.
    for (const Ref<Camera>& next : std::exchange(waiting, {}))
        if (next) draw(*next);
}

const graphics::Target& Renderer::GlRenderer::screenPicture() {
    const int width = screen::width(), height = screen::height();
    if (!onScreen || onScreen->width != width || onScreen->height != height) {
        // Gives the old loan back first, so that dropUnusedTargets() can release that target
        // before one of the new size is made.
        onScreen = {};
        graphics::dropUnusedTargets();
        onScreen = TargetLoan(width, height, GL_RGBA8, false);
        screenIsFresh = true;
    }
    if (std::exchange(screenIsFresh, false)) {
        glBindFramebuffer(GL_FRAMEBUFFER, onScreen->frame);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    return *onScreen;
}

void Renderer::GlRenderer::drawCamera(Camera& camera) {
    const Vec2 size = camera.target ? camera.pictureSize() : screen::drawnSize();
    const int width = std::max(int(size.x), 1), height = std::max(int(size.y), 1);
    shaderText::View view = describeView(camera, size);
    seen.collect(DrawList::Purpose::picture, Frustum(view.worldToClip), camera.layers, view);
    // Such a camera keeps what earlier ones have drawn and is laid over it. If it also sees no
    // objects, has no effects and draws to the screen, the light target and the copy are skipped
    // and its canvases go straight onto the screen picture.
    const bool over = camera.clear != Camera::Clear::colour;
    // The interface's camera mostly sees nothing but canvases.
    if (over && !camera.target && !camera.effects && seen.objectCount() == 0)
        return paintInWorld(camera, view, screenPicture(), 0);

    // This loan must last until the canvases are painted, as they are given its depth texture.
    const TargetLoan light = drawLight(camera, view, width, height);
    const TargetLoan picture = effects.finish(camera, *light);
    if (!picture) return;
    // A target texture gets the canvases before the copy, at the camera's own size; the screen
    // gets them after it, at the size of the screen.
    if (camera.target) {
        paintInWorld(camera, view, *picture, light->depth);
        copyPicture(*picture, camera.target.get()->frame(), width, height, over);
    } else {
        const graphics::Target& whole = screenPicture();
        copyPicture(*picture, whole.frame, whole.width, whole.height, over);
        // Letters stay sharp where the camera draws fewer lines than the screen has.
        paintInWorld(camera, view, whole, light->depth);
    }
}

TargetLoan Renderer::GlRenderer::drawLight(Camera& camera, shaderText::View& view, int width,
                                           int height) {
    counts.objects += seen.objectCount();
    counts.triangles += seen.triangleCount();
    lighting.prepare(camera, view, seen);

    TargetLoan light(width, height, graphics::lightFormat(), true);
    glBindFramebuffer(GL_FRAMEBUFFER, light->frame);
    glViewport(0, 0, width, height);
    // On the screen the background is opaque, while a target texture keeps the alpha of the
    // background. Without a colour to clear with, the picture starts transparent, so that it can
    // be laid over the one beneath.
    const Colour back =
        camera.clear == Camera::Clear::colour
            ? camera.background.linear().withAlpha(camera.target ? camera.background.a : 1)
            : Colour::clear;
    // glClear leaves the depth untouched while depth writes are off, as an earlier pass may have
    // left them.
    glDepthMask(GL_TRUE);
    glClearColor(back.r, back.g, back.b, back.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);

    // Triangles run clockwise; in a mirror the other way round.
    glFrontFace(camera.mirrored ? GL_CCW : GL_CW);
    lighting.bind();
    seen.drawSolid();
    if (seen.hasDecals()) {
        // The decals get the depth as a texture. OpenGL leaves the result undefined when a shader
        // samples a texture that is attached to the bound framebuffer, hence the change to
        // pictureFrame and back.
        glBindFramebuffer(GL_FRAMEBUFFER, light->pictureFrame);
        glActiveTexture(GL_TEXTURE0 + shaderText::depthUnit);
        glBindTexture(GL_TEXTURE_2D, light->depth);
        seen.drawDecals();
        glBindFramebuffer(GL_FRAMEBUFFER, light->frame);
    }
    seen.drawFigures();
    effects.drawAmbientOcclusion(camera, *light);

    // Sets up again what the ambient occlusion may have changed. Transparent things come after it,
    // so it doesn't darken them.
    lighting.bind();
    glBindFramebuffer(GL_FRAMEBUFFER, light->frame);
    glViewport(0, 0, width, height);
    seen.drawTransparent();
    return light;
}

void Renderer::GlRenderer::paintInWorld(Camera& camera, shaderText::View& view,
                                        const graphics::Target& picture, GLuint depth) {
    if (scenery().painters.empty()) return;
    const Vec2 size(picture.width, picture.height);
    // Size and its inverse: 800 by 500 gives (800, 500, 0.00125, 0.002). Set anew here because the
    // canvases may go into a picture of another size than the camera's.
    view.pictureSize = Vec4(size, 1.0f / size);
    useView(view);
    for (CanvasPainter* painter : scenery().painters) {
        canvases.begin(picture, depth);
        painter->paintInWorld(canvases, camera);
        canvases.end();
    }
}

void Renderer::GlRenderer::drawScreenCanvases() {
    const graphics::Target& picture = screenPicture();
    shaderText::View view{};
    const Vec2 size = screen::size();
    // Puts (0, 0) in the lower left corner and `size` in the upper right one: on 800 by 600 the
    // point (400, 300) lands in the middle.
    view.worldToClip = glm::orthoLH_NO(0.0f, size.x, 0.0f, size.y, -100000.0f, 100000.0f);
    view.pictureSize = Vec4(size, 1.0f / size);
    useView(view);
    for (CanvasPainter* painter : scenery().painters) {
        canvases.begin(picture, 0);
        painter->paintOnScreen(canvases);
        canvases.end();
    }
}

void Renderer::GlRenderer::showInWindow() {
    if (!graphics::window()) return;
    int width = 1, height = 1;
    SDL_GL_GetDrawableSize(graphics::window(), &width, &height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screenPicture().frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The window's framebuffer may have another size than the screen picture; the copy then scales
    // it with smoothing.
    glBlitFramebuffer(0, 0, screen::width(), screen::height(), 0, 0, width, height,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    graphics::showFrame();
}

// --- Pictures

Renderer::Picture Renderer::picture() const {
    Picture result;
    if (!gl) return result;
    const graphics::Target& from = gl->screenPicture();
    result.width = from.width;
    result.height = from.height;
    // Four bytes a pixel make each row a multiple of 4, so OpenGL's default row alignment adds no
    // padding.
    const std::size_t row = std::size_t(from.width) * 4;
    std::vector<std::uint8_t> rows(row * std::size_t(from.height));
    glBindFramebuffer(GL_FRAMEBUFFER, from.frame);
    glReadPixels(0, 0, from.width, from.height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    // OpenGL delivers the lowest row first, picture files start with the top one: of three rows 2
    // is copied first, then 1 and 0.
    for (int y = from.height - 1; y >= 0; --y) {
        const auto start = rows.begin() + std::ptrdiff_t(row) * y;
        result.pixels.insert(result.pixels.end(), start, start + std::ptrdiff_t(row));
    }
    // Blending may leave any alpha in the target; the result is to be opaque.
    for (std::size_t i = 3; i < result.pixels.size(); i += 4) result.pixels[i] = 255;
    return result;
}

// The pixels are empty only without `gl`. Before the first drawn frame there is a picture, but a
// black one.
bool Renderer::savePicture(const std::filesystem::path& file) const {
    const Picture last = picture();
    if (last.pixels.empty()) {
        logError("No picture for ", file.string(), ": this run draws none");
        return false;
    }
    if (stbi_write_png(file.c_str(), last.width, last.height, 4, last.pixels.data(),
                       last.width * 4))
        return true;
    logError("Can't write the picture ", file.string());
    return false;
}

bool screen::savePicture(const std::filesystem::path& file) {
    return running && running->savePicture(file);
}
