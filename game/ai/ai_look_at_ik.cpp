/*
 * Steers up to two solvers through one unseen target object and a weight. LookAt moves the target
 * and notes the weight asked for; onFrame repeats that call for a focus or the player, then
 * updateWeights eases the weights and hands their product to the solvers. A request lapses after
 * one step's time, so he goes on looking only while the calls keep coming.
 */
#include "game/ai/ai_look_at_ik.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(AILookAtIK, Component,
          FIELDS(ikScript, lookOffset, relativeOffset, onlyForward, invert, makeSureInPlayerScene,
                 range, lookSpeed, lookLerpSpeed, lookSpeedMultiRecoverSpeed, alwaysLookAtPlayer,
                 lookWeight, masterWeight, focus) CALLS(ForceLookAtPlayer, SetAlwaysLookAtPlayer,
                                                        SetLookWeight, SetMasterWeight, PlaySound))

void AILookAtIK::onStart() {
    if (auto* animator = object().get<Animator>()) animator->keepStateWhenOff = true;
    if (!ikScript) ikScript = object().get<LookAtSolver>();
    bipedScript = object().get<BodySolver>();
    // A solver that already has a target keeps it, and no lookTarget is made; LookAt then returns
    // at once until ForceLookAtPlayer makes one.
    if (!ikScript || !ikScript->target)
        createLookTarget(object().position() + object().forward() + axis::up);
    if (ikScript && lookTarget) ikScript->target = lookTarget;
    if (bipedScript && lookTarget) bipedScript->target = lookTarget;
    targetMasterWeight = masterWeight;
}

void AILookAtIK::createLookTarget(Vec3 place) {
    if (lookTarget) lookTarget->destroy();
    lookTarget = &createObject("_PLAYER_look_target");
    if (makeSureInPlayerScene && object().parent()) {
        // Parenting it and letting go again takes it into the parent's scene without leaving it a
        // child that moves along.
        lookTarget->setParent(object().parent());
        lookTarget->setParent(nullptr);
    }
    lookTarget->setPosition(place);
}

void AILookAtIK::onDestroy() {
    if (lookTarget) lookTarget->destroy();
    if (ikScript) ikScript->destroy();
    if (bipedScript) bipedScript->destroy();
}

// --- Where he looks

void AILookAtIK::LookAt(Vec3 pos, float weight) {
    constexpr float noRange = 0.1f;
    const Vec3 here = object().position();
    if (!lookTarget || (range > noRange && distance(here, pos) >= range)) return;
    const Vec3 way = pos - here;
    // Twice as far on the opposite side: something 3 ahead gives a place 6 behind him.
    if (invert) pos = here - way * 2.0f;
    // Ahead the weight stays whole, at his side it is halved, right behind him it is 0.
    if (onlyForward) weight *= (glm::dot(unit(way), object().forward()) + 1) / 2;
    if (relativeOffset)
        pos.y = here.y + lookOffset.y;
    else
        pos += lookOffset;
    lookTarget->setPosition(
        blend(lookTarget->position(), pos, Clock::frameTime() * lookSpeed * lookSpeedMulti));
    targetWeight = weight;
    askedTimer = Clock::stepTime;
}

void AILookAtIK::SetLookTarget(SceneObject* t, bool setFocus) {
    if (ikScript) ikScript->target = t;
    focus = setFocus ? t : nullptr;
}

void AILookAtIK::SetLookTargetLerped(SceneObject* t, bool setFocus) {
    SetLookTarget(t, setFocus);
    // LookAt's target stands still at first; onFrame wins the speed back, at 0.5 a second within 2
    // seconds.
    lookSpeedMulti = 0;
}

void AILookAtIK::ForceLookAtPlayer() {
    if (!ikScript) ikScript = object().get<LookAtSolver>();
    if (!ikScript) return;
    // The place is read before createLookTarget destroys the old target, which may be the very one
    // the solver aims at.
    createLookTarget(ikScript->target ? ikScript->target->position() : object().position());
    targetMasterWeight = masterWeight = lookWeight = targetWeight = 1;
    alwaysLookAtPlayer = true;
    if (PlayerGlobal::instance) ikScript->target = &PlayerGlobal::instance->object();
}

void AILookAtIK::PlaySound(std::string_view id) { SoundEngine::Event(id, &object()); }

// --- How much

void AILookAtIK::SetWeight(float w) {
    if (bipedScript)
        bipedScript->weight = clamp01(w);
    else if (ikScript)
        ikScript->weight = clamp01(w);
}

float AILookAtIK::GetWeight() const {
    if (bipedScript) return bipedScript->weight;
    return ikScript ? ikScript->weight : 0;
}

void AILookAtIK::onFrame() {
    if (focus) LookAt(focus->position(), 1);
    if (alwaysLookAtPlayer && PlayerGlobal::instance)
        LookAt(PlayerGlobal::instance->object().position(), 1);
    updateWeights();
    lookSpeedMulti =
        std::min(1.0f, lookSpeedMulti + Clock::frameTime() * lookSpeedMultiRecoverSpeed);
}

void AILookAtIK::updateWeights() {
    const float time = Clock::frameTime();
    // The solvers get the weights of the frame before, which overwrite what SetWeight has put
    // there.
    if (ikScript) ikScript->weight = masterWeight * lookWeight;
    if (bipedScript) bipedScript->weight = masterWeight * lookWeight;
    // Rising is a blend towards the weight asked for; falling is linear, from 1 to 0 in one second
    // whatever lookLerpSpeed is.
    if (askedTimer > 0 && targetWeight > 0)
        lookWeight = blend(lookWeight, targetWeight, time * lookLerpSpeed);
    else
        lookWeight = std::max(0.0f, lookWeight - time);
    countDown(askedTimer, time);
    masterWeight = blend(masterWeight, targetMasterWeight, time * lookLerpSpeed);
}
