#pragma once
#include "engine/scene/component.h"

/// What the mouse or a finger did. Works at any time scale, also while time stands still.
struct PointerEvent {
    enum class Kind {
        moved,
        pressed,
        released,
        cancelled,  // the finger was taken away by the system; nothing is clicked
    };
    Kind kind = Kind::moved;
    int id = 0;        // 0 is the mouse; each finger has a number of its own while it is down
    Vec2 position{0};  // in pixels from the lower left corner (see screen.h)
    bool isTouch = false;
};

/// Base class of components that react to mouse and touch, hit within their object's Rectangle. A
/// pressed target captures the pointer until it is released.
class PointerTarget : public Component {
public:
    virtual void onPointerEnter(const PointerEvent&) {}
    virtual void onPointerLeave(const PointerEvent&) {}
    virtual void onPointerDown(const PointerEvent&) {}
    virtual void onPointerDrag(const PointerEvent&) {}
    /// `inside`: still over the target, so this was a click.
    virtual void onPointerUp(const PointerEvent&, bool /*inside*/) {}
    /// Else the mouse reaches what lies behind.
    virtual bool takesMouse() const { return true; }
    /// A finger that slides over it is pressed on it, too, when nothing has that finger: there was
    /// nothing where it came down, or it has gone since.
    virtual bool takesFreeFinger() const { return false; }

protected:
    /// After it was switched off, the pointer has to enter again.
    void leaveWorld() override;
};

/// Dispatches the devices' pointer events to the targets.
namespace pointer {
/// True when the interface has handled it, so the game should ignore it.
bool handle(const PointerEvent& event);
/// The topmost target at a place of the screen, or none.
PointerTarget* targetAt(Vec2 position);
/// Whether an element there blocks the pointer.
bool isCovered(Vec2 position);
/// Cancels all pressed pointers: the window lost the focus.
void cancelAll();
}  // namespace pointer
