#pragma once
#include "engine/render/material.h"
#include "game/world/signals/base_lock.h"

class Light;
class MeshRenderer;
class ParticleSystem;

/// Locks that show how far a riddle is solved. One that is open when its level begins looks so from
/// the start, without a sound.

/// Gives its mesh another material, and never the old one back.
class BasicLightLock : public BaseLock {
public:
    Material unlockedMaterial;

    void forceOpen() override;
    void doUnlock() override;

    void onStart() override;

private:
    Ref<MeshRenderer> mesh;
};

/// A light that slices into view within a second: the second material of its mesh.
class LightLock : public BaseLock {
public:
    Material unlockedMaterial;

    float tween = 0;  // the part that isn't seen yet

    void forceOpen() override;
    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    void hide(float share);
    Ref<MeshRenderer> mesh;
    Material useMaterial;  // its own copy; none: the mesh has no place for it
};

/// A puff of particles at each opening, but not for what was open when the level began.
class ParticlePulse : public BaseLock {
public:
    bool canPulseParticles = false;

    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    Ref<ParticleSystem> pSys;
};

/// Bursts into flame, and goes out while it is locked.
class LampLock : public BaseLock {
public:
    // Set by the scene.
    Ref<SceneObject> explosion;
    Ref<ParticleSystem> fire;
    Ref<Light> lightSource;
    float delay = 0;  // seconds from its opening to the flame, the first time

    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    void burn(bool on) const;
    void flareUp() const;
};

/// A keyhole that glows while it is open.
class KeyholeLock : public BaseLock {
public:
    // Set by the scene.
    Colour glowColor = Colour::white;
    float maxGlow = 2;
    float delay = 0;  // seconds until it begins to glow
    Curve glowCurve;
    float glowChargeTime = 0.5f;  // seconds

    float timer = 0;      // seconds until it glows
    float glowPower = 0;  // 0 to 1

    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    void updateGlow();
    Ref<MeshRenderer> mesh;
    Material baseMaterial;  // of the mesh alone
};

/// A wire that fills with light. Once it is full, the key on its object is unlocked.
class DoorWire : public BaseLock {
public:
    // Set by the scene.
    float unlockTime = 1;       // seconds to fill it
    Material materialInstance;  // of all its pieces
    Curve wireTween;            // how full it looks
    std::vector<Ref<MeshRenderer>> renderList;

    float timer = 0;  // 0 to 1; never runs back

    void onStart() override;
    void onFrame() override;

private:
    void showFilled(float share) const;
    Ref<BaseKey> keyObject;
};
