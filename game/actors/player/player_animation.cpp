/*
 * Translates between the player's components and the animator of his model. In one direction,
 * callers set flags, triggers and numbers for it, and onFrame adds the walking speed. In the
 * other, the clips call the methods named under CALLS, which hand the moment on to the weapon
 * control, the plunging attack, the sound engine or PlayerGlobal. Several of these calls give
 * input back to the player, so a clip that takes it away relies on its own event to return it.
 */
#include "game/actors/player/player_animation.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player/foot_step_detector.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/player_input_control.h"
#include "game/actors/player/plunging_attack.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/weapons/melee/weapon_control.h"

COMPONENT(PlayerAnimation, Component,
          FIELDS(movement, leftFoot, rightFoot)
              CALLS(Step, LadderStep, PreStep, Anim_RollFinished, Anim_StartedSlash,
                    Anim_SlashRecover, Anim_SlashDamage, Anim_SlashShowVisuals,
                    Anim_SlashCheckBulletHits, BeginPlunge, HolsterWeapon, HitRecovered,
                    ReturnControl, ANIM_FinishInjuredGetUp, Anim_PickupCanSpin, FlipAngle))

namespace {

// Looked up at each call, and null if the player has no such component; the callers ask before
// they use it.
PlungingAttack* plungingAttack() { return PlayerGlobal::instance->object().get<PlungingAttack>(); }

}  // namespace

void PlayerAnimation::onCreate() {
    body = object().getInParents<Body>();
    // The body and the weapon control belong to objects above the model, so they are sought among
    // the parents.
    weaponControl = object().getInParents<WeaponControl>();
    need(*this, anim, body, movement, weaponControl);
}

void PlayerAnimation::onStart() { SetBool("right", true); }

void PlayerAnimation::onFrame() {
    constexpr float fullSpeed = 10;  // of the clips
    const bool attacks = weaponControl->IsAnyAttackActive();
    // Height doesn't count: 5 units a second over the ground give 0.5, however fast he falls. An
    // attack holds it at 0, so the legs don't run through the slash.
    SetFloat("speed", attacks ? 0 : glm::length(flat(movement->velocity)) / fullSpeed);
}

void PlayerAnimation::onStep() {
    if (countDown(slashEndTimer, Clock::stepTime)) EndSlash();
}

// --- What the player does

void PlayerAnimation::Slash(bool right) {
    slashing = true;
    // An older countdown must not end the slash that begins now.
    slashEndTimer = 0;
    SetBool("right", right);
    SetBool("slash", true);
}

void PlayerAnimation::EndSlash() {
    SetBool("full_charge", false);
    slashing = false;
    // While another attack is active, the flag belongs to that one and stays up.
    if (!weaponControl->IsAnyAttackActive()) SetBool("slash", false);
}

void PlayerAnimation::Dash() {
    anim->setTrigger("dash");
    // A roll breaks off a slash or a hit, so their flags go down with the trigger.
    SetBool("slash", false);
    SetBool("gethit", false);
}

void PlayerAnimation::SetBool(std::string_view parameter, bool value) {
    anim->setBool(parameter, value);
}

void PlayerAnimation::SetFloat(std::string_view parameter, float value) {
    anim->setFloat(parameter, value);
}

void PlayerAnimation::EndClimb() {
    SetBool("climb", false);
    anim->setEnabled(false);  // and on again: back to its first state
    anim->setEnabled(true);
}

// LadderClimber passes a phase taken from the height, so the pose goes with the distance climbed
// and not with time.
void PlayerAnimation::SetClimbFrame(float time) { anim->playAt("Climb", time, 0); }

// --- What the clips tell

void PlayerAnimation::Step(int foot) {
    constexpr float slowestStep = 0.5f;
    // Clips may report steps while he hardly moves; at 0.5 units a second or less they stay
    // silent.
    if (glm::length(body->velocity()) <= slowestStep) return;
    const Ref<FootStepDetector>& detector = foot == 1 ? rightFoot : leftFoot;
    // A number other than 0 or 1 has picked the left detector above, but it is turned down here
    // and gets the plain stone step, as does a foot without a detector.
    if (detector && (foot == 0 || foot == 1)) return detector->Step();
    SoundEngine::Switch("GroundMaterial", "Stone", &object());
    SoundEngine::Event("Step", &object());
}

void PlayerAnimation::LadderStep() {
    SoundEngine::Switch("GroundMaterial", "Ladder", &object());
    SoundEngine::Event("Step", &object());
}

void PlayerAnimation::PreStep() { SoundEngine::Event("PreStep", &object()); }

void PlayerAnimation::Anim_RollFinished() {
    PlayerGlobal::instance->EndRollAnim();
    // The end of a roll is also the recovery of an attack made out of it, so the weapon control
    // hears of it too.
    Anim_SlashRecover();
}

void PlayerAnimation::Anim_StartedSlash() {
    // The flag has done its work once the clip runs; left up, it would still ask for a slash.
    SetBool("slash", false);
    weaponControl->Anim_StartedSlash();
}

void PlayerAnimation::Anim_SlashRecover() { weaponControl->Anim_SlashRecover(); }
void PlayerAnimation::Anim_SlashDamage() { weaponControl->Anim_SlashDamage(); }
void PlayerAnimation::Anim_SlashShowVisuals() { weaponControl->Anim_SlashShowVisuals(); }
void PlayerAnimation::Anim_SlashCheckBulletHits() { weaponControl->Anim_SlashCheckBulletHits(); }

void PlayerAnimation::BeginPlunge() {
    if (auto* plunge = plungingAttack()) plunge->DoPlunge();
}
void PlayerAnimation::HolsterWeapon() {
    if (auto* plunge = plungingAttack()) plunge->HolsterWeapon();
}

void PlayerAnimation::HitRecovered() {
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
    // The DamageablePlayer is named as the holder of the pause, so pauses held by others aren't
    // the ones released here.
    if (auto* damageable = player->object().get<DamageablePlayer>())
        player->UnPauseInput(*damageable);
}

void PlayerAnimation::ReturnControl() {
    const SceneObject& player = PlayerGlobal::instance->object();
    // Three things can keep him from acting: the short lock, the disabled input component and the
    // pause for a cutscene. All are lifted, whichever of them was in force.
    if (auto* lock = player.get<InputLock>()) lock->Unlock();
    if (auto* input = player.get<PlayerInputControl>()) input->setEnabled(true);
    PlayerGlobal::instance->UnPauseInput_Cutscene();
}

void PlayerAnimation::ANIM_FinishInjuredGetUp() { PlayerGlobal::instance->UnPauseInput_Cutscene(); }

void PlayerAnimation::Anim_PickupCanSpin() { PlayerGlobal::instance->SetCanSpin(true); }
