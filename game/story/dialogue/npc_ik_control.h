#pragma once
#include "engine/engine.h"

class LookAtSolver;

/// Turns a talking character's head to the player when he is near, or to what all look at in a
/// cutscene.
class NPCIKControl : public Component {
public:
    static inline Ref<SceneObject> focusPoint;  // of the running cutscene

    // --- Set by the scene
    Vec3 lookOffset{0};        // from what he looks at
    bool onlyForward = false;  // the less, the farther behind him it is
    float weightMod = 0.5f;
    float range = 20;           // within which he sees the player
    float lookSpeed = 24;       // how fast his eyes follow: share of the way a second
    bool canLookFocus = false;  // follows `focusPoint`

    bool on = true;

    void LookAtPlayer(bool look) { on = look; }
    SceneObject* GetLookTarget() const { return lookTarget.get(); }
    void SetWeight(float weight);
    float GetWeight() const;
    void PlaySound(std::string_view id);

    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void lookAround();
    void LookAt(Vec3 place, float weight);
    void decayWeight();

    Ref<LookAtSolver> solver;
    Ref<SceneObject> lookTarget;  // made here, seen by nobody
    float onTween = 0;            // from not looking to looking
    float lookWeight = 0, targetWeight = 0;
};
