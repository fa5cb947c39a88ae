#include "game/world/objects/plants/chop_tree.h"

#include "game/core/base_key.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ChopTree, Damageable, FIELDS(fallLog, fallCurve, endPos, endRot, key, toughness))

namespace {
constexpr float trembleTime = 0.4f;
}

void ChopTree::onStart() {
    Damageable::onStart();
    if (!fallLog) return;
    startRot = fallLog->localRotation();
    startPos = fallLog->localPosition();
    if (!key || !key->IsUnlocked()) return;
    currentHealth = 0;
    fallTween = 1;
    showFall();
}

bool ChopTree::ReceiveDamage(const Hit& hit) {
    constexpr float mostLean = 8;  // degrees, just before it falls
    if (!IsAlive() || !fallLog) return true;
    if (!Damageable::ReceiveDamage(hit)) return false;
    if (hit.damage < toughness) {
        trembling = trembleTime;
        return true;
    }
    applyHealthChange(-hit.damage);
    const float lean = (1 - GetCurrentHealthPercent()) * mostLean;
    logInfo("percent: ", lean, " hp: ", currentHealth);
    fallLog->setLocalRotation(turnAbout(axis::right, lean));
    startRot = fallLog->localRotation();
    startPos = fallLog->localPosition();
    return true;
}

void ChopTree::onStep() {
    Damageable::onStep();
    if (!fallLog || fallTween >= 1) return;
    if (IsAlive()) return tremble();
    fallTween += Clock::stepTime;
    showFall();
    if (fallTween < 1) return;
    ScreenShake::ShakeXY(4, 12, 10, 0);
    if (key) key->Unlock();
}

void ChopTree::tremble() {
    constexpr float farthest = 2, pace = 45;  // degrees; radians a second
    if (trembling <= 0) return;
    countDown(trembling, Clock::stepTime);
    const float lean = farthest * trembling / trembleTime * std::sin(pace * trembling);
    fallLog->setLocalRotation(turnAbout(axis::right, lean) * startRot);
}

void ChopTree::showFall() {
    const float share = fallCurve(fallTween);
    // Past its end the curve may let it bounce.
    fallLog->setLocalRotation(glm::slerp(startRot, endRot, share));
    fallLog->setLocalPosition(blend(startPos, endPos, share));
}
