#pragma once
#include "engine/engine.h"

class Body;
class Drawable;
class EnemyDrop;

/// A corpse: lies there, dissolves, releases its soul and is gone.
class RagdollControl : public Component {
public:
    /// Wave battles and bosses that clear their dead away; their enemies ask for it, too.
    static inline bool dissolveCorpses = false;

    // Set by the scene.
    std::vector<Ref<SceneObject>> survivingObjects;  // stay in the level
    bool separateSurvivngObjects = false;            // already when its physics ends
    float physicsKillTimer = 6;                      // seconds until then
    bool destroyOnDissolve = true;

    bool localDissolve = true;
    float dissolve = -1;  // lies there until 0, is gone at 1
    bool droppedSoul = false;
    bool done = false;

    /// Also run at its start; who needs it before calls it.
    void Init();
    /// Its first body, or none.
    Body* GetBody() const { return body.get(); }

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void end();
    void endPhysics();
    Ref<Body> body;
    Ref<EnemyDrop> drop;
    std::vector<Ref<Drawable>> renderers;
    bool initialisedRagdoll = false;
};
