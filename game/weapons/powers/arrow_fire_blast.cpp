/*
 * Draws a fireball in the hand, throws it on release and clears up when it comes back or the power
 * goes. A thrown ball stays in both arrowInstance and theFireArrow, and the two being equal marks
 * it as in flight: it is then neither held to the hand nor shot a second time.
 */
#include "game/weapons/powers/arrow_fire_blast.h"

#include "game/core/sound_engine.h"
#include "game/weapons/powers/fire_arrow.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"

COMPONENT(ArrowFireBlast, _ArrowPower)

void ArrowFireBlast::spawnArrow() {
    SoundEngine::Event(chargeSoundId, &object());
    arrowInstance = makeArrow();
    if (!arrowInstance) return;
    arrowInstance->SetColor(color);
    arrowInstance->SetAllRenderersColor(color);
}

void ArrowFireBlast::lockArrowToHand() {
    if (arrowInstance && leftHandTransform && arrowInstance != theFireArrow)
        arrowInstance->object().setPosition(leftHandTransform->position());
}

void ArrowFireBlast::shootArrow() {
    constexpr float weakest = 0.5f;
    if (!arrowInstance || arrowInstance == theFireArrow) return;  // that one flies already
    theFireArrow = arrowInstance->object().get<FireArrow>();
    if (theFireArrow) theFireArrow->SetMaster(this);
    if (charge < minChargeThreshHold) return arrowInstance->object().destroy();
    SoundEngine::Event(releaseSoundId, &object());
    arrowInstance->object().setParent(nullptr);
    // Weak throws are raised to half power: with a threshold of 0.2, a charge of 0.3 is shot with
    // 0.5, one of 0.8 with 0.8.
    arrowInstance->Shoot(direction, std::max(charge, weakest));
    useCharge();
    track(*arrowInstance);
}

void ArrowFireBlast::Returned() {
    arrowInstance = nullptr;
    theFireArrow = nullptr;
    if (playerOwned && UIArrowChargeBar::instance) UIArrowChargeBar::instance->GainCharge(1);
    SoundEngine::Event("FireballAbsorb", &object());
}

void ArrowFireBlast::onDestroy() {
    _ArrowPower::onDestroy();
    if (theFireArrow) theFireArrow->DestroyThis();
}
