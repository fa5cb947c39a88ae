/*
 * Keeps a key unlocked while living colliders touch the plate. Trigger callbacks add to touching,
 * and onStep() turns that sum into colliderCount and begins again from 0. Once a count above 0 has
 * dropped to 0, release() raises the plate and locks the key, unless timer still runs.
 */
#include "game/world/objects/targets/pressure_plate.h"

#include "engine/physics/collider.h"
#include "game/core/sound_engine.h"

COMPONENT(PressurePlate, BaseKey, FIELDS(resetTime, relockTime, colliderCount))

namespace {

constexpr float up = 0, down = -0.08f;

bool isAlive(const Collider& other) {
    static const int corpses = layers::find("Corpses");
    return other.object().layer() != corpses;
}

}  // namespace

void PressurePlate::onStart() {
    visualPlate = object().child(0);
    move(IsUnlocked() ? down : up);
    // Counts as 1: if nobody is there, colliderCount falls to 0 in the second step and release()
    // lets the plate go.
    touching = IsUnlocked();  // who stood on it when the game was saved may be gone
}

void PressurePlate::move(float height) {
    if (visualPlate) visualPlate->setLocalPosition(axis::up * height);
}

void PressurePlate::onTriggerEnter(Collider& other) {
    onTriggerStay(other);
    if (IsUnlocked() || !isAlive(other)) return;
    logInfo("Entered collider: ", other.object().name, " count: ", touching);
    Unlock();
    timer = resetTime;
    relockTimer = relockTime;
    move(down);
    SoundEngine::Event("PanelButton", &object());
}

void PressurePlate::onTriggerStay(Collider& other) { touching += isAlive(other); }

void PressurePlate::onStep() {
    const int before = std::exchange(colliderCount, std::exchange(touching, 0));
    if (before > 0) release();
}

void PressurePlate::release() {
    if (colliderCount > 0 || timer > 0) return;
    move(up);
    Lock();
}

void PressurePlate::onFrame() {
    if (timer > 0) {
        countDown(timer, Clock::frameTime());
        // onStep() calls release() only after a count above 0, so a plate that was left while
        // timer ran has to be let go here.
        release();
    }
    if (countDown(relockTimer, Clock::frameTime())) Lock();
}
