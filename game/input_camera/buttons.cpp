/*
 * Samples the player's actions into a list of named buttons and two sticks, which the rest of the
 * game reads through static functions. onStart builds the actions, the list and the bindings.
 * After that poll() is the one place where presses are read: it weighs the devices, compares each
 * button with its last state and notes which device was used. Readers see the state of the last
 * poll, so a tap lasts from one poll to the next.
 */
#include "game/input_camera/buttons.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "game/actors/player_global.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/input_camera/touch_control_editor.h"
#include "game/platform/cloud_save_conflict_resolution_menu.h"

COMPONENT(Buttons, Component,
          FIELDS(currentInputDeviceType, currentInputDeviceClass, axis, axis2, initialised))

namespace {

// One device of a known style is enough.
bool hasPad() {
    const auto& devices = input::devices();
    return std::any_of(devices.begin(), devices.end(), [](const InputDevice* device) {
        return device->style != DeviceStyle::unknown;
    });
}

}  // namespace

void Buttons::onCreate() { instance = this; }

void Buttons::onStart() {
    logInfo("Initialise Controls");
    // Has to come before addButtons, which stores pointers to these actions.
    actions = std::make_unique<PlayerActions>();
    listenToDevices();
    addButtons();
    ignoreKeysList = {Key::upArrow,
                      Key::downArrow,
                      Key::leftArrow,
                      Key::rightArrow,
                      Key::escape,
                      Key::enter,
                      Key::keypadEnter,
                      PadControl::start,
                      PadControl::menu,
                      PadControl::back,
                      PadControl::options,
                      PadControl::touchPadButton,
                      PadControl::leftStickUp,
                      PadControl::leftStickDown,
                      PadControl::leftStickLeft,
                      PadControl::leftStickRight,
                      PadControl::rightStickUp,
                      PadControl::rightStickDown,
                      PadControl::rightStickLeft,
                      PadControl::rightStickRight};
    LoadBindings();
    listenToRebinds();
    // Until something is pressed, texts show the controls that he used last, on the way back to the
    // title, or else those that are surely there.
    if (const InputDevice* last = input::activeDevice()) {
        currentInputDeviceType = int(last->style);
        currentInputDeviceClass = int(last->deviceClass);
    } else if (!input::hasTouchScreen()) {
        currentInputDeviceClass = int(DeviceClass::keyboard);
    }
    // Set last: until then Tapped and Held answer no for every button.
    initialised = true;
    logInfo("GAMEPAD: List Devices: ", input::devices().size());
    for (const InputDevice* device : input::devices()) logInfo("GAMEPAD: - Device: ", device->name);
}

void Buttons::addButtons() {
    PlayerActions& a = *actions;
    AddButton("Shoot", a.Shoot, "MenuBack");
    AddButton("Action", a.Action);
    AddButton("SwitchWeapon", a.SwitchWeapon);
    AddButton("Attack", a.Attack);
    AddButton("AttackHeavy", a.AttackHeavy);
    AddButton("Dodge", a.Dodge, "MenuOk");
    AddButton("Reset", a.Restart);
    AddButton("LockMoveAim", a.LockMoveAim);
    AddButton("Left", a.Left);
    AddButton("Right", a.Right);
    AddButton("Up", a.Up);
    AddButton("Down", a.Down);
    AddButton("D_Left", a.D_Left);
    AddButton("D_Right", a.D_Right);
    AddButton("D_Up", a.D_Up);
    AddButton("D_Down", a.D_Down);
    AddButton("M_Left", a.M_Left);
    AddButton("M_Right", a.M_Right);
    AddButton("M_Up", a.M_Up);
    AddButton("M_Down", a.M_Down);
    AddButton("MenuLeft", a.MenuLeft);
    AddButton("MenuRight", a.MenuRight);
    AddButton("Pause", a.Pause);
    AddButton("MouseSlash", a.MouseSlash);
    AddButton("MouseShoot", a.MouseShoot);
    AddButton("MouseDodge", a.MouseDodge);
    AddButton("MouseLook", a.MouseLook);
    AddButton("MouseSlashHeavy", a.MouseSlashHeavy);
    AddButton("Esc", a.Esc);
    AddButton("Enter", a.Enter);
    AddButton("MenuOk", a.MenuOk, "Dodge");
    AddButton("MenuBack", a.MenuBack, "Shoot");
}

void Buttons::AddButton(std::string id, InputAction& action, std::string linkedBindId) {
    // Keeps a pointer to the action, so the actions must live as long as the list.
    buttonList.push_back({std::move(id), &action, std::move(linkedBindId)});
    // The id has been moved into the list, so the log reads it from there.
    const Button& button = buttonList.back();
    logInfo("Added button [", button.id, "] - Bind: ", button.GetMainBinding());
}

// --- Devices

