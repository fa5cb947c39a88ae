#include "game/world/objects/drop_soul.h"

#include "engine/render/particle_system.h"
#include "game/actors/movement/footing.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/weapons/inventory.h"

COMPONENT(DropSoul, Component, FIELDS(soulValue, movementTween, timeToMove, minRange))

void DropSoul::onStart() {
    constexpr float acrossWater = 12;
    if (!isFooting(object().position() - axis::up)) minRange = std::max(minRange, acrossWater);
}

void DropSoul::onFrame() {
    constexpr float shrinkTime = 0.4f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const Vec3 goal = player ? player->object().position() + axis::up : object().position();
    if (destroyTimer > 0) {
        const bool isOver = countDown(destroyTimer, Clock::frameTime() / shrinkTime);
        object().setPosition(goal);
        object().setLocalScale(Vec3(destroyTimer));
        if (isOver) object().destroy();
    } else if (!player) {
        return;
    } else if (isMoving) {
        tween += Clock::frameTime() / timeToMove;
        object().setPosition(blend(startPos, goal, movementTween(tween)));
        if (tween >= 1) collect();
    } else if (distance(player->object().position(), object().position()) < minRange) {
        startPos = object().position();
        isMoving = true;
        SoundEngine::Event("SoulPull", &object());
    }
}

void DropSoul::collect() {
    SoundEngine::Event("SoulCollect", &object());
    for (ParticleSystem* particles : object().getAllInChildren<ParticleSystem>()) particles->stop();
    destroyTimer = 1;
    Inventory::GainSoul(soulValue);
}
