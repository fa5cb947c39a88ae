#include "game/world/objects/targets/pressure_plate.h"

#include "engine/physics/collider.h"
#include "game/core/sound_engine.h"

COMPONENT(PressurePlate, BaseKey, FIELDS(resetTime, relockTime, colliderCount))

namespace {

constexpr float up = 0, down = -0.08f;

}  // namespace

void PressurePlate::onStart() {
    visualPlate = object().child(0);
    move(IsUnlocked() ? down : up);
}

void PressurePlate::move(float height) {
    if (visualPlate) visualPlate->setLocalPosition(axis::up * height);
}

void PressurePlate::onTriggerEnter(Collider& other) {
    ++colliderCount;
    if (IsUnlocked()) return;
    logInfo("Entered collider: ", other.object().name, " count: ", colliderCount);
    Unlock();
    timer = resetTime;
    relockTimer = relockTime;
    move(down);
    SoundEngine::Event("PanelButton", &object());
}

void PressurePlate::onTriggerExit(Collider&) {
    --colliderCount;
    release();
}

void PressurePlate::release() {
    if (colliderCount > 0 || timer > 0) return;
    move(up);
    Lock();
}

void PressurePlate::onFrame() {
    if (timer > 0) {
        countDown(timer, Clock::frameTime());
        release();
    }
    if (countDown(relockTimer, Clock::frameTime())) Lock();
}

/// Who still stands on it when it comes back is counted anew.
void PressurePlate::onDisable() {
    constexpr float recount = 0.1f;  // seconds
    if (colliderCount > 0) timer = std::max(timer, recount);
    colliderCount = 0;
}
