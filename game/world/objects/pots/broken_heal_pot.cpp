/*
 * Puts a broken pot together from its shards and replaces them with a whole one. Init tells each
 * shard its place in the pot. Once healing is allowed and deadTime is over, onFrame flies the
 * shards back, then glues them, and at the end putPotBack swaps in the new pot and hands it the
 * key id and the chess board.
 */
#include "game/world/objects/pots/broken_heal_pot.h"

#include "engine/physics/body.h"
#include "game/core/sound_engine.h"
#include "game/world/objects/pots/pot_chess.h"
#include "game/world/objects/pots/pot_key.h"

COMPONENT(PotShard, Component)
COMPONENT(BrokenHealPot, Component,
          FIELDS(deadTime, recoverTime, glueTime, tweenCurve, glueCurve, fullPotTemplate, canHeal))

// --- PotShard

void PotShard::Init(Vec3 realStartPos, Quat realStartRot) {
    constexpr float inTheMiddle = 0.001f;
    const Vec3 inPot = realStartRot * object().localPosition();
    startPos = realStartPos + inPot;
    startRot = realStartRot * object().localRotation();
    // A shard in the very middle has no direction of its own, and scaling a vector of almost no
    // length to one would give a useless result.
    normalVector = glm::length(inPot) < inTheMiddle ? axis::up : unit(inPot);
}

void PotShard::Recover(float t) {
    // The pose is taken at the first call, wherever the shard lies by then. Its body goes, as
    // physics would otherwise work against setPose.
    if (!std::exchange(startedRecover, true)) {
        endPos = object().position();
        endRot = object().rotation();
        if (auto* body = object().get<Body>()) body->destroy();
    }
    object().setPose(blend(endPos, approachPoint(), t), blend(endRot, startRot, t));
}

void PotShard::Glue(float t) {
    // The shard's speed can push t beyond 1: at a speed of 2 it is done when the curve reaches
    // 0.5, and the clamp holds it there.
    glueTween = 1 - clamp01(t);
    object().setPosition(approachPoint());
}

// --- BrokenHealPot

void BrokenHealPot::Init(std::string id, Vec3 position, Quat rotation) {
    keyId = std::move(id);
    startPos = position;
    startRot = rotation;
    for (PotShard* one : object().getAllInChildren<PotShard>()) {
        one->Init(position, rotation);
        // Lets the shards arrive one by one. At 1 or more, none is late when the curve ends at 1.
        shards.push_back({one, chance().range(1.0f, 2.0f)});
    }
}

void BrokenHealPot::SetChessBoard(PotChess* board) {
    chessBoardMaster = board;
    if (board) board->AddSmashed(*this);
}

void BrokenHealPot::onFrame() {
    // deadTime runs only while canHeal is set. Once doHeal is set, canHeal is no longer asked.
    if (!doHeal) {
        if (!canHeal) return;
        deadTime -= Clock::frameTime();
        if (deadTime > 0) return;
        SoundEngine::Event("PotBeginReassemble", &object());
        doHeal = true;
    }
    if (tween < 1)
        flyBack();
    else if (glueTween < 1)
        glue();
}

void BrokenHealPot::flyBack() {
    tween = std::min(tween + Clock::frameTime() / recoverTime, 1.0f);
    // Reached in one frame only, since from the next one on glue takes over.
    if (tween == 1) SoundEngine::Event("PotReassemble", &object());
    for (const Shard& one : shards)
        if (one.part) one.part->Recover(tweenCurve(tween) * one.speed);
}

void BrokenHealPot::glue() {
    glueTween = std::min(glueTween + Clock::frameTime() / glueTime, 1.0f);
    for (const Shard& one : shards)
        if (one.part) one.part->Glue(glueCurve(glueTween) * one.speed);
    if (glueTween == 1) putPotBack();
}

void BrokenHealPot::putPotBack() {
    for (const Shard& one : shards)
        if (one.part) one.part->object().destroy();  // the room may have them
    const Ref<SceneObject> made = spawn(fullPotTemplate, startPos, startRot, object().parent());
    PotKey::UnSmash(keyId);
    object().destroy();
    auto* pot = made ? made->get<Pot>() : nullptr;
    // A template without a Pot still appears, but nothing is handed on to it.
    if (!pot) return;
    if (auto* keyPot = made->get<PotKey>()) keyPot->keyId = keyId;
    pot->Respawned();
    if (chessBoardMaster) pot->SetChessBoard(chessBoardMaster.get());
}
