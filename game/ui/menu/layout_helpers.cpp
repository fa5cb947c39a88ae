/*
 * Small independent helpers for laying out menus: borders for wide screens, column widths, a
 * nudging arrow and a tooltip of two lines. The first three do their work each frame, while the
 * tooltip changes only when it is called.
 */
#include "game/ui/menu/layout_helpers.h"

#include "engine/core/living.h"
#include "engine/render/screen.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

COMPONENT(BorderControl, Component, FIELDS(limitAspect, borders, aspectFitter))
COMPONENT(UIFixColumnWidth, Component, FIELDS(columnWidthPercent, columns))
COMPONENT(UIArrow, Component, FIELDS(curve, distance, speed))
COMPONENT(Tooltip, Component, FIELDS(textLine1, textLine2) CALLS(SetLine1, SetLine2))

float BorderControl::getAspect() { return float(screen::width()) / float(screen::height()); }

void BorderControl::onFrame() {
    constexpr float widestAspect = 2;
    const bool tooWide = getAspect() > widestAspect;
    // Acts only when the screen crosses the limit, not on each frame: 2400 by 1080 is about 2.22
    // and brings the borders.
    if (limitAspect && tooWide != isLimiting) limit(tooWide);
}

void BorderControl::limit(bool on) {
    isLimiting = on;
    for (AspectFitter& fitter : living(aspectFitter)) fitter.setEnabled(on);
    if (borders) borders->setOn(on);
}

void UIFixColumnWidth::onLateFrame() {
    const Rectangle* table = object().get<Rectangle>();
    // Stops at the shorter list. The widths are shares of 1: 0.25 of a table 800 wide gives 200.
    for (std::size_t i = 0; table && i < columns.size() && i < columnWidthPercent.size(); ++i)
        if (columns[i]) columns[i]->size = {table->width() * columnWidthPercent[i], 0};
}

void UIArrow::onStart() { startPos = object().localPosition(); }

void UIArrow::onFrame() {
    tween += Clock::unscaledFrameTime() * speed;
    // Keeps the remainder, so the rhythm doesn't drift: 1.03 goes on at 0.03.
    if (tween > 1) tween -= 1;
    object().setLocalPosition(startPos - axis::right * distance * curve(tween));
}

void Tooltip::SetLine1(const std::string& line) {
    if (textLine1) textLine1->text = line;
}
void Tooltip::SetLine2(const std::string& line) {
    if (textLine2) textLine2->text = line;
}
