/*
 * Sinks or raises a row of pistons one after the other, depending on which key is unlocked. Each
 * frame first advances the tweens of those whose turn has come and then places the whole row from
 * the tweens, so the direction can change midway. With neither key unlocked the row stays where it
 * is.
 */
#include "game/world/objects/platforms/piston_bridge.h"

#include "game/actors/player_global.h"
#include "game/core/base_key.h"

COMPONENT(PistonBridge, Component,
          FIELDS(dropKey, raiseKey, tweenCurve, pistons, lowPoint, movementTime, timeBetweenPistons,
                 safePointForce))

void PistonBridge::onStart() {
    // Gaps go first, because pistons, pistonStartPos and pistonsTween share one index.
    std::erase(pistons, nullptr);
    for (const Ref<SceneObject>& one : pistons) pistonStartPos.push_back(one->position());
    pistonsTween.resize(pistons.size(), 0);
}

void PistonBridge::onFrame() {
    // A movementTime of 0 means the whole way in one frame, instead of a division by zero.
    const float step = movementTime > 0 ? Clock::frameTime() / movementTime : 1;
    if (raiseKey && raiseKey->IsUnlocked())
        raise(step);
    else if (dropKey && dropKey->IsUnlocked())
        drop(step);
    else
        return;
    place();
}

void PistonBridge::raise(float step) {
    for (std::size_t i = 0; i < pistons.size(); ++i) {
        if (pistons[i]) pistons[i]->setOn(true);
        float& tween = pistonsTween[i];
        tween = std::max(tween - step, 0.0f);
        // At 0.5 the next piston starts once this one is halfway up.
        if (tween > 1 - timeBetweenPistons) return;  // the next one waits
    }
}

void PistonBridge::drop(float step) {
    // didStart is not cleared again, so the safe place is set at the first sinking only.
    if (!std::exchange(didStart, true) && PlayerGlobal::instance && safePointForce)
        PlayerGlobal::instance->OverrideSafePos(safePointForce->position());
    for (std::size_t i = 0; i < pistons.size(); ++i) {
        float& tween = pistonsTween[i];
        tween = std::min(tween + step, 1.0f);
        if (tween >= 1 && pistons[i]) pistons[i]->setOn(false);
        if (tween < timeBetweenPistons) return;  // the next one waits
    }
}

void PistonBridge::place() const {
    if (!lowPoint) return;
    for (std::size_t i = 0; i < pistons.size(); ++i) {
        const Vec3 up = pistonStartPos[i];
        const Vec3 down(up.x, lowPoint->position().y, up.z);
        if (pistons[i]) pistons[i]->setPosition(blend(up, down, tweenCurve(pistonsTween[i])));
    }
}
