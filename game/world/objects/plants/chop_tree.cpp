/*
 * Leans the trunk with each blow that counts, and once health is gone lets onStep swing it to its
 * end pose within a second. Landing shakes the screen and unlocks the key.
 */
#include "game/world/objects/plants/chop_tree.h"

#include "game/core/base_key.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ChopTree, Damageable, FIELDS(fallLog, fallCurve, endPos, endRot, key))

void ChopTree::onStart() {
    Damageable::onStart();
    if (!fallLog) return;
    startRot = fallLog->localRotation();
    startPos = fallLog->localPosition();
    if (!key || !key->IsUnlocked()) return;
    // No health and a finished tween make onStep return early, so a tree that lies from the start
    // neither shakes the screen nor unlocks its key again.
    currentHealth = 0;
    fallTween = 1;
    showFall();
}

bool ChopTree::ReceiveDamage(const Hit& hit) {
    constexpr float mostLean = 8;  // degrees, just before it falls
    if (!IsAlive() || !fallLog) return true;
    if (!Damageable::ReceiveDamage(hit)) return false;
    applyHealthChange(-hit.damage);
    // With half of its health left it leans 4 degrees.
    const float lean = (1 - GetCurrentHealthPercent()) * mostLean;
    logInfo("percent: ", lean, " hp: ", currentHealth);
    fallLog->setLocalRotation(turnAbout(axis::right, lean));
    // The fall starts from the latest lean, so the trunk does not snap upright first.
    startRot = fallLog->localRotation();
    startPos = fallLog->localPosition();
    return true;
}

void ChopTree::onStep() {
    Damageable::onStep();
    if (IsAlive() || !fallLog || fallTween >= 1) return;
    fallTween += Clock::stepTime;
    showFall();
    if (fallTween < 1) return;
    ScreenShake::ShakeXY(4, 12, 10, 0);
    if (key) key->Unlock();
}

void ChopTree::showFall() {
    const float share = fallCurve(fallTween);
    // Past its end the curve may let it bounce.
    fallLog->setLocalRotation(glm::slerp(startRot, endRot, share));
    fallLog->setLocalPosition(blend(startPos, endPos, share));
}
