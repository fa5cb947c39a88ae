#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

class Bullet;
class PoiseControl;

/// Everything that can be hit. Hitters find it on the collider they touched and call ReceiveDamage.
class Damageable : public Component {
public:
    enum class DamageType {
        Standard,
        Lightning,
        Fire,
        Explosion,
        Arrow,
        Drown,
        Projectile,
        Laser,
        Hole,
        Slam,
        Poison,
        FireDot
    };

    /// What is said of a blow; the rest is that of a common one.
    ///
    ///     target->ReceiveDamage({.damage = 3, .from = bomb, .type = DamageType::Explosion});
    struct Hit {
        float damage = 1;
        float poise = 1;  // what it takes from a foe's balance
        Vec3 from;        // the push goes from here ...
        Vec3 at = from;   // ... to where it lands
        DamageType type = DamageType::Standard;
        float force = 1;  // of the push
    };

    float currentHealth = 1;
    float invulTimer = 0;  // seconds
    float explosionInvulTimer = 0;
    float maxHealth = 1;
    bool homingTarget = true;
    SoundName soundTakeDamageId;
    std::string soundHitType = "Enemy";
    SoundName soundDeathType;
    bool refuelArrowCharge = true;
    bool sparkOnHit = true;
    Ref<PoiseControl> poiseControl;
    std::vector<DamageType> ignoreDamage;
    bool useLargeExplosionRadius = false;
    bool playerDamageOnly = false;
    bool playDefaultEnemyKillSound = true;
    bool canPotentiallyDodge = false;
    bool hookshotTarget = true;
    float justGotHitTimer = 0;
    bool spawnSlashEffects = true;
    bool finishedStartup = false;  // hits before the start are refused
    bool playerBombPrep = false;
    Ref<SceneObject> corpseTransform;
    float poisonStack = 0;  // at 1 the poison strikes
    bool poisonFrame = false;
    Colour poisonVignetteShift;

    /// Whom a contact with this collider hurts: its own object. May be none.
    static Damageable* of(const Collider* collider);

    void onStart() override;
    virtual void ResetCracks() {}
    virtual bool CanHit(Vec3 origin, DamageType type);
    /// False when the hit was refused.
    virtual bool ReceiveDamage(const Hit& hit);
    /// A shot that flies this way may vanish in it instead of hitting: a mouth swallows bombs, an
    /// opening lets fire in. True when it has.
    virtual bool Swallow(DamageType /*type*/, Vec3 /*way*/) { return false; }
    virtual bool IsInvul() const { return invulTimer > 0 || !IsAlive(); }
    virtual bool IsInvulExp() const { return explosionInvulTimer > 0 || !IsAlive(); }
    virtual Vec3 GetCentrePoint() const { return object().position(); }
    virtual void applyHealthChange(float value);
    virtual void becomeRagdollCorpse(Vec3 /*velocity*/) {}
    virtual void IsBeingHomedOn(Bullet*) {}
    virtual void HandleCollision(Collider& /*touching*/, Damageable& /*from*/) {}
    virtual void HandleTriggerExit(Collider& /*touching*/, Damageable& /*from*/) {}
    void onStep() override;
    virtual void updatePoison();
    virtual bool ShouldRefuelArrowCharge() const { return refuelArrowCharge; }
    /// Fire clings to it and lightning leaps to it. What opens something would be struck again and again.
    virtual bool FeelsElements() const { return false; }

    bool CanGetHitByDamageType(DamageType type) const;
    bool IsAlive() const { return currentHealth > 0; }
    float GetCurrentHealth() const { return currentHealth; }
    float GetCurrentHealthPercent() const { return currentHealth / maxHealth; }
    void SetHealth(float value) { currentHealth = value; }
    void ForceHealth(float value) { currentHealth = value; }
    void SetInvul(float seconds) { invulTimer = seconds; }
    void AddHealth(float hp) { applyHealthChange(hp); }
    void HealToFull();
    bool ShouldSparkWhenHit() const { return sparkOnHit; }
    bool JustGotHit() const { return justGotHitTimer > 0; }
    void SetPlayerBombPrep() { playerBombPrep = true; }
    void ClearPlayerBombPrep() { playerBombPrep = false; }
    /// The first body of the ragdoll that took this object's place.
    SceneObject* GetCorpseTransform() const;
    /// One step of standing in poison that strikes after `maxTime` seconds; true when it struck.
    bool ApplyPoisonTick(float maxTime, Colour vignetteShift);
};
ENUM_NAMES(Damageable::DamageType, "Standard", "Lightning", "Fire", "Explosion", "Arrow", "Drown",
           "Projectile", "Laser", "Hole", "Slam", "Poison", "FireDot")
