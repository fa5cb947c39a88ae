#pragma once
#include <epoxy/gl.h>

#include <string>
#include <utility>
#include <vector>

#include "engine/core/maths.h"

// The machine's graphics, for the .cpp files of this folder. There is at most one OpenGL ES
// context in a process. It is current on the main thread from its opening to the end, so textures
// and meshes may be made and dropped at any time.

struct SDL_Window;

namespace graphics {

/// Empty when it worked or was open already, else one sentence that says what is missing.
std::string openWithoutWindow();
std::string openWindow(const std::string& title, int width, int height, bool fullScreen);

bool isOpen();
/// A renderer draws with it now; not so in a run without pictures after one with them.
inline bool inUse = false;
SDL_Window* window();
/// No graphics card helps: every pixel costs the processor time.
bool isDrawnByProcessor();
/// The player has put the window away.
bool isOutOfSight();
void showFrame();

/// Brings the machine's complaints to the log; asked once a frame.
void reportErrors();

/// A linked program, or 0 with the compiler's lines in `problem`.
GLuint buildProgram(const std::string& vertex, const std::string& fragment, std::string& problem);

/// Textures and other things that cameras draw into. Kept by size and handed out again, since a
/// frame needs the same ones as the last.
struct Target {
    GLuint picture = 0, depth = 0;  // textures
    GLuint frame = 0;               // draws into them
    GLuint pictureFrame = 0;        // into the picture alone, so that the depth can be read
    int width = 0, height = 0;
    GLenum format = 0;
    bool inUse = false;
};

/// For the time after the screen has changed its size, when the old ones fit nothing any more.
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

/// Where light is counted without an upper limit, where the machine can.
GLenum lightFormat();

/// One triangle over the whole target, with the program that is in use.
void drawOverAll();

/// Draw calls of this frame so far.
extern int drawCalls;

}  // namespace graphics
