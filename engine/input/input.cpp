/*
 * Owns the devices of the current world and decides when their queued events take effect. Events
 * end in InputDevice::set() or in point(); sample() then makes them visible on every device and
 * lets the action sets work on the result. The state is file-wide rather than in Input, so the
 * functions of namespace input can answer without a part: they find empty lists and null devices.
 * Constructor and destructor both reset it.
 */
#include "engine/input/input.h"

#include "engine/input/machine_devices.h"
#include "engine/input/raw_input.h"

namespace {

/// State of the world's input part.
struct State {
    Input* part = nullptr;
    // Both lists change only in attach() and detach(), which keep them in step. The second one is
    // what input::devices() hands out.
    std::vector<std::unique_ptr<InputDevice>> owned;
    std::vector<InputDevice*> devices;  // the same
    Ref<InputDevice> active, padInUse;
    Vec2 pointer{0};
    std::vector<Touch> touches;
    bool hasTouchScreen = false;
};
State now;

InputDevice* find(DeviceClass deviceClass) {
    for (InputDevice* device : now.devices)
        if (device->deviceClass == deviceClass) return device;
    return nullptr;
}

bool isPad(const InputDevice& device) {
    return device.deviceClass != DeviceClass::keyboard && device.deviceClass != DeviceClass::mouse;
}

bool isAnybodyListening() {
    const auto& sets = ActionSet::living();
    return std::any_of(sets.begin(), sets.end(),
                       [](const ActionSet* s) { return s->isListening(); });
}

// A finger that isn't known yet is added even if its first event is a movement, and the end of an
// unknown one is ignored, as after letGoOfPointers(). Moving changes the entry in place, which
// keeps the longest touch first.
void updateTouches(const PointerEvent& finger) {
    now.hasTouchScreen = true;
    const auto known = std::find_if(now.touches.begin(), now.touches.end(),
                                    [&](const Touch& touch) { return touch.id == finger.id; });
    const bool ends =
        finger.kind == PointerEvent::Kind::released || finger.kind == PointerEvent::Kind::cancelled;
    if (known == now.touches.end()) {
        if (!ends) now.touches.push_back({finger.id, finger.position});
    } else if (ends) {
        now.touches.erase(known);
    } else {
        known->place = finger.position;
    }
}

}  // namespace

Input::Input() {
    now = {};
    now.part = this;
    // What nobody took in the world before is nothing to this one.
    input::takeTyped();
    input::takeWheel();
}

Input::~Input() {
    if (machine) {
        // Goes before the state is emptied, because MachineDevices detaches its pads from this
        // part while it is destroyed.
        machine.reset();
        input::stopped();
    }
    now = {};
}

Input* Input::current() { return now.part; }

void Input::takeEvents() {
    // Comes before any sample of the frame, so that wentDownInFrame() gathers all of them.
    for (InputDevice* device : now.devices) device->beginFrame();
    // Tried each frame until it succeeds, as the window may come later than the world.
    if (!machine && MachineDevices::areThere()) {
        machine = std::make_unique<MachineDevices>(*this);
        input::started();
    }
    if (machine) {
        now.hasTouchScreen = now.hasTouchScreen || MachineDevices::hasTouchScreen();
        machine->passOn();
    }
    // No physics step would sample the devices while time stands still, and menus need them then.
    if (Clock::timeScale() <= 0) sample();
}

void Input::beginStep() { sample(); }

void Input::sample() {
    Ref<InputDevice> used;
    for (InputDevice* device : now.devices) {
        device->sample();
        if (!device->isInUse()) continue;
        // If several devices are in use, the one attached last wins. A passive pad can't become
        // active but still counts as the pad in use.
        if (!device->isPassive) used = device;
        if (isPad(*device)) now.padInUse = device;
    }
    // Two passes: each set has looked for bindings before the first one is updated.
    for (ActionSet* set : ActionSet::living()) set->findBinding(now.devices);
    for (ActionSet* set : ActionSet::living()) set->update(now.devices);
    // With nothing in use, the active device stays what it was.
    if (!used || used == now.active) return;
    now.active = used;
    input::activeDeviceChanged(*used);
}

InputDevice& Input::attach(std::unique_ptr<InputDevice> device) {
    // Taken before the move empties the pointer. The device itself stays where it is, so the
    // reference holds until detach().
    InputDevice& attached = *device;
    now.devices.push_back(&attached);
    now.owned.push_back(std::move(device));
    input::deviceAttached(attached);
    return attached;
}

void Input::detach(InputDevice& device) {
    // Off the list first, so that nobody who looks through the devices during the event still
    // meets it; destroyed last, because listeners get a reference. The caller's own reference is
    // dead afterwards.
    std::erase(now.devices, &device);
    input::deviceDetached(device);
    std::erase_if(now.owned, [&](const auto& owned) { return owned.get() == &device; });
}

void Input::point(const PointerEvent& event, MouseButton button) {
    if (event.isTouch)
        updateTouches(event);
    else
        now.pointer = event.position;

    // Movements, touches and the left button are offered to the interface, other buttons go
    // straight to the mouse device. Touches come without a button and so end at the return below.
    const bool concernsInterface = button == MouseButton::none || button == MouseButton::left;
    const bool taken = concernsInterface && pointer::handle(event);
    if (button == MouseButton::none) return;
    // A release is passed on even if the interface took the press. The button isn't down then, and
    // InputDevice::set() ignores it.
    if (event.kind != PointerEvent::Kind::pressed)
        mouse().release(button);
    else if (!taken || isAnybodyListening())  // who listens for a button wants any
        mouse().press(button);
}

void Input::letGoOfPointers() {
    pointer::cancelAll();
    now.touches.clear();
}

InputDevice& Input::keyboard() {
    if (InputDevice* known = find(DeviceClass::keyboard)) return *known;
    return attach(
        std::make_unique<InputDevice>("Keyboard", DeviceStyle::unknown, DeviceClass::keyboard));
}

InputDevice& Input::mouse() {
    if (InputDevice* known = find(DeviceClass::mouse)) return *known;
    return attach(std::make_unique<InputDevice>("Mouse", DeviceStyle::unknown, DeviceClass::mouse));
}

namespace input {

Event<InputDevice&> deviceAttached, deviceDetached, activeDeviceChanged;
Event<> started, stopped;

// The live list, not a copy: attaching or detaching while looping over it breaks the loop.
const std::vector<InputDevice*>& devices() { return now.devices; }
InputDevice* activeDevice() { return now.active.get(); }
InputDevice* padInUse() { return now.padInUse.get(); }

bool isPressed(Binding control) {
    return std::any_of(now.devices.begin(), now.devices.end(),
                       [&](const InputDevice* device) { return device->isPressed(control); });
}

bool wentDown(Binding control) {
    return std::any_of(now.devices.begin(), now.devices.end(),
                       [&](const InputDevice* device) { return device->wentDown(control); });
}

bool wentDownInFrame(Binding control) {
    return std::any_of(now.devices.begin(), now.devices.end(),
                       [&](const InputDevice* device) { return device->wentDownInFrame(control); });
}

bool isAnythingPressed() {
    return !now.touches.empty() ||
           std::any_of(now.devices.begin(), now.devices.end(),
                       [](const InputDevice* device) { return device->isAnyPressed(); });
}

Vec2 pointer() { return now.pointer; }
const std::vector<Touch>& touches() { return now.touches; }
bool hasTouchScreen() { return now.hasTouchScreen; }

}  // namespace input
