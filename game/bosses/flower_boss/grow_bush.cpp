/*
 * Takes a bush through waiting, growing, standing and bursting. Each frame checks these in turn,
 * and the base class gets its frame only once the bush is full grown and not bursting.
 */
#include "game/bosses/flower_boss/grow_bush.h"

#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "game/core/sound_engine.h"

COMPONENT(GrowBush, Bush, FIELDS(maxGrowTime, growTween, delay) CALLS(DestroySelf))

void GrowBush::onStart() {
    Bush::onStart();
    need(*this, capsuleCollider, plantBase);
    // Unseen until its delay has passed and grow() gives it a size.
    object().setLocalScale(Vec3(0));
}

void GrowBush::PlaySound(std::string_view id, SceneObject* on) {
    soundId = id;
    flowerBoss = on;
}

void GrowBush::onFrame() {
    if (deathTimer > 0) {
        if (countDown(deathTimer, Clock::frameTime())) object().destroy();
        return;
    }
    countDown(delay, Clock::frameTime());
    if (delay > 0) return;
    // Exchanging empties the id, so it is heard once.
    if (const std::string id = std::exchange(soundId, {}); !id.empty())
        SoundEngine::Event(id, flowerBoss.get());
    if (growTimer < 1)
        grow();
    else
        Bush::onFrame();
}

void GrowBush::grow() {
    constexpr float fullSize = 1.8f;
    growTimer = std::min(growTimer + Clock::frameTime() / maxGrowTime, 1.0f);
    object().setLocalScale(Vec3(growTween(growTimer) * fullSize));
}

void GrowBush::Cut() {
    Bush::Cut();
    capsuleCollider->setEnabled(false);
}

void GrowBush::DestroySelf() {
    constexpr float time = 2;
    // A bush already cut skips the burst but still gets its two seconds.
    if (IsAlive()) explode();
    setEnabled(true);  // also one that was cut has to count its last seconds
    deathTimer = time;
}

/// All of it flies off, stump and leaves.
void GrowBush::explode() {
    Cut();
    plantBase->setEnabled(false);
}
