/*
 * Checks the order in which pots on a board are smashed, and slides a door open when it is right.
 * Each pot is matched to a square by its position; AddSmashed counts the attempt and ends it in
 * doOpen or reset. Once open_ is set, onFrame moves the door and shakes the screen until tween is
 * 1.
 */
#include "game/world/objects/pots/pot_chess.h"

#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/pots/broken_heal_pot.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(PotChess, Component,
          FIELDS(potPositions, secretIdList, graveDoor, graveDoorFinalPos, maxTime, openCurve,
                 currentSecretId, currentSmashId, open_))

void PotChess::onStart() {
    chessBoardKey = object().get<BaseKey>();
    if (graveDoor) {
        for (ParticleSystem* one : graveDoor->getAllInChildren<ParticleSystem>())
            pSys.push_back(one);
        graveDoorStartPos = graveDoor->position();
    }
    if (!chessBoardKey || !chessBoardKey->IsUnlocked(true)) return;
    // Solved earlier: the door is put at its end at once. The component is switched off because
    // onFrame, with tween still 0, would play the whole opening again.
    open_ = true;
    setEnabled(false);
    if (graveDoor && graveDoorFinalPos) graveDoor->setPosition(graveDoorFinalPos->position());
}

// --- Its pots

int PotChess::findId(Vec3 place) const {
    float nearest = 999;
    int id = 0;
    for (std::size_t i = 0; i < potPositions.size(); ++i) {
        if (!potPositions[i]) continue;
        const float away = distance(potPositions[i]->position(), place);
        if (away >= nearest) continue;
        nearest = away;
        id = int(i);
    }
    return id;
}

void PotChess::AddFullPot(Pot& pot) {
    const int id = findId(pot.object().position());
    if (id < squareCount) potList[std::size_t(id)] = &pot;
    logInfo("Add Pot: ", id);
}

void PotChess::AddSmashed(BrokenHealPot& pot) {
    // Where the pot stood decides the square, not where it broke.
    const int id = findId(pot.GetStartPos());
    const int length = int(secretIdList.size());
    if (id < squareCount) smashedList[std::size_t(id)] = &pot;
    logInfo("Add Pot Smashed: ", id);
    // Stops here for an empty order, and after success, when the count stays at the full length.
    // It also keeps the index below in range, since currentSecretId never passes currentSmashId.
    if (currentSmashId >= length) return;
    if (secretIdList[std::size_t(currentSecretId)] == id) {
        logInfo("Add Pot Correct!");
        ++currentSecretId;
    } else {
        logInfo("Add pot Incorrect!");
        // A miss clears the run but not the count of smashes, so the attempt can no longer
        // succeed. For the order 3, 7, 1, smashing 3, 1, 7 gives runs of 1, 0, 0, and the third
        // smash resets the board.
        currentSecretId = 0;
    }
    if (++currentSmashId < length) return;
    if (currentSecretId == length)
        doOpen();
    else
        reset();
}

void PotChess::reset() {
    currentSecretId = currentSmashId = 0;
    // Must come before the list is emptied, which is how the waiting forms are reached.
    for (BrokenHealPot& one : living(smashedList)) one.canHeal = true;
    std::ranges::fill(smashedList, Ref<BrokenHealPot>());
}

// --- The door

void PotChess::doOpen() {
    if (std::exchange(open_, true)) return;
    logInfo("Add Pot SUCCESSFUL COMPLETION ORDER!");
    if (chessBoardKey) chessBoardKey->Unlock();
    for (ParticleSystem& one : living(pSys)) one.play();
    SoundEngine::Event("FamilyTombOpen", graveDoor ? graveDoor.get() : &object());
}

void PotChess::onFrame() {
    constexpr float rumble = 1, slam = 10;
    constexpr int shakeSteps = 10;
    if (!open_ || tween >= 1) return;
    // The cap gives exactly 1 in the last frame, which picks the slam below and stops the next
    // frame.
    tween = std::min(tween + Clock::frameTime() / maxTime, 1.0f);
    if (graveDoor && graveDoorFinalPos)
        graveDoor->setPosition(
            blend(graveDoorStartPos, graveDoorFinalPos->position(), openCurve(tween)));
    ScreenShake::Shake(tween == 1 ? slam : rumble, shakeSteps, 0);
}
