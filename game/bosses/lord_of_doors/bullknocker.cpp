/*
 * Takes one door from its appearance to the bull's charge, and releases such doors in groups.
 * onFrame() goes through the stages in order: the delay, the fade of the door, the wait for
 * landing and release, then the start of the run. The landing is reported by Anim_Land() and the
 * release by isTriggered, and either may come first. The two boxes take turns: the door's is on
 * from the landing to the run, the bull's from the run on.
 */
#include "game/bosses/lord_of_doors/bullknocker.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/player/damageable_player.h"
#include "game/bosses/lord_of_doors/lord_chase.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(Bullknocker, Component,
          FIELDS(delay, runDelay, door, bull, glowMax, dmgBox, solidBox, rootBone, isTriggered)
              CALLS(Trigger, DoActivateTrigger, Anim_Land))
COMPONENT(BullknockerSpawn, BaseLock, FIELDS(bull) CALLS(DeathPlaneTriggered))

void Bullknocker::onStart() {
    constexpr float bullGone = 1.5f, doorGone = 1.05f;
    need(*this, dmgBox, solidBox, rootBone, anim, particles);
    // Dissolve runs down to 0 as a mesh appears, so both start above 1, the value from which their
    // fades count down.
    setDissolve(bull, bullGone, 0);
    setDissolve(door, doorGone, 1);
    dmgBox->setEnabled(false);
    solidBox->setEnabled(false);
}

void Bullknocker::setDissolve(const std::vector<Ref<Drawable>>& meshes, float dissolve,
                              float glow) const {
    static const ValueName dissolved = "_Dissolve", glowing = "_GlowStrength";
    for (Drawable& mesh : living(meshes)) {
        mesh.properties.set(dissolved, dissolve);
        mesh.properties.set(glowing, glowMax * glow);
    }
}

void Bullknocker::sound(std::string_view name) const { SoundEngine::Event(name, rootBone.get()); }

void Bullknocker::rumble(float strength, float falloff) const {
    rumbleFrom(object().position(), strength, 0.1f, falloff);
}

void Bullknocker::DoActivateTrigger() {
    object().setOn(true);
    isTriggered = true;
}

// --- From the air to the run

void Bullknocker::onFrame() {
    constexpr float appearing = 2, runningIn = 4;  // a second
    const float time = Clock::frameTime();
    // The frame that uses up the delay still returns, so the door begins to show on the next one.
    if (delay > 0) {
        delay -= time;
        return;
    }
    if (!std::exchange(playedFadeSound, true)) {
        sound("Lord_BullKnockerAppear");
        anim->setTrigger("drop");
    }
    // At 2 a second this takes half a second: after 0.1 s fadeIn is 0.2, and the door's dissolve
    // and glow are both at 0.8.
    if (fadeIn < 1) {
        fadeIn = std::min(fadeIn + appearing * time, 1.0f);
        setDissolve(door, 1 - fadeIn, 1 - fadeIn);
    }
    if (!finishedDrop) return;

    // runDelay counts only after the landing, so a release during the fall is kept and waits here.
    // startRun() happens once, but the rumble is repeated each frame from then on.
    if (isTriggered) {
        countDown(runDelay, time);
        if (runDelay <= 0) {
            if (!doneTrigger) startRun();
            rumble(0.1f, 20);
        }
    }
    // It stays at 0 until startRun() sets it to 1, which leaves the bull dissolved as onStart()
    // made it.
    if (startMove <= 0) return;
    startMove = std::max(startMove - runningIn * time, 0.0f);
    setDissolve(bull, startMove, glowMax * startMove);
}

void Bullknocker::Anim_Land() {
    ScreenShake::ShakeXY(4, 12, 10, 0);
    rumble(0.8f, 30);
    solidBox->setEnabled(true);
    finishedDrop = true;
    sound("Lord_BullKnockerLand");
}

void Bullknocker::startRun() {
    doneTrigger = canDamage = true;
    if (LodChase::instance) LodChase::instance->FireFingerGun();
    startMove = 1;
    anim->setTrigger("run");
    solidBox->setEnabled(false);
    dmgBox->setEnabled(true);
    particles->play();
    sound("Lord_BullKnockerDash");
}

void Bullknocker::onTriggerEnter(Collider& other) {
    if (!canDamage || other.object().tag != "Player") return;
    const Vec3 here = object().position();
    if (auto* player = other.object().get<DamageablePlayer>())
        player->ReceiveDamage({.from = here});
}

// --- BullknockerSpawn

void BullknockerSpawn::doUnlock() {
    // A second unlock does nothing, even after DeathPlaneTriggered(), which leaves `done` set.
    if (std::exchange(done, true)) return;
    if (LodChase::instance) LodChase::instance->FireFingerGunPrep(int(bull.size()));
    BaseLock::doUnlock();
    for (Bullknocker& one : living(bull)) one.isTriggered = true;
}

void BullknockerSpawn::DeathPlaneTriggered() {
    // Doors that are still unreleased stay, since doUnlock() will need them.
    if (!done) return;
    for (Bullknocker& one : living(bull)) one.object().destroy();
    std::ranges::fill(bull, Ref<Bullknocker>());
}