void Buttons::listenToDevices() {
    input::deviceAttached.join(this, [this](InputDevice& device) {
        checkInputDevices();
        logInfo("GAMEPAD: Attached: ", device.name);
    });
    input::activeDeviceChanged.join(this, [this](InputDevice& device) {
        checkInputDevices();
        logInfo("GAMEPAD: Active device changed to: ", device.name);
    });
    input::deviceDetached.join(this, [this](InputDevice& device) {
        checkInputDevices();
        logInfo("GAMEPAD: Detached: ", device.name);
        // With the device gone, the controls on the screen come back at once, without waiting for
        // the next press.
        if (!SwapControlScheme::instance) return;
        SwapControlScheme::instance->controllerActive = false;
        SwapControlScheme::instance->SetNonMenuControlsVisible(true);
    });
    input::started.join(this, [] { logInfo("GAMEPAD: Setup"); });
    input::stopped.join(this, [] { logInfo("GAMEPAD: Reset"); });
}

/// Which device is the player's? Beside a pad, those that lie about untouched don't count.
void Buttons::checkInputDevices() {
    // Without a pad every device counts. With one, a mouse never does, and the others only while
    // in use: beside a pad in the hand, an idle keyboard becomes passive.
    const bool besidePad = hasPad();
    for (InputDevice* device : input::devices()) {
        const bool counts =
            !besidePad || (device->deviceClass != DeviceClass::mouse && device->isInUse());
        device->isPassive = !counts;
        // The last one in the list that counts wins; if none does, the former one stays.
        if (counts) lastUsed = device;
    }
}

void Buttons::DebugLogging() const {
    const auto& devices = input::devices();
    const bool padThere = hasPad();
    logInfo(padThere ? "Gamepad: At least 1 valid device" : "Gamepad: Only UNKNOWN devices");
    for (std::size_t i = 0; i < devices.size(); ++i) {
        const InputDevice& device = *devices[i];
        logInfo(" - Gamepad[", i, "]: ", device.name, " + ", int(device.style), " + ",
                int(device.deviceClass));
        // The press checks are logged only when there is a device of a known style.
        if (!padThere) continue;
        logInfo(" - Gamepad PressCheck[", i, "] WasPressed: ", device.isAnyPressed());
        logInfo(" - Gamepad PressCheck[", i, "] Stick: ", device.hasMoved(Stick::left));
    }
}

// Reaches only controllers that checkInputDevices has not made passive. A negative strength is
// taken as 0.
void Buttons::Rumble(float strength) {
    for (InputDevice* device : input::devices())
        if (device->deviceClass == DeviceClass::controller && !device->isPassive)
            device->vibrate(std::max(strength, 0.0f));
}

// --- Sampling

void Buttons::onStep() { poll(); }

void Buttons::onFrame() {
    // Polling here while steps run would lose taps: a second poll finds the button still held and
    // clears the tap before a step has read it.
    if (Clock::timeScale() <= 0) poll();  // no steps come then
}

void Buttons::poll() {
    // Counts polls after a rebind has ended and acts once, on reaching 0: from 3, that is the
    // third poll.
    if (!listeningForRebind && wasListening > 0 && --wasListening == 0)
        actions->ForceMenuDpadBinds();
    // Comes before the check for a pause, so devices that come and go are still noticed during
    // one.
    checkInputDevices();
    if (inputPaused) return;
    // Once the menu has blocked the input, it stays blocked until every button is up. Otherwise
    // the press that closes the menu would also count as a tap in the game: letGo has cleared the
    // held state, so a button still down would look new.
    blockedByConflictMenu =
        CloudSaveConflictResolutionMenu::IsOpen() || (blockedByConflictMenu && isAnyPressed());
    if (blockedByConflictMenu) return letGo();

    for (Button& button : buttonList) {
        const InputAction& action = *button.action;
        const bool wasHeld = button.held;
        button.held = action.isPressed();
        // True only in the poll where the press begins: for up, down, down it gives false, true,
        // false.
        button.tapped = button.held && !wasHeld;
        button.tappedExcludeMouse =
            button.tapped && action.lastDeviceClass() != int(DeviceClass::mouse);
        if (!button.held) continue;
        // Each held button overwrites this, so with several down the last in the list decides.
        currentInputDeviceType = action.lastDeviceStyle();
        currentInputDeviceClass = action.lastDeviceClass();
        applyControlStyle(currentInputDeviceType);
        // Reads the device class set just above, so it has to come after it.
        noteHand(button);
    }
    axis = actions->Move.value();
    axis2 = actions->Aim.value();
}

/// A key to walk with says nothing: the other hand lies on the mouse.
void Buttons::noteHand(const Button& pressed) {
    // Any button held with the mouse shows the pointer. Only "Attack" or "Shoot" from another
    // device says that he no longer strikes with the mouse.
    if (currentInputDeviceClass == int(DeviceClass::mouse)) {
        screen::showPointer(true);
        strikesWithMouse = true;
    } else if (pressed.id == "Attack" || pressed.id == "Shoot") {
        strikesWithMouse = false;
    }
}

// Asks the actions themselves, since the held flags are cleared while the input is blocked.
bool Buttons::isAnyPressed() const {
    return std::any_of(buttonList.begin(), buttonList.end(),
                       [](const Button& button) { return button.action->isPressed(); });
}

