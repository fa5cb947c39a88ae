/*
 * Puts bindings into words, for players and for storage. What players see follows their keyboard
 * layout and the pad in use, while the stored form uses fixed names, so it reads back the same on
 * another layout or pad. Keys get their names from SDL's scancodes; mouse buttons and pad controls
 * get them from tables in which the position is the control's number. The pad in use is looked up
 * at each call, so the answers for a pad control can change between calls.
 */
#include "engine/input/binding.h"

#include <SDL_keyboard.h>

#include "engine/core/characters.h"
#include "engine/input/input.h"

namespace {

// Keys are cast straight to SDL scancodes and back, so the numbers must agree. The checks sit
// behind the gaps in the enum: upArrow, for example, counts up from insert = 73 to 82.
static_assert(int(Key::a) == SDL_SCANCODE_A && int(Key::upArrow) == SDL_SCANCODE_UP &&
              int(Key::rightAlt) == SDL_SCANCODE_RALT && int(Key::count) == SDL_NUM_SCANCODES);

// In the order of MouseButton, whose number is the index. Stored bindings contain these words, so
// a changed one would no longer be found on loading.
constexpr const char* buttonNames[] = {"none",          "Left Button",   "Right Button",
                                       "Middle Button", "Fourth Button", "Fifth Button"};

/// What the makers print on their pads; none: the general name.
const char* printed(PadControl control, DeviceStyle style) {
    struct Labels {
        const char *action1, *action2, *action3, *action4, *leftBumper, *rightBumper, *back, *start;
    };
    static constexpr Labels xbox360{"A",    "B",    "X", "Y", "Left Bumper", "Right Bumper",
                                    "Back", "Start"};
    static constexpr Labels xbox{"A", "B", "X", "Y", "Left Bumper", "Right Bumper", "View", "Menu"};
    static constexpr Labels playStation{"Cross", "Circle", "Square", "Triangle",
                                        "L1",    "R1",     "Share",  "Options"};
    // These lie elsewhere, but SDL tells them by their letters.
    static constexpr Labels nintendo{"A", "B", "X", "Y", "L", "R", "Minus", "Plus"};

    const Labels* labels = nullptr;
    if (style == DeviceStyle::xbox360)
        labels = &xbox360;
    else if (style == DeviceStyle::xboxOne || style == DeviceStyle::xboxSeries)
        labels = &xbox;
    else if (style >= DeviceStyle::playStation2 && style <= DeviceStyle::playStation5)
        labels = &playStation;
    else if (style == DeviceStyle::nintendoSwitch)
        labels = &nintendo;
    // Without a known style even the triggers go by their general name, "LeftTrigger" instead of
    // "Left Trigger".
    if (!labels) return nullptr;

    switch (control) {
        case PadControl::action1: return labels->action1;
        case PadControl::action2: return labels->action2;
        case PadControl::action3: return labels->action3;
        case PadControl::action4: return labels->action4;
        case PadControl::leftBumper: return labels->leftBumper;
        case PadControl::rightBumper: return labels->rightBumper;
        case PadControl::leftTrigger: return "Left Trigger";
        case PadControl::rightTrigger: return "Right Trigger";
        case PadControl::dPadUp: return "DPad Up";
        case PadControl::dPadDown: return "DPad Down";
        case PadControl::dPadLeft: return "DPad Left";
        case PadControl::dPadRight: return "DPad Right";
        case PadControl::back: return labels->back;
        // These three share a label: on an Xbox One pad each of them reads "Menu".
        case PadControl::start:
        case PadControl::options:
        case PadControl::menu: return labels->start;
        case PadControl::touchPadButton: return "TouchPad Button";
        default: return nullptr;
    }
}

// The US layout has no name for some keys, like the one beside the left shift in Europe.
constexpr std::string_view nameless = "Key ";

std::string keyName(std::uint16_t key) {
    const std::string name = SDL_GetScancodeName(SDL_Scancode(key));
    // A nameless key 100 becomes "Key 100", from which keyNamed() gets the number back.
    return name.empty() ? text::join(nameless, int(key)) : name;
}

bool isLatin(SDL_Keycode code) {
    // The accented range takes in letters such as ß (0xDF) and Ğ (0x11E) but not Greek α (0x3B1).
    // Space and keys without a character, whose SDL codes lie far above, fall outside and keep
    // their scancode names.
    constexpr SDL_Keycode firstAccented = 0xC0, lastAccented = 0x17F;
    return (code > SDLK_SPACE && code < SDLK_DELETE) ||
           (code >= firstAccented && code <= lastAccented);
}

/// What the player's keyboard has there: a German one has Y and Z the other way round, a Turkish one
/// may have Ğ in the place of E. Letters that aren't Latin share their keys with some that are, and so
/// do signs beside them: a Greek keyboard has its semicolon on Q.
std::string printedOnKey(std::uint16_t key) {
    // Digits keep their US names, because some layouts have signs there without shift: a French
    // one would show & for 1.
    const bool isDigit = key >= int(Key::digit1) && key <= int(Key::digit0);
    const SDL_Keycode code = SDL_GetKeyFromScancode(SDL_Scancode(key));
    // The A key stands for the whole layout. If it gives no Latin letter, all keys take their US
    // names, even one like the Greek Q, whose semicolon would pass isLatin() by itself.
    const bool hasLatinLetters = isLatin(SDL_GetKeyFromScancode(SDL_SCANCODE_A));
    return !isDigit && hasLatinLetters && isLatin(code) ? characters::upper(SDL_GetKeyName(code))
                                                        : keyName(key);
}

Key keyNamed(const std::string& name) {
    // The space at the end of the prefix keeps names like "Keypad Enter" out of this branch. A
    // text without a number gives 0 and so does a name unknown to SDL, which is Key::none in both
    // cases.
    if (name.starts_with(nameless)) return Key(std::atoi(name.c_str() + nameless.size()));
    return Key(SDL_GetScancodeFromName(name.c_str()));
}

}  // namespace

