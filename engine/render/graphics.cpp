/*
 * Opens the process's one OpenGL ES 3.0 context, through EGL without a window or through SDL with
 * one. Both ways end in prepare(), which sets the state that the rest relies on: the `opened`
 * flag, the format for HDR targets and the pixel packing. After that come shader programs,
 * full-screen triangles and a pool of render targets. A TargetLoan takes a target from the pool,
 * its destructor only clears a flag, and the OpenGL objects go in dropUnusedTargets().
 */
#include "engine/render/graphics.h"

#include <SDL.h>
#include <epoxy/egl.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "engine/core/log.h"

namespace {

bool opened = false;
bool drawnByProcessor = false;
SDL_Window* theWindow = nullptr;
GLenum halfFloats = GL_RGBA8;
GLuint emptyPoints = 0;

// Loans keep plain pointers to targets, so each one has its own allocation and stays in place when
// the vector grows or shrinks.
std::vector<std::unique_ptr<graphics::Target>>& targets() {
    static std::vector<std::unique_ptr<graphics::Target>> all;
    return all;
}

/// Statics are destroyed after this and must not call OpenGL any more.
void close() { opened = false; }

void prepare() {
    opened = true;
    // Exit handlers and destructors of statics run in reverse order, so a static that was complete
    // before this call is destroyed after close() has cleared the flag.
    std::atexit(close);
    if (epoxy_has_gl_extension("GL_EXT_color_buffer_half_float") ||
        epoxy_has_gl_extension("GL_EXT_color_buffer_float"))
        halfFloats = GL_RGBA16F;
    const std::string_view driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    for (const char* slow : {"llvmpipe", "softpipe", "SwiftShader"})
        drawnByProcessor |= driver.find(slow) != driver.npos;
    glGenVertexArrays(1, &emptyPoints);
    // Rows are packed without gaps. With the default of 4, OpenGL would expect a row of 5 RGB
    // pixels, 15 bytes, to take 16.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

EGLDisplay displayWithoutWindow() {
    // This platform needs no display server. EGL_NO_DISPLAY asks for the extensions of EGL itself,
    // before any display exists.
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
        return eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY,
                                        nullptr);
    return eglGetDisplay(EGL_DEFAULT_DISPLAY);
}

/// A small window on a large display can't be read, and one that was sized on another display may not
/// fit on this one.
void fitToDisplay(int& width, int& height, bool& maximised) {
    constexpr int titleBar = 40;  // at most
    SDL_Rect room{0, 0, 1280, 720};
    SDL_GetDisplayUsableBounds(0, &room);
    // On a room of 2560 by 1400 this gives 1706 by 959. On 1280 by 720 it gives 1280 by 720, and
    // with the title bar 760 lines, so the window opens maximised.
    if (width <= 0 || height <= 0) {
        width = std::max(1280, room.w * 2 / 3);
        height = width * 9 / 16;
        if (height + titleBar > room.h) maximised = true;  // its last lines would be out of sight
    }
    width = std::min(width, room.w);
    height = std::min(height, room.h);
}

}  // namespace

int graphics::drawCalls = 0;

bool graphics::isOpen() { return opened; }
bool graphics::isDrawnByProcessor() { return drawnByProcessor; }
SDL_Window* graphics::window() { return theWindow; }
GLenum graphics::lightFormat() { return halfFloats; }

std::string graphics::openWithoutWindow() {
    if (opened) return {};
    const EGLDisplay display = displayWithoutWindow();
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr))
        return "EGL finds no graphics on this machine; Mesa's software renderer "
               "(package libgl1-mesa-dri) would do";
    eglBindAPI(EGL_OPENGL_ES_API);
    // The surface type must be named: it defaults to windows, which a display without them can't
    // offer, and the pbuffer below needs it.
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE,
                             EGL_PBUFFER_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint found = 0;
    // Finding nothing counts as success for EGL, so the number matters too.
    if (!eglChooseConfig(display, wanted, &config, 1, &found) || found == 0)
        return "the graphics driver doesn't know OpenGL ES 3.0";
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
    const EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    if (context == EGL_NO_CONTEXT) return "the graphics driver doesn't know OpenGL ES 3.0";

    // Some drivers need a surface: a tiny pbuffer.
    if (!eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
        const EGLint size[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
        const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
        if (!eglMakeCurrent(display, surface, surface, context))
            return "the graphics driver can't draw without a display";
    }
    prepare();
    return {};
}

