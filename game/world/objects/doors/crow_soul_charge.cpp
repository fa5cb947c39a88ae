/*
 * Plays a one-time scene in stages, each driven by its own timer. Hidden at first, the crow
 * appears when the lock opens, fades in during introTween, then moves from p1 to p2 during tween.
 * At the end leave flashes the screen, saves, and starts killTimer, after which the object is
 * destroyed.
 */
#include "game/world/objects/doors/crow_soul_charge.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"

COMPONENT(CrowSoulCharge, BaseLock, FIELDS(fadeColor, moveCurve, p1, p2, maxTime, delayTime))

void CrowSoulCharge::onStart() {
    particles = object().getInChildren<ParticleSystem>(true);
    need(*this, anim, lightKey, particles);
    // Collected before show is called, which goes through this list.
    for (SkinnedMeshRenderer* one : object().getAllInChildren<SkinnedMeshRenderer>(true))
        renderers.push_back(one);
    show(false);
    // The key was unlocked by an earlier run of leave, so the crow does not appear a second time.
    if (lightKey->IsUnlocked(true)) object().destroy();
}

void CrowSoulCharge::show(bool on) const {
    for (Drawable& one : living(renderers)) one.setEnabled(on);
}

void CrowSoulCharge::doUnlock() {
    particles->play();
    show(true);
}

void CrowSoulCharge::onFrame() {
    // Once this timer runs, nothing else here is updated. It uses unscaled time, so slowed game
    // time does not prolong it.
    if (killTimer > 0) {
        if (countDown(killTimer, Clock::unscaledFrameTime())) object().destroy();
        return;
    }
    BaseLock::onFrame();
    if (unlocked || introTween >= 1) dash();  // once it dashes, it goes on
    tint();
}

void CrowSoulCharge::dash() {
    if (introTween < 1) {
        // Grows from 0 to 1 over delayTime: a 0.02 s frame of a 2 s delay adds 0.01. The frame
        // that completes it only starts the clip, and the movement begins in the next.
        introTween += Clock::frameTime() / delayTime;
        if (introTween >= 1) anim->setTrigger("dash");
        return;
    }
    tween += Clock::frameTime() / maxTime;
    if (p1 && p2) object().setPosition(blend(p1->position(), p2->position(), moveCurve(tween)));
    if (tween >= 1) leave();
}

void CrowSoulCharge::leave() {
    constexpr float flashTime = 2.5f, rest = 4;
    SoundEngine::Event("CrowGhostFlash", &object());
    ScreenFade::Flash(fadeColor, flashTime);
    // Must be unlocked before the save below, or the crow would be back when that save is loaded.
    lightKey->Unlock();
    for (BaseKey& one : living(key)) one.object().destroy();
    killTimer = rest;
    show(false);
    particles->stop();
    GameSave::SaveGameState();
}

void CrowSoulCharge::tint() const {
    static const ValueName colour = "_Color";
    constexpr float thickness = 0.1f;
    // The tint stays faint: halfway through the delay its alpha is 0.05, and it never goes above
    // 0.1.
    for (Drawable& one : living(renderers))
        one.properties.set(colour, fadeColor.withAlpha(thickness * clamp01(introTween)));
}
