#pragma once
#include "game/bosses/boss.h"

class AccelerationAim;
class CrossTeleporter;
class KnightDamageable;
class LaserBeam;
class ParticleSystem;

/// A giant in armour with a cross on his helmet. He walks after the player, slams and swings; then he
/// shrinks into his cross, which flies to the far end of the arena, and fires a laser from there.
///
/// His clips decide when a blow lands: assets/animators/knight_boss.json. They carry him, too.
class KnightBoss : public _BOSS {
public:
    // --- Set by the template
    Ref<SceneObject> leftFoot, rightFoot, leftHand, rightHand;
    float ikLookWeight = 0.6f;             // how much he looks at the player while he walks
    Ref<SceneObject> headCross;            // its yaw is a quarter turn less than his own
    Ref<CrossTeleporter> teleporterCross;  // the same cross as it travels; else off
    Ref<SceneObject> scalePivot;           // below it: he shrinks in there
    Ref<LaserBeam> laserBeam;
    Ref<AccelerationAim> aimTarget;  // of the laser
    Ref<ParticleSystem> dustParticles, sparkParticles;
    Ref<SceneObject> slamPrefab;

    int punchCounter = 0;     // attacks since his last journey
    float laserTimer = 20;    // seconds until the next one
    float currentAngle = 90;  // his yaw as he walks

    void StartFight() override;
    bool SetState(AIState newState) override;
    /// The cross has arrived.
    void Respawn();
    void OnDeath();

    // --- Told by his clips. Hands and feet: 1 is the left hand and the right foot, 2 the right hand.
    void StartLaser();
    void Footstep(int right);
    void FootUp() { footPivot = footPivotStored; }
    void StopWalk() { footPivot = nullptr; }
    void StartSlam();
    void StartSwing();
    void SlamImpact();
    void SwipeImpact(int hand);
    void EndSwipe() { swipeAttack = 0; }
    void RevertPose(int n);
    void GrabCurrentAngle();
    void DropToKnee();
    void CorpseSlam();

    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    // From state to state
    void enter(AIState newState);
    void act(float time);
    void chase(float time);
    void doSlam();
    void attack(std::string_view clip, std::string_view soundName);
    void lookAtPlayer();
    void turnAboutFoot(float time);

    // Into the cross and out of it
    void goIntoCross();
    void shrink(float time);
    void regrow(float time);
    void leaveCross();
    void setPivotScale(float size) const;

    // His blows
    void sweep();
    void tryDamage(const SceneObject& hand) const;
    void emitAt(const SceneObject& hand, float sparkYaw) const;
    void emitDust(Vec3 place, int count) const;

    Ref<KnightDamageable> knightDmg;
    Ref<SceneObject> footPivot, footPivotStored;  // he turns about the foot that stands
    Ref<SceneObject> oldParent;                   // before a journey
    float ikLookTween = 0;
    float floorY = 0;  // he never leaves it by himself
    int swipeAttack = 0;
    int impactCounter = 0;    // of one swing
    float teleportTween = 0;  // he glows up, and later grows again
    bool finishTeleport = false;
    bool isInCross = false;
};
