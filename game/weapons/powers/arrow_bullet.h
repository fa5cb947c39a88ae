#pragma once
#include <optional>

#include "game/actors/bullet.h"

class EnchantController;

/// A projectile of a power: glows while it is drawn, then turns towards enemies, sinks to what is
/// low, flies through fire, and hits by the rules of the player's enchantments. The plain arrow, and
/// the base of the others.
///
/// Its mesh points back along the flight. Its collider is off until it is shot.
class ArrowBullet : public Bullet {
public:
    // Set by the template.
    float homingAngle = 15;  // degrees to each side; 0: flies where it is shot
    LayerMask homingLayers;  // of enemies and lamps
    bool ignoreInvul = false;
    float stretch = 2;  // how much longer it is in flight
    SoundName arrowHitSoundId{"ArrowHit"};
    Ref<MeshRenderer> pulse, pulseMin;  // rings at full and at least charge; their objects are off
    Ref<MeshRenderer> arrowRenderer;    // glows harder at the second stage
    Ref<ParticleSystem> fireParticles;
    Ref<SceneObject> slashLinePrefab;  // where it has hurt somebody

    Colour color = Colour::white;
    bool fullyCharged = false;
    int bounceCount = 0;  // see Enchant_Bounce

    /// How far it is drawn, 0 to 1.
    void SetPowerCharge(float value);
    void MinCharged();
    virtual void FullyCharged(std::string_view soundId);
    /// The second stage: twice the damage.
    void FullySecondaryCharged(std::string_view soundId);
    void SetColor(Colour c);
    void SetAllRenderersColor(Colour c);

    void Shoot(Vec3 dir, float power) override;
    virtual void Stop();
    void setOnFire() override;

    void onStep() override;
    void onFrame() override;
    void onDestroy() override;

protected:
    void maintainElevation() override;
    void destroySelf(const Collision& collision) override;
    bool applyDamage(Damageable& dmg, Vec3 p1, Vec3 p2, float damageValue, float poiseDamageValue,
                     DamageType t) override;
    /// The way that it takes when it is shot along `dir`.
    virtual Vec3 homing(Vec3 dir);
    /// To whom it meets in level flight, or down to what that would lead it over.
    Vec3 findWay(Vec3 dir);
    /// The way there. It is level again once it is as low.
    virtual Vec3 sinkTo(Vec3 place);
    Vec3 getHomingVector(Vec3 input, float maxDist);
    virtual void hitWhatIsSoft();
    virtual void checkSpecialCollision(const Collision&) {}
    /// Its target has stepped aside. False: it ends there.
    virtual bool handleWeirdCollision(const Collision& collision);
    virtual void deleteObject();
    /// What still flies burns down where it is.
    void leaveBehind(ParticleSystem& flames);
    void hitWall(const Collision& collision);
    void spawnSlashLine(Vec3 impactPos);
    float getGlowAmount(float value) const;
    /// It has hit for good.
    void endFlight(Vec3 contact);

private:
    EnchantController* enchants() const;
    void startPulse();
    void animatePulses();
    void face();
    bool isAimedAtSomebody(Vec3 dir, float maxDist) const;
    /// How far level flight leads to what it meets there: somebody, a lamp or a mirror.
    float levelReach(Vec3 way) const;
    std::optional<Vec3> GetHomingLanternPosition(Vec3 dir) const;
    bool willBeOnFire(Vec3 dir) const;
    bool isShielded(Vec3 contact) const;
    bool strike(Damageable& target, Vec3 contact);
    /// Whoever stands close to where it ended.
    void checkCollisionsOnDestroy();

    std::optional<float> sinksTo;  // height
    bool hasLanded = false;
    Ref<Damageable> struck;  // last
    bool minCharged = false;
    float pulseTween = 0, pulseTween2 = 0;  // of the two rings, 0 to 1
    float pulseModifier = 1;
};
