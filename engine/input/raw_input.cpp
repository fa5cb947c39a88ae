/*
 * Gathers typed text and wheel notches until somebody takes them, and drops both once a whole
 * frame has passed without any access.
 */
#include "engine/input/raw_input.h"

#include <utility>

#include "engine/core/clock.h"

namespace {

std::string typed;
float turned = 0;
int lastFrame = 0, lastAsked = 0;

/// Nobody wants what was typed long ago.
void forgetOld() {
    const int now = Clock::frameCount();
    // Last accessed in frame 10, the text survives in frame 11 but not in frame 12.
    if (now - std::exchange(lastFrame, now) <= 1) return;
    typed.clear();
    turned = 0;
}

}  // namespace

void input::type(std::string_view text) {
    forgetOld();
    typed += text;
}
void input::turnWheel(float notches) {
    forgetOld();
    turned += notches;
}
// Still true one frame after the last takeTyped(), so a text field has to ask every frame.
bool input::isTextWanted() { return Clock::frameCount() - lastAsked <= 1; }
std::string input::takeTyped() {
    forgetOld();
    lastAsked = Clock::frameCount();
    return std::exchange(typed, {});
}
float input::takeWheel() {
    forgetOld();
    return std::exchange(turned, 0.0f);
}
