#pragma once
#include "game/actors/bullet.h"
#include "game/actors/damageable_character.h"

class AI_Gravedigger;
class Cutscene;
class SkinnedMeshRenderer;
class Text3DAreaTriggered;

/// The gravedigger in a fight: raises a slab against what seeks him.
class DamageableGravedigger : public DamageableCharacter {
public:
    void IsBeingHomedOn(Bullet* bullet) override;
};

/// The wave in the ground that a slam sends out.
class ShockwaveBullet : public Bullet {
public:
    SoundName shootEvent, destroyEvent;  // each may be none

    void Shoot(Vec3 dir, float power) override;

    void onStep() override;
    void onDestroy() override;
};

/// What is left of him dissolves when the cutscene says so.
class GravediggerCorpse : public Component {
public:
    float maxTime = 1;  // seconds
    Ref<ParticleSystem> particleSys;

    void Trigger();

    void onStart() override;
    void onFrame() override;

private:
    std::vector<Ref<SkinnedMeshRenderer>> mesh;
    float tween = 0;
    bool done = false;
};

/// A gravedigger who can't be killed: on him the player learns to strike. His cutscenes say for what
/// he waits.
class GravediggerDamageable : public DamageableCharacter {
public:
    Ref<Cutscene> slashDoneCutscene, heavyDoneCutscene, rollDoneCutscene;
    Ref<Text3DAreaTriggered> tutPromptHeavy, tutPromptRoll;

    bool didHeavy = false, didRoll = false;
    bool waitForMelee = false, waitForHeavy = false, waitForRoll = false;

    void WaitForMelee() { waitForMelee = true; }
    void WaitForHeavy();
    void WaitForHeavyNoPrompt();
    void WaitForRoll();
    void Anim_StepWalk();
    bool ReceiveDamage(const Hit& hit) override;
    bool FeelsElements() const override { return false; }

    void onStart() override;
    void onDestroy() override;

private:
    bool learn();
};

/// The sound of his tears, each as it falls.
class TearTracker : public Component {
public:
    void onStart() override;
    void onStep() override;
    void onParticleCollision(SceneObject& other) override;

private:
    std::vector<Ref<ParticleSystem>> particles;
    int currentParticleCount = 0;
};
