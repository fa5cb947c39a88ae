#pragma once
#include "engine/engine.h"

class AI_Brain;
class AI_StiltGruntBig;
class Damageable;
class NPCCharacter;

/// Two big enemies in one place: the second one joins when the first has lost half his health.
class FrogDuels : public Component {
public:
    Ref<AI_StiltGruntBig> stiltGrunt;
    Ref<AI_Brain> jumper;  // understands "StartFight"

    void onStart() override;
    void onStep() override;

private:
    Ref<Damageable> stiltDamageable;
    bool jumperStarted = false;
};

/// A frog in a sewer lifts the grate like a hat, lets it fall again and begins to talk. Stands beside
/// his animator, whose clip says when.
class FrogSewerChat : public Component {
public:
    // --- Set by the scene
    Ref<SceneObject> sewerGrate;
    Ref<SceneObject> frogHatBone;         // on his head
    Ref<SceneObject> sewerBaseTransform;  // where the grate lies in the ground
    Curve addCurve;                       // how much higher it flies on its way
    Ref<NPCCharacter> dialogue;           // what he says; may be none

    // --- Told by his clip
    void Anim_StartSewerLift();
    void Anim_EndSewerLift();

    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    void waitForTalk();
    void place(float height);

    float tween = 0;  // 0 in the ground, 1 on his head
    bool on = false, end = false, allDone = false;
    float sewerChatTimer = 0;  // seconds until he talks
    bool playedSewerDialogue = false;
};
