/*
 * Runs a pipe as a cycle that the blob and three timers hold between them. While the blob is off
 * the pipe waits; once it is on it slides, then swells, and release turns it off again, which
 * starts the next wait.
 */
#include "game/enemies/slimes/sludge_spawner.h"

#include "game/core/spawn_part.h"
#include "game/enemies/slimes/ai_sludge_brain.h"

COMPONENT(SludgeSpawner, Component,
          FIELDS(sludgePrefab, spawnSpeed, pipeLength, maxSpawnCount, timeToWait, blob, scaleCurve,
                 holdTime, shakeTime))

namespace {
constexpr float blobScale = 1.9f;
}

void SludgeSpawner::onStart() { need(*this, blob); }

void SludgeSpawner::onStep() {
    std::erase_if(sludgeList, [](const auto& sludge) { return !sludge; });
    if (!blob->isOn()) return wait();
    if (releaseTimer > 0) return slide();
    if (shakeTimer > 0) swell();
}

void SludgeSpawner::wait() {
    // At the limit the wait stands still, and goes on from there once a sludge is gone.
    if (int(sludgeList.size()) >= maxSpawnCount) return;
    timer += Clock::stepTime;
    if (timer < timeToWait) return;
    timer = 0;
    releaseTimer = holdTime;
    blob->setPosition(object().position() + axis::up);
    blob->setLocalScale(Vec3(blobScale));
    blob->setOn(true);
}

void SludgeSpawner::slide() {
    countDown(releaseTimer, Clock::stepTime);
    // With pipeLength 2, holdTime 1 and 0.25 seconds left, way is 1.5.
    const float way = pipeLength * (1 - releaseTimer / holdTime);
    blob->setPosition(object().position() + object().forward() * way + axis::up);
    // Kept full during the slide, so that swelling follows when it ends.
    shakeTimer = shakeTime;
}

void SludgeSpawner::swell() {
    const bool isOver = countDown(shakeTimer, Clock::stepTime);
    blob->setLocalScale(Vec3(scaleCurve(1 - shakeTimer / shakeTime) + blobScale));
    if (isOver) release();
}

void SludgeSpawner::release() {
    // Comes before the early returns, so the cycle goes on even when no sludge comes out.
    blob->setOn(false);
    if (!sludgePrefab) return;
    logInfo("SPAWN SLUDGE");
    auto* sludge = spawnPart<AI_SludgeBrain>(sludgePrefab,
                                             object().position() + object().forward() * pipeLength,
                                             noTurn, object().parent());
    if (!sludge) return;
    sludgeList.emplace_back(sludge);
    sludge->Spawn(object().forward() * spawnSpeed, false);
}
