/*
 * Runs a shell game in phases. StartParty picks a random unbroken pot for the ghost; play then
 * takes the flight, the changes of place and the wait for a blow frame by frame. PartyPot asks
 * canSmash before it takes damage and reports its breaking to Smashed, which leads on to the next
 * level or, after a wrong pot or the last level, sends the ghost home through reset. The flags
 * partyActive, doMix and resetting decide which phase a frame belongs to.
 */
#include "game/world/objects/pots/pot_party.h"

#include "game/core/game_save.h"
#include "game/story/dialogue/npc_character.h"
#include "game/world/signals/derived_keys.h"

COMPONENT(PartyPot, Pot)
COMPONENT(PotParty, Component,
          FIELDS(ghost, ghostHeightCurve, timePerGhostMove, maxHeight, maxMixTime,
                 moveCountsPerLevel, speech, level, partyActive, canSmash, won))

// --- PartyPot

void PartyPot::onStart() {
    Pot::onStart();
    master = object().getInParents<PotParty>();
}

bool PartyPot::ReceiveDamage(const Hit& hit) {
    if (master && !master->CanSmash()) return false;
    return Pot::ReceiveDamage(hit);
}

void PartyPot::smashedPot() {
    if (master) master->Smashed(*this);
}

// --- A turn begins

void PotParty::onStart() {
    need(*this, startKey);
    startKey->Lock();  // whoever left during a game asks for another one
    startPosition = oldPos = object().position();
    refreshPots();
    for (const MixedPot& one : potList) positionList.push_back(one.startPos);
    if (int(positionList.size()) != potCount)
        logError("PotParty needs ", potCount, " pots: ", object().path());
    potList.clear();  // none before the first turn: whoever smashes one earlier has not lost
}

void PotParty::refreshPots() {
    potList.clear();
    for (PartyPot* pot : object().getAllInChildren<PartyPot>())
        if (!pot->smashed) potList.push_back({pot, pot->object().position()});
}

void PotParty::setCanTalk(bool can) const {
    if (speech) speech->SetCanTrigger(can);
}

void PotParty::StartParty() {
    // mix divides by maxMixTime[level], so a level without an entry must not begin; an empty list
    // means no game at all.
    if (won || level >= int(maxMixTime.size())) return;
    refreshPots();
    if (potList.empty()) return;
    setCanTalk(false);
    logInfo("StartParty");
    const auto at = std::size_t(level);
    // A level without a count gets 0, which still makes one change, since moveCount counts those
    // after the first: 3 gives four changes.
    moveCount = at < moveCountsPerLevel.size() ? moveCountsPerLevel[at] : 0;
    canSmash = doMix = false;
    partyActive = true;
    ghostTween = 0;
    ghostStart = ghost ? ghost->position() : startPosition;
    selectedPot = potList[std::size_t(chance().range(0, int(potList.size())))].pot;
}

void PotParty::onDisable() {
    level = 0;
    partyActive = doMix = false;
    ghostTween = 0;
}

void PotParty::onFrame() {
    const float time = Clock::frameTime();
    if (partyActive) return play(time);
    const bool isNextLevel = countDown(restartTimer, time);
    if (isNextLevel || startKey->IsUnlocked()) StartParty();
}

// --- It runs

void PotParty::play(float time) {
    if (ghostTween < 1) {
        // The cap makes the test for exactly 1 sure to succeed, once for each flight.
        ghostTween = std::min(ghostTween + time / timePerGhostMove, 1.0f);
        if (ghostTween == 1) endFlight();
    } else if (!doMix && !resetting) {
        if (ghost) ghost->setOn(false);
        beginMix();
    }
    moveGhost(time);
    if (doMix) mix(time);
}

void PotParty::endFlight() {
    refreshPots();
    // A flight towards a pot ends here; the rest belongs to the way home.
    if (!std::exchange(resetting, false)) return;
    partyActive = false;
    GameSave::GetSaveData()->SetKeyState("pot_party_repeat", true);
    setCanTalk(true);
    if (won && speech) speech->Trigger();
}

