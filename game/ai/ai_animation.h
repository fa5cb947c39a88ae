#pragma once
#include "engine/engine.h"

class AI_Brain;
class Animator;

/// Stands beside an enemy's animator, on his model, and passes on to the brain above what the clips
/// tell. It also decides whether the clips move him.
class AI_Animation : public Component {
public:
    // --- Told by the clips
    void StartAttack();  // from here on they move him
    void StartShoot();
    void DoDamage();
    void EndAttack();
    void EndStagger();
    void Jump();
    void LandAnimation();
    void JumpAttackStart();
    void JumpAttackEnd();
    void EndBackstep();
    void PlaySound(std::string_view id);

    // --- Asked for by the brain
    void TurnOnRootMotion() { setRootMotion(true); }
    void TurnOffRootMotion() { setRootMotion(false); }
    /// He comes out of the ground.
    void Zombie();

    void onStart() override;

private:
    void setRootMotion(bool on);
    void tellBrain(std::string_view operation);

    Ref<AI_Brain> brain;
    Ref<Animator> anim;
};
