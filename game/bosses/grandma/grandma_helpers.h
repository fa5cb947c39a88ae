#pragma once
#include "game/actors/bullet.h"
#include "game/actors/damageable_character.h"
#include "game/world/signals/base_lock.h"

class AILookAtIK;
class Animator;
class CameraFocusObjectLimited;
class NPCTrigger;

/// A shot of the grandmother's: it grows as it leaves the muzzle, and ends after a while.
class GrandmaBullet : public Bullet {
public:
    Ref<ParticleSystem> externalParticles;  // one trail for many shots; may be none

    void Shoot(Vec3 dir, float power) override;

    void onStep() override;
    void onFrame() override;

protected:
    void destroyOnWall(const Collision& collision) override;

private:
    float scale = 0;                    // 0 to 1; one that is fired again is fully grown
    float timedEnd = 0, emitTimer = 0;  // seconds
};

/// Draws the camera to the grandmother while she is to be seen. Stands beside the focus that it drives.
class GrandmaCamera : public Component {
public:
    float maxTime = 2;  // seconds from nothing to the full pull
    Curve curve;        // of the pull, over that
    Ref<SceneObject> focus;

    void SetFocus(SceneObject* target) { focus = target; }

    void onStart() override;
    void onFrame() override;

private:
    Ref<CameraFocusObjectLimited> cam;
    float tween = 0;
};

/// The grandmother of her cutscenes. She winces at a blow.
class GrandmaCutsceneHitbox : public DamageableCharacter {
public:
    Ref<SceneObject> bone;  // where her corpse appears when she leaves

    /// As if she had been hit.
    void Force();
    bool ReceiveDamage(const Hit& hit) override;

    // Told by her clips
    void Anim_FinishedTeleportOutCutscene();
    void Hit_PlaySound(std::string_view event);

    void onStart() override;
    void onFrame() override;

private:
    Ref<Animator> anim;
    Ref<AILookAtIK> ikControl;
    bool hit = false;
};

/// Unlocks the key on its own object when the player comes into one of its triggers, for the first time
/// ever. Opening, it switches things on and off.
class GrandmaActivator : public BaseLock {
public:
    std::vector<Ref<NPCTrigger>> triggers;  // none: all below it
    std::vector<Ref<SceneObject>> activateList, deactivateList;

    void forceOpen() override { doUnlock(); }
    void doUnlock() override;

    void onStart() override;
    void onStep() override;
    void onDisable() override;

private:
    Ref<BaseKey> thisKey;
};