void Buttons::letGo() {
    for (Button& button : buttonList)
        button.held = button.tapped = button.tappedExcludeMouse = false;
    axis = axis2 = Vec2(0);
}

void Buttons::applyControlStyle(int deviceStyle) {
    if (!SwapControlScheme::instance) return;
    // Any style but 0 is taken for a pad and hides the controls on the screen.
    const bool isPad = deviceStyle != 0;
    SwapControlScheme::instance->controllerActive = isPad;
    // While the player is arranging the touch controls, they are neither shown nor hidden.
    if (TouchControlEditor::instance && !TouchControlEditor::instance->isInEditMode)
        SwapControlScheme::instance->SetNonMenuControlsVisible(!isPad);
}

// --- Reading the controls

const Buttons::Button* Buttons::FindButton(std::string_view id) const {
    for (const Button& button : buttonList)
        if (button.id == id) return &button;
    return nullptr;
}

const Buttons::Button* Buttons::liveButton(std::string_view id) {
    if (!IsInitialised()) return nullptr;
    const Button* button = instance->FindButton(id);
    // emplace reports true only for the first insertion, so a wrong id is logged once and not in
    // every step that asks for it.
    if (!button && instance->unknownIds.emplace(id).second)
        logError("There is no button called \"", id, '"');
    return button;
}

bool Buttons::IsInitialised() { return instance && instance->initialised; }

bool Buttons::Tapped(std::string_view id) {
    const Button* button = liveButton(id);
    return button && button->tapped;
}

bool Buttons::TappedExcludeMouse(std::string_view id) {
    const Button* button = liveButton(id);
    return button && button->tappedExcludeMouse;
}

bool Buttons::Held(std::string_view id) {
    const Button* button = liveButton(id);
    return button && button->held;
}

bool Buttons::HeldAnyKey() {
    return Held("Action") || Held("Shoot") || Held("Attack") || Held("Dodge") || Held("MenuOk") ||
           Held("MenuBack");
}

// Holds for a single call of Axis, whichever stick that asks for. Axis3 and what builds on it
// don't see it.
void Buttons::OverrideAxis(Vec2 value) {
    axisOverride = value;
    axisOverriden = true;
}

Vec2 Buttons::Axis(bool rightAxis) {
    // Takes the override and clears its flag in one go; this works even without an instance.
    if (std::exchange(axisOverriden, false)) return axisOverride;
    if (!instance) return Vec2(0);
    return rightAxis ? instance->axis2 : instance->axis;
}

Vec3 Buttons::Axis3(bool rightAxis) {
    if (!instance) return Vec3(0);
    const Vec2 stick = rightAxis ? instance->axis2 : instance->axis;
    // The stick's up becomes forward on the level, with no height.
    return {stick.x, 0, stick.y};
}

Vec3 Buttons::LocalAxis3() { return asCameraSees(Axis3(false)); }
Vec3 Buttons::LocalRightAxis3() { return asCameraSees(Axis3(true)); }

Vec3 Buttons::asCameraSees(Vec3 stick) {
    // Two keys at once give (1, 1), of length 1.41, which would make diagonals faster; it becomes
    // about 0.71 each. A stick pushed halfway keeps its length.
    if (const float length = glm::length(stick); length > 1) stick /= length;
    const Camera* camera = PlayerGlobal::GetCamera();
    // Only the camera's turn about the vertical counts: its tilt would point the motion into the
    // ground. Without a camera the stick stays as it is.
    return camera ? turnAbout(axis::up, camera->object().eulerAngles().y) * stick : stick;
}

// The level direction from the point to where the pointer's ray crosses the plane at the point's
// height.
Vec3 Buttons::GetMouseAxisFromPoint(Vec3 point) {
    const Camera* camera = PlayerGlobal::GetCamera();
    if (!camera) return Vec3(0);
    const Camera::Ray view = camera->rayThrough(input::pointer());
    // A level ray never crosses that plane, and the division below would fail.
    if (view.direction.y == 0) return Vec3(0);
    // From a height of 10, with a direction that falls by 0.5 per unit, a point at height 0 gives
    // 20. A negative result lies behind the camera and yields no direction.
    const float distance = (point.y - view.start.y) / view.direction.y;
    return distance > 0 ? unit(flat(view.start + view.direction * distance - point)) : Vec3(0);
}

int Buttons::GetDeviceType() { return instance ? instance->currentInputDeviceType : 0; }
int Buttons::GetDeviceClass() { return instance ? instance->currentInputDeviceClass : 0; }
InputDevice* Buttons::GetLastUsedDevice() { return instance ? instance->lastUsed.get() : nullptr; }

// Compares device classes, not styles. Keyboard and mouse count as one, so going from one to the
// other is no change.
bool Buttons::SameDevice(int a, int b) {
    const auto isDesk = [](int device) {
        return device == int(DeviceClass::keyboard) || device == int(DeviceClass::mouse);
    };
    return a == b || (isDesk(a) && isDesk(b));
}
