/*
 * Keys that work out their own flag, and two components beside them. The keys look at their
 * sources in onStep, the area key also in its trigger calls, and change through Lock and Unlock or
 * by loading their state. KeyLightChain links timers so that light runs from one to the next, and
 * KeyCountActivator picks an object by a counter when it is enabled.
 */
#include "game/world/signals/derived_keys.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/rooms/light_night.h"

COMPONENT(CombinedKey, BaseKey, FIELDS(keys, realKeys, orMode))
COMPONENT(CounterKey, BaseKey,
          FIELDS(otherKeys, requiredCount, updateEachFrame) CALLS(IncreaseAndWriteKey))
COMPONENT(StringKey, BaseKey)
COMPONENT(KeyTimer, BaseKey, FIELDS(delay, targetKey, glowMaterial))
COMPONENT(KeyLightChain, Component)
COMPONENT(TimedToggleKey, BaseKey, FIELDS(startKey, maxTime))
COMPONENT(DayKey, BaseKey)
COMPONENT(PlayerAreaTriggerKey, BaseKey, FIELDS(lockOnLeave, lockOnDamage, lockOnEnter))
COMPONENT(KeyCountActivator, Component, FIELDS(countKeyId, objects))

// --- From other keys and the record

void CombinedKey::onStep() {
    // There is no Lock here, so the key stays unlocked when its sources lock again.
    if (checkUnlocked()) Unlock();
}

bool CombinedKey::checkUnlocked() const {
    // The record's flags are asked first, then the keys themselves; the first that equals orMode
    // decides. With both lists empty the result is true, or false in orMode.
    for (const SaveKey& one : keys)
        if (GameSave::GetSaveData()->IsKeyUnlocked(one) == orMode) return orMode;
    for (BaseKey& one : living(realKeys))
        if (one.active == orMode) return orMode;
    return !orMode;
}

void CounterKey::onStep() {
    if (updateEachFrame) loadState();
}

void CounterKey::loadState() {
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    // Starts from the record at each load, so repeated loads don't add up: a counter of 2 and one
    // unlocked flag make 3.
    currentCount = uniqueId.empty() ? 0 : save->GetCountKey(uniqueId);
    for (const SaveKey& one : otherKeys)
        if (!one.empty() && save->IsKeyUnlocked(one)) ++currentCount;
    active = currentCount >= requiredCount;
}

void CounterKey::IncreaseAndWriteKey() {
    if (!uniqueId.empty()) GameSave::GetSaveData()->IncreaseCountKey(uniqueId, 1);
}

void KeyCountActivator::onEnable() {
    logInfo("ENABLED");
    if (!GameSave::currentSave) return;
    const int count = GameSave::currentSave->GetCountKey(countKeyId);
    logInfo("KeyCount: ", countKeyId, " count: ", count);
    // A count outside the list switches every object off.
    for (int i = 0; i < int(objects.size()); ++i)
        if (const Ref<SceneObject>& one = objects[std::size_t(i)]) one->setOn(i == count);
}

// --- From time

void KeyTimer::onStart() {
    theRenderer = object().get<MeshRenderer>();
    if (theRenderer) oldMat = theRenderer->materials[0];
    if (IsLocked()) return;
    timer = 1;  // full, as the player left it: it drains again
    Unlock();
}

void KeyTimer::onStep() {
    // The share of the way done in one step: a delay of 2 and steps of 0.02 give 0.01, so about
    // 100 steps fill it. Without a delay one step is enough.
    const float part = delay > 0 ? Clock::stepTime / delay : 1;
    if (targetKey && targetKey->active && overrideTimer <= delay) {
        if (timer < 1) {
            timer = std::min(timer + part, 1.0f);
            if (timer == 1) Unlock();
        }
        // A timer that follows itself fills, stays full for delay seconds and then drains, though
        // its own flag is still set: overrideTimer stays past delay until Lock or Unlock clears
        // it.
        if (timer == 1 && targetKey == this) overrideTimer += Clock::stepTime;
    } else if (countDown(timer, part)) {
        Lock();
    }
}

void KeyTimer::Unlock() {
    BaseKey::Unlock();
    if (theRenderer && glowMaterial) theRenderer->setMaterial(glowMaterial);
    overrideTimer = 0;
}

void KeyTimer::Lock() {
    BaseKey::Lock();
    if (theRenderer) theRenderer->setMaterial(oldMat);
    overrideTimer = 0;
}

void KeyLightChain::onStart() {
    KeyTimer* before = nullptr;
    // The first one keeps the target it has.
    for (KeyTimer* one : object().getAllInChildren<KeyTimer>()) {
        if (before) one->targetKey = before;
        before = one;
    }
}

void TimedToggleKey::onStep() {
    if (startKey && startKey->IsLocked()) return;
    timer += Clock::stepTime;
    if (timer <= maxTime) return;
    // Keeps what is over, so that the changes don't drift: 1.02 with a maxTime of 1 goes on from
    // 0.02.
    timer -= maxTime;
    active ? Lock() : Unlock();
}

void DayKey::onStep() {
    // The flag is out of date when it equals nightTime: unlocked at night, or locked by day.
    if (active == LightNight::nightTime) active ? Lock() : Unlock();
}

// --- From the player's place

void PlayerAreaTriggerKey::onTriggerEnter(Collider& other) {
    if (other.object().tag != "Player") return;
    if (lockOnEnter) {
        Lock();
    } else {
        logInfo("BATTLETEST: Unlock trigger");
        Unlock();
    }
    if (PlayerGlobal::instance) hp = PlayerGlobal::instance->GetHealth();
}

void PlayerAreaTriggerKey::onTriggerExit(Collider& other) {
    if (lockOnLeave && other.object().tag == "Player") Lock();
}

void PlayerAreaTriggerKey::onStep() {
    // Measured against the health at the last entry, so leaving the area doesn't end the watch.
    if (lockOnDamage && PlayerGlobal::instance && PlayerGlobal::instance->GetHealth() < hp) Lock();
}
