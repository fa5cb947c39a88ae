#pragma once
#include "game/ai/ai_wanderer.h"
#include "game/enemies/plants/crumbling.h"

class AI_Hunter;
class CharacterKnockBack;
class ParticleSystem;

/// A seedling that strolls about like any plant, spits at the player from afar, and pulls itself into
/// its leaves when he comes close: then nothing hurts it. Once it is hit, it only runs.
///
/// Its clips decide when it spits and when it is hidden: assets/animators/seedling.json.
class AI_Bush : public AI_Wanderer {
public:
    // --- Set by the template
    float defendDistance = 4;  // it hides from who is nearer
    float bufferDist = 2;      // and comes out when he is so much farther away
    float tooFarDist = 20;     // it follows who is farther than that
    float trackingSpeed = 1;   // share of the way a second, while it aims
    Ref<SceneObject> bulletTemplate;

    bool SetState(AIState newState) override;
    void OnDeath();

    // --- Told by its clips
    void Anim_Shoot();
    void Anim_AimEnd() { canAim = false; }
    void Anim_EndShoot();
    void Anim_FullyHidden();
    void Anim_EndDefence();
    void Anim_Popup();

    void onStart() override;
    void onStep() override;

private:
    void look();
    void act();
    void beIdle();
    void chase();
    void stayHidden();
    void chooseAction();
    void aim();
    void checkDefence();
    void decayAway();
    void goIdle(float pause);

    Ref<AI_Hunter> hunter;
    Ref<CharacterKnockBack> knock;
    Ref<ParticleSystem> poof;
    Crumbling crumbling;
    bool canSeePlayerThisFrame = false;
    bool canAim = false;
    float angle = 0;          // degrees
    float initialHealth = 0;  // any less frightens it
    float wTimer = 0;         // seconds until it may act again
};
