#pragma once
#include "game/actors/damageable.h"

class Body;
class Light;
class MeshRenderer;
class ParticleSystem;
class TimedDelete;

/// A shot that flies level, close above the ground, and hurts the first thing it touches. The base
/// of all shots: those of the player's powers, of enemies and of bosses.
///
/// A template has a `Body`, a solid collider, and a `TimedDelete` that is off until the shot is
/// fired. One that is `pooled` has none: it hides when it is spent, and can be fired again.
class Bullet : public Component {
public:
    using DamageType = Damageable::DamageType;

    // Set by the scene.
    float damage = 1;  // 0: flies on through whom it touches
    DamageType damageType = DamageType::Standard;
    float poiseDamage = 0.5f;
    float shootSpeed = 0;               // units a second
    bool fall = false;                  // sinks to the player's height
    float fallSpeed = 1;                // 6 units a second times this
    float radius = 1;                   // height kept above the ground
    Ref<SceneObject> impactPrefab;      // the effect where it hits
    Ref<SceneObject> bulletHolePrefab;  // the mark it leaves on a wall
    SoundName soundHitEventId{"ArrowHit"};
    bool pooled = false;
    bool isFromPlayer = false;

    bool alive = false;   // in flight
    Vec3 shootVector{0};  // flies that way
    float speed = 0;
    bool onFire = false;
    Vec3 deathContactPoint{0};  // where it hit last
    Ref<Body> body;             // from the shot on

    /// `power` is a factor on its speed.
    virtual void Shoot(Vec3 dir, float power);
    /// Level, and at least at 20 units a second before `multiplier`.
    virtual void ChangeDirection(Vec3 newDir, float multiplier);
    void Reflect(Vec3 normal);
    virtual void setOnFire();
    /// A pooled shot makes its impact effect ahead of time, here or at its start.
    void PreSpawn();
    void SetLightIntensity(float intensity, float range);
    Vec3 GetVelocity() const;
    bool IsAlive() const { return alive; }

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override;
    void onCollisionStay(const Collision& collision) override;

protected:
    virtual void maintainElevation();
    /// Fire lamps light it, and a burning shot lights them.
    virtual void fireCheck();
    /// It has touched something. A hit that is refused doesn't spend it.
    virtual void destroySelf(const Collision& collision);
    virtual void destroyOnWall(const Collision& collision);
    /// Whether the target took it. `p1` is where the blow comes from, `p2` where it lands.
    virtual bool applyDamage(Damageable& dmg, Vec3 p1, Vec3 p2, float damageValue,
                             float poiseDamageValue, DamageType t);
    /// With `scorch` it leaves a mark.
    virtual void createSpark(Vec3 pos, Vec3 n, bool scorch);
    /// From now on it flies like this.
    void setFlight(Vec3 velocity);
    /// The same in the middle of its flight: it goes on following the ground.
    void setLevelFlight(Vec3 velocity);
    /// Through what it has touched, as if there had been no touch.
    void flyOn();
    /// `surface` is "Wall" or "Enemy".
    void soundHit(std::string_view surface, std::string_view event);
    /// Loses its body, and its object a second later.
    void disappear();

    Ref<TimedDelete> deleter;
    Ref<ParticleSystem> particles;
    Ref<MeshRenderer> mesh;
    Ref<Light> lightSource;

private:
    Vec3 flightVelocity{0}, flightPlace{0};  // at the last step
    float climb = 0;                         // vertical speed with which it follows the ground
    bool didPreSpawn = false;
    Ref<SceneObject> pooledImpact;
    float poolStopTimer = 0;  // seconds until a spent pooled shot is switched off
};
