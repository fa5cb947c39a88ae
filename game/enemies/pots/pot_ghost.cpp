/*
 * Moves a spirit between the pots of its room and runs a separate puff effect. In each step the
 * ghost makes sure that it has a target, flies to the spot remembered when that target was chosen
 * and, once there with a whole pot, counts down to a throw. A broken pot becomes the target only
 * if no whole one is free, and is told to heal at that moment. The puff moves, scales and fades on
 * one shared clock, then destroys its object.
 */
#include "game/enemies/pots/pot_ghost.h"

#include "engine/physics/body.h"
#include "engine/render/drawable.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/broken_heal_pot.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(PotGhost, Component, FIELDS(currentRoom, speed, throwPower))
COMPONENT(PotGhostPoof, Component, FIELDS(maxDist, maxTime, curve, alphaCurve, scaleCurve))

// --- PotGhost

void PotGhost::onStep() {
    if (!targetPot && !targetBrokenPot) findPot();
    if (!targetPot && !targetBrokenPot) return;
    fly();
    if (inPot && targetPot) haunt();
}

void PotGhost::findPot() {
    inPot = false;
    if (currentRoom && !findWholePot()) findBrokenPot();
}

bool PotGhost::findWholePot() {
    float nearest = 0;
    for (Pot* pot : currentRoom->object().getAllInChildren<Pot>()) {
        if (!pot->body || pot->thrown) continue;  // somebody wears it, or it flies already
        const float away = distance(pot->object().position(), object().position());
        // The first free pot is taken at whatever distance, since targetPot is still empty; a
        // later one must be strictly nearer.
        if (targetPot && away >= nearest) continue;
        nearest = away;
        targetPot = pot;
        targetPos = pot->object().position();
    }
    return bool(targetPot);
}

void PotGhost::findBrokenPot() {
    constexpr float atOnce = 0.1f;
    const auto broken = currentRoom->object().getAllInChildren<BrokenHealPot>();
    if (broken.empty()) return;
    targetBrokenPot = broken[std::size_t(chance().range(0, int(broken.size())))];
    targetPos = targetBrokenPot->GetStartPos();
    targetBrokenPot->ManualHeal(atOnce);
}

void PotGhost::fly() {
    constexpr float isThere = 1, settling = 0.1f;
    const Vec3 here = object().position(), way = targetPos - here;
    // Within one unit, each step covers a tenth of the gap, so 0.5 becomes 0.45. A step at full
    // speed could shoot past the goal there.
    inPot = length(way) < isThere;
    object().setPosition(here + (inPot ? way * settling : unit(way) * speed * Clock::stepTime));
}

void PotGhost::haunt() {
    constexpr float pause = 2, windUp = 0.6f;
    // Read before the countdown, so that the warning sounds only in the step in which the timer
    // crosses 0.6.
    const bool rested = throwTimer > windUp;
    const bool throwsNow = countDown(throwTimer, Clock::stepTime);
    if (rested && throwTimer <= windUp) SoundEngine::Event("PotGhostPrepThrow", &object());
    if (!throwsNow) return;
    throwTimer = pause;
    if (!PlayerGlobal::instance) return;
    const Vec3 way = PlayerGlobal::instance->object().position() - object().position();
    targetPot->ThrowPot(unit(way) * throwPower);
}

// --- PotGhostPoof

void PotGhostPoof::onStart() {
    need(*this, mesh);
    startPos = object().position();
}

void PotGhostPoof::onFrame() {
    static const ValueName colour = "_Color";
    // Runs from 0 to 1 in maxTime seconds. The last frame can pass 1 a little: the height is
    // clamped, the other two curves get the raw value.
    tween += Clock::frameTime() / maxTime;
    object().setPosition(startPos + axis::up * maxDist * clamp01(curve(tween)));
    object().setLocalScale(Vec3(scaleCurve(tween)));
    mesh->properties.set(colour, Colour::black.withAlpha(alphaCurve(tween)));
    if (tween >= 1) object().destroy();
}
