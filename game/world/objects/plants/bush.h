#pragma once
#include "engine/audio/sound_name.h"
#include "game/actors/damageable.h"
#include "game/rooms/ranged_activation_check.h"

class Drawable;
class ParticleSystem;
class SpringBone;

/// Leans away from who comes near, and is cut by any blow.
class Bush : public Damageable {
public:
    // Set by the scene.
    Ref<Drawable> plantBase;    // the stump, seen once it is cut
    Ref<SceneObject> plantTop;  // the leaves

    Vec3 difference{0};  // from the player to it

    virtual void Cut();
    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onFrame() override;

private:
    Ref<ParticleSystem> particles;
    Ref<Collider> sphereCollider;
};

/// Sways when somebody brushes through its trigger, the farther the faster he is.
class BushWobble : public Component {
public:
    // Set by the scene.
    float wobbleSpeed = 12;     // radians a second
    float wobbleTime = 1;       // seconds that it sways
    Curve wobbleStrengthCurve;  // from its end, 0, to its start, 1
    float maxAngle = 30;
    bool lowOnSwitch = false;  // only a tenth of that
    SoundName soundId{"BushWiggle"};
    float springBlendInTime = 0;  // seconds in which the spring bone below it takes over

    void onStart() override;
    void onFrame() override;
    void onTriggerStay(Collider& other) override;

private:
    void sway();
    void blendSpringIn();
    float timer = 0;      // from 1 to 0 while it sways
    float sineValue = 0;  // radians
    Vec3 direction{0};    // about which it sways
    Quat initialRot = noTurn;
    Ref<SpringBone> springBone;
    float springBlend = 0;
    float springDelay = 1;  // seconds
};

/// Lets the BushWobbles below it rest while the player is far away.
class BushGroup : public ScriptGroup {
    void findScripts() override;
};
