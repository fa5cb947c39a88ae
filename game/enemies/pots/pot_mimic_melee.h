#pragma once
#include "game/ai/ai_brain.h"

class BaseKey;
class ParticleSystem;

/// A large pot that lives. It pops up when it sees the player or is struck, hops after him and spins
/// into him: slowly behind him, or with `spinFast` straight on, from wall to wall.
///
/// Its clips time the hops and the spin: assets/animators/pot_spinner.json.
class PotMimicMelee : public AI_Brain {
public:
    // --- Set by the template
    Ref<ParticleSystem> spinParticles;
    Ref<SceneObject> spinCollider;  // hurts; on only while it spins
    Ref<SceneObject> lidMain;       // gone with the pot
    float hopSpeed = 5;             // units a second, in the air
    float spinSpeed = 3;            // while it follows him
    bool spinFast = false;
    bool bigBoy = false;                   // has sounds of its own, and slides on
    bool startCombatFromExternal = false;  // hides until ExternalEngage
    float idleRange = 20;                  // who is farther away is let go, unless it has siblings
    float spinDashRange = 6;               // attacks who is nearer

    // --- How it is. `timer` is that of its attack.
    bool isSpinning = false;
    bool isInAir = false;
    bool feared = false;     // has lost its pot
    float spinCooldown = 0;  // seconds until it may spin again
    float bouncePower = 0;   // speed of the dash: each wall takes a tenth
    Vec3 bounceVector{0};    // way of the dash

    bool SetState(AIState newState) override;
    void WakeSibling() override { wake(); }

    // --- Sent to its object
    void ExternalEngage();
    void GetHit();
    void OnDeath();

    // --- Told by its clips
    void Anim_HopStart();
    void Anim_HopEnd();
    void Anim_SpinPreWarm();
    void Anim_SpinStart();
    void Anim_Appear();
    void Anim_Hidden() {}
    void PlaySound(std::string_view id) { Anim_PlaySound(id); }

    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override { bounce(collision); }
    void onCollisionStay(const Collision& collision) override { bounce(collision); }

private:
    void enter(AIState newState);
    void act();
    void wake();
    void loseThePot();
    void decideAttack();
    void hopChase();
    void startSpin();
    void endSpin();
    void finish();
    void aimDash();
    void bounce(const Collision& collision);
    /// Its level speed; the fall goes on.
    void slide(Vec3 velocity);
    void brake(float share);

    Ref<BaseKey> specialKey;  // remembers that it was beaten; may be none
};
