/*
 * Opens and closes a menu element over time; the mover also slides rectangles and fades a
 * background. Open and Close set timers, and onFrame waits out the delay and then turns the
 * running timer into percent. In both directions 1 means open and 0 means closed, so a close
 * counts down.
 */
#include "game/ui/menu/ui_transition.h"

#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "game/ui/menu/ui_object.h"

COMPONENT(UITransition, Component,
          FIELDS(closeCurve, openCurve, closeTime, closeDelay, openTime, openDelay))
COMPONENT(UITransition_Mover, UITransition, FIELDS(objectToMove, offScreenPos, bgColor, bgImg))

void UITransition::Open() {
    init();
    logInfo("UITRANSITION Open: ", object().name);
    if (openTimer <= 0) {
        closeTimer = 0;
        openTimer = openTime;
        delayTimer = openDelay;
    }
    object().setOn(true);
}

void UITransition::Close(UIObject* master) {
    init();
    logInfo("UITRANSITION Close: ", object().name);
    // Stops a running opening, and lets the next Open start from the beginning.
    openTimer = 0;
    targetScript = master;
    delayTimer = closeDelay;
    closeTimer = closeTime;
}

// With an openTime of 0.4 and 0.3 left, percent is 1 - 0.75 = 0.25. A time of 0 counts as finished
// and avoids the division.
void UITransition::updateOpenTransition() { percent = openTime > 0 ? 1 - openTimer / openTime : 1; }
void UITransition::updateCloseTransition() { percent = closeTime > 0 ? closeTimer / closeTime : 0; }

void UITransition::onFrame() {
    const float time = Clock::unscaledFrameTime();
    // Open and Close share this delay, and the later call sets it.
    if (delayTimer > 0) {
        delayTimer -= time;
        return;
    }
    if (closeTimer > 0) {
        closeTimer -= time;
        updateCloseTransition();
        if (closeTimer <= 0) {
            // Goes off before the listener hears of it, so a listener that opens it again isn't
            // undone.
            object().setOn(false);
            if (targetScript) targetScript->FinishedTransition();
        }
    }
    if (openTimer > 0) {
        openTimer -= time;
        updateOpenTransition();
        if (openTimer <= 0 && targetScript) targetScript->setEnabled(true);
    }
}

// --- UITransition_Mover

void UITransition_Mover::onCreate() {
    // Has to come first: the update indexes startPos, which is empty until init has sized it.
    init();
    updateOpenTransition();  // nothing opens yet: everything stands in its place
}

void UITransition_Mover::ForceReInit() {
    initialised = false;
    init();
}

void UITransition_Mover::MoveOnly(SceneObject& moved) {
    objectToMove = {moved.get<Rectangle>()};
    // Marks are paired with rectangles by index, so the second mark has to become the first.
    if (offScreenPos.size() > 1) offScreenPos = {offScreenPos[1]};
    ForceReInit();
}

void UITransition_Mover::init() {
    // The places are read once, while the rectangles stand where they belong. Reading them in
    // mid-slide would make that spot their home.
    if (std::exchange(initialised, true)) return;
    // Missing marks become empty references, which the loop skips.
    offScreenPos.resize(objectToMove.size());
    startPos.assign(objectToMove.size(), Vec2(0));
    endPos.assign(objectToMove.size(), Vec2(0));
    for (std::size_t i = 0; i < objectToMove.size(); ++i) {
        if (!objectToMove[i] || !offScreenPos[i]) continue;
        startPos[i] = objectToMove[i]->place();
        endPos[i] = offScreenPos[i]->place();
        logInfo("Get Start Pos: ", objectToMove[i]->object().name, " ", startPos[i]);
    }
}

void UITransition_Mover::updateOpenTransition() {
    UITransition::updateOpenTransition();
    for (std::size_t i = 0; i < objectToMove.size(); ++i)
        if (objectToMove[i] && offScreenPos[i])
            objectToMove[i]->setPlace(
                blend(offScreenPos[i]->place(), startPos[i], openCurve(percent)));
    drawBackground();
}

void UITransition_Mover::updateCloseTransition() {
    logTrace("CLOSE");
    UITransition::updateCloseTransition();
    // percent falls from 1 to 0 here, so the same blend order leads from startPos out to endPos.
    for (std::size_t i = 0; i < objectToMove.size(); ++i)
        if (objectToMove[i])
            objectToMove[i]->setPlace(blend(endPos[i], startPos[i], closeCurve(percent)));
    drawBackground();
}

void UITransition_Mover::drawBackground() {
    bgColor.a = percent;
    if (!bgImg) return;
    bgImg->colour = bgColor;
    bgImg->setEnabled(percent > 0);
}
