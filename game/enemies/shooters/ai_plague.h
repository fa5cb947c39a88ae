#pragma once
#include "game/ai/ai_brain.h"

class AI_PlayerNodeTracker;
class AimSolver;
class HurlPot;

/// A heavy knight with a mortar. He stands his ground, turns after the player and lobs plague bombs;
/// whoever comes close he slams. With sensors he goes to the place that belongs to the one where the
/// player is.
///
/// His clips decide when the bomb flies and the slam lands: assets/animators/plague_knight.json.
class AI_Plague : public AI_Brain {
public:
    // --- Set by the scene
    float meleeRange = 8;
    float monoShotRange = 26;  // shoots so far while the player is in none of his sensors
    float shootTime = 0;       // seconds from one bomb to the next

    // --- Set by the template
    Ref<HurlPot> plagueBomb;
    Ref<SceneObject> bombBone;                   // the muzzle, with its smoke below it
    Ref<SceneObject> aimIkTarget, lookIkTarget;  // of the solvers that bend him; stay in the room
    float aimScale = 100;                        // he aims the higher, the nearer the player is
    Curve turnCurve;                             // he turns in jerks
    Ref<SceneObject> impactSlamTemplate;

    // --- How he is
    float attackTimer = 0;  // seconds until he may decide to shoot
    Vec3 moveToPoint{0};

    bool SetState(AIState newState) override;

    // --- Told by his clips
    void Anim_ShootBomb();
    void Anim_FinishedShoot();
    void Anim_StartSlam();
    void Anim_Slam();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;
    void onDestroy() override;

    /// For clips: a step round to who stands beside him.
    void calculateTurn();

private:
    void act();
    void decideAttack();
    void chase();
    void shoot();
    bool checkTrackedNodes();
    bool isInMeleeRange() const;
    bool isInReach() const;
    void rotateTo(Vec3 point, float speed);
    void calculateAiming();
    void updateAimIk(bool on);

    Ref<AimSolver> aimIk;
    Ref<AI_PlayerNodeTracker> pnodeTracker;
    bool aimIkOn = false;
    bool didShoot = false;  // has been told to fire since he began to aim
    float turnCurveTween = 0;
    Vec3 bombSpawnPos{0};  // of the muzzle in the latest picture
    Quat bombSpawnRotation = noTurn;
};
