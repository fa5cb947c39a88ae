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

/// A component that the pointer can work: a button, a stick on the screen. Who is pressed hears
/// of this pointer until it lets go, wherever it goes. It is hit within its object's Rectangle.
class PointerTarget : public Component {
public:
    virtual void onPointerEnter(const PointerEvent&) {}
    virtual void onPointerLeave(const PointerEvent&) {}
    virtual void onPointerDown(const PointerEvent&) {}
    virtual void onPointerDrag(const PointerEvent&) {}
    /// `inside`: still over the target, so this was a click.
    virtual void onPointerUp(const PointerEvent&, bool /*inside*/) {}

protected:
    /// The pointer has to come anew over what was off for a while.
    void leaveWorld() override;
};

/// The way from the devices to what is under the pointer.
namespace pointer {
/// Answers whether the interface took it; then the game had better not act on it, too.
bool handle(const PointerEvent& event);
/// The topmost target at a place of the screen, or none.
PointerTarget* targetAt(Vec2 position);
/// Whether anything of the interface lies there that stops the pointer.
bool isCovered(Vec2 position);
/// Forgets all pointers that are down, without a click: the program lost its focus.
void cancelAll();
}  // namespace pointer
