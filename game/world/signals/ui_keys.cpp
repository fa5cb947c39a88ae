/*
 * Shows held keys as icons that grow and shrink. In each frame UI_Keys compares every icon's index
 * with the number of keys held and passes the answer to Show; the icon's own onFrame then moves
 * tween towards 1 or 0 and scales the image by the curve for that direction.
 */
#include "game/world/signals/ui_keys.h"

#include "engine/ui/image.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/world/signals/collectable_key.h"

COMPONENT(UIKeyIcon, Component, FIELDS(curve, fadeCurve, showTime))
COMPONENT(UI_Keys, Component, FIELDS(currentType))

void UIKeyIcon::onStart() {
    need(*this, image);
    scale(0);
}

void UIKeyIcon::scale(float size) { image->object().setLocalScale(Vec3(size)); }

void UIKeyIcon::onFrame() {
    constexpr float fadeTime = 0.15f;
    if (tween == (showing ? 1 : 0)) return;
    // A share of the way per frame: with a showTime of 1, a frame of 0.02 s adds 0.02.
    tween =
        moveTowards(tween, showing ? 1 : 0, Clock::frameTime() / (showing ? showTime : fadeTime));
    scale(showing ? curve(tween) : fadeCurve(tween));
}

void UI_Keys::onStart() {
    for (UIKeyIcon* icon : object().getAllInChildren<UIKeyIcon>()) icons.push_back(icon);
    checkKeys();
}

void UI_Keys::checkKeys() {
    const int held = CollectableKey::KeyCount(currentType);
    for (int i = 0; i < int(icons.size()); ++i)
        if (icons[std::size_t(i)]) icons[std::size_t(i)]->Show(i < held);
    // Read after the count, so a new kind of key shows from the next check on.
    if (EnvironmentMeshControl::instance)
        currentType = EnvironmentMeshControl::instance->sceneKeyType;
}
