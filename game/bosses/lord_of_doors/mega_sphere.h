#pragma once
#include "engine/engine.h"

class Drawable;
class Light;

/// The sphere of the lord of doors' great clap. It charges between his hands while the room darkens,
/// then bursts, hurts the player once and dissolves.
class MegaSphere : public Component {
public:
    // --- Set by the scene
    float maxRadius = 10;  // the scale to which it bursts
    Colour ambientEndColor;
    Ref<Light> mainLight;    // the room's, which goes out meanwhile; may be none
    Curve dissapationCurve;  // of its scale, while it dissolves

    /// It appears and charges.
    void Begin();
    /// It bursts.
    void Trigger();
    /// The room is as it was.
    void ResetAll();

    void onStart() override;
    void onFrame() override;
    void onTriggerStay(Collider& other) override;

private:
    void findParts();
    void grow(float time);
    void burst(float time);
    void applyCharge(float c);
    void setSlice(float value);

    Ref<Drawable> mRend;
    Ref<Light> sphereLight;
    bool phase = false;  // it has burst
    bool isCharging = false;
    float scale = 0;
    float slice = 0;  // how far it has dissolved; above 2 it is gone
    float charge = 0;
    float lightScale = 0;
    bool didDmg = false, flagDmg = false;  // it has hurt the player; it may do so now
    Colour ambientStartColor{0.28f, 0.28f, 0.28f};
};
