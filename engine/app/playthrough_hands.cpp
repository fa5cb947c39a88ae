// What a playthrough can do with the player's hands:
//
//     press Attack                  an action by its name, or a control: press "key Space"
//     hold Dodge    release Dodge
//     stick left 0 1                left, right or dPad; x to the right, y up
//     touch 80 25   lift            a finger, in percent of the screen from the lower left corner
//     click 50 40                   the mouse, likewise
//     point 50 40                   only moves it
#include <cstdlib>

#include "engine/app/playthrough.h"
#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/render/screen.h"

namespace {

using Words = Playthrough::Words;

float number(const std::string& word) { return std::strtof(word.c_str(), nullptr); }

Vec2 place(const Words& percent) {
    return Vec2(number(percent[0]), number(percent[1])) / 100.0f * screen::size();
}

template <class Run>
bool add(const char* name, std::size_t words, Run run) {
    Playthrough::addCommand(name, [words, run](const Words& arguments) -> std::string {
        if (arguments.size() != words) return text::join("needs ", words, " words");
        return run(arguments);
    });
    return true;
}

std::string found(bool there) { return there ? "" : "there is no such action or control"; }

ScriptedInput& hands() { return Playthrough::hands(); }

[[maybe_unused]] const bool commandsTold =
    add("press", 1, [](const Words& w) { return found(hands().tap(w[0])); }) &&
    add("hold", 1, [](const Words& w) { return found(hands().press(w[0])); }) &&
    add("release", 1, [](const Words& w) { return found(hands().release(w[0])); }) &&
    add("stick", 3,
        [](const Words& w) -> std::string {
            const auto names = enumNames(Stick{});
            const auto which = std::find(names.begin(), names.end(), w[0]);
            if (which == names.end()) return "there is no such stick";
            hands().setStick(Stick(which - names.begin()), {number(w[1]), number(w[2])});
            return "";
        }) &&
    add("touch", 2,
        [](const Words& w) -> std::string {
            hands().touch(1, place(w));
            return "";
        }) &&
    add("lift", 0,
        [](const Words&) -> std::string {
            hands().lift(1);
            return "";
        }) &&
    add("point", 2,
        [](const Words& w) -> std::string {
            hands().movePointer(place(w));
            return "";
        }) &&
    add("click", 2, [](const Words& w) -> std::string {
        hands().movePointer(place(w));
        hands().tap(MouseButton::left);
        return "";
    });

}  // namespace

/// Those of the world that runs.
ScriptedInput& Playthrough::hands() {
    static std::unique_ptr<ScriptedInput> own;
    static Input* usedIn = nullptr;
    if (!own || usedIn != Input::current()) own = std::make_unique<ScriptedInput>();
    usedIn = Input::current();
    return *own;
}
