/*
 * Turns the events of a lock into clips and sounds for two gates. The forest gate decides at its
 * start whether to stand open already, while the vault has a separate trigger for being forced
 * open. The vault's clip calls back into Anim_PopWheel at the moment the wheel comes off.
 */
#include "game/world/objects/doors/animated_gates.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(IronGate_Forest, BaseLock)
COMPONENT(VaultDoor, BaseLock, FIELDS(wheelObj, particles) CALLS(Anim_PopWheel))

// --- The forest's gate

void IronGate_Forest::onStart() {
    need(*this, anim);
    anim->keepStateWhenOff = true;
    // Shows the open state directly, without the opening clip and its sound.
    if (shouldUnlock()) anim->play("unlocked");
}

void IronGate_Forest::doUnlock() {
    anim->play("unlock");
    SoundEngine::Event("ForestIronGateOpen", &object());
}

// --- The vault

void VaultDoor::onStart() {
    need(*this, anim);
    anim->keepStateWhenOff = true;
}

void VaultDoor::forceOpen() {
    logInfo("VAULT: Force open");
    anim->setTrigger("force_open");
}

void VaultDoor::doUnlock() {
    anim->setTrigger("open");
    logInfo("VAULT: Do open");
    SoundEngine::Event("VaultDoor", &object());
}

void VaultDoor::Anim_PopWheel() {
    if (wheelObj) {
        // Taken out of the door's moving parts first, so that from here on physics moves the wheel
        // and not the clip.
        wheelObj->object().setParent(&object().root());
        wheelObj->isKinematic = false;
        wheelObj->setVelocity({5, 2, 0});
    }
    ScreenShake::Shake(10, 10, 15);
    if (particles) particles->play();
}