std::string Binding::name() const {
    switch (source) {
        case Source::key: return printedOnKey(control);
        case Source::mouse: return buttonNames[control];
        case Source::pad: {
            const InputDevice* pad = input::padInUse();
            // The label is null without a pad as well as for a control that has no printed name;
            // both fall back to the general one.
            const char* label = pad ? printed(PadControl(control), pad->style) : nullptr;
            return label ? label : enumNames(PadControl{})[control];
        }
        case Source::none: break;
    }
    return "none";
}

int Binding::deviceStyle() const {
    // Only pads are asked for a style, so keys and mouse buttons give unknown here, though
    // deviceClass() does tell them apart.
    const InputDevice* pad = source == Source::pad ? input::padInUse() : nullptr;
    return int(pad ? pad->style : DeviceStyle::unknown);
}

int Binding::deviceClass() const {
    if (source == Source::key) return int(DeviceClass::keyboard);
    if (source == Source::mouse) return int(DeviceClass::mouse);
    const InputDevice* pad = source == Source::pad ? input::padInUse() : nullptr;
    return int(pad ? pad->deviceClass : DeviceClass::unknown);
}

std::string Binding::deviceName() const {
    if (source == Source::key) return "Keyboard";
    if (source == Source::mouse) return "Mouse";
    const InputDevice* pad = source == Source::pad ? input::padInUse() : nullptr;
    return pad ? pad->name : "Pad";
}

std::string Binding::toText() const {
    switch (source) {
        // Not printedOnKey(): on a German keyboard the key that players see as "Z" is stored as
        // "key Y", and keyNamed() finds it by that name.
        case Source::key: return "key " + keyName(control);
        case Source::mouse: return text::join("mouse ", buttonNames[control]);
        case Source::pad: return text::join("pad ", enumNames(PadControl{})[control]);
        case Source::none: break;
    }
    return "none";
}

Binding Binding::fromText(std::string_view text) {
    const auto gap = text.find(' ');
    // The "none" that toText() writes for an empty binding has no space and ends here, so it comes
    // back empty.
    if (gap == text.npos) return {};
    const std::string_view source = text.substr(0, gap);
    // Only the first space divides, so "mouse Left Button" leaves "Left Button" whole.
    const std::string name(text.substr(gap + 1));
    const auto numberOf = [&](std::span<const char* const> names) {
        const auto found = std::find(names.begin(), names.end(), name);
        // An unknown name gets the same 0 as "none", which the last line turns into an empty
        // binding.
        return found == names.end() ? 0 : std::size_t(found - names.begin());
    };
    Binding binding;
    if (source == "key") binding = keyNamed(name);
    if (source == "mouse") binding = {Source::mouse, numberOf(buttonNames)};
    if (source == "pad") binding = {Source::pad, numberOf(enumNames(PadControl{}))};
    // A binding counts as set by its source alone, so one with a source but control 0, as from
    // "pad Foo", has to be exchanged for an empty one.
    return binding.control ? binding : Binding{};
}
