#pragma once
#include "engine/audio/sound_name.h"
#include "engine/physics/physics.h"
#include "game/actors/damageable.h"
#include "game/input_camera/bufferable_input.h"

class Animator;
class CharacterMovementControl;
class InputLock;
class Light;
class PlayerAnimation;
class SlashRing;
class WeaponAttackReferences;
class WeaponControl;
class _Enchant;

/// One attack of a melee weapon: how it swings, what it hits and what that costs.
///
/// The attack's forward axis points backwards from the player. The player's clips tell when the
/// swing shows and when it hits.
class _Weapon : public BufferableInput {
public:
    enum class WeaponType { None, Sword, Hammer, Dagger, Greatsword, Umbrella };

    // --- Set by the scene
    std::string debugId = "light attack";  // "hookshot": the blow at the end of a pull
    float baseDamage = 1;
    float poiseDamage = 1;
    float slashPower = 0;              // speed of the lunge
    float slashTime = 0.3f;            // seconds
    Curve slashSpeedTween;             // share of the lunge over the swing
    Ref<SceneObject> slashPrefab;      // with a SlashRing
    Ref<SceneObject> slashLinePrefab;  // with a SlashLine
    Ref<SceneObject> sparkPrefab;
    Ref<SlashRing> swordSlash;  // instead of a new one for each swing
    float slashRadius = 1;
    float stamina = 1;  // that a swing costs
    bool switchDirectionsOnSwing = true;
    Colour color;
    WeaponType weaponType = WeaponType::None;
    float biggerScale = 1.2f;  // of the last swing's ring
    bool rollSlash = false;
    SoundName attackName{"SwordSwing"};
    Damageable::DamageType damageType = Damageable::DamageType::Standard;
    float minSlashRot = 15, maxSlashRot = 30;  // tilt of the cut line

    float slashTimer = 0;       // seconds left of the swing
    float timeModifier = 1;     // 0.9 for the last swing of a combo
    float extraSlashPower = 1;  // length of the next swing, and of its reach
    int slashActive = 0;        // steps in which no other swing may begin
    bool attacking = false;     // may still hit
    bool animIsHeavy = false;
    bool isUpgraded = false;
    Ref<_Enchant> weaponEnchant;
    Ref<WeaponControl> control;

    // --- What WeaponControl asks for
    virtual void Initialise(WeaponControl& wc);
    /// False when it may not begin. Then the lock that refused it may bring it later.
    virtual bool Attack(bool bypassInputLock, bool playSound);
    virtual void VisualSlash(bool playSound);
    virtual void Cancel(bool forceCancel);
    /// Once a step while it is held.
    virtual void Charge() {}
    virtual void ForceSlashInstant();
    virtual bool IsActive() const { return slashActive > 0; }
    virtual bool IsCharging() const { return false; }
    virtual bool IsHoldingCharge() const { return false; }
    virtual bool ShouldShowWeaponInHand() const { return slashTimer > 0; }
    virtual void SetHolstered(bool on) { SetHolsterOverride(on); }
    virtual void HeavyEnchantEffect(Vec3 /*point*/, float /*damage*/, float /*range*/) {}
    virtual void checkCollisions();

    void SetSlashDirection();
    void ForceSlashDirection(bool side);
    bool IsAttacking() const { return slashTimer > 0 && attacking; }
    bool IsSlashActive() const { return slashActive > 0; }
    bool IsDoingAttack() const { return didAttack; }
    bool MainSlashOver() const { return slashTimer <= 0.2f; }
    void SetColor(Colour c);
    void SetHeavy(bool on);
    void SetHolsterOverride(bool on);
    void SetUpgraded() { isUpgraded = true; }
    void SetMouseHeavySlash(bool on) { mouseHeavySlash = on; }
    void CheckDamage() { checkCollisions(); }
    /// Sends shots back from now on.
    void CheckBulletCollisions();
    void StopBulletDeflection() { checkBulletDeflections = false; }

    void onStep() override;
    void onLateFrame() override;

protected:
    virtual void setNoCharge();
    virtual void updateDirectionVector();
    virtual float getSlashPower() const { return slashPower; }
    virtual void startPlayerAnimation();
    virtual void finishSlash(bool forceFinish);
    virtual void checkBulletHits();
    virtual void addArrowCharge(int n);
    virtual bool applyDamage(Damageable& target, Vec3 impactPos);
    virtual void impact(float /*power*/) {}

    void setSlashActive();
    /// One target of a hit test; `origin` is where the test began.
    void hitSomething(Vec3 origin, Damageable& target, const physics::Hit& hit);
    void beginHitTest();
    /// The hit test of what strikes with its tip only.
    void checkTip(const SceneObject* tip);
    /// All that a sphere touches on its way, nearest first.
    static std::span<physics::Hit> sweep(Vec3 from, float radius, Vec3 way, float length);
    std::vector<physics::Hit> nearestFirst(std::span<physics::Hit> found) const;
    static Damageable* targetOf(const physics::Hit& hit);
    void mow(const physics::Hit& hit) const;
    void setBool(std::string_view parameter, bool value);
    void setFloat(std::string_view parameter, float value);
    SceneObject* player() const;

    Ref<PlayerAnimation> animationControl;
    Ref<Animator> animRoot;
    Ref<CharacterMovementControl> playerControl;
    Ref<InputLock> inputLock;
    Ref<WeaponAttackReferences> attackReference;
    std::vector<Ref<Light>> lightSource;
    bool mouseHeavySlash = false;
    bool holsterOverride = false;

private:
    void swing();
    void lunge();
    bool runsInto(Vec3 velocity) const;
    void hitInSight(Vec3 from, Damageable& target, const physics::Hit& hit);
    void unleashEnchants();
    void glanceOff(Vec3 from, Vec3 ahead);
    void feelImpact() const;
    void createSpark(Vec3 place);
    void spawnSlashLine(Vec3 place);

    Vec3 slashVector{0};  // of the lunge
    bool didAttack = false;
    bool checkBulletDeflections = false;
    // During one hit test
    bool playedHitSoundThisFrame = false, sparkedThisFrame = false, hitAtLeastOne = false;
    int addCharges = 0;
    Ref<Damageable> lastSingular;
    std::vector<Ref<Damageable>> struckNow;
};
ENUM_NAMES(_Weapon::WeaponType, "None", "Sword", "Hammer", "Dagger", "Greatsword", "Umbrella")
