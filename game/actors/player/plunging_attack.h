#pragma once
#include "engine/engine.h"

class Animator;
class Body;
class CharacterMovementControl;
class DashPower;
class FeatherParticleController;
class GroundSensor;
class SewerControl;

/// The attack from the air: the player hangs for a moment, dives straight down and strikes all
/// around where he lands.
class PlungingAttack : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> impactPrefab;  // with a SlamImpact
    Colour color;                   // of its glow
    float impactOffset = 0;         // how far behind the player's root it appears

    void Plunge();
    /// The clip says: down now.
    void DoPlunge();
    /// The clip says: back on his feet.
    void HolsterWeapon();
    /// Input comes back, unless somebody else holds it.
    void Stop();
    bool IsPlunging() const { return isPlunging; }

    void onStart() override;
    void onStep() override;

private:
    bool canDoPlunge() const;
    bool isHeldUp();
    void landOnHead();
    void hang();
    void fall();
    void impact();
    /// Also below somebody on whose head he stands.
    Vec3 ground() const;
    void slam();
    void finish();

    Ref<Animator> anim;
    Ref<GroundSensor> sensor;
    Ref<CharacterMovementControl> movement;
    Ref<FeatherParticleController> feathers;
    Ref<DashPower> dashPower;
    Ref<Body> body;
    Ref<SewerControl> currentSewer;
    bool isPlunging = false;
    float timer = 0;                // seconds of hanging left
    float landingTimer = 0;         // of the landing
    float plungingCancelTimer = 0;  // since the start, without a landing
    int heldSteps = 0;              // in which the dive got no farther
};
