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

/// A named action with its bindings.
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
    const std::vector<Binding>& defaultBindings() const { return defaults; }
    bool has(Binding binding) const;
    /// Added only when the action lacks it.
    void add(Binding binding);
    /// Also comes back with a reset.
    void addDefault(Binding binding);
    void remove(Binding binding);
    void removeAll() { list.clear(); }
    /// Replaces one; does nothing when the action doesn't have it.
    void replace(Binding old, Binding by);
    void reset() { list = defaults; }

    /// The next control that the player presses becomes a binding, instead of `old` when that is
    /// one. The set's options and callbacks apply.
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
    /// The new binding replaces the action's others on the same kind of device.
    bool onePerSource = false;
    /// Bindings that are never replaced.
    std::vector<Binding> staying;
    /// Other actions of the set may have the same binding.
    bool sharedInSet = true;
};

enum class Rejection { none, duplicateOnAction, duplicateInSet };

/// A group of actions, updated as long as it lives.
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
    /// Called for each control pressed: false refuses it, and listening continues unless the
    /// callback stops it. Unset: accepts all.
    std::function<bool(InputAction&, Binding)> onBindingFound;
    std::function<void(InputAction&, Binding)> onBindingAdded;
    /// The control is bound to another action; listening has ended.
    std::function<void(InputAction&, Binding, Rejection)> onBindingRejected;

    /// All bindings as text, by the actions' names.
    std::string save() const;
    /// Actions that the text doesn't name keep their bindings. An invalid text logs an error and
    /// gives false.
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
