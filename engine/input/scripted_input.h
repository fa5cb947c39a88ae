#pragma once
#include <string>
#include <string_view>

#include "engine/input/device.h"

/// Simulated input for tests and playthroughs, by virtual devices whose events are processed like
/// real ones. Needs the world's input part. The destructor releases everything. Who plays otherwise than
/// by the first binding and the stick overrides what he does otherwise.
///
///     ScriptedInput hands;
///     hands.press("Attack");           // an action, by its first binding
///     hands.press(PadControl::action1);
///     world.steps(1);
class ScriptedInput {
public:
    /// The look of the pad, which appears when it is first touched.
    explicit ScriptedInput(DeviceStyle pad = DeviceStyle::xboxOne);
    virtual ~ScriptedInput();
    ScriptedInput(const ScriptedInput&) = delete;

    void press(Binding control);
    void release(Binding control);
    /// Down and up at once: lasts one sample.
    void tap(Binding control);

    /// The name of an action ("Attack") or of a control ("pad Action1", "key Space"). False when
    /// there is no such thing or the action has no binding.
    virtual bool press(std::string_view what);
    virtual bool release(std::string_view what);
    bool tap(std::string_view what);

    virtual void setStick(Stick stick, Vec2 place);
    /// Once a frame, for what changes while nothing is asked of them.
    virtual void goOn() {}
    /// Pixels from the lower left corner, as everywhere.
    void movePointer(Vec2 place);
    void touch(int finger, Vec2 place);
    void lift(int finger);

    void plugInPad();
    /// Disconnects the pad.
    void pullOutPad();

    /// The control behind a name, or none.
    static Binding find(std::string_view what);

protected:
    /// What these hands use for it.
    virtual Binding choose(std::string_view what) const { return find(what); }

private:
    InputDevice* device(Binding::Source source);

    DeviceStyle padStyle;
    Ref<InputDevice> pad;
    std::vector<Binding> held;
    std::vector<int> fingers;
};
