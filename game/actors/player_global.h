#pragma once
#include "engine/engine.h"

class Animator;
class Body;
class Camera;
class Damageable;
class DamageablePlayer;
class DashPower;
class GroundSensor;
class InputLock;
class LadderClimber;
class MovingPlatformRider;
class PlayerInputControl;
class PlayerMovementControl;
class Timeline;
class WeaponControl;
class WeaponOffhandControl;

/// What others may react to.
enum class PlayerDeed { rolled, slammed, wentIntoSewer, gotHit, fell, drowned, keptFromDoor };

/// The one component through which the rest of the game reaches the player. Stands on his root,
/// which faces away from his visible front. What a level asks of the next player before there is
/// one is kept in statics.
class PlayerGlobal : public Component {
public:
    static inline Ref<PlayerGlobal> instance;
    static inline Event<PlayerDeed> did;
    /// On his back, from level to level: it lets him through no door.
    static inline bool carriesCompanion = false;

    Ref<SceneObject> playerVisuals;  // the visible model; set by the scene

    float speedMultiplier = 1;  // lowered by spells; too slow to roll and to strike at 0.8
    bool tempHolsterWeapon = false;
    bool isPickingUpItem = false;

    // --- The next player
    static inline Vec3 spawnPos;
    static inline bool hasSpawnPos = false;
    static inline Quat spawnRotation = noTurn;
    static void SetSpawnPos(Vec3 position, Quat rotation);
    static void ResetStaticVars();
    /// The level's camera, also without a player.
    static Camera* GetCamera();
    /// A level has arrived around a player that came along.
    void WakeInNewLevel();

    // --- Place
    /// At once, with the camera: to the ground below him, or with `forceCam` to himself.
    void SetPosition(Vec3 pos, bool forceCam = false, bool forceNoCam = false);
    void SetRotation(Quat rot);
    void SetForward(Vec3 f);
    /// Turns his front to the point within `seconds`.
    void LookAt(Vec3 p, float seconds);
    void SetLastInput(Vec3 direction);
    Vec3 GetLastInput() const;
    /// A stick that he still holds doesn't lead him this way.
    void KeepFrom(Vec3 way);
    void SetVelocity(Vec3 v);
    Vec3 GetVelocity() const;
    void StopYMovement();
    void ClearSpeed();
    void SetKinematic(bool value);
    /// Nobody can push him.
    void SetImmovable(bool value);
    void SetCoyoteTime(float seconds);
    void ForceOnGround(bool value);
    void SlowDown(float strength);
    /// Whether holes and floors count.
    void SetCanCollide(bool canCollide);
    bool CanCollide() const;

    // --- Where a fall leads back to
    Vec3 GetSafePos() const;
    Vec3 GetLastOnGroundPosition() const;
    bool IsSafe() const;
    void SetSafePos(Vec3 pos);
    void OverrideSafePos(Vec3 pos);
    void ResetToSafePosition();

    // --- How he is
    bool IsAlive() const;
    int GetHealth() const;
    bool JustGotHit() const;
    bool IsDamageablePlayer(const Damageable* target) const;
    bool IsOnGround() const;
    bool IsOnLadder() const;
    bool IsOnMovingPlatform() const;
    bool IsDashing() const;
    bool IsSlashing() const;
    bool IsChargingArrow() const;
    bool IsHookshotPullingPlayer() const;
    bool IsCurrentWeaponHeavy() const;
    SceneObject* GetWeaponBone() const;
    float GetPlungingDamage() const;
    /// "Action" was pressed, and he may act.
    bool PressedAction() const;
    // For half a second after it, too.
    bool IsDoingHeavyAttack() const { return didHeavyTimer > 0; }
    bool IsDoingRollingAttack() const { return didRollTimer > 0; }
    // In the last two seconds.
    void SetJustTookDamage();
    void SetJustTookDamageHole();
    void SetJustRespawned();
    bool DidJustTakeDamage() const { return justTookDamageTimer > 0; }
    bool DidJustTakeDamageHole() const { return justTookDamageTimerHole > 0; }
    bool DidJustRespawn() const { return justRespawnedTimer > 0; }
    /// Nothing hurts him, and no enemy notices him.
    void SetJustArrived();
    bool DidJustArrive() const { return justArrivedTimer > 0; }

    // --- What he does
    void CancelRoll();
    void InvokeRollCooldown();
    void ForceRoll();
    void EndRollAnim();
    /// The blow at the end of a pull.
    void DashSlash(Vec3 dir);
    void KnockDown();
    void HealToFull();
    void SetMaxHP(int hp);
    void SetInvul(float seconds);
    void SetGodMode(bool value);
    void ToggleGodMode();
    void ToggleBigDmgMode();
    /// After something was bought.
    void CheckUpgrades();
    void HeavyEnchantEffect(Vec3 point, float damage, float range);
    void ForceWeaponPosUpdate();
    bool CheckLadderSpawn();
    void Cutscene_MoveTo(Vec3 pos, Vec3 lookAt, float speed);
    void Cutscene_RotateToward(Vec3 lookAt);
    void StartDrowning();
    bool IsDrowning() const { return drownTimer > 0; }

