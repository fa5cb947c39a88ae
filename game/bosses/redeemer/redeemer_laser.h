#pragma once
#include "engine/engine.h"

class Light;
class MeshRenderer;
class ParticleSystem;
class Redeemer;

/// A beam that charges first. Its end chases the player over the ground, but can't turn as quickly as
/// he. The room's light follows the charge.
///
/// Stands on a child of its boss, where the beam begins.
class RedeemerLaser : public Component {
public:
    // --- Set by the scene
    float chargeTime = 2;  // seconds
    Ref<SceneObject> startLaserPos;
    float acceleration = 0.02f;  // of the beam's end, in units a step
    float friction = 0.98f;      // share of its speed that it keeps in a step
    float laserScale = 0.8f;     // of the beam, for each unit that it is long

    // What the room's light becomes
    Colour roomAmbience;
    Ref<Light> roomLight;  // may be none
    float roomLightStrength = 0;
    float maxChromatic = 0.7f;

    // What is seen of it
    Ref<MeshRenderer> chargeSphere;
    Ref<SceneObject> beam;  // along its forward axis
    Ref<ParticleSystem> laserParticles;
    Ref<SceneObject> laserTarget;  // the mark on the ground

    // Whom it tells that it has struck the player
    Ref<Redeemer> master;
    Ref<SceneObject> altMaster;  // gets "StopLaser" when there is no master

    float charge = 0;  // 0 to 1: then it burns
    bool active = false;

    void StartShoot();
    /// The beam fades.
    void EndShoot();
    /// At once, with all that it does to the picture.
    void StopAll();
    Vec3 GetTargetPosition() const { return laserPos; }

    void onStart() override;
    void onFrame() override;
    void onStep() override;
    void onDisable() override;

private:
    void laserFire();
    void burn(float time);
    void fade(float time);
    void chase();
    void measure();
    void hurtPlayer();
    void showMark(float growth);
    void lightRoom();
    void restoreRoom();
    void easeChromatic(float goal);
    void sizeSphere() const;
    void aim() const;
    void showBeam(bool on) const;
    void sound(std::string_view name);

    Vec3 laserPos{0}, velocity{0};  // of the beam's end; units a step
    float length = 0;               // of the beam
    float laserThickness = 0;       // 0 to 1
    float fireScale = 1;            // of the sphere
    float targetScale = 0;          // of the mark, 0 to 1
    float chromaValue = 0;
    float shakeTimer = 0;  // seconds
    Colour startAmbience;
    float startLightStrength = 0;
    bool started = false;  // the room's light isn't its own
};
