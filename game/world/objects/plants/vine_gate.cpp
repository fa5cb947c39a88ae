/*
 * Opens a gate of vines in turn and keeps its state in the box: enabled means closed. onStart
 * gives out the delays, doUnlock opens the vines without one and frees the way at once, and
 * onFrame opens the others as their delays run out. Spent delays stay at 0, so doLock and later
 * doUnlock calls move those vines together.
 */
#include "game/world/objects/plants/vine_gate.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/core/base_key.h"

COMPONENT(VineGate, BaseLock, FIELDS(vineDelay))

void VineGate::onStart() {
    need(*this, box);
    for (Animator* anim : object().getAllInChildren<Animator>()) {
        anim->keepStateWhenOff = true;
        vines.push_back({anim});
    }
    // With three vines and 0.25 seconds the delays are 0.5, 0.25 and 0, so the last one opens
    // first.
    for (std::size_t i = 0; i < vines.size(); ++i)
        vines[i].delay = float(vines.size() - 1 - i) * vineDelay;
    const bool isOpen = shouldUnlock();
    if (isOpen) forceOpen();
    logInfo("VINE GATE UNLOCKED?: ", isOpen ? "True" : "False");
    for (BaseKey& one : living(key)) logInfo(" - key: ", one.object().name);
}

bool VineGate::blocks() const { return box->isEnabled(); }

void VineGate::show(const Vine& vine, bool isOpen) {
    if (vine.anim) vine.anim->setBool("gate_open", isOpen);
}

void VineGate::forceOpen() {
    if (!blocks()) return;
    for (Vine& vine : vines) {
        vine.delay = 0;
        if (vine.anim) vine.anim->play("Gate_Open");
        show(vine, true);
    }
    box->setEnabled(false);
}

void VineGate::doUnlock() {
    if (!blocks()) return;
    for (const Vine& vine : vines)
        if (vine.delay <= 0) show(vine, true);
    box->setEnabled(false);
}

void VineGate::onFrame() {
    BaseLock::onFrame();
    // Delays stand still while the gate is closed; if it closes half way, the rest run on at the
    // next opening.
    if (blocks()) return;
    for (Vine& vine : vines)
        if (countDown(vine.delay, Clock::frameTime())) show(vine, true);
}

/// After the first opening they close and open all at once.
void VineGate::doLock() {
    if (blocks()) return;
    for (const Vine& vine : vines)
        if (vine.delay <= 0) show(vine, false);
    box->setEnabled(true);
}

void VineGate::onEnable() {
    if (unlocked)
        for (const Vine& vine : vines) show(vine, true);
}
