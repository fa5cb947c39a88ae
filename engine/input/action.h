#pragma once
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"
#include "engine/input/binding.h"

class ActionSet;
class InputDevice;

/// Something that a player can do, with the controls that do it.
///
///     struct Controls : ActionSet {
///         InputAction jump{*this, "Jump", {Key::space, PadControl::action1}};
///     };
class InputAction {
public:
    InputAction(ActionSet& set, std::string name, std::initializer_list<Binding> defaults = {});
    InputAction(const InputAction&) = delete;

    const std::string name;

    // --- As of the last sample (see input.h)
    bool isPressed() const { return pressed; }
    /// 0 to 1
    float value() const { return strength; }
    /// Numbers of the device that pressed it last (see device.h).
    int lastDeviceStyle() const { return deviceStyle; }
    int lastDeviceClass() const { return deviceClass; }

    // --- Bindings, in order
    const std::vector<Binding>& bindings() const { return list; }
    bool has(Binding binding) const;
    /// Added only when the action lacks it.
    void add(Binding binding);
    /// Also comes back with a reset.
    void addDefault(Binding binding);
    void remove(Binding binding);
    void removeAll() { list.clear(); }
    /// Puts one in the place of another; nothing happens when that isn't there.
    void replace(Binding old, Binding by);
    void reset() { list = defaults; }

    /// Waits for the player to press a control that becomes a binding, in the place of `old` when
    /// that is one. The set says which controls count and hears what comes of it.
    void listen(Binding old = {});
    void stopListening();
    bool isListening() const;

private:
    friend class ActionSet;
    void update(std::span<InputDevice* const> devices);

    ActionSet& set;
    std::vector<Binding> list, defaults;
    float strength = 0;
    bool pressed = false;
    int deviceStyle = 0, deviceClass = 0;
};

/// Four actions as one direction; x to the right, y up. Two keys at once give the full diagonal,
/// which is longer than 1.
class TwoAxisAction {
public:
    TwoAxisAction(const InputAction& left, const InputAction& right, const InputAction& down,
                  const InputAction& up)
        : left(left), right(right), down(down), up(up) {}
    Vec2 value() const { return {right.value() - left.value(), up.value() - down.value()}; }

private:
    const InputAction &left, &right, &down, &up;
};

/// What a new binding may be.
struct ListenOptions {
    bool padControls = true, keys = true, mouseButtons = true;
    /// The new binding pushes out the action's others from the same kind of device.
    bool onePerSource = false;
    /// Those that no new binding pushes out.
    std::vector<Binding> staying;
    /// Other actions of the set may have the same binding.
    bool sharedInSet = true;
};

enum class Rejection { none, duplicateOnAction, duplicateInSet };

/// Actions that belong together. They follow the devices for as long as the set lives.
class ActionSet {
public:
    ActionSet();
    ~ActionSet();
    ActionSet(const ActionSet&) = delete;

    InputAction* find(std::string_view name) const;
    const std::vector<InputAction*>& actions() const { return all; }
    void reset();

    bool isListening() const { return listener != nullptr; }
    ListenOptions listenOptions;
    /// The player pressed a control: may the action have it? Without an answer it may. A refusal
    /// goes on listening unless it stops the listen itself.
    std::function<bool(InputAction&, Binding)> onBindingFound;
    std::function<void(InputAction&, Binding)> onBindingAdded;
    /// The control was fine but is taken; the listen has ended.
    std::function<void(InputAction&, Binding, Rejection)> onBindingRejected;

    /// All bindings as text, by the actions' names.
    std::string save() const;
    /// Actions that the text doesn't name keep theirs. False after one line in the log when the
    /// text is none of ours.
    bool load(std::string_view text);

    // For the input part: once a sample, in this order.
    void findBinding(std::span<InputDevice* const> devices);
    void update(std::span<InputDevice* const> devices);
    static const std::vector<ActionSet*>& living();

private:
    friend class InputAction;
    bool isWanted(Binding candidate) const;
    void offer(Binding candidate);

    std::vector<InputAction*> all;
    InputAction* listener = nullptr;
    Binding replaced;
};
