/*
 * Builds a ring of pots, spins it and breaks it. StartParty lets onStep add pots at intervals,
 * turn() spins the ring once it is full, and EndParty breaks what still stands. GetTargetPot has
 * to come before InsidePot, because a running party without a standing target ends in the next
 * step. An index in potList is also a place in the ring, so entries stay where they are until
 * EndParty empties the whole list.
 */
#include "game/bosses/witch/witch_pot_party.h"

#include "engine/core/living.h"
#include "game/bosses/witch/witch_boss.h"
#include "game/core/spawn_part.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(WitchPotParty, Component,
          FIELDS(roomCenter, potPrefab, poofPrefab, maxPots, radius, rotateSpeed)
              CALLS(StartParty, InsidePot, EndParty))

void WitchPotParty::onStart() {
    boss = object().get<WitchBoss>();
    rotator = &createObject("_rotator");
    if (roomCenter) rotator->setPosition(roomCenter->position());
}

void WitchPotParty::StartParty() {
    spawning = true;
    timer = 1;
    speedMultiplier = 1;
    if (rotator && roomCenter) rotator->setPosition(roomCenter->position());
}

SceneObject* WitchPotParty::GetTargetPot() {
    std::vector<Ref<Pot>> standing;
    for (Pot& pot : living(potList))
        if (!pot.smashed) standing.push_back(&pot);
    targetPot = standing.empty() ? nullptr : standing[chance().range(0, int(standing.size()))];
    return targetPot ? &targetPot->object() : nullptr;
}

void WitchPotParty::onStep() {
    constexpr float speedUp = 8, fastest = 20;
    if (!rotator) return;
    if (spawning) addPots();
    if (partyActive) {
        speedMultiplier = std::min(speedMultiplier + speedUp * Clock::stepTime, fastest);
        if (!targetPot || targetPot->smashed) EndParty();
    }
    turn();
}

void WitchPotParty::addPots() {
    constexpr float pause = 0.1f;
    timer -= Clock::stepTime;
    if (timer <= 0) {
        addPot();
        // Adding the pause keeps what the step overshot: a timer at -0.02 becomes 0.08, so the
        // pots keep their rhythm.
        timer += pause;
    }
    if (isFull()) spawning = false;
}

Vec3 WitchPotParty::place(int slot) const {
    // Worked out from angle alone, not from the rotator's rotation: with 8 places, slot 2 stands
    // 90 degrees past angle.
    return rotator->position() + direction(angle + 360.0f / float(maxPots) * float(slot)) * radius;
}

void WitchPotParty::addPot() {
    if (int(potList.size()) >= maxPots) return;
    logInfo("ADD POT");
    const Vec3 here = place(int(potList.size()));
    spawn(poofPrefab, here, fromEuler({-90, 0, 0}));
    potList.emplace_back(spawnPart<Pot>(potPrefab, here));
}

void WitchPotParty::turn() {
    constexpr float acceleration = 0.25f;  // of its speed, a second
    if (isFull()) {
        rotator->setRotation(turnAbout(axis::up, angle));
        // With a rotateSpeed of 12 this gains 3 degrees a second in each second, so full speed
        // takes four seconds.
        currentSpeed =
            std::min(currentSpeed + rotateSpeed * acceleration * Clock::stepTime, rotateSpeed);
        angle = repeat(angle + currentSpeed * speedMultiplier * Clock::stepTime, 360);
    } else {
        currentSpeed = 0;
    }
    for (std::size_t i = 0; i < potList.size(); ++i)
        if (potList[i]) potList[i]->object().setPosition(place(int(i)));
}

void WitchPotParty::EndParty() {
    constexpr float damage = 5;
    spawning = partyActive = false;
    logInfo("END PARTY: ", potList.size());
    // The list is emptied before the first pot is hurt, so whatever the damage sets off already
    // finds an empty ring.
    for (Pot& pot : living(std::exchange(potList, {}))) {
        if (pot.smashed) continue;
        pot.SetSoundId("");
        pot.ReceiveDamage({.damage = damage, .poise = damage, .from = rotator->position()});
    }
    if (boss) boss->EndParty();
}
