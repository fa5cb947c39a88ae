#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/field.h"

/// The controls of a pad, told by their place on it. The sticks count as four controls each.
enum class PadControl : std::uint8_t {
    none,
    leftStickUp,
    leftStickDown,
    leftStickLeft,
    leftStickRight,
    rightStickUp,
    rightStickDown,
    rightStickLeft,
    rightStickRight,
    dPadUp,
    dPadDown,
    dPadLeft,
    dPadRight,
    leftTrigger,
    rightTrigger,
    leftBumper,
    rightBumper,
    action1,  // the face button at the bottom; A where the letters lie otherwise
    action2,  // right; B
    action3,  // left; X
    action4,  // top; Y
    leftStickButton,
    rightStickButton,
    // Pads have one or two of these four, whatever their make calls them.
    back,
    start,
    options,
    menu,
    touchPadButton,
    count
};
ENUM_NAMES(PadControl, "none", "LeftStickUp", "LeftStickDown", "LeftStickLeft", "LeftStickRight",
           "RightStickUp", "RightStickDown", "RightStickLeft", "RightStickRight", "DPadUp",
           "DPadDown", "DPadLeft", "DPadRight", "LeftTrigger", "RightTrigger", "LeftBumper",
           "RightBumper", "Action1", "Action2", "Action3", "Action4", "LeftStickButton",
           "RightStickButton", "Back", "Start", "Options", "Menu", "TouchPadButton")

/// Keys by their place on the keyboard, named as on the US layout. The numbers are those of the
/// USB standard, so a key without a name here works, too.
enum class Key : std::uint16_t {
    none = 0,
    // clang-format off
    a = 4, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z,
    digit1, digit2, digit3, digit4, digit5, digit6, digit7, digit8, digit9, digit0,
    enter, escape, backspace, tab, space, minus,
    f1 = 58, f2, f3, f4, f5, f6, f7, f8, f9, f10, f11, f12,
    insert = 73, home, pageUp, remove, end, pageDown,
    rightArrow, leftArrow, downArrow, upArrow,
    keypadEnter = 88,
    leftControl = 224, leftShift, leftAlt, leftSystem, rightControl, rightShift, rightAlt,
    // clang-format on
    count = 512
};

enum class MouseButton : std::uint8_t { none, left, right, middle, fourth, fifth, count };

/// One control of a device: a pad control on any pad, one key or one mouse button. Actions hold
/// lists of them.
struct Binding {
    enum class Source : std::uint8_t { none, pad, key, mouse };

    Source source = Source::none;
    std::uint16_t control = 0;

    constexpr Binding() = default;
    constexpr Binding(Source source, std::size_t control)
        : source(source), control(std::uint16_t(control)) {}
    constexpr Binding(PadControl c) : Binding(Source::pad, std::size_t(c)) {}
    constexpr Binding(Key c) : Binding(Source::key, std::size_t(c)) {}
    constexpr Binding(MouseButton c) : Binding(Source::mouse, std::size_t(c)) {}

    constexpr explicit operator bool() const { return source != Source::none; }
    friend constexpr bool operator==(Binding, Binding) = default;

    /// What players call it: "Space", "Left Button"; a pad control as the pad in use labels it
    /// ("A", "Cross"), or by its general name ("Action1") when there is none.
    std::string name() const;

    /// Style and class of the device that it is on, as numbers (device.h); for a pad control those
    /// of the pad in use.
    int deviceStyle() const;
    int deviceClass() const;
    /// "Keyboard", "Mouse" or the pad's name.
    std::string deviceName() const;

    /// "pad Action1", "key Space", "mouse Left Button": for stored bindings and scripts.
    std::string toText() const;
    /// None when the text names no control.
    static Binding fromText(std::string_view text);
};
