/*
 * Lets a hanging model and its light fall once. ReceiveDamage sets fallen and unlocks the key,
 * onFrame then moves timer from 0 to 1 while place puts model and light at their share of the way,
 * until land swaps in the wreck.
 */
#include "game/world/objects/set_pieces/chandelier_drop.h"

#include "engine/render/light.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ChandelierDrop, Damageable,
          FIELDS(standardModel, droppedModel, endPos, fallTime, fallPosition, impactTemplate,
                 lightSource, belowLight, lightEndPos, fallen))

void ChandelierDrop::onStart() {
    Damageable::onStart();
    need(*this, droppedModel, endPos, lightEndPos, lightSource, standardModel);
    theKey = object().get<BaseKey>();
    startPos = standardModel->position();
    lightStartPos = lightSource->object().position();
    droppedModel->setOn(false);
    if (!theKey || !theKey->IsUnlocked()) return;
    fallen = true;
    // A finished timer keeps onFrame from running the fall, so the wreck appears without effect or
    // shake.
    timer = 1;
    place(1);
    showWreck();
}

bool ChandelierDrop::ReceiveDamage(const Hit&) {
    // Later hits find fallen set and count as refused.
    if (std::exchange(fallen, true)) return false;
    SoundEngine::Event("ChandelierHit", &object());
    if (theKey) theKey->Unlock();
    return true;
}

void ChandelierDrop::onFrame() {
    if (!fallen || timer == 1) return;
    // Capped at exactly 1, which the tests for the landing rely on. With a fallTime of 2, one
    // second brings it to 0.5.
    timer = std::min(1.0f, timer + Clock::frameTime() / fallTime);
    place(clamp01(fallPosition(timer)));
    if (timer == 1) land();
}

void ChandelierDrop::place(float share) {
    standardModel->setPosition(blend(startPos, endPos->position(), share));
    lightSource->object().setPosition(blend(lightStartPos, lightEndPos->position(), share));
    if (belowLight) belowLight->object().setPosition(lightSource->object().position());
}

void ChandelierDrop::showWreck() {
    standardModel->setOn(false);
    droppedModel->setOn(true);
}

void ChandelierDrop::land() {
    constexpr float sideways = 6, upright = 16;
    constexpr int shakeSteps = 12;
    showWreck();
    spawn(impactTemplate, endPos->position());
    ScreenShake::ShakeXY(sideways, upright, shakeSteps, 0, &object());
}
