#pragma once
#include <optional>

#include "engine/input/device.h"
#include "engine/ui/pointer.h"

/// Switches all on-screen buttons and sticks on and off. It stands on their canvas, beside a
/// CanvasGroup that hides them. They press the controls of a pad of their own, so every action
/// hears them like any other device. On a machine without a touch screen nothing of them is seen.
class TouchManager : public Component {
public:
    static inline Ref<TouchManager> instance;

    bool controlsOn = true;

    void setControlsOn(bool on) { controlsOn = on; }
    /// Switched on, and there is a screen to touch.
    static bool areControlsAlive();
    /// Plugged in with the first touch.
    static InputDevice* pad();

    void onFrame() override;

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    Ref<InputDevice> ownPad;
};

/// A control on a canvas that a finger can hold; it is hit within its object's Rectangle.
class TouchControl : public PointerTarget {
public:
    /// From the middle of the screen to the control's, in percent of the screen.
    Vec2 offset{0};
    /// Otherwise it is where its Rectangle puts it.
    bool followsOffset = true;
    /// On while the control is switched on.
    Ref<SceneObject> picture;

    /// Where the offset puts it, in pixels, and the other way round.
    Vec2 place() const;
    Vec2 offsetAt(Vec2 place) const;
    bool isHeld() const { return finger.has_value(); }

    void onEnable() override;
    void onFrame() override;  // stands at its place
    void onDisable() override;
    void onPointerDown(const PointerEvent&) override;
    void onPointerDrag(const PointerEvent&) override;
    void onPointerUp(const PointerEvent&, bool inside) override;
    bool takesMouse() const override { return false; }

protected:
    /// How many pixels one percent of `offset` is.
    virtual Vec2 offsetUnit() const;
    virtual void hold(Vec2 finger, InputDevice& pad) = 0;
    virtual void letGo(InputDevice& pad) = 0;

private:
    void release();
    std::optional<int> finger;
};

class TouchButton : public TouchControl {
public:
    PadControl control = PadControl::action1;

protected:
    void hold(Vec2 finger, InputDevice& pad) override;
    void letGo(InputDevice& pad) override;
};

/// Its offset counts in percent of the screen's height on both axes.
class TouchStick : public TouchControl {
public:
    Stick stick = Stick::left;
    /// The finger's way from the middle to the end, in percent of the screen's height.
    float reach = 10;
    /// Its middle, with the picture, is where the finger comes down.
    bool centreOnFirstTouch = false;
    /// Goes with the finger.
    Ref<SceneObject> knob;

    /// A thumb that stayed on the screen through a door or a cutscene needn't be lifted first: the
    /// stick comes to where it is now, so that it leads nowhere until it moves.
    void onPointerDrag(const PointerEvent&) override;
    /// Nor need one that came down before the player had his controls back.
    bool takesFreeFinger() const override { return centreOnFirstTouch && !isHeld(); }

protected:
    Vec2 offsetUnit() const override;
    void hold(Vec2 finger, InputDevice& pad) override;
    void letGo(InputDevice& pad) override;

private:
    void show(Vec2 centre, Vec2 push) const;
    std::optional<Vec2> centre;  // while held
};
