/*
 * Carries out the small habits of characters at their business: spilling, swelling until they
 * burst, typing, smoking, glancing and eating. A call starts particles or a sound at once, or sets
 * a flag or timer that onFrame then works off. The types don't depend on one another; their state
 * lies in their own fields.
 */
#include "game/story/characters/manners.h"

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/core/sound_engine.h"

COMPONENT(Pothead, Component,
          FIELDS(spillParticles, angryParticles, startUmbrella)
              CALLS(Anim_Spill, Anim_EndSpill, Anim_StartAngry, Anim_EndAngry))
COMPONENT(PotheadTank, Component, FIELDS(scaleCurveX, scaleCurveY, maxTime, poof) CALLS(Trigger))
COMPONENT(HallCrow, Component,
          FIELDS(endLineTime, endLineTimeRandom, typingRoll, smoker, slowTyper)
              CALLS(Anim_Smoke, Anim_ResetTyping, Anim_StartTyping, Anim_StartReset))
COMPONENT(BardControl, Component, FIELDS(tempTarget) CALLS(Anim_LookAtPoint))
COMPONENT(SoupEater, Component, FIELDS(particles, minValue, maxValue) CALLS(Emit, PlayEatSound))

// --- Pothead

void Pothead::onStart() {
    need(*this, angryParticles, spillParticles);
    Animator* anim = object().get<Animator>();
    if (startUmbrella && anim) anim->setTrigger("umbrella");
}

// The timer bounds the spill: should the clip not reach Anim_EndSpill, onFrame calls it after two
// seconds. Another spill meanwhile starts the two seconds anew.
void Pothead::Anim_Spill() {
    constexpr int drops = 3;
    constexpr float longest = 2;
    timer = longest;
    spillParticles->emit(drops);
    spillParticles->play();
}

void Pothead::Anim_EndSpill() { spillParticles->stop(); }

void Pothead::Anim_StartAngry() { angryParticles->play(); }

void Pothead::Anim_EndAngry() { angryParticles->stop(); }

void Pothead::onFrame() {
    if (countDown(timer, Clock::frameTime())) Anim_EndSpill();
}

// --- PotheadTank

void PotheadTank::onStart() {
    need(*this, poof);
    theLight = object().getInChildren<Light>(true);
}

void PotheadTank::onFrame() {
    constexpr float lightPerWidth = 25;
    // Stands before the test of go, so the light fits the width while the tank still waits: a
    // width of 0.4 gives a range of 10.
    if (theLight) theLight->range = object().localScale().x * lightPerWidth;
    if (!go) return;
    tween += Clock::unscaledFrameTime() / maxTime;
    const float width = scaleCurveX(tween);
    object().setLocalScale({width, scaleCurveY(tween), width});
    if (tween < 1) return;
    spawn(poof, object().position(), object().rotation());
    object().destroy();
}

// --- HallCrow

void HallCrow::onStart() {
    ik = object().get<AILookAtIK>();
    anim = object().get<Animator>();
    beginLine();
}

void HallCrow::beginLine() {
    endLineMaxTime = endLineTime + chance().range(0.0f, endLineTimeRandom);
}

void HallCrow::Anim_StartTyping() {
    SoundEngine::Event(slowTyper ? "HallofDoorsTypewriterSlow" : "HallofDoorsTypewriter",
                       &object());
}

void HallCrow::Anim_StartReset() { SoundEngine::Event("HallofDoorsTypewriterReturn", &object()); }

void HallCrow::onFrame() {
    const float time = Clock::frameTime();
    type(time);
    if (smoker) smoke(time);
}

void HallCrow::type(float time) {
    constexpr float carriageWay = 0.2f, returnTime = 1 / 3.0f;
    if (resettingTyping) {
        // Scaled by the line's length, so a full return takes a third of a second however long the
        // line: one of 4 seconds runs back at 12 a second.
        endLineTimer -= time * endLineMaxTime / returnTime;
        resettingTyping = endLineTimer > 0;
    } else if (endLineTimer < endLineMaxTime) {
        endLineTimer += time;
        if (endLineTimer >= endLineMaxTime) {
            // The next line's length is drawn first and the timer set to it, so the ratio below
            // stays 1 and the carriage doesn't jump.
            beginLine();
            endLineTimer = endLineMaxTime;  // waits there for the hand that pushes it back
            if (anim) anim->setTrigger("endline");
        }
    }
    if (typingRoll)
        typingRoll->setLocalPosition(axis::forward * carriageWay *
                                     clamp01(endLineTimer / endLineMaxTime));
}

void HallCrow::smoke(float time) {
    constexpr float timeToLook = 0.8f;
    // A drag that is broken off turns back from where it stands: after 0.2 seconds the tween is
    // 0.25, and 0.2 seconds later 0 again.
    smokeTween = clamp01(smokeTween + (smokeDrag ? time : -time) / timeToLook);
    if (ik) ik->masterWeight = smokeTween;
}

// --- BardControl

void BardControl::onStart() { need(*this, lookIk); }

// A call during a glance sets the time anew but keeps the habit already saved; saving again would
// take tempTarget for the habit, and onFrame would restore that.
void BardControl::Anim_LookAtPoint(float lookTime) {
    if (timer <= 0) {  // what he looks at in a glance is no habit
        baseTarget = lookIk->GetLookTarget();
        alwaysLookPlayer = lookIk->alwaysLookAtPlayer;
    }
    lookIk->alwaysLookAtPlayer = false;
    lookIk->SetLookTargetLerped(tempTarget.get(), true);
    timer = lookTime;
}

void BardControl::onFrame() {
    if (!countDown(timer, Clock::frameTime())) return;
    lookIk->SetLookTargetLerped(baseTarget.get(), false);
    lookIk->alwaysLookAtPlayer = alwaysLookPlayer;
}

// --- SoupEater

void SoupEater::Emit() {
    // The upper end is left out, so 2 and 5 give 2, 3 or 4 drops. Without room between them
    // minValue is used as it is.
    if (particles)
        particles->emit(maxValue > minValue ? chance().range(minValue, maxValue) : minValue);
}

void SoupEater::PlayEatSound() { SoundEngine::Event("Zezeduvud_CrowEat", &object()); }
