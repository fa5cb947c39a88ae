/*
 * Holds an enemy in place with some of his components off, then carries him along an arc and
 * switches them on. The first frame does the switching off; later ones wait for triggeredFlag,
 * count down delayStart and then move him through jump. Landing disables this component, so all of
 * it happens once.
 */
#include "game/battles/hanging_start.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "game/ai/ai_brain.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(HangingStart, BaseLock,
          FIELDS(reactivate, targetSpawnPoint, jumpTween, delayStart, wakesInFight))

void HangingStart::onStart() {
    need(*this, anim);
    startPos = object().position();
    if (targetSpawnPoint)
        difference = targetSpawnPoint->position() - startPos;
    else
        logError(object().path(), " needs a targetSpawnPoint to land on");
    anim->setBool("hang", true);
}

void HangingStart::onFrame() {
    if (!std::exchange(init, true)) {
        for (Component& one : living(reactivate)) one.setEnabled(false);
        // They may have had some steps to let him fall.
        if (auto* body = object().get<Body>()) body->isKinematic = true;
        object().setPosition(startPos);
        return;
    }
    BaseLock::onFrame();
    const auto* brain = object().get<AI_Brain>();
    if (wakesInFight && !triggeredFlag && brain && brain->isEngaged) doUnlock();
    // A paused brain stops the countdown and also the jump, even in mid-air.
    if (!triggeredFlag || (brain && brain->IsPaused())) return;
    if (delayStart > 0)
        delayStart -= Clock::frameTime();
    else
        jump();
}

void HangingStart::doUnlock() {
    triggeredFlag = true;
    anim->setBool("hang", false);
}

void HangingStart::jump() {
    constexpr float pace = 1.8f;  // jumps a second
    constexpr float height = 5;
    if (timer >= 1) return;
    // At 1.8 a second the jump takes about 0.56 seconds. The min yields exactly 1, which the
    // comparison below relies on.
    timer = std::min(1.0f, timer + Clock::frameTime() * pace);
    if (timer == 1) activateScripts();
    // From height 10 down to 0, halfway with the curve at 1: 10 - 5 + 5 = 10. He lands on the
    // target only if the curve ends at 0.
    object().setPosition(startPos + difference * timer + axis::up * jumpTween(timer) * height);
}

void HangingStart::activateScripts() {
    ScreenShake::ShakeY(10, 6, 0);
    for (Component& one : living(reactivate)) one.setEnabled(true);
    if (auto* brain = object().get<AI_Brain>()) brain->BecomeHostile();
    if (auto* body = object().get<Body>()) body->isKinematic = false;
    setEnabled(false);
}
