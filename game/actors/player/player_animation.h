#pragma once
#include "engine/engine.h"

class Animator;
class Body;
class CharacterMovementControl;
class FootStepDetector;
class WeaponControl;

/// Stands beside the animator of the player's model: tells it what the player does, and passes on
/// what its clips say has happened.
class PlayerAnimation : public Component {
public:
    // Set by the scene.
    Ref<CharacterMovementControl> movement;
    Ref<FootStepDetector> leftFoot, rightFoot;

    Ref<Animator> anim;
    Ref<Body> body;
    Ref<WeaponControl> weaponControl;
    bool slashing = false;
    float slashEndTimer = 0;  // seconds; the slash ends with it

    void Slash(bool right);
    void EndSlash();
    bool IsSlashing() const { return slashEndTimer > 0 || slashing; }
    void Dash();
    void SetFlying(bool value) { SetBool("flying", value); }
    void SetBool(std::string_view parameter, bool value);
    void SetFloat(std::string_view parameter, float value);
    void SetOnGround(bool value) { SetBool("on_ground", value); }

    void StartClimb() { SetBool("climb", true); }
    void EndClimb();
    void SetClimbDir(float tween) { SetFloat("climb_dir", tween); }
    /// The pose of the climb at this part of its cycle.
    void SetClimbFrame(float time);
    void ClimbOffTopOfLadder(bool value) { SetBool("climb_off_top", value); }

    // What the clips tell.
    void Step(int foot);  // 1 right, 0 left
    void LadderStep();
    void PreStep();
    void Anim_RollFinished();
    void Anim_StartedSlash();
    void Anim_SlashRecover();
    void Anim_SlashDamage();
    void Anim_SlashShowVisuals();
    void Anim_SlashCheckBulletHits();
    void BeginPlunge();
    void HolsterWeapon();
    void HitRecovered();
    void ReturnControl();
    void ANIM_FinishInjuredGetUp();
    void Anim_PickupCanSpin();
    void FlipAngle() {}

    void onCreate() override;  // others tell it what he does before its start
    void onStart() override;
    void onFrame() override;
    void onStep() override;
};
