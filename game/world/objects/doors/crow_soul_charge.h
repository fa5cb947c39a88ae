#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class Drawable;
class ParticleSystem;

/// The ghost of a crow. When its lock opens it shows itself, dashes off in a flash of light and is
/// gone for good; the key on its object remembers that.
class CrowSoulCharge : public BaseLock {
public:
    // Set by the scene.
    Colour fadeColor;  // of the flash, and a breath of it on the crow
    Curve moveCurve;
    Ref<SceneObject> p1, p2;  // from where to where it dashes
    float maxTime = 1;        // seconds of the dash
    float delayTime = 1;      // seconds before it

    float introTween = 0, tween = 0;
    float killTimer = 0;  // seconds until it is removed

    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    void show(bool on) const;
    void dash();
    void leave();
    void tint() const;
    Ref<BaseKey> lightKey;
    Ref<Animator> anim;
    Ref<ParticleSystem> particles;
    std::vector<Ref<Drawable>> renderers;
};
