/*
 * Holds the bindings of named actions and turns what the devices report into their values. Once a
 * sample, a set first offers freshly pressed controls to the action that is listening, then has
 * its actions read the devices through their bindings. The listener belongs to the set, so a
 * second action that starts listening takes over from the first. Saving and loading go through the
 * actions' names and touch only the current bindings.
 */
#include "engine/input/action.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/input/device.h"

// --- InputAction

InputAction::InputAction(ActionSet& set, std::string name, std::initializer_list<Binding> bindings)
    : name(std::move(name)), set(set), list(bindings), defaults(bindings) {
    // The set keeps a bare pointer, so an action has to stay at its address as long as the set is
    // used.
    set.all.push_back(this);
}

bool InputAction::has(Binding binding) const {
    return std::find(list.begin(), list.end(), binding) != list.end();
}

void InputAction::add(Binding binding) {
    // Empty bindings are dropped here, which lets load() pass on whatever Binding::fromText makes
    // of a text.
    if (binding && !has(binding)) list.push_back(binding);
}

void InputAction::addDefault(Binding binding) {
    if (std::find(defaults.begin(), defaults.end(), binding) == defaults.end())
        defaults.push_back(binding);
    add(binding);
}

void InputAction::remove(Binding binding) { std::erase(list, binding); }

void InputAction::replace(Binding old, Binding by) {
    const auto place = std::find(list.begin(), list.end(), old);
    if (place == list.end()) return;
    // Writing `by` over `old` would list it twice when the action already has it. With Space and
    // Enter, replacing Space by Enter leaves just Enter; replacing it by Tab gives Tab and Enter,
    // in the old order.
    if (has(by))
        list.erase(place);
    else
        *place = by;
}

void InputAction::listen(Binding old) {
    set.listener = this;
    set.replaced = old;
}

void InputAction::stopListening() {
    // Another action of the set may have taken over meanwhile, and its listening must go on.
    if (isListening()) set.listener = nullptr;
}

bool InputAction::isListening() const { return set.listener == this; }

void InputAction::update(std::span<InputDevice* const> devices) {
    strength = 0;
    pressed = false;
    // The strongest control wins and one pressed control is enough. Devices that keep the defaults
    // don't notice when the player rebinds.
    for (const InputDevice* device : devices)
        for (const Binding binding : device->keepsDefaults ? defaults : list) {
            strength = std::max(strength, device->value(binding));
            pressed |= device->isPressed(binding);
            // Style and class change only at the moment of a press, so a control that is merely
            // held can't take them back from a device used later.
            if (!device->wentDown(binding)) continue;
            deviceStyle = int(device->style);
            deviceClass = int(device->deviceClass);
        }
}

// --- ActionSet

namespace {
std::vector<ActionSet*>& sets() {
    // Made on first use, so that sets which are globals can register whatever order the globals
    // are built in.
    static std::vector<ActionSet*> living;
    return living;
}
}  // namespace

ActionSet::ActionSet() { sets().push_back(this); }
ActionSet::~ActionSet() { std::erase(sets(), this); }
const std::vector<ActionSet*>& ActionSet::living() { return sets(); }

InputAction* ActionSet::find(std::string_view name) const {
    for (InputAction* action : all)
        if (action->name == name) return action;
    return nullptr;
}

void ActionSet::reset() {
    for (InputAction* action : all) action->reset();
}

void ActionSet::findBinding(std::span<InputDevice* const> devices) {
    if (!listener) return;
    // Who hears of a new binding may also plug devices in and out.
    std::vector<Binding> goneDown;
    for (const InputDevice* device : devices)
        goneDown.insert(goneDown.end(), device->allGoneDown().begin(), device->allGoneDown().end());
    // A callback that throws ends the search for this sample only. If onBindingFound threw, the
    // listener is still set and hears the next press.
    try {
        // offer() ends the listening once a control is accepted, so the listener is tested again
        // before each further press of the same sample.
        for (const Binding pressed : goneDown)
            if (listener && isWanted(pressed)) offer(pressed);
    } catch (const std::exception& failure) {
        logError("A new binding: ", failure.what());
    }
}

void ActionSet::update(std::span<InputDevice* const> devices) {
    for (InputAction* action : all) action->update(devices);
}

bool ActionSet::isWanted(Binding candidate) const {
    switch (candidate.source) {
        case Binding::Source::pad: return listenOptions.padControls;
        case Binding::Source::key: return listenOptions.keys;
        case Binding::Source::mouse: return listenOptions.mouseButtons;
        case Binding::Source::none: break;
    }
    return false;
}

void ActionSet::offer(Binding candidate) {
    InputAction& action = *listener;
    if (onBindingFound && !onBindingFound(action, candidate)) return;
    // Cleared before the callbacks below, so that they can start listening again without losing it
    // here.
    listener = nullptr;

    const bool elsewhere = std::any_of(all.begin(), all.end(), [&](const InputAction* other) {
        return other != &action && other->has(candidate);
    });
    Rejection rejection = Rejection::none;
    // This also catches pressing the control that was to be replaced: it is rejected as a
    // duplicate and the binding stays.
    if (action.has(candidate))
        rejection = Rejection::duplicateOnAction;
    else if (elsewhere && !listenOptions.sharedInSet)
        rejection = Rejection::duplicateInSet;
    if (rejection != Rejection::none) {
        if (onBindingRejected) onBindingRejected(action, candidate, rejection);
        return;
    }

    // The old binding may not have been given or may be gone by now; then the new one goes to the
    // end.
    if (action.has(replaced))
        action.replace(replaced, candidate);
    else
        action.add(candidate);
    // With Space, Enter and Action1 bound, a new Tab leaves Action1 and Tab; if Enter is in
    // `staying`, it remains too.
    if (listenOptions.onePerSource)
        std::erase_if(action.list, [&](Binding other) {
            const auto& staying = listenOptions.staying;
            return other != candidate && other.source == candidate.source &&
                   std::find(staying.begin(), staying.end(), other) == staying.end();
        });
    if (onBindingAdded) onBindingAdded(action, candidate);
}

std::string ActionSet::save() const {
    Json::Table table;
    for (const InputAction* action : all) {
        // An action without bindings is stored as an empty list, so loading clears it again
        // instead of leaving its defaults.
        Json::List bindings;
        for (const Binding binding : action->list) bindings.emplace_back(binding.toText());
        table.emplace_back(action->name, std::move(bindings));
    }
    return Json(std::move(table)).dump();
}

bool ActionSet::load(std::string_view text) {
    std::string error;
    const Json stored = Json::parse(text, error);
    if (!stored.isTable()) {
        logError("Stored bindings can't be read: ", error.empty() ? "not a table" : error);
        return false;
    }
    for (InputAction* action : all) {
        const Json* bindings = stored.find(action->name);
        if (!bindings || !bindings->isList()) continue;
        // The stored list replaces the current one instead of adding to it; entries that name no
        // control vanish in add().
        action->removeAll();
        for (const Json& one : bindings->list()) action->add(Binding::fromText(one.text()));
    }
    return true;
}
