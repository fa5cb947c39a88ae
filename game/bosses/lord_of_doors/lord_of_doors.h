#pragma once
#include "game/actors/damageable_character.h"
#include "game/bosses/boss.h"

class LordDoor;
class ThrownWeaponBullet;

/// The lord of doors in his door form. He strikes with a key as long as a man, throws it, and calls
/// doors around the player that punch and shoot. Each time he runs out of health he leaves through a
/// door, which then is open for the player, too, and goes on in the next room.
class LordOfDoors : public _BOSS {
public:
    // --- Set by the scene, each in the order of his phases
    std::vector<Ref<LordDoor>> doorList;
    std::vector<Ref<SceneObject>> spawnPoints;          // where he appears behind each of the doors
    std::vector<Ref<SceneObject>> chaseTeleportPoints;  // his places in the chase, by checkpoints

    // --- Set by the template
    Ref<SceneObject> weapon, weaponHitbox;  // the key, and the end that strikes
    Ref<SceneObject> slamPrefab;
    Ref<ThrownWeaponBullet> weaponThrowPrefab;
    Ref<SceneObject> attackDoorPrefab, attackArmDoorPrefab, attackShootDoorPrefab,
        attackLaserDoorPrefab;
    float backStepSpeed = 2000;

    // --- How the fight goes
    int currentPhase = 0;               // 2 is the chase; from 3 on the last ones
    int currentPhase3checkpointId = 0;  // the latest one that the player has reached

    /// He has no health left here.
    void EndPhase();
    bool HasWayOut() const { return currentPhase < int(doorList.size()); }
    /// Nobody who has just beaten him dies of his doors, or of what still flies.
    void CallOff();
    void moveToDoor(LordDoor* door);
    void openAttackDoor(Vec3 position, float angle, bool arm);
    void HitCheckPoint(int id);
    /// Told by his clip: the key strikes the ground.
    void Anim_Strike();
    bool SetState(AIState newState) override;

    void onStart() override;
    void onStep() override;
    void onDisable() override;

    // --- His own names for borrowed states
    static constexpr AIState CallDoors = AIState::Shoot;

private:
    void enter(AIState newState);
    void act();
    void chooseAction();
    void chooseNearby(int roll);
    void turnToPlayer(float factor);
    void holdWeapon(float angle, float share = 1);
    void chase();
    void startBackStep();
    void slideBack();
    void throwWeapon();
    void punch();
    void callDoors();
    Ref<SceneObject> callDoor(const Ref<SceneObject>& which) const;
    void leave();
    void appear();

    Ref<LordDoor> targetDoor;
    float shootDoorDelay = 0;  // seconds until the next door that shoots
    int shootDoorCount = 0;
    int attackCount = 0;  // since he last stepped back or called doors
    Ref<ThrownWeaponBullet> currentBoomerang;
    Vec3 backStepVector{0};
};

/// His health. While there is a way out, nothing kills him; and on his way nothing hurts him.
class DamageableDoorForm : public DamageableCharacter {
public:
    void handleNoHealth(Vec3 hitPos, Vec3 dir, Vec3 originPos) override;
    bool IsInvul() const override;
    bool IsInvulExp() const override;

    void onStart() override;

private:
    bool isOnHisWay() const;

    Ref<LordOfDoors> lord;
};

/// Tells him in the chase how far the player has come.
class LordCheckpoint : public Component {
public:
    Ref<LordOfDoors> master;
    int id = 1;

    void onTriggerEnter(Collider& other) override;
};
