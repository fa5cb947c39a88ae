#pragma once
#include "game/actors/damageable_character.h"

class BaseKey;
class GolemGhostDestination;

/// A ghost that drifts after the player and can't be killed. A blow sends it where the player pushes;
/// it has to be knocked into its keyhole. Left alone, it goes back to its place.
class GolemGhost : public DamageableCharacter {
public:
    // --- Set by the scene
    float knockStrength = 8;  // speed after a blow
    float friction = 0.97f;   // speed that is left after a step
    float playerInteractRadius = 12;
    float playerChasePower = 1;      // speed gained a second
    Ref<SceneObject> respawnPoof;    // may be none
    Curve collectCurve, finalCurve;  // of the way into its place, and of the last one
    Ref<Drawable> alphaMesh;         // fades on that

    bool hasSeenOnce = false;  // follows the player

    /// The keyhole takes it.
    void Collect(GolemGhostDestination* to);
    bool ReceiveDamage(const Hit& hit) override;
    bool FeelsElements() const override { return false; }

    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision&) override { logInfo("Collide"); }

private:
    void follow();
    void goHome();
    void enterPlace();
    void leave();
    void finish();

    Ref<BaseKey> key;  // on its object: it has been delivered
    Ref<GolemGhostDestination> destination;
    Vec3 velocity{0}, spawnPosition{0};
    float respawnTimer = 0;                                         // seconds without the player
    float chaseInfluence = 0;                                       // 0 to 1
    Pose startPose;                                                 // when the keyhole took it
    float collectTween = 0, collectIntroTween = 0, finalTween = 0;  // 0 to 1
    bool final = false;
};

/// Where a ghost belongs: a trigger with a keyhole, which is seen once it is filled.
class GolemGhostDestination : public Component {
public:
    Ref<SceneObject> keyhole;
    Ref<SceneObject> poof;
    Ref<SceneObject> animTarget,
        endTarget;  // the ghost is drawn to the one and vanishes in the other
    Colour flashColor;

    void FullyCollected();
    Vec3 GetTargetPosition() const;
    Quat GetTargetRotation() const;
    Vec3 GetFinalPosition() const;

    void onStart() override;
    void onTriggerEnter(Collider& other) override;

private:
    Ref<SceneObject> theLight;
    Ref<BaseKey> key;
    bool unlocked = false;  // a ghost has come
};
