#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

class Animator;
class ArrowBullet;
class CharacterMovementControl;
class MeshRenderer;
class PlayerCameraFocus;

/// A ranged power in the player's other hand: the bow, and the base of the other powers. Holding
/// draws it from charge 0 to 1 with a projectile in the hand, letting go fires that. A shot costs
/// charges of the pool that all powers share (`UIArrowChargeBar`).
///
/// Its forward axis points back from the aim, as the player's root does.
class _ArrowPower : public Component {
public:
    // Set by the template.
    Ref<SceneObject> arrowPrefab;      // with an ArrowBullet
    float timeForFullCharge = 1;       // seconds
    float timeForSecondaryCharge = 1;  // of the upgraded bow's second stage
    int requiredCharge = 1;            // charges that a shot costs
    int maxAmmoCharges = 4;            // of the pool, before the player finds more
    bool halfCharges = false;
    float minChargeThreshHold = 0.2f;  // a weaker draw fires nothing
    float drawLength = 1;              // how far a full draw pulls the shot back
    float chargeTimeModifier = 1;
    bool playerOwned = true;  // builds and spends the player's pool
    bool cameraShake = true;  // moves the player's camera
    bool showBowMesh = true;
    SoundName releaseSoundId{"ArrowRelease"}, chargeSoundId{"ArrowCharge"},
        fullChargeSoundId{"ArrowFullyCharged"};
    std::string animationName = "Arrow";   // the state of the draw
    Colour color = Colour::white;          // of its light
    Colour upgradedColor = Colour::white;  // the same once its improvement is bought, if that shows

    float charge = 0;           // above 0 while it is drawn
    float secondaryCharge = 0;  // the same of the second stage
    bool arrowIsUpgraded = false;
    bool noAmmo = false;             // drawn without a charge, until it is let go
    float holdCooldown = 0;          // seconds until it can be drawn again
    Vec3 direction{0};               // of the last shot
    Ref<ArrowBullet> arrowInstance;  // in the hand

    /// Before its start. A boss has neither a curve nor a focus for the camera.
    void Init(SceneObject& playerRoot, const Curve& curve, PlayerCameraFocus* camFocus,
              SceneObject* leftHandBone);

    // --- What its holder does with it, once a step
    virtual void Held();
    /// He aims and doesn't draw.
    void Aiming();
    virtual void StopAim();
    /// Fires the way he aims.
    void Release();
    virtual void Release(Vec3 overrideDirection);
    virtual void Cancel();
    void NotCharging() { noAmmo = false; }
    /// He asks for a shot without aiming.
    virtual void HeldNotAiming() {}
    virtual void NotHoldingAim() {}

    virtual bool CanAim() const { return true; }
    bool IsCharging() const { return charge > 0; }
    /// The hookshot moves him.
    virtual bool IsPullingPlayer() const { return false; }
    virtual void CheckUpgrades();
    void SetColor(Colour c);
    Colour GetColor() const { return color; }
    void SetChargeTimeModifier(float value) { chargeTimeModifier = value; }
    ArrowBullet* GetArrowInstance() const { return arrowInstance.get(); }

    void onStart() override;
    void onFrame() override;
    void onLateFrame() override;  // the hand has moved
    void onDestroy() override;

protected:
    /// Better arrows are for those that do.
    virtual bool shootsArrows() const { return true; }
    virtual void spawnArrow();
    virtual void shootArrow();
    virtual void useCharge();
    virtual void lockArrowToHand();
    virtual void heldStartAnimation();
    virtual void heldChargeAnimation();
    virtual void hideMesh();
    virtual void showMesh();
    virtual float getGlowAmount(float value) const;

    /// An improvement that is seen and not felt.
    void wearColorOf(std::string_view upgrade);
    /// A new projectile in the hand.
    ArrowBullet* makeArrow();
    /// The camera looks after the shot for a moment.
    void track(ArrowBullet& shot);
    /// Where he aims, 1 long.
    Vec3 aim() const;
    /// The player holds this moment of a state, until `relaxPose`.
    void holdPose(std::string_view state, float time);
    void relaxPose();
    /// `share` is how much of it is there, 0 to 1.
    void setBow(float share, float glow);
    void trackLerpSpeed(float speed);
    void leanCamera(float lean, float distance);

    Ref<CharacterMovementControl> moveControl;
    Ref<Animator> animator;
    Ref<SceneObject> leftHandTransform;
    Ref<PlayerCameraFocus> focus;
    Curve cameraCurve;
    Ref<MeshRenderer> mesh;  // the bow
    float aimCharge = 0;     // seconds for which he has aimed, up to 0.3
    bool isAiming = false;

private:
    bool isArrowUpgraded() const;
    /// With all that makes the player draw faster.
    float drawTime(float seconds) const;
    void drawInVain();
    void updateSecondaryCharge();
    void endDraw();
    void zoomIn();
    void followShot();

    bool noAmmoAlertCooldown = false;
    bool maxSecondaryCharge = false;
    float secondZoom = 0;
    float looseTimer = 0;  // seconds for which he still moves with the last shot
    Ref<ArrowBullet> trackArrow;
    Vec3 trackArrowPos{0};
    float trackTween = 0;
    float trackReach = 0;  // how far ahead the picture has followed it
};
