// `hands mouse`, `hands pad` and `hands touch`: from here on he plays as somebody who has only these. The
// usual hands take the first binding of each action, mostly a key, and walk with a pad's stick.
#include "engine/input/action.h"
#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/render/camera.h"
#include "game/playthroughs/scripted_player.h"
#include "game/playthroughs/touch_hands.h"

namespace scripted {
namespace {

/// The action's first binding on one of these; a control that is named itself stays what it is.
Binding bindingOn(std::initializer_list<Binding::Source> sources, std::string_view what) {
    for (const ActionSet* set : ActionSet::living())
        if (const InputAction* action = set->find(what))
            for (const Binding& one : action->bindings())
                if (std::find(sources.begin(), sources.end(), one.source) != sources.end())
                    return one;
    return ScriptedInput::find(what);
}

class PadHands final : public ScriptedInput {
    Binding choose(std::string_view what) const override {
        return bindingOn({Binding::Source::pad}, what);
    }
};

/// Keyboard and mouse: he walks with the keys, strikes with the left button and shoots with the right one,
/// where the stick would point.
class MouseHands final : public ScriptedInput {
public:
    bool press(std::string_view what) override {
        constexpr float setsOff = 0.1f;
        if (what == "Dodge") rolls = setsOff;
        stands = stands || what == "LockMoveAim";
        const Binding control = choose(what);
        if (control.source == Binding::Source::mouse) point(control == MouseButton::right);
        if (control == MouseButton::right && input::isPressed(MouseButton::right)) return true;
        return ScriptedInput::press(what);
    }
    bool release(std::string_view what) override {
        stands = stands && what != "LockMoveAim";
        return ScriptedInput::release(what);
    }
    void setStick(Stick which, Vec2 place) override {
        if (which != Stick::left) return ScriptedInput::setStick(which, place);
        constexpr float meant = 0.05f;
        stick = place;
        if (length(place) > meant) pointed = place;
    }
    void goOn() override {
        if (!PlayerGlobal::instance) return;
        walk();
        if (input::isPressed(MouseButton::right)) point(true);  // the arrow flies where he lets go
    }

private:
    Binding choose(std::string_view what) const override {
        if (what == "Attack") return MouseButton::left;
        if (what == "LockMoveAim" || what == "Shoot") return MouseButton::right;
        return bindingOn({Binding::Source::key, Binding::Source::mouse}, what);
    }

    /// Keys know eight ways. On a walk the others come out on average; a roll takes the nearest.
    void walk() {
        constexpr float meant = 0.1f, diagonal = 0.41f;  // from 22.5 degrees on
        const Vec2 way = stands ? Vec2(0) : stick;
        const float most = std::max(std::abs(way.x), std::abs(way.y));
        countDown(rolls, Clock::unscaledFrameTime());
        constexpr float shortest = 0.016f;  // seconds of a key: else a step may miss it
        held += Clock::unscaledFrameTime();
        if (most > meant && rolls <= 0 && held < shortest) return;
        held = 0;
        for (const int axis : {0, 1}) {
            const float share = most > meant ? way[axis] / most : 0;
            owed[axis] = share == 0 || rolls > 0 ? 0 : owed[axis] + share;
            const int step = rolls > 0 ? wayOf(share, diagonal) : wayOf(owed[axis], 0.5f);
            if (rolls <= 0) owed[axis] -= float(step);
            set(axis == 0 ? Key::d : Key::w, step > 0);
            set(axis == 0 ? Key::a : Key::s, step < 0);
        }
    }
    static int wayOf(float value, float from) { return value > from ? 1 : value < -from ? -1 : 0; }
    void set(Key key, bool down) {
        if (input::isPressed(key) == down) return;
        down ? ScriptedInput::press(Binding(key)) : ScriptedInput::release(Binding(key));
    }

    void point(bool isShot) {
        constexpr float ahead = 4, flightHeight = 1;
        const Camera* camera = PlayerGlobal::instance ? PlayerGlobal::GetCamera() : nullptr;
        if (!camera || pointed == Vec2(0)) return;
        const Vec3 forward = unit(flat(camera->object().forward()));
        const Vec3 way = unit(forward * pointed.y + Vec3(forward.z, 0, -forward.x) * pointed.x);
        const Vec3 from = here() + axis::up * (isShot ? flightHeight : 0.0f);
        movePointer(Vec2(camera->worldToScreen(from + way * ahead)));
    }

    Vec2 stick{0}, pointed{0};  // as it would be now, and was when it last pointed anywhere
    Vec2 owed{0};
    float held = 0;       // seconds since the keys last changed
    bool stands = false;  // he aims
    float rolls = 0;      // seconds until he has set off
};

[[maybe_unused]] const bool told = [] {
    Playthrough::addCommand("hands", [](const Words& words) -> std::string {
        const std::string which = words.size() == 1 ? words[0] : "";
        if (which == "pad")
            Playthrough::setHands(std::make_unique<PadHands>());
        else if (which == "mouse")
            Playthrough::setHands(std::make_unique<MouseHands>());
        else if (which == "touch")
            Playthrough::setHands(makeTouchHands());
        else
            return "needs \"pad\", \"mouse\" or \"touch\"";
        return "";
    });
    return true;
}();

}  // namespace
}  // namespace scripted
