#pragma once
#include <epoxy/gl.h>

#include <string>
#include <utility>
#include <vector>

#include "engine/core/maths.h"

// OpenGL ES, for the .cpp files of this folder. A process has at most one context. It stays current
// on the main thread, so textures and meshes may be created and deleted at any time.

struct SDL_Window;

namespace graphics {

/// Empty on success or when it was open already, else what is missing.
std::string openWithoutWindow();
/// No larger than the display has room; without a width as large as suits it.
std::string openWindow(const std::string& title, int width, int height, bool fullScreen,
                       bool maximised);

bool isOpen();
/// Whether a renderer draws now. False in a headless world after one with pictures, and in frames that
/// nobody sees.
inline bool inUse = false;
SDL_Window* window();
/// Software rendering, as by Mesa's llvmpipe.
bool isDrawnByProcessor();
/// The window is minimised or hidden.
bool isOutOfSight();
void showFrame();

/// Logs the first OpenGL error, if not at once; called once a frame.
void reportErrors();

/// A linked program, or 0 and the compiler's message in `problem`.
GLuint buildProgram(const std::string& vertex, const std::string& fragment, std::string& problem);

/// Render targets, pooled by size and format.
struct Target {
    GLuint picture = 0, depth = 0;  // textures
    GLuint frame = 0;               // draws into them
    GLuint pictureFrame = 0;        // into the picture alone, so that the depth can be read
    int width = 0, height = 0;
    GLenum format = 0;
    bool inUse = false;
};

/// After a change of the screen's size.
void dropUnusedTargets();

class TargetLoan {
public:
    TargetLoan() = default;
    TargetLoan(int width, int height, GLenum format, bool withDepth);
    TargetLoan(TargetLoan&& other) noexcept : target(std::exchange(other.target, nullptr)) {}
    TargetLoan& operator=(TargetLoan&& other) noexcept {
        std::swap(target, other.target);
        return *this;
    }
    ~TargetLoan() {
        if (target) target->inUse = false;
    }
    const Target* operator->() const { return target; }
    const Target& operator*() const { return *target; }
    explicit operator bool() const { return target != nullptr; }

private:
    Target* target = nullptr;
};

/// Of HDR targets: half floats, or bytes where the driver has none.
GLenum lightFormat();

/// A triangle that covers the whole target, with the program in use.
void drawOverAll();

/// Draw calls of this frame so far.
extern int drawCalls;

}  // namespace graphics
