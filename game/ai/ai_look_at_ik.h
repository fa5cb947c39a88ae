#pragma once
#include "engine/engine.h"

class Animator;
class BodySolver;
class LookAtSolver;

/// Turns a character's head, and his body a little, to what is interesting. Whoever wants him to
/// look calls LookAt once a frame or step; some time after the last call he looks ahead again.
class AILookAtIK : public Component {
public:
    // --- Set by the scene
    Ref<LookAtSolver> ikScript;               // none: the one on this object
    Vec3 lookOffset{0};                       // added to every place
    bool relativeOffset = false;              // looks at his own height, plus that of the offset
    bool onlyForward = false;                 // the less, the farther behind him it is
    bool invert = false;                      // looks away instead
    bool makeSureInPlayerScene = false;       // what he looks at lives in the scene of his parent
    float range = 0;                          // above 0.1: what is farther away doesn't count
    float lookSpeed = 24;                     // how fast his eyes follow: share of the way a second
    float lookLerpSpeed = 1;                  // how fast he begins to look, likewise
    float lookSpeedMultiRecoverSpeed = 0.5f;  // a second, after SetLookTargetLerped
    bool alwaysLookAtPlayer = false;

    float lookWeight = 0;    // whether he looks at something now
    float masterWeight = 1;  // whether he may
    Ref<SceneObject> focus;  // he follows it

    void LookAt(Vec3 pos, float weight);
    /// Until the next frame.
    void SetWeight(float w);
    float GetWeight() const;
    void SetLookTarget(SceneObject* t, bool setFocus);
    /// His eyes go there slowly at first.
    void SetLookTargetLerped(SceneObject* t, bool setFocus);
    /// What his eyes follow while nobody has set another target; may be none.
    SceneObject* GetLookTarget() const { return lookTarget.get(); }
    void SetAlwaysLookAtPlayer(bool on) { alwaysLookAtPlayer = on; }
    void SetLookWeight(float weight) { lookWeight = weight; }
    void SetMasterWeight(float weight) { targetMasterWeight = weight; }
    void ForceLookAtPlayer();
    void PlaySound(std::string_view id);

    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void createLookTarget(Vec3 place);
    void updateWeights();

    Ref<BodySolver> bipedScript;
    Ref<SceneObject> lookTarget;  // made here, seen by nobody
    float targetWeight = 0;       // asked for
    float askedTimer = 0;         // seconds for which that holds: until the next step
    float targetMasterWeight = 1;
    float lookSpeedMulti = 1;
};
