/*
 * Carries out named actions as touches, each place looked up on the screen when the press comes.
 * The right thumb holds one thing at a time, and its name is kept so that only the matching
 * release lifts it. In a menu, directions touch nothing: they move a choice among the entries,
 * which a later confirming press taps and forgets. The left thumb follows the stored stick value,
 * whether that is new or merely goes on.
 */
#include "game/playthroughs/touch_hands.h"

#include "engine/input/action.h"
#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/input/touch_controls.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "game/playthroughs/scripted_player.h"
#include "game/ui/menu/ui_button.h"

namespace scripted {
namespace {

Vec2 placeOf(const Component& part) { return Vec2(part.object().position()); }

/// All menu entries that a finger reaches, in the order in which they are drawn.
std::vector<UIButton*> entriesInReach() {
    std::vector<UIButton*> entries = world().all<UIButton>();
    std::erase_if(entries, [](const UIButton* one) {
        // What is hit at the entry's own place must belong to it, so a covered entry drops out.
        // The hit may be a child of it, hence the search upwards.
        const PointerTarget* hit = pointer::targetAt(placeOf(*one));
        return !hit || hit->object().getInParents<UIButton>() != one;
    });
    return entries;
}

/// The question's answer, when both that and what was asked about are marked.
UIButton* markedOf(const std::vector<UIButton*>& entries) {
    const auto isMarked = [](const UIButton* one) {
        return one->highlighter && one->highlighter->isOnInScene();
    };
    // From the back, as what is drawn last counts. Without any mark it is the first entry, so the
    // list must not be empty; the callers check that.
    const auto last = std::find_if(entries.rbegin(), entries.rend(), isMarked);
    return last == entries.rend() ? entries.front() : *last;
}

UIButton* nextOf(const std::vector<UIButton*>& entries, UIButton& from, Vec2 way) {
    // About 37 degrees to either side. For the way (1, 0), an entry at (3, 2) is 3.6 off and
    // passes, as 3 is above 2.9; one at (3, 3) is 4.2 off and fails, as 3 is below 3.4.
    constexpr float ahead = 0.8f;  // cosine
    UIButton* next = &from;
    float nearest = std::numeric_limits<float>::max();
    for (UIButton* one : entries) {
        const Vec2 there = placeOf(*one) - placeOf(from);
        const float far = length(there);
        if (one == &from || far >= nearest || glm::dot(there, way) < ahead * far) continue;
        nearest = far;
        next = one;
    }
    return next;
}

std::optional<Vec2> arrowBack() {
    for (const Button* one : world().all<Button>())
        if (one->object().name == "Back" && pointer::targetAt(placeOf(*one)) == one)
            return placeOf(*one);
    return {};
}

/// Also while it is hidden: he taps there through all that is said.
std::optional<Vec2> buttonFor(std::string_view what) {
    for (const ActionSet* set : ActionSet::living())
        if (const InputAction* action = set->find(what))
            for (const TouchButton* one : world().all<TouchButton>(true))
                if (one->followsOffset && action->has(one->control)) return one->place();
    return {};
}

class TouchHands final : public ScriptedInput {
public:
    bool press(std::string_view what) override {
        if (Binding::fromText(what)) return ScriptedInput::press(what);
        if (what == "LockMoveAim") what = "Shoot";  // aims, too: no thumb is left for the other one
        // What is held already needs no second touch. After LockMoveAim, Shoot changes nothing;
        // the release of Shoot lifts the thumb, and that of LockMoveAim then finds nothing to do.
        if (what == holding || looksOn(what)) return true;
        const std::optional<Vec2> place = placeFor(what);
        if (!place) return false;
        lift(right);
        touch(right, *place);
        holding = what;
        return true;
    }
    bool release(std::string_view what) override {
        if (Binding::fromText(what)) return ScriptedInput::release(what);
        if (what != holding) return true;
        lift(right);
        holding.clear();
        return true;
    }
    void setStick(Stick which, Vec2 place) override {
        if (which != Stick::left) return;  // there is no other one
        stick = place;
        walk();
    }
    void goOn() override { walk(); }

private:
    static constexpr int left = 1, right = 2;  // thumbs

    void walk() {
        constexpr float meant = 0.05f;
        const std::vector<TouchStick*> sticks = world().all<TouchStick>();
        const bool isThere = !sticks.empty() && length(stick) > meant;
        // Also when the stick has lost the touch by itself: if he still wants to walk, the thumb
        // comes down anew in the same call.
        if (isOnStick && !(isThere && sticks.front()->isHeld())) {
            lift(left);
            isOnStick = false;
        }
        if (!isThere) return;
        const Vec2 middle = placeOf(*sticks.front());
        if (!std::exchange(isOnStick, true)) touch(left, middle);
        // Reach counts in hundredths of the screen's height: with a reach of 10, a height of 1080
        // and the stick half to the right, the thumb goes 54 to the right of the middle.
        touch(left, middle + stick * sticks.front()->reach * screen::size().y / 100.0f);
    }

    /// In a menu the D-pad only tells what he taps next.
    bool looksOn(std::string_view what) {
        static const std::map<std::string_view, Vec2> ways{{"DPad Up", {0, 1}},
                                                           {"DPad Down", {0, -1}},
                                                           {"DPad Left", {-1, 0}},
                                                           {"DPad Right", {1, 0}}};
        const auto way = ways.find(what);
        const auto entries = entriesInReach();
        if (way == ways.end() || entries.empty()) return false;
        next = nextOf(entries, next ? *next : *markedOf(entries), way->second);
        return true;
    }
    std::optional<Vec2> placeFor(std::string_view what) {
        const auto entries = entriesInReach();
        if (entries.empty() || !what.starts_with("Menu")) return buttonFor(what);
        if (what == "MenuBack") return arrowBack();
        // Good for one tap: the next direction starts from the marked entry again.
        const Ref<UIButton> chosen = std::exchange(next, nullptr);
        return placeOf(chosen ? *chosen : *markedOf(entries));
    }

    Vec2 stick{0};
    bool isOnStick = false;
    std::string holding;  // with the right thumb
    Ref<UIButton> next;
};

}  // namespace

std::unique_ptr<ScriptedInput> makeTouchHands() { return std::make_unique<TouchHands>(); }

}  // namespace scripted
