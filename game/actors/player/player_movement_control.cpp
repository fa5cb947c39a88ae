/*
 * Answers what the shared character movement asks about the player: which way he means to go,
 * whether his speed may be capped and how much he slips. The last direction clearly given by the
 * stick stays in lastInput, so there is still one after it is let go. While the mouse aims, the
 * stick leaves it alone.
 */
#include "game/actors/player/player_movement_control.h"

#include "engine/physics/body.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/melee/weapon_control.h"

COMPONENT(PlayerMovementControl, CharacterMovementControl)

namespace {

constexpr float meant = 0.1f;  // the stick rests when it is nearer to its middle

bool isSureFooted() {
    return EnchantController::instance && EnchantController::instance->Lightfoot();
}

}  // namespace

void PlayerMovementControl::onCreate() { need(*this, body, weapon, dashPower); }

void PlayerMovementControl::onStart() {
    constexpr float faintest = 0.01f;
    CharacterMovementControl::onStart();
    // A direction already set, as by a spawn, is kept; only one of almost no length gives way to
    // where he faces.
    if (glm::length(lastInput) <= faintest) TakeFacingAsInput();
}

void PlayerMovementControl::onStep() {
    CharacterMovementControl::onStep();
    SoundEngine::SetFloat("PlayerAnimationSpeed", glm::length(body->velocity()) / getMaxSpeed());
}

bool PlayerMovementControl::CanLimitVelocity() {
    return !weapon->IsAttacking() && !dashPower->IsDashing() && limitVelocityToMaxSpeed;
}

Vec3 PlayerMovementControl::GetInputVector() {
    if (mouseControlled || mouseHeavySlash) return lastInput;
    const Vec3 stick = Buttons::LocalAxis3();
    if (glm::length(stick) > meant) lastInput = stick;
    return lastInput;
}

void PlayerMovementControl::TakeFacingAsInput() {
    AbsorbCurrentAngle();
    // He looks against his object's forward axis, hence the minus.
    SetLastInput(-object().forward());
}

float PlayerMovementControl::GetSlipFactor() { return isSureFooted() ? 0 : slipFactor; }

Vec3 PlayerMovementControl::GetSlipVelocity() { return isSureFooted() ? Vec3(0) : slipVelocity; }
