// What a playthrough can do with the player's hands:
//
//     press Attack                  an action by its name, or a control: press "key Space"
//     hold Dodge    release Dodge
//     stick left 0 1                left, right or dPad; x to the right, y up
//     touch 80 25   lift            a finger, in percent of the screen from the lower left corner
//     touch 80 25 2   lift 2        another finger
//     click 50 40                   the mouse, likewise
//     point 50 40                   only moves it
//     type "AddSouls(100)"          on the keyboard
#include <cstdlib>

#include "engine/app/playthrough.h"
#include "engine/input/input.h"
#include "engine/input/raw_input.h"
#include "engine/input/scripted_input.h"
#include "engine/render/screen.h"

namespace {

using Words = Playthrough::Words;

float number(const std::string& word) { return std::strtof(word.c_str(), nullptr); }

Vec2 place(const Words& percent) {
    return Vec2(number(percent[0]), number(percent[1])) / 100.0f * screen::size();
}

/// The finger that is named last, behind `words` others; otherwise the first one.
int finger(const Words& arguments, std::size_t words) {
    return arguments.size() > words ? std::atoi(arguments[words].c_str()) : 1;
}

template <class Run>
bool add(const char* name, std::size_t words, Run run, std::size_t more = 0) {
    Playthrough::addCommand(name, [=](const Words& arguments) -> std::string {
        if (arguments.size() < words || arguments.size() > words + more)
            return text::join("needs ", words, " words");
        return run(arguments);
    });
    return true;
}

std::string found(bool there) { return there ? "" : "there is no such action or control"; }

ScriptedInput& hands() { return Playthrough::hands(); }

[[maybe_unused]] const bool commandsTold =
    add("type", 1,
        [](const Words& w) -> std::string {
            input::type(w[0]);
            return "";
        }) &&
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
    add(
        "touch", 2,
        [](const Words& w) -> std::string {
            hands().touch(finger(w, 2), place(w));
            return "";
        },
        1) &&
    add(
        "lift", 0,
        [](const Words& w) -> std::string {
            hands().lift(finger(w, 0));
            return "";
        },
        1) &&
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

namespace {

std::unique_ptr<ScriptedInput> own;
Input* usedIn = nullptr;

}  // namespace

/// Those of the world that runs.
ScriptedInput& Playthrough::hands() {
    if (!own || usedIn != Input::current()) setHands(nullptr);
    return *own;
}

void Playthrough::setHands(std::unique_ptr<ScriptedInput> others) {
    own = others ? std::move(others) : std::make_unique<ScriptedInput>();
    usedIn = Input::current();
}
