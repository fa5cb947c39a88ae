/*
 * Makes flags, plants and other objects follow the wind through their animators. WindObject reads
 * the level's WindControl and keeps the resulting strength; FlagControl builds on its onFrame,
 * while the other two replace it. CardinalWindObject also varies the wind with lulls and loosens
 * its spring bone over time.
 */
#include "game/effects/wind/wind_objects.h"

#include "engine/animation/animator.h"
#include "engine/animation/spring_bone.h"
#include "engine/core/looks.h"
#include "engine/render/camera.h"
#include "game/effects/wind/wind_control.h"
#include "game/rooms/light_night.h"

COMPONENT(WindObject, Component, FIELDS(windStrength, rotateToWind, offsetAngle))
COMPONENT(FlagControl, WindObject, FIELDS(windNoise))
COMPONENT(WindAnimationObject, WindObject, FIELDS(turnOffAnimsAtNight, dayWind, nightWind))
COMPONENT(CardinalWindObject, WindObject,
          FIELDS(minAnimSpeed, maxAnimSpeed, windTurbulanceRange, windTurbulanceFreq,
                 swayTweenInTime, m_distanceToCull))

void WindObject::onFrame() {
    const WindControl* wind = WindControl::instance.get();
    // Without a wind the last strength stays, at first 1.
    if (!wind) return;
    if (rotateToWind) {
        // Just the upright angle is replaced; the object's tilt is kept.
        Vec3 angles = object().eulerAngles();
        angles.y = wind->object().eulerAngles().y + offsetAngle;
        object().setRotation(fromEuler(angles));
    }
    useWindStrength = windStrength * wind->GetStrength();
}

// --- FlagControl

void FlagControl::onStart() {
    constexpr float latest = 1.6f;
    need(*this, anim);
    anim->setFloat("offset", looks().range(0.0f, latest));
}

void FlagControl::onFrame() {
    constexpr int still = 3;  // the animator's layer
    // Comes first, as it works out the strength used below. In a wind of 0.3 the still layer
    // weighs 0.7.
    WindObject::onFrame();
    anim->setLayerWeight(still, 1 - useWindStrength);
    anim->setFloat("noise", windNoise * looks().range(0.8f, 1.2f));
}

// --- WindAnimationObject

void WindAnimationObject::onStart() { need(*this, anim); }

void WindAnimationObject::onFrame() {  // instead of WindObject's: it asks no wind, and never turns
    const bool isNight = LightNight::nightTime;
    // Acts on the change alone, not each frame. As night begins as false, a level that starts in
    // the dark stops the animator in its first frame.
    if (turnOffAnimsAtNight && std::exchange(night, isNight) != isNight) anim->setEnabled(!isNight);
    if (anim->isEnabled()) anim->setFloat("wind_strength", isNight ? nightWind : dayWind);
}

// --- CardinalWindObject

void CardinalWindObject::onStart() {
    need(*this, anim);
    anim->setFloat("speed", looks().range(minAnimSpeed, maxAnimSpeed));
    anim->keepStateWhenOff = true;
    dBone = object().get<SpringBone>();
    // Remembered before onFrame starts to overwrite the damping.
    if (dBone) dBoneDampTarget = dBone->damping;
}

bool CardinalWindObject::isFar() const {
    const Camera* camera = Camera::main();
    // With no main camera nothing counts as far.
    return camera && distance(camera->object().position(), object().position()) > m_distanceToCull;
}

void CardinalWindObject::onFrame() {  // instead of WindObject's: its animator turns it
    constexpr float fullyDamped = 1;
    if (isFar()) return;
    bend();
    changeTurbulence();
    if (!dBone || swayTweenInTime <= 0) return;
    dBoneTween += Clock::frameTime() / swayTweenInTime;
    // From fully damped to the bone's own value: with a swayTweenInTime of 4, a quarter of the way
    // after one second. The time spent far from the camera doesn't count.
    dBone->damping = blend(fullyDamped, dBoneDampTarget, dBoneTween);
}

void CardinalWindObject::bend() {
    const WindControl* wind = WindControl::instance.get();
    if (!wind) return;
    if (rotateToWind) {
        const float from = wind->object().eulerAngles().y - 180;
        // The object's own turn is counted in because the object isn't turned here; the animator
        // gets the direction instead.
        const Vec3 way = direction(offsetAngle - from + object().eulerAngles().y);
        anim->setFloat("north_south", way.z);
        anim->setFloat("east_west", way.x);
    }
    useWindStrength = windStrength * wind->GetStrength() * useWindTurbulanceModifier;
    anim->setFloat("wind", useWindStrength);
}

void CardinalWindObject::changeTurbulence() {
    constexpr float ease = 2;  // a second
    if (windTurbulanceRange > 0) {
        windTurbTimer += Clock::frameTime();
        if (windTurbTimer >= windTurbulanceFreq) {
            windTurbTimer = 0;
            // Lulls just weaken the wind: a range of 0.4 gives a factor from 0.6 to 1. It is eased
            // in below, so the bend doesn't jump.
            windTurbulanceModifier = looks().range(1 - windTurbulanceRange, 1.0f);
        }
    }
    useWindTurbulanceModifier =
        blend(useWindTurbulanceModifier, windTurbulanceModifier, ease * Clock::frameTime());
}
