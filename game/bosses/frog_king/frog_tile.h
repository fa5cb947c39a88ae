#pragma once
#include "game/actors/damageable.h"

class BoxCollider;
class GameNode;
class MeshRenderer;
class TemporaryParticles;

/// One tile of the frogs' floor. Explosions break it, and the fat frog sucks it into his mouth;
/// a pulse of the sceptre lets it grow again. Its object's position is the middle of its surface.
class FrogTile : public Damageable {
public:
    // --- Set by the template
    float shakeTime = 0.5f;  // seconds before it gives way
    float shakePower = 0.1f;
    Ref<SceneObject> destroyedTilePrefab;     // flies into the mouth: SuckShrapnel
    Ref<SceneObject> destroyedTilePrefabExp;  // flies apart: bodies
    Curve suckCurve, heightCurve;             // of the pieces' way into the mouth
    float liftHeight = 3;

    // --- Set by the scene
    bool startEnabled = true;
    bool canBeDestroyedByPlayerExplosion = true;

    bool externallyUnlocked = false;  // the sceptre has brought it back as the level was loaded

    bool IsActive() const;
    bool IsSucked() const { return sucked; }
    /// It is about to go.
    bool IsShaking() const { return timer > 0; }
    /// Grows again. One that is there stays as it is, unless forced.
    void Reset(bool force);
    /// A ring of light around the point runs over it.
    void SetOrigin(Vec3 point, float radius);
    /// Bursts after so many seconds.
    void PrepForExplode(float seconds);
    /// Shakes, then goes to pieces that fly to the point.
    void StartSuck(SceneObject* point);
    void startCollapse();
    void CancelSuck();

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;
    void onFrame() override;

private:
    void findParts();
    void setEnable(bool on);
    void growBack();
    void shake();
    void breakAway();
    void flyApart();
    void setOffset(Vec3 offset);

    bool initialised = false;
    Ref<MeshRenderer> mesh;
    Ref<TemporaryParticles> pSys;
    Ref<BoxCollider> box;
    Ref<GameNode> node;  // may be none

    float timer = 0;       // seconds for which it still shakes
    float dissolve = 0;    // 1: it has just come back
    float spawnTimer = 0;  // seconds in which nothing breaks it
    bool forceExplosion = false;
    bool sucked = false;
    Ref<SceneObject> suckTransform;
};

/// A piece of a tile on its way into the fat frog's mouth.
class SuckShrapnel : public Component {
public:
    bool shrink = false;  // it gets smaller where it arrives, instead of vanishing

    void StartSuck(SceneObject* target, const Curve& height, float lift, const Curve& way);

    void onFrame() override;

private:
    static constexpr float idle = 99;
    void fly();

    Curve heightCurve, suckCurve;
    Ref<SceneObject> suckTransform;
    Vec3 ripPos{0};
    float moveTween = idle, maxTime = 0.6f;
    float liftHeight = 0, scale = 1;
};
