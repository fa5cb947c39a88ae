#pragma once
#include <optional>

#include "engine/core/component.h"
#include "engine/input/device.h"

class Camera;
class TouchControl;
struct Touch;

/// Has the on-screen buttons and sticks, and switches them all on and off. They press the controls
/// of a pad of their own, so that every action hears them like any other device. Nothing of them is
/// seen or felt on a machine without a touch screen.
class TouchManager : public Component {
public:
    static inline Ref<TouchManager> instance;

    /// Draws the controls; their objects stand in its picture. None: they stay where they are.
    Ref<Camera> camera;
    bool controlsOn = true;

    void setControlsOn(bool on);
    /// Switched on, and there is a screen to touch.
    bool areControlsAlive() const;

    /// The finger belongs to the control it came down on, until it leaves the screen.
    static void fingerDown(const Touch& touch);
    static void fingerMoved(const Touch& touch);
    static void fingerUp(const Touch& touch);

protected:
    void joinWorld() override;
    void leaveWorld() override;
};

/// Something on the screen that a finger can hold. Smaller ones lie above larger ones.
class TouchControl : public Component {
public:
    /// From the middle of the screen to the control's, in percent of the screen.
    Vec2 offset{0};
    /// Across, in percent of the screen's height.
    float size = 15;
    /// On exactly while the control can be touched.
    Ref<SceneObject> picture;

    /// The middle, in pixels.
    Vec2 place() const;
    virtual bool isUnder(Vec2 place) const;

    void onLateFrame() override;  // stands where the camera shows its place

protected:
    void joinWorld() override;
    void leaveWorld() override;  // lets go

    /// How many pixels one percent of `offset` is.
    virtual Vec2 offsetUnit() const;
    virtual void hold(Vec2 finger) = 0;
    virtual void letGo() = 0;
    InputDevice* device() const;

private:
    friend class TouchManager;
    std::optional<int> finger;
};

class TouchButton : public TouchControl {
public:
    PadControl control = PadControl::action1;
    /// Lies under all other controls and covers the screen.
    bool screenWide = false;

    bool isUnder(Vec2 place) const override;

protected:
    void hold(Vec2 finger) override;
    void letGo() override;
};

/// Its offset counts in percent of the screen's height on both axes, so it keeps its distance to
/// the corner on wide screens.
class TouchStick : public TouchControl {
public:
    Stick stick = Stick::left;
    /// The stick's middle is where the finger came down.
    bool centreOnFirstTouch = false;
    /// Shows where the finger pushes.
    Ref<SceneObject> knob;

    void onLateFrame() override;

protected:
    Vec2 offsetUnit() const override;
    void hold(Vec2 finger) override;
    void letGo() override;

private:
    std::optional<Vec2> centre;  // while held
    Vec2 push{0};
};
