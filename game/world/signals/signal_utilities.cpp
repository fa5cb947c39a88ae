/*
 * Small named operations that pass one effect on to another object: switching it on, spawning a
 * copy, sending a message. Two components also act by themselves: ObjectActivator counts frames
 * down to its own ForceOn, and WetDryTester polls two keys until one is unlocked, then switches
 * itself off.
 */
#include "game/world/signals/signal_utilities.h"

#include "engine/core/living.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"

COMPONENT(SignalActivator, Component, FIELDS(obj) CALLS(ActivateObject))
COMPONENT(SignalSpawner, Component, FIELDS(templateToSpawn) CALLS(Spawn))
COMPONENT(MessageDiverter, Component, FIELDS(message, target) CALLS(DivertMessage))
COMPONENT(ObjectActivator, Component, FIELDS(objects, framesToWait) CALLS(ForceOn))
COMPONENT(WetDryTester, Component, FIELDS(unlockKeyId, wetKey, dryKey, wetObject, dryObject))

void SignalActivator::ActivateObject() {
    if (obj) obj->setOn(true);
}

void SignalSpawner::Spawn() { spawn(templateToSpawn, object().position(), object().rotation()); }

void MessageDiverter::DivertMessage() {
    if (target) target->send(message, {}, Receiver::required);
}

void ObjectActivator::onFrame() {
    // Fires from here once: 3 counts down 2, 1, 0 and fires in the third frame, while 0 fails the
    // first test.
    if (framesToWait > 0 && --framesToWait == 0) ForceOn();
}

void ObjectActivator::ForceOn() {
    for (SceneObject& one : living(objects)) one.setOn(true);
}

void WetDryTester::onStep() {
    if (!GameSave::currentSave || !GameSave::currentSave->IsKeyUnlocked(unlockKeyId)) return;
    const auto showOnce = [this](const Ref<BaseKey>& key, const Ref<SceneObject>& shown) {
        if (!key || key->IsLocked()) return;
        if (shown) shown->setOn(true);
        // This doesn't end onStep: if both keys are open in the same step, both objects are shown.
        setEnabled(false);
    };
    showOnce(wetKey, wetObject);
    showOnce(dryKey, dryObject);
}