void PotParty::moveGhost(float time) {
    constexpr float turnSpeed = 5;  // share of the way a second
    if (!ghost) return;
    const Vec3 target =
        selectedPot && !resetting ? selectedPot->object().position() : startPosition;
    const float height = ghostHeightCurve(ghostTween);
    const Vec3 place = blend(ghostStart, target + axis::up, ghostTween);
    ghost->setPosition(place + axis::up * height * maxHeight);
    const Vec3 way = ghost->position() - oldPos;
    if (glm::length(way) > 0)
        ghost->setRotation(blend(ghost->rotation(), lookAlong(way), turnSpeed * time));
    ghost->setLocalScale(Vec3(height + 1));
    oldPos = ghost->position();
}

// --- The pots change places

void PotParty::beginMix() {
    doMix = true;
    mixTween = 0;
    for (int i = 0; i < potCount; ++i) intList[std::size_t(i)] = i;
    // Shuffles from the back: slot i - 1 swaps with one of the slots 0 to i - 1, so intList stays
    // a permutation and no two pots get the same place. A pot may keep its own.
    for (int i = potCount; i > 0; --i)
        std::swap(intList[std::size_t(i - 1)], intList[std::size_t(chance().range(0, i))]);
    for (MixedPot& one : potList)
        if (one.pot) one.startPos = one.pot->object().position();
}

void PotParty::mix(float time) {
    constexpr float pause = 0.1f;  // share of the change, after it
    // The sum runs past 1 to 1.1: with a time of 2 seconds, the pots move for 2 and then rest for
    // 0.2.
    mixTween += time / maxMixTime[std::size_t(level)];
    const float height = ghostHeightCurve(mixTween) * maxHeight;
    // With one pot smashed and off the list, the other seven spread over seven of the eight
    // places.
    for (std::size_t i = 0; i < std::min(potList.size(), intList.size()); ++i) {
        const MixedPot& one = potList[i];
        const auto place = std::size_t(intList[i]);
        if (!one.pot || place >= positionList.size()) continue;
        one.pot->object().setPosition(blend(one.startPos, positionList[place], mixTween) +
                                      axis::up * height);
        one.pot->UpdateStartPos();
    }
    if (mixTween < 1 + pause) return;
    if (moveCount > 0) {
        --moveCount;
        beginMix();
    } else {
        canSmash = true;
    }
}

// --- The player has chosen

void PotParty::Smashed(PartyPot& pot) {
    constexpr float pause = 0.5f;  // seconds
    // Comes before the check for an empty list, so a pot smashed ahead of the first turn also bars
    // the others until a mix has ended.
    canSmash = partyActive = false;
    if (ghost) ghost->setOn(true);
    if (potList.empty()) return;
    logInfo("Smash signal");
    if (selectedPot == &pot) {
        logInfo("WIN");
        // With three entries in maxMixTime, the right pot at levels 0 and 1 leads on, and at level
        // 2 it wins.
        if (++level < int(maxMixTime.size()))
            restartTimer = pause;
        else
            win();
    } else if (!resetting) {
        logInfo("FAIL");
        level = 0;
        startKey->Lock();
        reset();
    }
}

void PotParty::win() {
    level = 0;
    logInfo("YOU WON THE GAME");
    reset();
    GameSave::rememberVictory("pot_party_win");
    // Read by endFlight once the ghost is home, to make speech talk, and by StartParty, which then
    // refuses another game.
    won = true;
}

void PotParty::reset() {
    logInfo("RESET");
    resetting = partyActive = true;
    moveCount = 0;
    canSmash = doMix = false;
    ghostTween = 0;
    ghostStart = ghost ? ghost->position() : startPosition;
    selectedPot = nullptr;
}
