/*
 * Moves an icon between a small plain look and a large coloured one. SetHighlighted only sets the
 * goal and the dot; onFrame carries the tween towards it, and show turns the result into size and
 * colours. An upgrade swaps the picture and starts the tween from 0.
 */
#include "game/ui/hud/dpad_selection_icon.h"

#include "engine/core/living.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"

COMPONENT(DpadSelectionIcon, Component,
          FIELDS(weaponId, baseSize, maxSize, curve, tweenTime, icon, iconUpgraded, dot, border,
                 baseColor, highlightColor, upgradedHighlightColor))

void DpadSelectionIcon::onStart() {
    need(*this, border, dot, icon);
    border->colour = baseColor;
}

void DpadSelectionIcon::SetHighlighted(bool value) {
    highlighted = value;
    dot->setEnabled(value);
}

// The highlight itself stays set, so an icon that is still selected grows again from the next
// frame on.
void DpadSelectionIcon::ForceOff() {
    tween = 0;
    show(0);
}

// Once the upgraded icon has taken over, the plain one stays off whatever is passed.
void DpadSelectionIcon::SetUnlocked(bool value) {
    const bool isReplaced = isUpgraded && iconUpgraded;
    icon->setEnabled(value && !isReplaced);
}

void DpadSelectionIcon::SetUpgraded() {
    if (std::exchange(isUpgraded, true)) return;
    logInfo("Set Upgraded: ", object().name);
    tween = 0;
    if (!iconUpgraded) return;
    iconUpgraded->setEnabled(true);
    icon->setEnabled(false);
}

void DpadSelectionIcon::onFrame() {
    if (tween == (highlighted ? 1 : 0)) return;
    tween = moveTowards(tween, highlighted ? 1 : 0, Clock::frameTime() / tweenTime);
    // The way back runs the curve mirrored: at a tween of 0.75 it reads the curve at 0.25 and
    // takes that from 1. The clamp keeps a curve that overshoots from pushing the share out of 0
    // to 1.
    show(highlighted ? curve(tween) : 1 - clamp01(curve(1 - tween)));
}

void DpadSelectionIcon::show(float share) {
    if (Rectangle* rectangle = object().get<Rectangle>())
        rectangle->size = blend(baseSize, maxSize, share);
    const Colour lit = isUpgraded ? upgradedHighlightColor : highlightColor;
    for (Image& image : living({icon, iconUpgraded})) image.colour = blend(baseColor, lit, share);
    border->colour = blend(baseColor, highlightColor, share);
}
