/*
 * Runs a puzzle row as a chain: a blow on a raised switch calls PopUp() on the next, and raised
 * switches look at the end of the chain in watchRow() to learn that the row is done. Reset() and
 * checkDone() follow the chain to its end too, so it must not close into a ring. At the start the
 * key of the last switch decides whether the row stands finished. All switches share one
 * puzzleState, which is passed on to the sound.
 */
#include "game/world/objects/targets/linked_switch.h"

#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/effects/movers.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(LinkedSwitch, Damageable,
          FIELDS(nextSwitch, popUpTween, startPopped, glower, glowMaterial, poppedUp, hit, allDone)
              CALLS(PopUp, Reset))
COMPONENT(LinkedSwitchRotator, LinkedSwitch, FIELDS(rotator, speedInc))

// --- At the start

void LinkedSwitch::init() {
    // A neighbour's checkDone() or Reset() may get here before this switch's own onStart().
    // startPos and baseMaterial have to be taken once, before anything moves or lights it.
    if (std::exchange(didInit, true)) return;
    key = object().get<BaseKey>();
    mesh = object().getInChildren<MeshRenderer>();
    if (mesh) baseMaterial = mesh->materials;
    startPos = object().localPosition();
}

void LinkedSwitch::onStart() {
    Damageable::onStart();
    init();
    const bool isDone = checkDone();
    logInfo("4x CheckDone: ", isDone ? "TRUE - " : "FALSE - ", object().name);
    if (isDone)
        forceDone();
    else
        Reset();
}

bool LinkedSwitch::checkDone() {
    init();
    if (!nextSwitch) return key && key->IsUnlocked(true);
    if (!nextSwitch->checkDone()) return false;
    // The answer comes back from the last switch, and those before it are finished on the way; the
    // last one is finished by its own onStart().
    if (!allDone) forceDone();
    return true;
}

void LinkedSwitch::forceDone() {
    if (key) key->Unlock();
    hit = allDone = true;
    endTween = 0;
    place(0);
    glow(false);
}

void LinkedSwitch::Reset() {
    endPuzzleState();
    for (LinkedSwitch* one = this; one; one = one->nextSwitch.get()) one->lower();
}

void LinkedSwitch::lower() {
    init();
    hit = poppedUp = false;
    glow(false);
    if (key) key->Lock();
    // No health of 0 or more is below -1, so a switch that hasn't been struck can't reset the row
    // in watchRow().
    pHealthOnHit = notStruck;
    if (!startPopped) return;
    tween = 1;
    place(1);
    poppedUp = true;
    glow(true);
}

// --- Blows

bool LinkedSwitch::ReceiveDamage(const Hit& blow) {
    if (!poppedUp || blow.type == DamageType::Laser || hit) return false;
    Damageable::ReceiveDamage(blow);
    // Has to come before startNextSwitch(), which ends the state at the last switch; the other way
    // round the state would stay active after the final blow.
    startPuzzleState();
    onHit();
    if (PlayerGlobal::instance) pHealthOnHit = PlayerGlobal::instance->GetHealth();
    if (key) key->Unlock();
    startNextSwitch();
    ScreenShake::ShakeXY(8, 8, 12, 0);
    flash();
    return true;
}

void LinkedSwitch::startNextSwitch() {
    hit = true;
    SoundEngine::Event(nextSwitch ? "SeriesSwitchActivate" : "SeriesSwitchActivateFinal",
                       &object());
    if (nextSwitch) return nextSwitch->PopUp();
    onFinished();
    endPuzzleState();
}

void LinkedSwitch::PopUp() {
    SoundEngine::Event("SeriesSwitchRise", &object());
    poppedUp = true;
    tween = 0;
    glow(true);
}

bool LinkedSwitch::IsFinished() const {
    const LinkedSwitch* last = this;
    while (last->nextSwitch) last = last->nextSwitch.get();
    return last->hit;
}

void LinkedSwitch::startPuzzleState() {
    if (std::exchange(puzzleState, true)) return;
    logInfo("Start puzzle state");
    SoundEngine::SetState("PuzzleState", "PuzzleActive");
}

void LinkedSwitch::endPuzzleState() {
    if (!std::exchange(puzzleState, false)) return;
    logInfo("End puzzle state");
    SoundEngine::SetState("PuzzleState", "PuzzleInactive");
}

// --- How it looks

void LinkedSwitch::glow(bool on) {
    if (glower) glower->setOn(on);
    if (!mesh) return;
    if (!on)
        mesh->materials = baseMaterial;
    else if (glowMaterial)
        mesh->setMaterial(glowMaterial);
}

void LinkedSwitch::flash() {
    constexpr float flashTime = 0.1f;
    flashTimer = flashTime;
    if (mesh && Globals::instance) mesh->setMaterial(Globals::instance->glowMaterial);
}

void LinkedSwitch::endFlash(float time) {
    // The flash has replaced the glow. A struck switch gets its old materials back here, as hit is
    // set by then; one that was reset and raised meanwhile glows again.
    if (countDown(flashTimer, time)) glow(poppedUp && !hit && !allDone);
}

/// 0 in the floor, 1 raised.
void LinkedSwitch::place(float height) { object().setLocalPosition(startPos + axis::up * height); }

// --- Every frame

void LinkedSwitch::onFrame() {
    constexpr float sinkSpeed = 0.5f;
    const float time = Clock::frameTime();
    endFlash(time);
    if (poppedUp && allDone) {
        // From 1 at 0.5 a second: it takes two seconds to sink.
        countDown(endTween, sinkSpeed * time);
        return place(endTween);
    }
    if (poppedUp) {
        watchRow();
        if (tween >= 1) return;
        tween += time;
    } else {
        countDown(tween, time);
    }
    place(popUpTween(tween));
}

void LinkedSwitch::watchRow() {
    // Compared with the health at this switch's own blow; a loss lowers this one and those after
    // it.
    if (PlayerGlobal::instance && PlayerGlobal::instance->GetHealth() < pHealthOnHit) Reset();
    if (!IsFinished()) return endTuneOfWhoLeft();
    allDone = true;
    endTween = 1;
}

/// The row stays as it is; his next blow brings the tune back.
void LinkedSwitch::endTuneOfWhoLeft() {
    constexpr float outOfSight = 25;
    if (!hit || !PlayerGlobal::instance) return;
    const Vec3 player = PlayerGlobal::instance->object().position();
    const bool isAway = distance(player, object().position()) > outOfSight;
    // Acts just on the change from near to away. Otherwise a struck switch far from him would end,
    // frame after frame, the state that a blow elsewhere has started.
    if (!std::exchange(wasLeft, isAway) && isAway) endPuzzleState();
}

// --- LinkedSwitchRotator

void LinkedSwitchRotator::onHit() {
    if (rotator) rotator->speed += speedInc;
}

void LinkedSwitchRotator::onFinished() {
    if (rotator) rotator->object().send("End", {}, Receiver::required);
}
