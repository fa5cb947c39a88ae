#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/core/maths.h"
#include "engine/core/ref.h"
#include "engine/input/binding.h"

/// What a pad's labels look like. Keyboard, mouse and on-screen controls have none of them.
enum class DeviceStyle {
    unknown = 0,
    xbox360 = 1,
    xboxOne = 2,
    xboxSeries = 3,
    playStation2 = 4,
    playStation3 = 5,
    playStation4 = 6,
    playStation5 = 7,
    nintendoSwitch = 21,
};

enum class DeviceClass { unknown = 0, keyboard = 1, mouse = 2, controller = 3 };

enum class Stick { left, right, dPad };
ENUM_NAMES(Stick, "left", "right", "dPad")

/// A device with controls. Events are queued and take effect with the next sample (see input.h), at
/// most one press or release of a control in each: so even the shortest tap is seen, and only once.
class InputDevice : public Tracked {
public:
    InputDevice(std::string name, DeviceStyle style, DeviceClass deviceClass);
    ~InputDevice() override = default;

    const std::string name;
    const DeviceStyle style;
    const DeviceClass deviceClass;
    /// A passive device never becomes the active one.
    bool isPassive = false;
    /// Its controls show what they do, and do that whatever the player binds on others.
    bool keepsDefaults = false;

    // --- As of the last sample
    /// 0 to 1. Controls that the device doesn't have are never pressed.
    float value(Binding control) const;
    bool isPressed(Binding control) const;
    bool wentDown(Binding control) const;
    /// In any sample since the frame began.
    bool wentDownInFrame(Binding control) const;
    bool isAnyPressed() const { return pressedCount > 0; }
    Vec2 stick(Stick which) const;
    bool hasMoved(Stick which) const;
    /// Something is pressed, or a stick or the D-pad moves.
    bool isInUse() const;

    // --- Vibration, 0 to 1, until it is set again. The left motor is the heavy one.
    void vibrate(float left, float right);
    void vibrate(float strength) { vibrate(strength, strength); }
    void stopVibration() { vibrate(0, 0); }
    Vec2 vibration() const { return motors; }

    // --- For drivers and scripts
    void set(Binding control, float value);
    void press(Binding control) { set(control, 1); }
    void release(Binding control) { set(control, 0); }
    /// The raw position, before the dead zone.
    void setStick(Stick which, Vec2 place);
    void releaseAll();
    void beginFrame() { goneDownInFrame.clear(); }
    void sample();
    const std::vector<Binding>& allGoneDown() const { return goneDown; }

protected:
    virtual void driveMotors(Vec2 /*strengths*/) {}

private:
    struct Control {
        float value = 0;  // as of the last sample
        bool pressed = false;
        float latest = 0;  // as of now
        bool down = false;
        int turns = 0;  // queued presses and releases
        bool isStick = false;
    };
    const Control* find(Binding control) const;

    const Binding::Source source;
    std::vector<Control> controls;
    std::vector<Binding> goneDown, goneDownInFrame;
    std::array<Vec2, 3> sticksBefore{};
    int pressedCount = 0;
    Vec2 motors{0};
};
