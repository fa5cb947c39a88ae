/*
 * Grows vines one after another and then makes them walkable. doUnlock starts the first, onStep
 * the others by way of count, and when count reaches the number of vines the box is switched on.
 * forceOpen jumps to that end at once. To these animators a grown vine is a closed gate, so
 * "gate_open" is false once it spans the gap.
 */
#include "game/world/objects/plants/vine_bridge.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "game/core/sound_engine.h"

COMPONENT(VineBridge, BaseLock, FIELDS(disableCollider))

void VineBridge::onStart() {
    need(*this, box);
    carry(false);
}

void VineBridge::findVines() {
    vines.clear();
    for (Animator* one : object().getAllInChildren<Animator>()) {
        vines.push_back(one);
        one->setBool("gate_open", true);
    }
}

/// The animators forget their state while they are off.
void VineBridge::onEnable() {
    findVines();
    if (unlocked) standGrown();
}

void VineBridge::standGrown() const {
    for (std::size_t i = 0; i < vines.size(); ++i) {
        grow(i);
        if (vines[i]) vines[i]->play("Gate_Closed");
    }
}

// Takes an index past the end, which onStep passes in its last round, and does nothing then.
void VineBridge::grow(std::size_t index) const {
    if (index < vines.size() && vines[index]) vines[index]->setBool("gate_open", false);
}

void VineBridge::carry(bool on) const {
    box->setEnabled(on);
    if (on && disableCollider) disableCollider->setEnabled(false);
}

/// The vines have glowed to show that something could grow here.
void VineBridge::endHint() const {
    static const ValueName emission = "_EmissionColor";
    for (Drawable* one : object().getAllInChildren<Drawable>(true))
        if (one->materials[0].knows(emission)) one->properties.set(emission, Colour::black);
}

void VineBridge::forceOpen() {
    standGrown();
    count = int(vines.size());
    endHint();
    carry(true);
}

void VineBridge::doUnlock() {
    delay = 0;
    count = 0;
    grow(0);
    endHint();
    SoundEngine::Event("VineBridgeInteract", &object());
}

void VineBridge::onStep() {
    constexpr float betweenVines = 0.1f;
    if (!unlocked || count >= int(vines.size())) return;
    delay -= Clock::frameTime();
    if (delay > 0) return;
    delay = betweenVines;
    // With three vines, doUnlock grows 0, the next step 1, and 0.1 seconds later 2; after another
    // 0.1 count is 3 and the box carries.
    grow(std::size_t(++count));
    if (count < int(vines.size()))
        logInfo("Gate open false 1 ");
    else
        carry(true);
}
