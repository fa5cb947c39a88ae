#pragma once
#include "engine/engine.h"

class Animator;
class MeshRenderer;
class ParticleSystem;
class RedeemerLaser;

/// A part of the redeemer that comes off while his laser burns, and glides back.
class RedeemerPart : public Component {
public:
    void SeparateAim();
    /// At once.
    void RejoinSplit();
    void RevertToNormal();
    bool IsReverted() const { return revertToNormal <= 0; }
    void LookAt(Vec3 point);

    void onStart() override;
    void onFrame() override;

private:
    Ref<SceneObject> parent;
    Pose start;       // where it came off
    Pose revertFrom;  // where its way back began
    bool splitAim = false;
    float revertToNormal = 0;  // 1 to 0 on its way back
};

/// Takes the redeemer apart for his laser, and puts him together again.
class RedeemerPartControl : public Component {
public:
    Ref<SceneObject> targetRoot1;  // where he stands for it; set by the scene
    Ref<RedeemerPart> bodyPart;    // the one that aims
    Ref<RedeemerLaser> theLaser;

    void SeparateAndAim();
    void TrackPlayer();
    void RevertToNormal();
    /// At once.
    void Rejoin();
    bool AllReverted() const;

    void onStart() override;
    void onFrame() override;

private:
    std::vector<Ref<RedeemerPart>> partList;
    Ref<Animator> animationController;
    bool splitAim = false, reverting = false;
};

/// A flame that flickers while it is lit.
class RedeemerThruster : public Component {
public:
    float freq = 0.02f;  // seconds between two sizes
    float minSize = 1.5f, maxSize = 2;

    void StartThruster();
    void StopThruster();

    void onStart() override;
    void onStep() override;

private:
    Ref<MeshRenderer> mesh;
    std::vector<Ref<ParticleSystem>> particles;
    float timer = 0;      // seconds since the last size
    float mainScale = 0;  // 0 to 1
    bool active = false;
};
