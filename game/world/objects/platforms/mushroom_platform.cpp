/*
 * Holds two groups of mushrooms at opposite heights and swaps them at a blow. The blow flips the
 * shared currentType and sets the goal of each living mushroom in the shared list; onStep then
 * eases the stem towards that goal and carries the cap along. A mushroom joins the list in onStart
 * and leaves it in onDestroy.
 */
#include "game/world/objects/platforms/mushroom_platform.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/world/objects/platforms/carry.h"

COMPONENT(MushroomPlatform, Damageable,
          FIELDS(platform, stem, speed, minHeight, maxHeight, group) CALLS(GrowUp, DropDown))

void MushroomPlatform::onStart() {
    Damageable::onStart();
    mushroomList.push_back(this);
    up = currentType == group;
    yScale = up ? maxHeight : minHeight;
    stand(true);
}

void MushroomPlatform::onDestroy() {
    std::erase_if(mushroomList, [this](const auto& one) { return !one || one == this; });
}

void MushroomPlatform::FlipMushrooms() {
    currentType = !currentType;
    for (MushroomPlatform& one : living(mushroomList)) one.up = currentType == one.group;
}

bool MushroomPlatform::ReceiveDamage(const Hit&) {
    constexpr float oneBlow =
        0.15f;  // a bomb strikes it and bursts, a hammer shakes the ground first
    // Without this pause a second hit from the same blow would swap the groups straight back.
    if (IsInvul()) return true;
    invulTimer = oneBlow;
    logInfo("Hit SHROOM");
    FlipMushrooms();
    return true;
}

void MushroomPlatform::onStep() {
    Damageable::onStep();
    countDown(invulTimer, Clock::stepTime);
    // Covers a share of what is left, so it slows down near the end: at speed 4 and a step of 0.02
    // seconds that is 8 percent, from 0.3 towards 1 first to 0.356.
    const float next = blend(yScale, up ? maxHeight : minHeight, speed * Clock::stepTime);
    // Only sinking is held up. yScale stays as it is, and the next step tries again.
    if (next < yScale && isSomebodyBelow(next)) return;
    yScale = next;
    stand(false);
}

/// Whoever strikes it may stand below its cap, which would press him into the ground.
bool MushroomPlatform::isSomebodyBelow(float height) const {
    const auto* cap = platform ? platform->get<BoxCollider>() : nullptr;
    return cap && wouldEnclose(*cap, {capPlace(height), platform->rotation()});
}

Vec3 MushroomPlatform::capPlace(float height) const {
    constexpr float stemHeight = 4;
    return object().pointToWorld(axis::up * stemHeight * height);
}

void MushroomPlatform::stand(bool atOnce) {
    if (stem) stem->setLocalScale({1, yScale, 1});
    if (!platform) return;
    if (atOnce)
        platform->setPosition(capPlace(yScale));
    else
        carryTo(*platform, capPlace(yScale));
}
