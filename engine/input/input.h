#pragma once
#include <memory>
#include <vector>

#include "engine/core/event.h"
#include "engine/input/action.h"
#include "engine/input/device.h"
#include "engine/scene/world.h"
#include "engine/ui/pointer.h"

// Keyboard, mouse, pads and touch screen.
//
// Devices are sampled before each physics step, and once a frame while game time stands still.
// Their state is constant between two samples, apart from touches and the mouse pointer, which are
// updated every frame for menus.

/// A finger on the screen.
struct Touch {
    int id;
    Vec2 place;  // in pixels (see screen.h)
};

/// Without a window only scripted devices exist.
class Input : public WorldPart {
public:
    Input();
    ~Input() override;

    void takeEvents() override;
    void beginStep() override;

    // --- Events of all devices, real or scripted
    InputDevice& attach(std::unique_ptr<InputDevice> device);
    void detach(InputDevice& device);
    /// Mouse and touch: first offered to the user interface. Presses that it handles don't reach
    /// the actions.
    void point(const PointerEvent& event, MouseButton button = MouseButton::none);
    void letGoOfPointers();
    /// The device that stands for all keyboards or mice; made when it is missing.
    InputDevice& keyboard();
    InputDevice& mouse();

    /// None when the world has no such part.
    static Input* current();

private:
    void sample();
    std::unique_ptr<class MachineDevices> machine;  // none without a window
};

/// All of this works without devices, and without the input part.
namespace input {

/// In the order in which they were attached.
const std::vector<InputDevice*>& devices();
/// The one used last, passive ones left out.
InputDevice* activeDevice();
/// The pad or on-screen controls used last, whose labels pad controls go by.
InputDevice* padInUse();

bool isPressed(Binding control);
bool wentDown(Binding control);
/// For whoever asks once a frame: several samples may come in one, and a short tap lasts only for
/// the first of them.
bool wentDownInFrame(Binding control);
/// Any key, button or stick, or a finger on the screen.
bool isAnythingPressed();

/// Where the mouse is, in pixels (see screen.h).
Vec2 pointer();
/// Fingers on the screen, the longest there first.
const std::vector<Touch>& touches();
bool hasTouchScreen();

extern Event<InputDevice&> deviceAttached;
/// The device still answers; it is gone after the call.
extern Event<InputDevice&> deviceDetached;
extern Event<InputDevice&> activeDeviceChanged;
/// The machine's own devices are listened to from now on, or no longer.
extern Event<> started, stopped;

}  // namespace input
