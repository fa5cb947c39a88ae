/*
 * Two kinds of pipe throw slimes out along their forward axis while they are unlocked, with a
 * random pause between throws. SlimeSpawn recounts its living slimes in each open step and picks a
 * size that still fits; SlimeSpawnFixed goes through its list once and then falls silent. Both
 * restart their timer before they throw.
 */
#include "game/enemies/slimes/slime_spawn.h"

#include "game/core/spawn_part.h"
#include "game/enemies/slimes/ai_slime.h"
#include "game/rooms/game_room.h"

COMPONENT(SlimeSpawn, BaseLock,
          FIELDS(slime1Prefab, slime2Prefab, slime4Prefab, maxSlimeCount, maxSlimeSize,
                 minTimeBetweenSpawn, maxTimeBetweenSpawn))
COMPONENT(SlimeSpawnFixed, BaseLock, FIELDS(slimeList, minTimeBetweenSpawn, maxTimeBetweenSpawn))

namespace {

/// None when what comes out is no slime.
AI_Slime* throwOut(const SceneObject& pipe, const Ref<SceneObject>& what, Quat rotation,
                   SceneObject* parent) {
    constexpr float speed = 10;
    auto* slime = spawnPart<AI_Slime>(what, pipe.position() + pipe.forward(), rotation, parent);
    if (slime) slime->PipeSpawn(pipe.forward() * speed);
    return slime;
}

}  // namespace

// --- SlimeSpawn

void SlimeSpawn::onStart() {
    for (AI_Slime* slime : object().getAllInChildren<AI_Slime>()) slimeList.emplace_back(slime);
    recount();
    // The first slime has to wait too, whereas SlimeSpawnFixed starts at 0 and throws in its first
    // open step.
    timer = chance().range(minTimeBetweenSpawn, maxTimeBetweenSpawn);
}

void SlimeSpawn::recount() {
    // Dropped first, because the loop below reads through each reference.
    std::erase_if(slimeList, [](const auto& slime) { return !slime || !slime->IsAlive(); });
    currentSlimeCount = 0;
    for (const Ref<AI_Slime>& slime : slimeList) currentSlimeCount += slime->slimeAmount;
}

void SlimeSpawn::onStep() {
    if (!unlocked) return;
    recount();
    if (timer > 0) {
        countDown(timer, Clock::stepTime);
        return;
    }
    timer = chance().range(minTimeBetweenSpawn, maxTimeBetweenSpawn);
    release();
}

Ref<SceneObject> SlimeSpawn::choose() const {
    // By the defaults, with 1 of 4 taken, room is 3: a draw of 31 or more gives size 2, a lower
    // one size 1. With room for 4, 51 and up gives size 4, 21 to 50 size 2, the rest size 1.
    const int room = std::min(maxSlimeSize, maxSlimeCount - currentSlimeCount);
    const int draw = chance().range(0, 100);
    if (room <= 0) return nullptr;
    if (room >= 4 && draw >= 51) return slime4Prefab;
    if (room >= 4) return draw >= 21 ? slime2Prefab : slime1Prefab;
    return room >= 2 && draw >= 31 ? slime2Prefab : slime1Prefab;
}

void SlimeSpawn::release() {
    AI_Slime* slime = throwOut(object(), choose(), noTurn, nullptr);
    if (!slime) return;
    currentSlimeCount += slime->slimeAmount;
    slimeList.emplace_back(slime);
}

// --- SlimeSpawnFixed

void SlimeSpawnFixed::onStep() {
    if (!unlocked) return;
    if (timer > 0) {
        countDown(timer, Clock::stepTime);
        return;
    }
    timer = chance().range(minTimeBetweenSpawn, maxTimeBetweenSpawn);
    if (index < int(slimeList.size()))
        throwOut(object(), slimeList[std::size_t(index++)], object().rotation(),
                 GameRoom::GetCurrentContents());
}
