/*
 * Leads the player through a doorway between two rooms while his input is held. A contact picks
 * the direction from where he faces and which room is current; after that each step steers him on,
 * puts him to the other end once the picture is dark, and counts down the time left. The direction
 * and that timer tell whether a walk is on, and every walk that has begun must be finished, as
 * only this gives the input back.
 */
#include "game/rooms/door_transition_trigger.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/rooms/game_room.h"

COMPONENT(DoorTransitionTrigger, Component, FIELDS(targetRoom, walkSpeed, fadeTime))

void DoorTransitionTrigger::onTriggerStay(Collider& other) {
    constexpr int stepsAContact = 2;
    if (other.object().tag != "Player" || insideCount > 0 || walkTimer > 0) return;
    // Further contacts are ignored until the steps have counted this down to 0, which also clears
    // the fade time.
    insideCount = stepsAContact;
    const float along = glm::dot(object().forward(), other.object().forward());
    logInfo("Player Vector dot: ", along);
    // Facing and room must both fit; standing at a right angle to the doorway starts nothing.
    const bool isInTarget = GameRoom::currentRoom == targetRoom;
    if (along < 0 && !isInTarget)
        start(Walk::up);
    else if (along > 0 && isInTarget)
        start(Walk::down);
}

void DoorTransitionTrigger::start(Walk way) {
    constexpr float longest = 5;
    if (walk == way || !PlayerGlobal::instance) return;
    logInfo("Walk: ", way == Walk::up ? "up" : "down");
    // The most it takes if no fade ever starts; the teleport replaces it by the fade time.
    walkTimer = longest;
    walk = way;
    PlayerGlobal::instance->PauseInput_Cutscene(*this);
    PlayerGlobal::instance->CancelRoll();
}

void DoorTransitionTrigger::onStep() {
    if (insideCount > 0 && --insideCount == 0) GameRoom::overrideFadeTime = 0;
    if (walkTimer <= 0 && insideCount <= 0) return;
    teleportInTheDark();
    goOn();
    GameRoom::overrideFadeTime = fadeTime;
    // Has to come last: finishing clears the fade time, which the line above would set again.
    if (countDown(walkTimer, Clock::stepTime)) finish();
}

/// The rooms change in the middle of the way, behind a fade; there he is put to its other end.
void DoorTransitionTrigger::teleportInTheDark() {
    if (walk == Walk::none) return;
    // Remembered, as the teleport has to wait until the fade out is over.
    if (GameRoom::startedFade) doTeleport = true;
    if (!doTeleport || (ScreenFade::instance && ScreenFade::instance->IsFadingOut())) return;
    logInfo("Walk: ", GameRoom::currentRoom ? GameRoom::currentRoom->object().name : "",
            " t: ", targetRoom ? targetRoom->object().name : "");
    logInfo("DO TELEPORT");
    doTeleport = false;
    walkTimer = fadeTime;
    const SceneObject* arrival = object().child(walk == Walk::up ? 0 : 1);
    if (arrival && PlayerGlobal::instance) PlayerGlobal::instance->SetPosition(arrival->position());
}

void DoorTransitionTrigger::goOn() const {
    // Measured from the doorway, not from him, so the goal stays put as he walks. He looks farther
    // than he goes, and so keeps facing ahead.
    constexpr float goal = 15, gaze = 50;
    if (walk == Walk::none || !PlayerGlobal::instance) return;
    const Vec3 way = object().forward() * (walk == Walk::up ? 1.0f : -1.0f);
    PlayerGlobal::instance->Cutscene_MoveTo(object().position() + way * goal,
                                            object().position() + way * gaze, walkSpeed);
}

void DoorTransitionTrigger::finish() {
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
    walk = Walk::none;
    walkTimer = 0;
    exitArea();
}

void DoorTransitionTrigger::exitArea() {
    GameRoom::overrideFadeTime = 0;
    insideCount = 0;
}

/// Also when a room takes its doorway along in the middle of the walk.
void DoorTransitionTrigger::onDisable() {
    // No more steps would come to end the walk, and his input would stay held.
    if (walk != Walk::none) finish();
}
