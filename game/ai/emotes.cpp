/*
 * Watches the brain on the parent object and switches the fear particles as its state enters or
 * leaves Feared. When the brain is no longer alive, the whole object is switched off.
 */
#include "game/ai/emotes.h"

#include "engine/render/particle_system.h"
#include "game/ai/ai_brain.h"

COMPONENT(Emotes, Component, FIELDS(exclaimationMark, fearParticles, currentState))

void Emotes::onStart() {
    if (object().parent()) brain = object().parent()->get<AI_Brain>();
    show(false);
}

void Emotes::SetState(State s) {
    // Acts on a change alone, since onStep calls this in every step of fear.
    if (std::exchange(currentState, s) != s) show(s == State::Feared);
}

void Emotes::show(bool fear) {
    if (exclaimationMark) exclaimationMark->setOn(false);
    if (fearParticles) fearParticles->object().setOn(fear);
}

void Emotes::onStep() {
    if (!brain) return;
    if (brain->GetState() == AI_Brain::AIState::Feared)
        SetState(State::Feared);
    else if (currentState == State::Feared)
        SetState(State::None);
    if (!brain->IsAlive()) object().setOn(false);
}
