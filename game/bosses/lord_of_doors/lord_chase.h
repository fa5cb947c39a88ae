#pragma once
#include "engine/engine.h"

class AILookAtIK;
class Animator;
class Body;
class BoxCollider;
class Damageable;
class LodBoss;

/// The lord of doors floats along a corridor behind the player, laughs when he is hurt, spins into
/// the alcoves on the way and points at him when bulls burst out. At its end he drops down, and his
/// brain on the same object takes over.
class LodChase : public Component {
public:
    static inline Ref<LodChase> instance;

    // --- Set by the scene
    std::vector<Ref<SceneObject>> pathPoints;  // in their order; he turns as the last one is turned
    float lodDistance = 10;                    // how far behind the player he keeps
    std::vector<Ref<BoxCollider>> colliders;   // the alcoves
    std::vector<Ref<SceneObject>> subPoints;   // his place in each
    Curve tweenCurve, tweenEndCurve;           // of his way into an alcove, and to the drop
    Ref<SceneObject> endDropPoint;             // where he lands
    float movementSpeedModifier = 1;

    int pathNodeIndex = 0;
    bool finishedChase = false;

    void NextNode();
    /// Bulls are about to burst out.
    void FireFingerGunPrep(int count);
    void FireFingerGun() {}

    // --- Told by his clips
    void Anim_EndLaugh();
    void Anim_EndSpin();
    void Anim_LandSnap();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void measureSegment();
    void measureHeight();
    void findAlcove();
    void followPlayer();
    void finish();
    void fall();
    void hover(float time);
    void driftToDrop(float time);
    void react(float time);
    void trigger(std::string_view name);
    void setBools(std::initializer_list<const char*> names, bool value);
    const SceneObject* point(int index) const;
    Vec3 onPath(Vec3 source) const;

    Ref<Animator> anim;
    Ref<AILookAtIK> lookIk;
    Ref<LodBoss> bossComponent;
    Ref<Damageable> health;
    Ref<Body> body;

    Vec3 direction{0};  // back along the path
    Vec3 playerPoint{0}, playerPointOld{0}, targetPoint{0};
    Vec3 subLocation{0};
    Quat subRotation = noTurn, baseRot = noTurn;
    bool hasSubLoc = false, globalHasSubLoc = false;  // in this step, and since an earlier one
    float tween = 0;                                  // into the alcove; in the end, to the drop
    Vec3 floatOffset{0}, offset{0};
    float sineValue = 0;   // seconds
    float introTween = 0;  // he sets out slowly
    Vec3 velocity{0};      // of the fall, a step
    bool end = false, drop = false;
    float justHitCooldown = 0, fingerGunTimer = 0;
    bool right = false;  // points another way each time
};

/// A trigger across the corridor, which leads him on.
class LodChaseNode : public Component {
public:
    void onTriggerEnter(Collider& other) override;
};