    // --- How he looks
    Animator* GetAnimator() const { return anim.get(); }
    void PlayAnim(std::string_view state);
    void PlayAnimTrigger(std::string_view parameter);
    void SetAnimBool(std::string_view parameter, bool value);
    void SetAnimFloat(std::string_view parameter, float value);
    void ResetAnimationRotation();
    /// Off and on again, a few steps later.
    void ResetAnimator();
    void ShowMesh(bool show);
    /// His outline shows through what hides him.
    void UseSilhouette(bool show);
    void SetPlayerActive(bool value);
    void SetFeared(bool value) { isFeared = value; }

    void SetPickingUpItem(bool value) { isPickingUpItem = value; }
    bool IsPickingUpitem() const { return isPickingUpItem; }
    void SetTempHolsterWeapon(bool value) { tempHolsterWeapon = value; }
    bool ShouldTempHolsterWeapon() const { return tempHolsterWeapon; }
    void SetCanSpin(bool value) { canSpin = value; }
    bool CanSpin() const { return canSpin; }

    // --- An arrival in which he falls in, lands hurt and gets up
    static void SpawnInjuredFalling(Vec3 p, Timeline* atLanding);
    static void SetGetUpDontUnlockInput() { getupNoCode = true; }
    static void SetInjuredLandingSound(std::string landId) { landSoundId = std::move(landId); }
    bool IsFallingInjured() const { return injuredFall || handleInjuredFall; }
    bool IsGettingUp() const { return isGettingUpTimer > 0; }

    // --- Who keeps him from acting
    // Whoever pauses him lets go again, or is gone. He acts once nobody holds a pause of any kind.
    void PauseInput(Component& by);
    void PauseInput_Cutscene(Component& by);
    void PauseInput_Talk(Component& by);
    void PauseInput_PauseMenu(Component& by);
    void UnPauseInput(const Component& by);
    void UnPauseInput_Cutscene(const Component& by);
    void UnPauseInput_Talk(const Component& by);  // a moment later
    void UnPauseInput_PauseMenu(const Component& by);
    /// For clips and signals that give control back: everybody but the menus lets go.
    void UnPauseInput_Cutscene();
    /// For so long only, beside all pauses. The last thing he presses meanwhile follows then.
    void PauseInput(float seconds);
    /// Also when he is dead.
    bool InputPaused() const;
    bool IsInputPausedCutscene() const;
    bool IsInputPausedTalk() const;
    bool IsInputPausedMenu() const;
    /// A door, a vine, a chest or the water has him. What he does himself doesn't count.
    bool IsSeized() const;

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDisable() override;
    void onDestroy() override;

private:
    void hideInterfaceInCutscenes();
    void placeEars();
    void blendFear();
    void updateLookAt();
    void setInjuredFlag();
    void updateInjuredFall();
    void updateDrowning();
    void endDrowning();

    static inline bool injuredFall = false;  // the next player falls in
    static inline Ref<Timeline> timeline;
    static inline bool getupNoCode = false;  // somebody else gives the input back
    static inline std::string landSoundId;

    Ref<Camera> mainCam;
    Ref<PlayerInputControl> input;
    Ref<PlayerMovementControl> moveControl;
    Ref<DamageablePlayer> dmg;
    Ref<GroundSensor> groundSensor;
    Ref<InputLock> inputLock;
    Ref<LadderClimber> climber;
    Ref<Animator> anim;
    Ref<MovingPlatformRider> rider;
    Ref<WeaponControl> weaponControl;
    Ref<WeaponOffhandControl> weaponOffhandControl;
    Ref<Body> body;
    Ref<DashPower> dashPower;

    bool handleInjuredFall = false;
    float groundTimer = 0, isGettingUpTimer = 0;
    float justTookDamageTimer = 0, justTookDamageTimerHole = 0, justRespawnedTimer = 0;
    float justArrivedTimer = 0;
    float didHeavyTimer = 0, didRollTimer = 0;
    bool didHideUI = false;
    float drownTimer = 0;
    int resetAnimCount = 0;  // steps
    bool resetAfterFallDamage = false;
    float lookAtTime = 0, lookAtTween = 0;
    Quat lookStart = noTurn, lookEnd = noTurn;
    bool canSpin = false;
    float fearValue = 0;
    bool isFeared = false;
};