std::string graphics::openWindow(const std::string& title, int width, int height, bool fullScreen,
                                 bool maximised) {
    if (theWindow) return {};
    // The other order works: openWithoutWindow() is content with a window's context.
    if (opened) return "this process already draws without one";
    // With GLX an X server without OpenGL would end the process.
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return std::string("there is no display (") + SDL_GetError() + ')';
    // Without a display SDL falls back to an invisible one, which only tests want.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if ((driver == "offscreen" || driver == "dummy") && !std::getenv("SDL_VIDEODRIVER")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return "there is no display";
    }
    // SDL reads these while it makes the window and the context, so they come first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    fitToDisplay(width, height, maximised);
    unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (maximised) flags |= SDL_WINDOW_MAXIMIZED;
    theWindow = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                 width, height, flags);
    // SDL makes the new context current, as prepare() needs it.
    if (theWindow && SDL_GL_CreateContext(theWindow)) {
        prepare();
        return {};
    }
    // Copied first, because the cleaning up may replace SDL's message. With `theWindow` null
    // again, another attempt is possible.
    const std::string why = SDL_GetError();
    if (theWindow) SDL_DestroyWindow(std::exchange(theWindow, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return "this display has no OpenGL ES 3.0 (" + why + ')';
}

bool graphics::isOutOfSight() {
    return theWindow && SDL_GetWindowFlags(theWindow) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
}
void graphics::showFrame() {
    if (theWindow) SDL_GL_SwapWindow(theWindow);
}

void graphics::reportErrors() {
    // An error waits until it is asked for. Asking makes drivers wait that have threads of their own.
    constexpr int pictures = 200;
    static int asked = 0;
    static bool wasLogged = false;
    // Calls 0, 200, 400 and so on ask the driver, which at 60 pictures a second is every 3.3
    // seconds.
    if (asked++ % pictures != 0) return;
    const GLenum error = glGetError();
    if (error == GL_NO_ERROR || std::exchange(wasLogged, true)) return;
    logError("The graphics driver refused something (OpenGL error ", int(error),
             "); the picture may lack parts");
}

namespace {

GLuint compile(GLenum kind, const std::string& text, std::string& problem) {
    const GLuint shader = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint worked = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &worked);
    if (worked) return shader;
    char lines[2000] = "";
    glGetShaderInfoLog(shader, sizeof lines, nullptr, lines);
    // The first message stays: a fault in the vertex shader isn't replaced by one in the fragment
    // shader. So `problem` must come in empty.
    if (problem.empty()) problem = lines;
    glDeleteShader(shader);
    return 0;
}

}  // namespace

GLuint graphics::buildProgram(const std::string& vertex, const std::string& fragment,
                              std::string& problem) {
    const GLuint first = compile(GL_VERTEX_SHADER, vertex, problem);
    const GLuint second = compile(GL_FRAGMENT_SHADER, fragment, problem);
    GLuint program = 0;
    if (first && second) {
        program = glCreateProgram();
        glAttachShader(program, first);
        glAttachShader(program, second);
        glLinkProgram(program);
        GLint worked = 0;
        glGetProgramiv(program, GL_LINK_STATUS, &worked);
        if (!worked) {
            char lines[2000] = "";
            glGetProgramInfoLog(program, sizeof lines, nullptr, lines);
            problem = lines;
            glDeleteProgram(program);
            program = 0;
        }
    }
    // The program keeps attached shaders alive, so this only marks them to go with it. OpenGL
    // ignores a 0 from a failed compile().
    glDeleteShader(first);
    glDeleteShader(second);
    return program;
}

namespace {

GLuint makePicture(GLenum format, int width, int height) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
    // OpenGL ES 3.0 can't filter plain depth reads; with GL_LINEAR the texture would count as
    // incomplete.
    const GLint filter = format == GL_DEPTH_COMPONENT24 ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

// Creating leaves the new framebuffer and texture bound, while a target from the pool changes no
// binding. So whoever borrows one must bind afterwards what is to be drawn into.
graphics::Target& makeTarget(int width, int height, GLenum format, bool withDepth) {
    auto target = std::make_unique<graphics::Target>();
    target->width = width;
    target->height = height;
    target->format = format;
    target->picture = makePicture(format, width, height);
    glGenFramebuffers(1, &target->frame);
    glBindFramebuffer(GL_FRAMEBUFFER, target->frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target->picture, 0);
    // Without depth both names mean the same framebuffer, which dropUnusedTargets() then deletes
    // once only.
    target->pictureFrame = target->frame;
    if (withDepth) {
        glGenFramebuffers(1, &target->frame);
        glBindFramebuffer(GL_FRAMEBUFFER, target->frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target->picture,
                               0);
        target->depth = makePicture(GL_DEPTH_COMPONENT24, width, height);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, target->depth,
                               0);
    }
    targets().push_back(std::move(target));
    return *targets().back();
}

}  // namespace

void graphics::dropUnusedTargets() {
    std::erase_if(targets(), [](const auto& target) {
        if (target->inUse) return false;
        const GLuint frames[] = {target->frame, target->pictureFrame};
        glDeleteFramebuffers(target->depth ? 2 : 1, frames);
        const GLuint textures[] = {target->picture, target->depth};
        glDeleteTextures(2, textures);
        return true;
    });
}

graphics::TargetLoan::TargetLoan(int width, int height, GLenum format, bool withDepth) {
    // glTexStorage2D refuses sizes below 1.
    width = std::max(width, 1);
    height = std::max(height, 1);
    // Only an exact match will do. The picture still holds what its last user drew.
    for (const auto& one : targets())
        if (!one->inUse && one->width == width && one->height == height && one->format == format &&
            (one->depth != 0) == withDepth) {
            target = one.get();
            target->inUse = true;
            return;
        }
    constexpr std::size_t enoughForAFrame = 48;
    // With 49 targets in the pool the free ones go before another is made. Those on loan stay, so
    // the pool can grow beyond that.
    if (targets().size() > enoughForAFrame) dropUnusedTargets();
    target = &makeTarget(width, height, format, withDepth);
    target->inUse = true;
}

void graphics::drawOverAll() {
    // No attributes are read from here, so the vertex shader has to make the three corners itself,
    // as from gl_VertexID.
    glBindVertexArray(emptyPoints);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++drawCalls;
}
