/*
 * Plays three pieces of a story scene. CrackDoor opens by itself over maxTime, bursts once and
 * wobbles from then on. CrowSmack acts only when called. CrowSpiritGlow handles the dissolving of
 * its mesh until CrownEnd, and from then on flies the crown to its new parent; a frame does one or
 * the other. Objects from the scene, the player and the screen fade are checked before use, so a
 * missing one costs its own effect.
 */
#include "game/story/characters/crow_scenes.h"

#include "engine/animation/animator.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/effects/lights/cookie_generator.h"

COMPONENT(CrackDoor, Component,
          FIELDS(openCurve, maxTime, activateObj, spirits, endDoor, rotateTrans, wobbleFreq,
                 minValue, maxValue, cookieGen, didBurst) CALLS(Trigger, PlaceSpirits))
COMPONENT(CrowSmack, Component, FIELDS(impact) CALLS(Smacked, SmackImpact))
COMPONENT(CrowSpiritGlow, Component,
          FIELDS(mesh, dissolvePoint, dissolveSpeed, pSys, crown, crownParent, crownLerpCurve,
                 crownJumpCurve) CALLS(StartDissolve, CrownEnd))

// --- CrackDoor

void CrackDoor::onStart() {
    mRend = object().getInChildren<MeshRenderer>(true);
    theLight = object().getInChildren<Light>(true);
    if (theLight) theLight->setEnabled(false);
    cut(1);
}

void CrackDoor::cut(float amount) {
    static const ValueName name = "_Cutoff";
    if (mRend) mRend->properties.set(name, amount);
}

void CrackDoor::onFrame() {
    constexpr float open = 0.97f;
    const float time = Clock::frameTime();
    // If didBurst is already true at the start, the opening and the burst are left out.
    if (didBurst) return wobble(time);
    tween += time / maxTime;
    cut(openCurve(tween));
    // Comes a little before the end: with a maxTime of 10, after about 9.7 s. It comes once, as
    // didBurst sends later frames to wobble.
    if (tween >= open) burst();
}

void CrackDoor::burst() {
    didBurst = true;
    if (ScreenFade::instance) {
        ScreenFade::instance->SetColor(Colour::white, false);
        ScreenFade::instance->FadeIn(1, true);
    }
    SoundEngine::Event("TutorialCutscene_OldCrowAppear", &object());
    if (activateObj) activateObj->setOn(true);
    if (theLight) theLight->setEnabled(true);
}

void CrackDoor::wobble(float time) {
    // wobbleFreq is the longest wait in seconds, not a rate. When the timer runs out, the phase
    // jumps by up to a full turn, which breaks the even swing; at 0 or less the swing stays
    // smooth.
    if (wobbleFreq > 0 && (crackShakeTimer -= time) <= 0) {
        crackShakeTimer = chance().range(0.0f, wobbleFreq);
        sineValue += chance().range(0.0f, 2 * std::numbers::pi_v<float>);
    }
    sineValue += time;
    // The sine's -1 to 1 becomes 0 to 1: between limits of 0.2 and 0.6, a sine of 0 gives 0.4.
    const float amount = blend(minValue, maxValue, (std::sin(sineValue) + 1) / 2);
    cut(amount);
    if (cookieGen) cookieGen->cutoff = amount;
}

void CrackDoor::PlaceSpirits() {
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (spirits) {
        // Moved before they are switched on, so that they don't appear in their old place first.
        if (player) spirits->setPosition(player->object().position());
        spirits->setOn(true);
    }
    if (endDoor) endDoor->setOn(true);
    if (rotateTrans && player) player->SetRotation(rotateTrans->rotation());
}

// --- CrowSmack

void CrowSmack::Smacked() {
    constexpr float atOnce = 0.01f;
    if (!ScreenFade::instance) return;
    ScreenFade::instance->SetColor(Colour::black, false);
    ScreenFade::instance->FadeOut(atOnce, true);
}

void CrowSmack::SmackImpact() {
    if (impact) impact->setOn(true);
    const SceneObject& from = impact ? *impact : object();
    if (PlayerGlobal::instance)
        if (auto* health = PlayerGlobal::instance->object().get<DamageablePlayer>())
            health->GetSmacked(from.position());
    SoundEngine::Event("TutorialCutscene_StrikePlayer", &object());
}

// --- CrowSpiritGlow

void CrowSpiritGlow::onEnable() { logInfo("Crow spirit on"); }

void CrowSpiritGlow::onFrame() {
    const float time = Clock::frameTime();
    updateMaterial();
    crownPhase ? updateCrown(time) : updateDissolve(time);
}

void CrowSpiritGlow::updateMaterial() {
    static const ValueName amount = "_Dissolve", source = "_SourcePoint";
    if (!mesh) return;
    mesh->properties.set(amount, dissolve);
    if (dissolvePoint) mesh->properties.set(source, Vec4(dissolvePoint->position(), 0));
}

void CrowSpiritGlow::updateDissolve(float time) {
    constexpr float particleTime = 5;
    if (doDissolve) {
        dissolve -= time * dissolveSpeed;
        // dissolve goes on falling each frame, with no lower limit, but the particles are started
        // a single time and get 5 seconds.
        if (!std::exchange(didEnd, true)) {
            endTimer = particleTime;
            if (pSys) pSys->play();
        }
    }
    if (countDown(endTimer, time) && pSys) pSys->stop();
}

void CrowSpiritGlow::CrownEnd() {
    // A second call must not take a new start in mid-flight.
    if (crownPhase || !crown || !crownParent) return;
    crownPhase = true;
    if (mesh) mesh->setEnabled(false);
    if (Animator* anim = object().get<Animator>()) anim->setEnabled(false);
    crown->setParent(crownParent.get());
    // Read after the change of parent: the crown flies in crownParent's space, where its goal is
    // the origin.
    startCrown = {crown->localPosition(), crown->localRotation()};
}

void CrowSpiritGlow::updateCrown(float time) {
    constexpr float wayTime = 2;
    if (crownStartTween >= 1 || !crown) return;
    logTrace("CROWN: ", crownStartTween);
    crownStartTween += time / wayTime;
    const Vec3 hop = axis::up * crownJumpCurve(crownStartTween);
    // Held in range, since a curve may overshoot and the last step may carry the tween past 1. The
    // crown rests where that step puts it, so it lands on the origin only if crownLerpCurve ends
    // at 1 and crownJumpCurve at 0.
    const float way = clamp01(crownLerpCurve(crownStartTween));
    crown->setLocalPosition(blend(startCrown.position, Vec3(0), way) + hop);
    crown->setLocalRotation(blend(startCrown.rotation, noTurn, way));
}
