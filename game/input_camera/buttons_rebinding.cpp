// How the player changes the bindings, and how they are kept.
#include "engine/data/preferences.h"
#include "engine/ui/pointer.h"
#include "game/input_camera/buttons.h"

namespace {

// Start value of wasListening, which WasListeningForBind compares with zero.
constexpr int samplesAfterListening = 3;

// Has no default case, so a compiler that warns about unhandled enumerators points here when
// Rejection grows. The return after the switch serves `none`.
const char* nameOf(Rejection rejection) {
    switch (rejection) {
        case Rejection::duplicateOnAction: return "DuplicateBindingOnAction";
        case Rejection::duplicateInSet: return "DuplicateBindingOnActionSet";
        case Rejection::none: break;
    }
    return "None";
}

}  // namespace

// Touches only the M_ actions. The D_ ones sit on the same pad controls but also carry digit keys,
// and they are left alone.
void Buttons::PlayerActions::ForceMenuDpadBinds() {
    M_Left.addDefault(PadControl::dPadLeft);
    M_Right.addDefault(PadControl::dPadRight);
    M_Up.addDefault(PadControl::dPadUp);
    M_Down.addDefault(PadControl::dPadDown);
}

// --- What is bound

bool Buttons::IgnoreBind(Binding binding) const {
    // The one test for core bindings: names, lookups, rebinding and trades all go through it. With
    // an empty list nothing counts as core.
    return std::find(ignoreKeysList.begin(), ignoreKeysList.end(), binding) != ignoreKeysList.end();
}

// Needs a living instance as soon as a binding matches the device, because the core test runs
// last. The first match in binding order wins, so that order decides which name the player reads.
std::string Buttons::Button::GetMainBinding() const {
    const bool onScreen = GetDeviceClass() == int(DeviceClass::unknown);
    const auto& bindings = onScreen ? action->defaultBindings() : action->bindings();
    for (const Binding binding : bindings)
        if (binding.deviceStyle() == GetDeviceType() &&
            SameDevice(binding.deviceClass(), GetDeviceClass()) && !instance->IgnoreBind(binding))
            return binding.name();
    // No binding fits the device: the first one is named, even if it belongs to another device.
    // "none" is left for an action without bindings, as SwitchWeapon is declared.
    return bindings.empty() ? "none" : bindings.front().name();
}

std::string Buttons::GetBindingName(std::string_view id) const {
    // Keyboard and mouse count as one device, so the mouse's names also hold while he walks with
    // the keys. With a pad in his hands "Attack" stays "Attack", even if strikesWithMouse is still
    // set.
    const bool byMouse = strikesWithMouse && SameDevice(GetDeviceClass(), int(DeviceClass::mouse));
    if (byMouse && id == "Attack") id = "MouseSlash";
    if (byMouse && id == "Shoot") id = "MouseShoot";
    const Button* button = FindButton(id);
    // An unknown id comes back as its own text, so the caller has something to show.
    return button ? button->GetMainBinding() : std::string(id);
}

// For an action bound to space, C and action1, type 1 passes over both keys and gives action1,
// while type 0 gives space, provided neither is a core binding. Without a match the result is an
// empty binding, which tests as false.
Binding Buttons::GetKey(std::string_view id, int bindType) {
    const Button* button = instance ? instance->FindButton(id) : nullptr;
    if (!button) return {};
    for (const Binding binding : button->action->bindings())
        if ((bindType == 0 || int(binding.source) == bindType) && !instance->IgnoreBind(binding))
            return binding;
    return {};
}

void Buttons::ResetBinds() {
    // The actions are made separately from the component, so both are checked. Nothing here calls
    // SaveBindings; a caller who wants the reset kept has to.
    if (instance && instance->actions) instance->actions->reset();
}

// --- Listening for a new binding

void Buttons::ListenForRebind(std::string_view id, Binding oldBind, int bindType) {
    const Button* button = FindButton(id);
    if (!button) return logInfo("Key: '", id, "' not found");
    // Type 1 listens to pads and 3 to the mouse; 0 and 2 both end up listening to keys.
    const auto source = Binding::Source(bindType);
    const bool pads = source == Binding::Source::pad, mouse = source == Binding::Source::mouse;
    // The options have to be in place before listen() is called below.
    actions->listenOptions = {.padControls = pads,
                              .keys = !pads && !mouse,
                              .mouseButtons = mouse,
                              .onePerSource = true,
                              .staying = ignoreKeysList,
                              .sharedInSet = true};
    // Points into buttonList, so that list must not change its size while listening.
    listenButton = button;
    button->action->listen(oldBind);
    logInfo("Listen triggered");
    listeningForRebind = true;
    wasListening = samplesAfterListening;
}

// Harmless when called twice or after a binding was found: bindingFound has lowered the flag by
// then. While the flag is up listenButton is set, so it needs no check of its own.
void Buttons::StopListening() {
    if (!listeningForRebind) return;
    listeningForRebind = false;
    listenButton->action->stopListening();
    listenButton = nullptr;
    logInfo("Listen cancelled");
}

bool Buttons::IsListeningForBind() { return instance && instance->listeningForRebind; }
bool Buttons::WasListeningForBind() { return instance && instance->wasListening > 0; }

