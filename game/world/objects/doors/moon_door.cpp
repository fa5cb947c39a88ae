/*
 * Fades a door in while the player is near at night, and opens it once it has been worked. The
 * physics step keeps a short count of his presence; the frame step turns that into alpha, the
 * measure of how much of the door is there. Opening has its own progress values, and the looks of
 * frame, leaf and shadows come from these multiplied by alpha. So an opened door still fades when
 * he leaves or day comes.
 */
#include "game/world/objects/doors/moon_door.h"

#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/places/button_prompt_area.h"
#include "game/rooms/light_night.h"

COMPONENT(MoonDoor, ButtonTarget,
          FIELDS(mRend, mDoor, glowPulseSpeed, glowMax, sinePower, maxSpawnTime, tweenInCurve,
                 shadows, wall, theLight, flashColor, prompt))

void MoonDoor::onStart() {
    if (theLight) theLight->object().setOn(false);
    if (shadows) shadowScale = shadows->localScale();
}

// --- Who is near

void MoonDoor::onTriggerStay(Collider& other) {
    // Contact renews the count each step and onStep takes one off, so it swings between 2 and 1
    // while he stays. With 1 it would reach zero every step, and the sounds would repeat.
    constexpr int steps = 2;
    if (other.object().tag != "Player") return;
    if (enterCount == 0 && nightMode) SoundEngine::Event("MoonDoorAppear", &object());
    enterCount = steps;
}

void MoonDoor::onStep() {
    if (enterCount > 0 && --enterCount == 0 && nightMode)
        SoundEngine::Event("MoonDoorDisappear", &object());
}

void MoonDoor::Trigger() {
    ButtonTarget::Trigger();
    SoundEngine::Event("MoonDoorOpen", &object());
}

// --- How it looks

void MoonDoor::onFrame() {
    const float time = Clock::frameTime();
    checkNight();
    if (triggered) openUp(time);
    takeShape(time);
    showFrame(time);
    showLeaf(time);
}

void MoonDoor::checkNight() {
    if (nightMode != LightNight::nightTime) {
        nightMode = LightNight::nightTime;
        if (prompt) prompt->object().setOn(nightMode);
    }
    // By day it is gone at once, without the fade.
    if (!nightMode) alpha = 0;
}

void MoonDoor::openUp(float time) {
    constexpr float openTime = 1.5f, flashAt = 0.9f;
    doorOpen = std::min(doorOpen + time / openTime, 1.0f);
    // Comes 1.35 seconds after the door was worked, 0.9 of 1.5, and only once.
    if (doorOpen >= flashAt && !std::exchange(didFlash, true))
        ScreenFade::Flash(flashColor, openTime);
    // The scale starts at -0.4, so light and wall change about 0.4 seconds after the start, in the
    // one frame that passes zero.
    const bool wasWaiting = doorOpenScale <= 0;
    doorOpenScale = std::min(doorOpenScale + time, 1.0f);
    if (doorOpenScale <= 0) return;
    if (wasWaiting) {
        if (theLight) theLight->object().setOn(true);
        if (wall) wall->setOn(false);
    }
    // Alpha is a factor, so the shadows rise again as the door fades. At 0.25 sunk they keep 75%
    // of their height.
    const float sunk = tweenInCurve(alpha * doorOpenScale);
    if (shadows) shadows->setLocalScale({shadowScale.x, shadowScale.y * (1 - sunk), shadowScale.z});
}

void MoonDoor::takeShape(float time) {
    constexpr float leaving = 0.8f;  // of the time in which it appears
    if (enterCount <= 0)
        alpha = std::max(alpha - time / (leaving * maxSpawnTime), 0.0f);
    else if (nightMode)
        alpha = std::min(alpha + time / maxSpawnTime, 1.0f);
}

namespace {

const ValueName dissolve = "_DissolveAmount", mainGlow = "_MainGlow", glow = "_Glow";

}  // namespace

void MoonDoor::showFrame(float time) {
    constexpr float turn = 6.2831853f;
    sineValue = repeat(sineValue + time * glowPulseSpeed, turn);
    // Swings between 1 - sinePower and 1: with 0.3, from 0.7 to 1.
    useSine = 1 - sinePower + sinePower * (std::sin(sineValue) + 1) / 2;
    if (!mRend) return;
    mRend->properties.set(dissolve, 1 - tweenInCurve(alpha));
    mRend->properties.set(mainGlow, useSine * glowMax);
}

void MoonDoor::showLeaf(float time) {
    constexpr float glowSpeed = 10;  // a second
    const float isThere = alpha * doorOpen;
    // The leaf lights up only when the door is both fully there and fully open, then within 0.1
    // seconds.
    glowOn = moveTowards(glowOn, isThere >= 1 ? 1.0f : 0.0f, glowSpeed * time);
    if (!mDoor) return;
    mDoor->properties.set(dissolve, 1 - tweenInCurve(isThere));
    mDoor->properties.set(glow, 0.4f + 0.6f * glowOn);
    mDoor->properties.set(mainGlow, glowMax * glowOn * (1 + useSine));
}
