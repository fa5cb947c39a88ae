/*
 * Blends a panel's position and size between a menu cell and its large view. Scale picks the cell
 * and opens; Close only turns the direction round, and onFrame moves tween and switches the object
 * off at the end.
 */
#include "game/ui/menu/magnifier_ui_3d.h"

#include "engine/ui/rectangle.h"

COMPONENT(MagnifierUi3D, Component, FIELDS(targetEndPos, openCurve, openTime) CALLS(Close))

void MagnifierUi3D::onStart() {
    need(*this, targetEndPos);
    init();
}

void MagnifierUi3D::init() {
    // Scale may come before onStart. Without this guard, onStart would then hide the open panel
    // and take its shrunken size for the full one.
    if (std::exchange(didInit, true)) return;
    own = object().get<Rectangle>();
    if (own) endSize = own->size;
    object().setOn(false);
    logInfo("Mag scale false start");
}

void MagnifierUi3D::Scale(Rectangle& cell) {
    init();
    logInfo("MAG SCALE START: ", cell.object().name);
    open = true;
    object().setOn(true);
    startTransform = &cell;
    tween = 0;
    pose();
}

void MagnifierUi3D::ForceClosed() {
    init();
    open = false;
    tween = 0;
    object().setOn(false);
    pose();
}

void MagnifierUi3D::onFrame() {
    constexpr float furthest = 1 + 5 * Clock::stepTime;  // the curve may swing a little longer
    const float share = Clock::unscaledFrameTime() / openTime;
    // Closing takes half the time: 0.15 seconds for an openTime of 0.3. The lower bound makes
    // tween exactly 0, which the test below relies on.
    tween = open ? std::min(tween + share, furthest) : std::max(tween - 2 * share, 0.0f);
    pose();
    if (!open && tween == 0) object().setOn(false);
}

Vec3 MagnifierUi3D::GetCalcPos() const {
    if (!startTransform) return object().position();
    return blend(startTransform->object().position(), targetEndPos->object().position(),
                 GetCurveTween());
}

void MagnifierUi3D::pose() {
    if (!startTransform || !own) return;
    object().setPosition(GetCalcPos());
    own->size = blend(startTransform->size, endSize, GetCurveTween());
}
