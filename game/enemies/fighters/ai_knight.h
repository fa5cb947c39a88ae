#pragma once
#include "game/ai/ai_brain.h"

class CharacterLightning;
class CharacterMoveRootAnim;
class DamageableCharacter;
class WeaponBox;

/// A heavy knight. He walks at the player, charges when he has him before him, and slams the ground up
/// to three times in a row; he may open a fight with a leap.
///
/// His clips carry him and decide when a slam lands: assets/animators/knight.json.
class AI_Knight : public AI_Brain {
public:
    // --- Set by the template
    float meleeRange = 4, dashRange = 12;
    Ref<WeaponBox> weaponHitBox;
    Ref<SceneObject> weaponImpactTransform;  // where the weapon strikes; none: it never does
    Ref<SceneObject> slamImpactTemplate;
    Ref<SceneObject> handIk;  // moved a little in every frame; may be none
    Vec3 ikOffset{0};
    // --- Set by the scene
    Ref<SceneObject> forcejumpPoint;  // he opens every fight with a leap there; may be none
    Curve jumpCurve;                  // its height

    int slamCount = 0;  // in the present row

    bool SetState(AIState newState) override;
    void EngageCombat() override;
    void GetHit();
    void OnDeath();

    // --- Told by his clips
    void Anim_StartAttackAim(float speed);
    void Anim_SetAimSpeed(float speed) { attackAimSpeed = speed; }
    void Anim_Start180(int dir);
    void Anim_SlamImpact();
    void Anim_PreppedEngage();
    void Anim_CheckPreppedSlam();
    void Anim_DashStart();
    void Anim_EndDash() { decideAttack(); }
    void Anim_EndAttackAim();
    void Anim_StartJump();
    void Anim_Step();
    void Anim_StepUp();
    void boredOfChasing() { tryDash(); }
    void decideMultiSlam();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    bool isLeaping() const override { return initialJumpTween > 0; }
    void act();
    void decideAttack();
    void chase();
    void tryDash();
    void dash();
    void dashCancel();
    void countSlam();
    void stopMoving();
    void updateDir();
    void rawRotateTo(Vec3 point, float speed);
    void updateJump();
    void decayAway();

    Ref<DamageableCharacter> dmgComponent;
    Ref<CharacterMoveRootAnim> movement;
    Ref<CharacterLightning> lightningControl;  // may be none
    float targetDir = 0, realDir = 0;          // on which side he is: -1 to 1
    float dashTimer = 0;                       // seconds until he may charge again
    bool isDashing = false;
    float attackAimSpeed = 0;  // how fast he turns after the player during a blow
    bool turning180 = false, turning180dir = false;
    Vec3 startTurnForward{0};
    float initialJumpTween = 0;  // 1 to 0, of the leap
    Vec3 jumpStart{0};
    float decay = 0;  // 0 to 1, of the dead
};
