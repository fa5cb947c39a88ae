/*
 * Turns the opening of a lock into something to see: a new material, a slice of light, a puff, a
 * flame, a glow or a filling wire. Effects that take time are started by doUnlock() or by the
 * unlocked flag, and go on in onFrame(), which runs BaseLock::onFrame() before its own part.
 */
#include "game/world/signals/light_locks.h"

#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/core/sound_engine.h"

COMPONENT(BasicLightLock, BaseLock, FIELDS(unlockedMaterial))
COMPONENT(LightLock, BaseLock, FIELDS(unlockedMaterial))
COMPONENT(ParticlePulse, BaseLock)
COMPONENT(LampLock, BaseLock, FIELDS(explosion, fire, lightSource, delay))
COMPONENT(KeyholeLock, BaseLock, FIELDS(glowColor, maxGlow, delay, glowCurve, glowChargeTime))
COMPONENT(DoorWire, BaseLock, FIELDS(unlockTime, materialInstance, wireTween, renderList))

// --- Another material

void BasicLightLock::onStart() { need(*this, mesh); }

void BasicLightLock::forceOpen() { mesh->setMaterial(unlockedMaterial); }

void BasicLightLock::doUnlock() {
    forceOpen();
    SoundEngine::Event("CryptDoorLight", &object());
}

// --- A light that slices into view

void LightLock::onStart() {
    constexpr std::size_t lightPart = 1;
    need(*this, mesh);
    if (mesh->materials.all.size() <= lightPart) return;
    // Put in place first, so that the copy taken next is of this material.
    mesh->materials.all[lightPart] = unlockedMaterial;
    useMaterial = mesh->ownMaterial(lightPart);
    hide(1);
}

void LightLock::hide(float share) { useMaterial.set("_SliceAmount", share); }

void LightLock::forceOpen() {
    // Ends a running slice, or onFrame would hide part of the light again.
    tween = 0;
    hide(0);
}

void LightLock::doUnlock() {
    tween = 1;
    SoundEngine::Event("CryptDoorLight", &object());
}

void LightLock::onFrame() {
    BaseLock::onFrame();
    if (tween <= 0) return;
    countDown(tween, Clock::frameTime());
    hide(tween);
}

// --- A puff

void ParticlePulse::onStart() {
    pSys = object().get<ParticleSystem>();
    if (shouldUnlock()) Unlock(true);
}

void ParticlePulse::onFrame() {
    BaseLock::onFrame();
    // Comes after the base's turn: whatever that opens in the first frame still finds the flag
    // false and makes no puff.
    if (delayTimer <= 0) canPulseParticles = true;
}

void ParticlePulse::doUnlock() {
    if (!canPulseParticles) return;
    logInfo("particleSmoke");
    if (pSys) pSys->play();
}

// --- A lamp

void LampLock::onStart() {
    need(*this, explosion, lightSource);
    if (!KeysAreUnlocked()) return;
    burn(true);
    baseUnlockDelay = delay = 0;
    Unlock(true);
}

void LampLock::burn(bool on) const {
    if (fire) {
        on ? fire->play() : fire->stop();
        fire->playsAtOnce = on;
    }
    lightSource->object().setOn(on);
}

void LampLock::flareUp() const {
    explosion->setOn(true);
    burn(true);
}

void LampLock::doUnlock() {
    // With a delay left, onFrame lights it instead.
    if (delay <= 0) flareUp();
}

void LampLock::onFrame() {
    constexpr float relightDelay = 0.1f;
    BaseLock::onFrame();
    if (unlocked) {
        if (countDown(delay, Clock::frameTime())) flareUp();
    } else if (lightSource->object().isOn()) {
        // The light's own switch tells whether the lamp burns, so this runs once for each locking.
        // From now on an opening takes 0.1 s to the flame instead of the scene's delay.
        delay = relightDelay;
        explosion->setOn(false);  // it bursts anew next time
        burn(false);
    }
}

// --- A keyhole

void KeyholeLock::onStart() {
    need(*this, mesh);
    baseMaterial = mesh->ownMaterial();
}

void KeyholeLock::doUnlock() { timer = std::max(delay, 0.0f); }

void KeyholeLock::onFrame() {
    BaseLock::onFrame();
    if (timer > 0)
        countDown(timer, Clock::frameTime());
    else
        updateGlow();
}

void KeyholeLock::updateGlow() {
    constexpr float fading = 0.5f;  // a second
    static const ValueName emission = "_EmissionColor";
    float shown = 0;
    if (unlocked && glowPower < 1) {
        glowPower = std::min(glowPower + Clock::frameTime() / glowChargeTime, 1.0f);
        shown = glowCurve(glowPower);
    } else if (!unlocked && glowPower > 0) {
        // Fading skips the curve: from 1 it takes 2 s, and after 0.5 s shown is 0.75, which a
        // maxGlow of 2 makes 1.5.
        shown = glowPower = std::max(glowPower - fading * Clock::frameTime(), 0.0f);
    } else {
        return;
    }
    baseMaterial.set(emission, (glowColor * (shown * maxGlow)).withAlpha(1));
}

// --- A wire

void DoorWire::onStart() {
    keyObject = object().get<BaseKey>();
    for (MeshRenderer& one : living(renderList))
        if (materialInstance) one.setMaterial(materialInstance);
    showFilled(0);
}

void DoorWire::showFilled(float share) const {
    static const ValueName percent = "_Percent";
    for (MeshRenderer& one : living(renderList)) one.properties.set(percent, share);
}

void DoorWire::onFrame() {
    BaseLock::onFrame();
    // Locked again halfway, the wire keeps its light and fills on from there at the next opening.
    if (!unlocked || timer >= 1) return;
    timer = std::min(timer + Clock::frameTime() / unlockTime, 1.0f);
    // min() gives exactly 1, and the check above stops the later frames, so the key is unlocked
    // once.
    if (timer == 1 && keyObject) keyObject->Unlock();
    showFilled(wireTween(timer));
}
