/*
 * Moves an object of its own towards what is looked at, as the solver's aim, and smooths the
 * solver's weight. LookAt leaves a wanted weight behind and decayWeight uses it up in the same
 * frame, so lookAround comes first. Switching the look on or off fades it over a fifth of a
 * second.
 */
#include "game/story/dialogue/npc_ik_control.h"

#include "engine/animation/ik.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(NPCIKControl, Component,
          FIELDS(lookOffset, onlyForward, weightMod, range, lookSpeed, canLookFocus, on)
              CALLS(LookAtPlayer, SetWeight, PlaySound))

void NPCIKControl::onStart() {
    need(*this, solver);
    lookTarget = &createObject("_PLAYER_look_target");
    lookTarget->setPosition(object().position() + object().forward() + axis::up);
    solver->target = lookTarget;
}

void NPCIKControl::onDestroy() {
    if (lookTarget) lookTarget->destroy();
}

void NPCIKControl::SetWeight(float weight) { solver->weight = clamp01(weight); }

float NPCIKControl::GetWeight() const { return solver->weight; }

void NPCIKControl::PlaySound(std::string_view id) { SoundEngine::Event(id, &object()); }

void NPCIKControl::onFrame() {
    constexpr float fadesPerSecond = 5;
    onTween = clamp01(onTween + (on ? 1 : -1) * fadesPerSecond * Clock::frameTime());
    if (onTween > 0) lookAround();
    decayWeight();
}

void NPCIKControl::lookAround() {
    if (canLookFocus && focusPoint) return LookAt(focusPoint->position(), weightMod * onTween);
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    const Vec3 place = player->object().position();
    const float away = distance(place, object().position());
    // At 5 of 20 away, with weightMod 0.5 and onTween 1, the weight is 0.75 * 0.5 = 0.375.
    if (away < range) LookAt(place + lookOffset, (1 - away / range) * weightMod * onTween);
}

void NPCIKControl::LookAt(Vec3 place, float weight) {
    if (!lookTarget) return;
    // The dot product goes from 1 ahead to -1 behind, which makes the factor 1 ahead, 0.5 at his
    // side and 0 behind.
    if (onlyForward)
        weight *= (glm::dot(unit(place - object().position()), object().forward()) + 1) / 2;
    lookTarget->setPosition(
        blend(lookTarget->position(), place + lookOffset, Clock::frameTime() * lookSpeed));
    targetWeight = weight;
}

void NPCIKControl::decayWeight() {
    const float time = Clock::frameTime();
    SetWeight(lookWeight);
    // Taking targetWeight empties it, so after a frame without LookAt the weight sinks by 1 a
    // second.
    lookWeight = targetWeight > 0 ? blend(lookWeight, std::exchange(targetWeight, 0.0f), time)
                                  : std::max(lookWeight - time, 0.0f);
}
