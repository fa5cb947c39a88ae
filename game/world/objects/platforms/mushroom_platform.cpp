#include "game/world/objects/platforms/mushroom_platform.h"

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
    for (const Ref<MushroomPlatform>& one : mushroomList)
        if (one) one->up = currentType == one->group;
}

bool MushroomPlatform::ReceiveDamage(float, float, Vec3, Vec3, DamageType, float) {
    logInfo("Hit SHROOM");
    FlipMushrooms();
    return true;
}

void MushroomPlatform::onStep() {
    Damageable::onStep();
    yScale = blend(yScale, up ? maxHeight : minHeight, speed * Clock::stepTime);
    stand(false);
}

void MushroomPlatform::stand(bool atOnce) {
    constexpr float stemHeight = 4;
    if (stem) stem->setLocalScale({1, yScale, 1});
    if (!platform) return;
    const Vec3 place = object().pointToWorld(axis::up * stemHeight * yScale);
    if (atOnce)
        platform->setPosition(place);
    else
        carryTo(*platform, place);
}
