/*
 * Keeps a counter's true value in realCount and lets the number on screen, the place and the
 * difference follow it over several frames. UpdateCount takes a new value and may call slideIn;
 * onFrame then moves the counter, fades the difference and counts on. Counters that aren't local
 * share countList, through which they find columns beside each other and can be shown or hidden
 * together. A local one reads the souls from the Inventory each frame instead.
 */
#include "game/ui/hud/ui_count.h"

#include "engine/core/living.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/core/ui_control.h"
#include "game/ui/hud/ui_canvas.h"
#include "game/weapons/inventory.h"

COMPONENT(UICount, Component, FIELDS(id, notGlobal, counter, addText, moveable, maxOffsetX))

namespace {
constexpr float offScreenY = -100;
constexpr float easing = 5;  // share of the way a second
}  // namespace

void UICount::onCreate() {
    if (!notGlobal) countList.push_back(this);
}

void UICount::onDestroy() {
    // Clears out entries whose counter is already gone as well as this one.
    std::erase_if(countList, [this](const Ref<UICount>& one) { return !one || one == this; });
}

// The values go in with a time of 0, which sets the number without sliding the counter in.
void UICount::onStart() {
    placeOffScreen();
    if (notGlobal || !Inventory::instance) return;
    Inventory& inventory = *Inventory::instance;
    inventory.SetUiCounter(id, this);
    // A display that comes with a new level starts with what the player has.
    if (id == "souls") UpdateCount(inventory.GetSoulCount(), 0);
    if (id == "seeds") UpdateCount(inventory.GetSeedCount(), 0);
}

// --- Showing

void UICount::UpdateCount(int newCount, float timeToShow) {
    const int difference = newCount - std::exchange(realCount, newCount);
    if (timeToShow > 0) slideIn(timeToShow);
    if (!std::exchange(init, true)) {  // what he has had for long isn't counted up
        count = float(newCount);
        if (counter) counter->text = std::to_string(newCount);
        return;
    }
    if (!addText) return;
    alphaTimer = timeToShow / 2;
    // Changes add up until the text has faded out: from 10 to 13 it says +3, and at 15 soon after
    // it says +5. fadeDifference then sets the sum back to 0.
    addCount += difference;
    addText->text = addCount == 0 ? "" : text::join(addCount > 0 ? "+" : "", addCount);
}

void UICount::slideIn(float time) {
    if (UI_Canvas::IsUIHiddenDebug()) return;
    if (UI_Control::instance && UI_Control::instance->IsHiddenDebug()) return;
    xOffset = 0;
    // Each other counter that shows in the first column pushes this one by maxOffsetX, so one such
    // counter puts it at -125 by default.
    for (UICount& other : living(countList)) {
        if (&other == this || !other.IsShowing() || other.IsOffset()) continue;
        xOffset += maxOffsetX;
        other.ResetShowTimer(time);  // those that show together go together
    }
    // A hidden counter starts below its new column and rises straight up; one that shows already
    // glides over from where it is.
    if (!IsShowing()) placeOffScreen();
    showTimer = time;
}

void UICount::placeOffScreen() {
    if (moveable) moveable->setPlace({xOffset, offScreenY});
}

// One that shows keeps its column and just gets a new time.
void UICount::Show(float time) { IsShowing() ? ResetShowTimer(time) : slideIn(time); }

void UICount::Show(std::string_view name, float time) {
    for (UICount& one : living(countList))
        if (one.object().name == name) one.Show(time);
}

void UICount::ShowAll(float time) {
    for (UICount& one : living(countList)) one.slideIn(time);
}

// Puts the counters below at once, without the slide down that a timer running out gives.
void UICount::ForceHideAll() {
    for (UICount& one : living(countList)) {
        one.showTimer = 0;
        one.placeOffScreen();
    }
}

// --- Each frame

void UICount::onFrame() {
    if (notGlobal && Inventory::instance) {
        const int souls = Inventory::instance->GetSoulCount();
        if (std::exchange(lastCount, souls) != souls) UpdateCount(souls, 0);
    }
    const float time = Clock::unscaledFrameTime();
    move(time);
    fadeDifference(time);
    countOn(time);
}

void UICount::move(float time) {
    const Vec2 target{xOffset, IsShowing() ? 0 : offScreenY};
    countDown(showTimer, time);
    // Covers a share of the way that is left, so it slows towards the end: in a frame of 0.02 s
    // that is 5 * 0.02, a tenth.
    if (moveable) moveable->setPlace(blend(moveable->place(), target, easing * time));
}

void UICount::fadeDifference(float time) {
    if (alphaTimer > 0) {
        countDown(alphaTimer, time);
        addAlpha = blend(addAlpha, 1.0f, easing * time);
    } else {
        // Falls evenly, from full to nothing in one second, whereas it comes in by easing.
        addAlpha = std::max(addAlpha - time, 0.0f);
        if (addAlpha == 0) addCount = 0;
    }
    if (addText) addText->colour = Colour::white.withAlpha(addAlpha);
}

void UICount::countOn(float time) {
    constexpr float lerpSpeed = 6;
    constexpr float beyond = 0.25f;  // else a count from below would never reach its last number
    // Done as soon as the whole numbers agree, since the text already shows that number. From 0 to
    // 10 the count heads for 10.25 and settles on 10 once it has passed it.
    if (int(count) == realCount) {
        count = float(realCount);
        return;
    }
    count = blend(count, float(realCount) + beyond, lerpSpeed * time);
    if (counter) counter->text = std::to_string(int(count));
}
