/*
 * Turns pointer events into clicks and tints the face by the button's state. Enter, leave, down
 * and up keep two counters, from which isLit() and isHeld() follow; onFrame() moves the colour
 * towards the one they choose. A release inside ends in Click().
 */
#include "engine/ui/button.h"

#include "engine/core/clock.h"
#include "engine/render/screen.h"

COMPONENT(Button, PointerTarget,
          FIELDS(works, click, pointAt, face, normal, lit, held, dead, tintTime) CALLS(Click))

void Button::Click() {
    if (!works) return;
    // A handler of clicked may destroy this button; click is then no longer touched.
    const Ref<Button> still = this;
    clicked();
    if (still) click();
}

void Button::onEnable() {
    ++awake;
    screen::showPointer(true);
    if (face) face->colour = wantedColour();
}

void Button::onDisable() {
    screen::showPointer(--awake > 0);
    pointersOver = pointersDown = 0;
}

void Button::onFrame() {
    if (!face) return;
    const Colour wanted = wantedColour(), left = wanted - face->colour;
    constexpr float unseen = 1.0f / 255;
    // Each step covers only a part of what is left, so the last bit is jumped.
    const bool isClose =
        std::max({std::abs(left.r), std::abs(left.g), std::abs(left.b), std::abs(left.a)}) < unseen;
    const float step = tintTime > 0 ? Clock::unscaledFrameTime() / tintTime : 1;
    face->colour = isClose ? wanted : blend(face->colour, wanted, step);
}

Colour Button::wantedColour() const {
    if (!works) return dead;
    return isHeld() ? held : isLit() ? lit : normal;
}

void Button::onPointerEnter(const PointerEvent&) {
    if (pointersOver++ == 0 && works) pointAt();
}
void Button::onPointerLeave(const PointerEvent&) { pointersOver = std::max(0, pointersOver - 1); }
void Button::onPointerDown(const PointerEvent&) { ++pointersDown; }

void Button::onPointerUp(const PointerEvent& event, bool inside) {
    lastPress = event;
    pointersDown = std::max(0, pointersDown - 1);
    if (inside) Click();
}
