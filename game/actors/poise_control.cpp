/*
 * Hits use up poise until the character staggers, and onFrame refills it once recoveryDelayTime
 * has passed since the last hit that counted.
 */
#include "game/actors/poise_control.h"

COMPONENT(PoiseControl, Component, FIELDS(maxPoise, recoveryDelayTime, maxInvulTime))

void PoiseControl::recover() {
    currentPoise = maxPoise;
    timer = 0;
}

void PoiseControl::ReceivePoiseDamage(float pDamage) {
    if (pDamage <= 0 || invulTimer > 0) return;
    logInfo("Receive poise damage: ", pDamage, " currentPoiseTotal: ", currentPoise);
    currentPoise -= pDamage;
    timer = recoveryDelayTime;
    if (currentPoise > 0) return;
    // Poise stays at 0 until the recovery, so the first hit after invulTimer has run out staggers
    // again.
    currentPoise = 0;
    invulTimer = maxInvulTime;
    object().send("Stagger", {}, Receiver::required);
}

void PoiseControl::onFrame() {
    if (invulTimer > 0) invulTimer -= Clock::frameTime();
    if (timer <= 0) return;
    timer -= Clock::frameTime();
    if (timer <= 0) recover();
}