// The callbacks hang on the present `actions`, so a new PlayerActions needs this call again.
// Capturing `this` is fine because the component owns the actions.
void Buttons::listenToRebinds() {
    actions->onBindingFound = [this](InputAction& action, Binding binding) {
        return bindingFound(action, binding);
    };
    actions->onBindingAdded = [this](InputAction& action, Binding binding) {
        bindingAdded(action, binding);
    };
    actions->onBindingRejected = [](InputAction&, Binding, Rejection why) {
        logInfo("Binding rejected... ", nameOf(why));
    };
}

// Returning false refuses the binding, true lets it be added. Listening is over in both cases, so
// after a refusal the player has to start again.
bool Buttons::bindingFound(InputAction& action, Binding binding) {
    listeningForRebind = false;
    // A core control such as Escape, when it is in the list, ends the listening and leaves the
    // bindings as they were.
    if (IgnoreBind(binding)) {
        logInfo(binding == Key::escape ? "Esc..." : "Cannot bind core button");
        action.stopListening();
        return false;
    }
    // Must happen before the binding is added: the trade needs the control that the action still
    // has now. bindingAdded carries it out.
    if (isMenuBind(action)) swapOldBind(action, binding);
    // Let go over the entry, the button would click it and ask for the next binding.
    if (binding.source == Binding::Source::mouse) pointer::cancelAll();
    return true;
}

void Buttons::bindingAdded(InputAction& action, Binding binding) {
    logInfo("Binding added... ", binding.deviceName(), ": ", binding.name(),
            " action: ", action.name, " ");
    if (isMenuBind(action)) tryExecuteSwap();
}

// --- Two menu actions never share a control: they trade

bool Buttons::isMenuBind(const InputAction& action) {
    // Compares the names given in PlayerActions, so a name changed there must be changed here too.
    return action.name == "MenuOk" || action.name == "MenuBack" || action.name == "MenuLeft" ||
           action.name == "MenuRight";
}

// Only prepares the trade. If MenuOk has space, C and action1 and MenuBack has action2 and Q, then
// choosing Q for MenuOk makes MenuBack the target, space the binding it shall get and Q the one it
// gives up. If no menu action holds the new control, the target stays null and tryExecuteSwap
// trades nothing.
void Buttons::swapOldBind(InputAction& action, Binding newBind) {
    targetSwapAction = nullptr;  // one that was prepared for a refused binding
    for (const Button& button : buttonList) {
        if (!isMenuBind(*button.action) || !button.action->has(newBind)) continue;
        targetSwapAction = button.action;
        swapBind = getOldBind(action, newBind.source);
        oldSwapBind = newBind;
        fromSwapAction = &action;
        return;
    }
}

// Looks for the same source first, so that a key is traded for a key. An action without bindings
// gives an empty one, and tryExecuteSwap then drops the trade.
Binding Buttons::getOldBind(const InputAction& action, Binding::Source source) const {
    for (const Binding binding : action.bindings())
        if (binding.source == source && !IgnoreBind(binding)) return binding;
    return action.bindings().empty() ? Binding{} : action.bindings().front();
}

void Buttons::tryExecuteSwap() {
    if (targetSwapAction && swapBind) {
        targetSwapAction->removeAll();
        targetSwapAction->add(swapBind);
        if (fromSwapAction) {
            fromSwapAction->removeAll();
            fromSwapAction->add(oldSwapBind);
        }
    }
    // Forgotten even if nothing was traded, so that the next added binding doesn't repeat an old
    // trade.
    swapBind = oldSwapBind = {};
    targetSwapAction = nullptr;
}

// --- Sticks

void Buttons::SwapSticks(bool value, bool saveBinds) {
    // Remembered even before the actions exist, so IsSticksSwapped answers with the last value
    // set.
    sticksSwapped = value;
    if (!actions) return;  // the start reads the preference
    using P = PadControl;
    PlayerActions& a = *actions;
    struct Pair {
        InputAction &move, &aim;
        P left, right;
    };
    const Pair pairs[] = {{a.Left, a.AimLeft, P::leftStickLeft, P::rightStickLeft},
                          {a.Right, a.AimRight, P::leftStickRight, P::rightStickRight},
                          {a.Up, a.AimUp, P::leftStickUp, P::rightStickUp},
                          {a.Down, a.AimDown, P::leftStickDown, P::rightStickDown}};
    for (const auto& [move, aim, left, right] : pairs) {
        // With `value` true, Left goes from leftStickLeft to rightStickLeft and AimLeft the other
        // way; false turns both back. The arrow and letter keys aren't named here and stay.
        move.replace(value ? left : right, value ? right : left);
        aim.replace(value ? right : left, value ? left : right);
    }
    // Writes the bindings but not the "SwapSticks" preference that LoadBindings reads.
    if (saveBinds) SaveBindings();
}

// --- Kept between games

void Buttons::SaveBindings() const {
    if (!actions) return;
    logInfo("Saving key binds!");
    preferences::set("Bindings", actions->save());
}

void Buttons::LoadBindings() {
    if (preferences::has("Bindings")) {
        logInfo("GAMEPAD: Loaded saved bindings");
        actions->load(preferences::getText("Bindings"));
    }
    // Comes after load(), so that the preference has the last word on the sticks. Nothing needs
    // saving, since it was all just read.
    if (preferences::has("SwapSticks")) SwapSticks(preferences::getInt("SwapSticks") == 1, false);
}
