/*
 * Turns the disc by integrating `speed` into `angle` each late frame, and then moves `speed` along
 * a curve, up while `spin` is set and down otherwise. The start calls, EndSpin, HardStop and Die
 * only set flags and tell the ring; the next late frame acts on them. HardStop therefore shows
 * only once the spin has been ended.
 */
#include "game/bosses/forest_mother/flower_base.h"

#include "game/bosses/forest_mother/object_ring.h"

COMPONENT(FlowerBase, Component,
          FIELDS(speedMultiplier, accelTime, accelCurve, hyperCurve, slowCurve, deAccelCurve, speed,
                 angle) CALLS(StartSpin, StartSlowSpin, StartHyperSpin, EndSpin, HardStop, Die))

void FlowerBase::onStart() { ring = object().get<ObjectRing>(); }

void FlowerBase::start(float kind) {
    stopAll = false;
    spin = true;
    hyperMulti = kind;
    if (ring) ring->Open();
}

void FlowerBase::EndSpin(bool force) {
    logInfo("END SPIN");
    forceRotation = force;
    spin = false;
    if (ring) ring->Close();
}

void FlowerBase::Die() {
    stopAll = true;
    spin = false;
    if (ring) ring->Die();
}

void FlowerBase::onLateFrame() {
    constexpr float degreesPerSecond = 60;
    const float time = Clock::frameTime(), tilt = object().eulerAngles().z;
    angle = repeat(angle + speed * speedMultiplier * hyperMulti * degreesPerSecond * time, 360);
    object().setRotation(fromEuler({0, -angle, tilt}));
    if (spin)
        speedUp(time);
    else
        slowDown(time);
}

void FlowerBase::speedUp(float time) {
    // The kind of spin also shortens the run-up: with accelTime at 2, a hyper spin of 5 takes 0.4
    // seconds and a slow one of 0.8 takes 2.5.
    accelTween = std::min(accelTween + time * hyperMulti / accelTime, 1.0f);
    const Curve& curve = hyperMulti > normalSpin   ? hyperCurve
                         : hyperMulti < normalSpin ? slowCurve
                                                   : accelCurve;
    speed = curve(accelTween);
}

void FlowerBase::slowDown(float time) {
    if (stopAll || forceRotation) {
        // Both cases drop the speed at once, without the curve; only the forced one then turns to
        // its rest.
        accelTween = speed = 0;
        if (!stopAll) turnToRest(time);
        return;
    }
    accelTween = std::max(accelTween - time / accelTime, 0.0f);
    speed = deAccelCurve(accelTween);
}

/// Into the space between 45 and 60 degrees, and no farther.
void FlowerBase::turnToRest(float time) {
    // Each target lies past the near edge of the space, so the blend crosses that edge instead of
    // creeping up to it.
    if (angle < 45) angle = blendAngle(angle, 50, time);
    if (angle > 60) angle = blendAngle(angle, 45, time);
}
