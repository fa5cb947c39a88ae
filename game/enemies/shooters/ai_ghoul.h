#pragma once
#include "game/ai/ai_wanderer.h"

class AI_Hunter;
class AILookAtIK;
class ArrowBullet;

/// An archer. He strolls until he notices the player, draws his bow, comes within range, stops and
/// shoots; then he runs to another place around the player and waits a while. A stagger costs him
/// the arrow.
///
/// His clips decide when the arrow flies: assets/animators/ghoul.json.
class AI_Ghoul : public AI_Wanderer {
public:
    enum class DrawnWeapon { Unarmed, Bow, Sword };

    // --- Set by the scene
    float meleeRange = 4;  // does nothing new while the player is so close
    float shootRange = 20;
    float maxShootCooldown = 5;  // seconds from one shot to the next
    float roamDistance = 25;     // degrees around the player, to each side, to the next place
    bool rapidFire = false;      // several arrows at a time

    // --- Set by the template
    Ref<ArrowBullet> arrowTemplate;
    Ref<SceneObject> arrowBone;                // holds the arrow, which points back along it
    Ref<SceneObject> bowBone;                  // of the hand that holds the drawn bow
    Ref<SceneObject> activeBow, holsteredBow;  // one of them is on

    // --- How he is
    bool canSeePlayer = false;  // as of his last look, up to two seconds ago
    float shootCooldown = 0;
    DrawnWeapon weaponState = DrawnWeapon::Unarmed;
    Ref<ArrowBullet> theArrow;  // on the string

    bool SetState(AIState newState) override;
    void WakeSibling() override;

    // --- Sent to his object
    void Stagger();
    void OnDeath();

    // --- Told by his clips
    void Anim_ArrowCharged();
    void Anim_ShootArrow();
    void Anim_RepeatShoot();
    void Anim_FinishShoot();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;

    /// For clips: four seconds of it, and he gives up.
    void updateLostTimer();

private:
    Vec3 lastSeenPlayer() const;
    void look();
    void act();
    void beIdle();
    void run();
    void aim();
    void setWeaponState(DrawnWeapon w);
    void nockArrow();
    void dropArrow();

    Ref<AI_Hunter> hunter;
    Ref<AILookAtIK> lookIk;
    bool sawPlayerLastFrame = false;
    float weaponStateValue = 0, useWeaponStateValue = 0;  // of the animator's "Weapon"
    float raycastTimer = 0;
    float lostTimer = 0;
    float runPathCheckTimer = 0;  // seconds that he still runs without a path
};
ENUM_NAMES(AI_Ghoul::DrawnWeapon, "Unarmed", "Bow", "Sword")
