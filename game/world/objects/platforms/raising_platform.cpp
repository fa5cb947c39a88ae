/*
 * Moves a platform between two points as its lock opens and closes. Each step advances tween,
 * derives the glow from it and then places the platform and its bottom part. When the lock changes
 * midway, tween just runs back from where it is.
 */
#include "game/world/objects/platforms/raising_platform.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/sound_engine.h"
#include "game/world/objects/platforms/carry.h"

COMPONENT(RaisingPlatform, BaseLock,
          FIELDS(point1, point2, curve, maxTime, bottomPart, maxBotDistance, stickTime, meshes,
                 maxGlow, invertGlowDirection, moveUpSound, moveDownSound, tween))

void RaisingPlatform::onStart() {
    // Kept as positions, since points that hang on the platform would move along with it.
    p1 = point1 ? point1->position() : object().position();
    p2 = point2 ? point2->position() : object().position();
    if (bottomPart) bottomStartPos = bottomPart->position();
    if (invertLock) tween = 1;
}

void RaisingPlatform::onStep() {
    travel();
    showGlow();
    const Vec3 place = blend(p1, p2, curve(tween));
    carryTo(object(), place);
    if (bottomPart) moveBottomPart(place);
}

void RaisingPlatform::travel() {
    const float end = unlocked ? 1 : 0, start = 1 - end;
    countDown(shakeTween, Clock::stepTime);
    if (tween == end || shakeTween > 0) return;
    // Heard only as it leaves an end; turning round midway is silent.
    if (tween == start) SoundEngine::Event(unlocked ? moveUpSound : moveDownSound, &object());
    tween = moveTowards(tween, end, Clock::stepTime / maxTime);
}

void RaisingPlatform::showGlow() {
    constexpr float speed = 10, dark = 0.2f;
    const float arrived = invertGlowDirection ? 1 - tween : tween;
    glow = moveTowards(glow, arrived == 1 ? 1 : 0, speed * Clock::stepTime);
    // One half follows the way, the other flares up on arrival: midway it is (0.5 - 0.2 + 0) / 2 =
    // 0.15 of maxGlow, at the end it grows to (0.8 + 1) / 2 = 0.9.
    const float share = (std::max(0.0f, arrived - dark) + glow) / 2;
    for (MeshRenderer& one : living(meshes)) one.properties.set("_Glow", maxGlow * share);
}

void RaisingPlatform::moveBottomPart(Vec3 place) {
    const float highest = bottomStartPos.y + maxBotDistance;
    if (std::exchange(above, place.y > highest) != above) shakeTween = stickTime;
    // Only the height is capped; sideways the part still goes along with the platform.
    place.y = std::min(place.y, highest);
    carryTo(*bottomPart, place);
}
