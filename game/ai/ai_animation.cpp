/*
 * Turns events in an enemy's clips into calls on his brain. Most go directly to its methods, while
 * the jump attack and the backstep are sent by name to the brain's object. Attacks also switch
 * root motion on at their start and off at their end.
 */
#include "game/ai/ai_animation.h"

#include "engine/animation/animator.h"
#include "game/ai/ai_brain.h"
#include "game/core/sound_engine.h"

COMPONENT(AI_Animation, Component,
          CALLS(StartAttack, StartShoot, DoDamage, EndAttack, EndStagger, Jump, LandAnimation,
                JumpAttackStart, JumpAttackEnd, EndBackstep, PlaySound))

void AI_Animation::onStart() {
    brain = object().get<AI_Brain>();
    // Only the direct parent is searched, so the model may hang no deeper than one level below the
    // brain.
    if (!brain && object().parent()) brain = object().parent()->get<AI_Brain>();
    need(*this, anim, brain);
}

void AI_Animation::StartAttack() {
    brain->StartAttackAnimation();
    TurnOnRootMotion();
}

// Unlike StartAttack, this leaves root motion as it is.
void AI_Animation::StartShoot() { brain->StartAttackAnimation(); }

void AI_Animation::DoDamage() { brain->ApplyDamage(); }

void AI_Animation::EndAttack() {
    brain->EndAttackAnimation();
    TurnOffRootMotion();
}

void AI_Animation::EndStagger() { brain->EndStagger(); }

void AI_Animation::Jump() { brain->Jump(); }

void AI_Animation::LandAnimation() { brain->LandAnimation(); }

void AI_Animation::JumpAttackStart() {
    tellBrain("JumpAttackStart");
    SoundEngine::Event("Grunt_JumpAttackStart", &object());
}

void AI_Animation::JumpAttackEnd() { tellBrain("JumpAttackEnd"); }

void AI_Animation::EndBackstep() { tellBrain("EndBackstep"); }

void AI_Animation::PlaySound(std::string_view id) { SoundEngine::Event(id, &object()); }

/// A brain on the model itself has heard the clip.
void AI_Animation::tellBrain(std::string_view operation) {
    // Sending the event to the same object again would make it count twice.
    if (&brain->object() != &object()) brain->object().send(operation, {}, Receiver::required);
}

void AI_Animation::setRootMotion(bool on) { anim->rootMotion = on; }

void AI_Animation::Zombie() {
    // Finds the animator itself, so that it also works before onStart.
    if (!anim) anim = object().get<Animator>();
    if (anim) anim->setTrigger("zombie");
}
