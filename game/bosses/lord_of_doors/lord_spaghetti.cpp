/*
 * Flies a lead bone through a list of points while the whole body stretches and gains speed, then
 * shrinks it to nothing at the last one. onStart copies the points into posList; each frame steers
 * to posList[index] and raises index on arrival, and once index passes the end, vanish takes over.
 * The glow rises from the second last point on.
 */
#include "game/bosses/lord_of_doors/lord_spaghetti.h"

#include "engine/core/living.h"
#include "engine/render/drawable.h"
#include "engine/render/line_renderer.h"

COMPONENT(LodSpaghetti, Component,
          FIELDS(pointList, moveBone, speed, maxSpeed, trackingSpeed, scaleSpeed, baseScale,
                 stretchScale, index) CALLS(SetCracks))

void LodSpaghetti::SetCracks(float c) {
    // Marks the value as given, so an onStart that comes later does not replace it with 1. It
    // becomes visible at the next show().
    didSetCracks = true;
    cracks = c;
}

void LodSpaghetti::onStart() {
    constexpr float firstRise = 25;
    need(*this, moveBone);
    for (SceneObject& point : living(pointList)) posList.push_back(point.position());
    if (posList.empty()) logError(path(), ": it has no way to fly");
    // The first point's own position is replaced, so the flight begins with a rise of 25 above the
    // start.
    if (!posList.empty()) posList[0] = object().position() + axis::up * firstRise;
    for (Drawable* one : object().getAllInChildren<Drawable>(true)) renderlist.push_back(one);
    show();
    if (!didSetCracks) cracks = 1;
}

void LodSpaghetti::onFrame() {
    if (posList.empty()) return;
    constexpr float arrived = 4;
    const float time = Clock::frameTime();
    const int count = int(posList.size());
    if (pointList.back()) posList.back() = pointList.back()->position();
    if (index >= count) return vanish(time);
    stretch(time);
    const bool isEnding = index >= count - 2;
    flyTowards(posList[std::size_t(index)], time);
    // diff was measured before this frame's move, so arrival is noticed one frame late at most.
    if (length(diff) < arrived) ++index;
    if (isEnding) glowUp(time);
}

void LodSpaghetti::vanish(float time) {
    constexpr float gone = 0.01f;
    flyTowards(posList.back(), time);
    // Each blend takes off a share of what is left, so the scale nears zero without quite reaching
    // it; hence the threshold.
    moveBone->setLocalScale(blend(moveBone->localScale(), Vec3(0), time * scaleSpeed * 2));
    glowUp(time);
    if (length(moveBone->localScale()) >= gone) return;
    object().send("ForceOn");
    object().setOn(false);
}

void LodSpaghetti::stretch(float time) {
    // Fully stretched after two seconds. vanish does not come through here and keeps the last
    // useSpeed.
    if (scaleTween < 1) scaleTween += time * 0.5f;
    object().setLocalScale(blend(baseScale, stretchScale, scaleTween));
    useSpeed = blend(speed, maxSpeed, scaleTween) * 1.5f;
}

void LodSpaghetti::flyTowards(Vec3 goal, float time) {
    diff = goal - moveBone->position();
    dir = blend(dir, unit(diff), time * trackingSpeed);
    // The pace grows with the square: a useSpeed of 20 gives 10 units a second, 40 gives 40.
    moveBone->setPosition(moveBone->position() + unit(dir) * useSpeed * useSpeed / 40.0f * time);
}

void LodSpaghetti::glowUp(float time) {
    glow += 2 * time;
    show();
}

void LodSpaghetti::show() {
    static const ValueName glowing = "_Glow", cracked = "_CrackAmount";
    for (Drawable& one : living(renderlist)) {
        one.properties.set(glowing, glow);
        if (!one.object().get<TrailRenderer>()) one.properties.set(cracked, cracks);
    }
}
