#pragma once
#include "game/world/signals/hit_switch.h"

class BaseLock;
class MeshRenderer;

/// Sinks into its place at the first blow, and stays there. Beams don't move it.
class HitKey : public HitSwitch {
public:
    // Set by the scene.
    std::string levelProgressState;  // of the music, from the blow on
    Curve dropCurve;                 // of the sinking, which takes a second

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;
    void onFrame() override;

protected:
    void visualUnlock() override;
    void showGlow(float glow) override;

private:
    Ref<MeshRenderer> mRenderer;  // the first one below: glows and sinks
    Vec3 startPos{0};             // its place
    std::vector<Ref<ParticleSystem>> pSystem;
    float dropTween = 0;
};

/// One of several: once their common lock is open, blows change nothing any more.
class HitKeyChain : public HitKey {
public:
    Ref<BaseLock> endLock;

    bool ReceiveDamage(const Hit& hit) override;
};

/// Unlocks its key for a moment only.
class HitKeyInstant : public HitKey {
public:
    bool ReceiveDamage(const Hit& hit) override;
    void onStep() override;

private:
    float timer = 0;
};

/// One of a group, of which only the one struck last is on.
class HitKeyPair : public HitKey {
public:
    std::vector<Ref<HitKey>> otherKeys;

protected:
    void visualUnlock() override;
};

/// On and off with each blow.
class HitKeyToggle : public HitKey {
public:
    bool ReceiveDamage(const Hit&) override { return toggle(); }
};

/// On and off with each blow; a part of it stands up while it is on.
class HitKeyAB : public HitSwitch {
public:
    // Set by the scene.
    Ref<SceneObject> topPart;
    Curve dropCurve;  // of its rise, which takes half a second
    SoundName hitSoundEvent;

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;
    void onFrame() override;

protected:
    void visualUnlock() override;
    void showGlow(float glow) override;

private:
    std::vector<Ref<MeshRenderer>> mRenderer;
    Vec3 topBasePos{0};
    float dropTween = 0;
};

/// On for a limited time; a part of it turns with the time that has passed.
class HitKeyTimed : public HitSwitch {
public:
    // Set by the scene.
    std::string levelProgressState;  // of the music, from the blow on
    float resetTime = 5;             // seconds; 0: stays on
    Ref<SceneObject> rotatingPart;
    Curve rotationCurve;  // of one turn

    bool ReceiveDamage(const Hit& hit) override;
    void Lock() override;
    /// 0 at the blow, 1 when it is off again.
    float GetTimePercent() const { return resetTime > 0 ? 1 - timer / resetTime : 1; }

    void onStart() override;
    void onFrame() override;

protected:
    void visualUnlock() override;
    void showGlow(float glow) override;

private:
    void runOut();
    std::vector<Ref<MeshRenderer>> mRenderer;
    std::vector<Ref<ParticleSystem>> pSystem;
    float timer = 0;  // seconds left
};

/// Whatever hits it unlocks the key on its object.
class DamageKey : public Damageable {
public:
    bool ReceiveDamage(const Hit& hit) override;
};
