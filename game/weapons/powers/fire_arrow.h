#pragma once
#include "engine/physics/physics.h"
#include "game/weapons/powers/arrow_bullet.h"

class ArrowFireBlast;
class FireLamp;
class GameRoom;

/// The fireball: flies through its enemies from one to the next, lights the lamps on its way and
/// ends at walls, or with the room in which it was thrown.
class FireArrow : public ArrowBullet {
public:
    // Set by the template.
    LayerMask enemyLayer;                  // whom it hits on its way; lamps, too
    std::vector<Ref<MeshRenderer>> mRend;  // glow harder when it is fully grown
    float maxScale = 1.5f;                 // longer by so much at full speed

    Ref<FireLamp> theLamp;                      // lit last
    std::vector<Ref<Damageable>> dmgHomedList;  // hit already

    void SetMaster(ArrowFireBlast* m);
    /// With a spark.
    void DestroyThis();

    void Shoot(Vec3 dir, float power) override;
    void Stop() override;
    void FullyCharged(std::string_view soundId) override;
    void onStart() override;
    void onFrame() override;
    void onStep() override;

protected:
    void fireCheck() override {}      // it is fire itself
    void hitWhatIsSoft() override {}  // its sweep does
    Vec3 homing(Vec3 dir) override { return findWay(dir); }
    Vec3 sinkTo(Vec3 place) override;
    void destroySelf(const Collision& collision) override;

private:
    void growInHand();
    Vec3 findStart() const;
    void dive();
    void stretch();
    bool isCaught() const;
    void comeBack();
    void sweep();
    bool isBehindWall(const physics::Hit& hit) const;
    void hit(Damageable& target, Vec3 point);
    void light(FireLamp& lamp);
    void rehome(const Damageable& ignore);
    bool canHit(const Damageable& target) const;
    bool hasHit(const Damageable& target) const;

    Ref<ArrowFireBlast> master;
    Ref<GameRoom> currentRoom;
    Ref<Damageable> lastDamaged;
    float lastDamagedTimer = 0;   // seconds for which that counts
    Vec3 originalShootVector{0};  // before it turned to its first target
    std::optional<Vec3> below;    // its target on lower ground
    float shotTimer = 0;          // seconds until it can be caught
    float charge = 0;             // how far it has grown in the hand, 0 to 1
};
