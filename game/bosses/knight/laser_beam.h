#pragma once
#include "engine/engine.h"

class GameRoom;
class Light;
class MeshRenderer;
class ParticleSystem;

/// Where a laser strikes: it chases the player, but can't turn as quickly as he.
class AccelerationAim : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> target;  // none: the player
    float acceleration = 0.4f;
    float friction = 0.95f;
    float deathRange = 1;  // how near the beam hurts; heights don't count

    bool hardTrack = false;  // stays on the target, unseen

    void EmitSparks(int count, float yaw);
    bool InDeathRange(Vec3 point) const;

    void onStart() override;
    void onStep() override;

private:
    std::vector<Ref<ParticleSystem>> particles;
    Vec3 velocity{0};  // units a step
    float scale = 0;
};

/// A beam from its start to its aim. While it burns, the lights of the room go down; it hurts once.
class LaserBeam : public Component {
public:
    Ref<SceneObject> startTransform;
    Ref<AccelerationAim> aimTarget;
    Ref<Light> mainLight;  // stays as it is
    Colour color;          // of the room while it burns

    void StartLaser();
    void StopLaser();
    bool HitPlayer() const { return doneDamage; }

    void onStart() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    /// A light of the room, as it was.
    struct RoomLight {
        Ref<Light> light;
        float intensity = 1;
        bool isOn = true;
    };
    void burn(float time);
    void fade(float time);
    void dimRoom(bool burns);
    void hitStep(bool doesDamage, float time);
    void hurtPlayer();

    Ref<MeshRenderer> mesh;
    Ref<Light> laserHitLight;
    std::vector<RoomLight> lights;
    Colour oldAmbientColor;
    Vec3 position{0};
    bool shoot = false, doneDamage = false;
    float tween = 0;       // of the dark, 0 to 1
    float scale = 0;       // of its thickness, 0 to 1
    float shakeTimer = 0;  // seconds
};
