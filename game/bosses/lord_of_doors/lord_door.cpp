/*
 * Takes the player through a pair of doors behind a screen fade, with his input paused from the
 * touch to the end. The touch starts the fade out; onStep keeps him walking while a fade runs and
 * takes the end of each fade as its cue, first for carryOver, then for letGo. The door he walked
 * into does all the work, and the other one lends its place and direction. The rooms tell the lord
 * where his doors may open.
 */
#include "game/bosses/lord_of_doors/lord_door.h"

#include "engine/physics/collider.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(LordDoor, Component, FIELDS(targetDoor, fadeColor, fadeOutTime, fadeInTime, veil))
COMPONENT(LordDoorRoom, Component, FIELDS(doorOpeningPoints, startRoom))

// --- LordDoorRoom

void LordDoorRoom::onStart() {
    if (startRoom) currentDoorRoom = this;
}

void LordDoorRoom::onDestroy() {
    // Another room may have taken over meanwhile, and must then stay the current one.
    if (currentDoorRoom == this) currentDoorRoom = nullptr;
}

Vec3 LordDoorRoom::GetRandomDoorOpeningPoint() const {
    if (doorOpeningPoints.empty()) return object().position();
    const int which = chance().range(0, int(doorOpeningPoints.size()));
    const Ref<SceneObject>& point = doorOpeningPoints[std::size_t(which)];
    return point ? point->position() : object().position();
}

// --- LordDoor

void LordDoor::onStart() {
    if (!GetSpawnPoint())
        logError(path(), ": its first child is missing, where the player appears");
}

void LordDoor::onEnable() {
    if (veil) veil->setOn(true);
    SoundEngine::Event("DoorOpen", &object());
}

void LordDoor::onDisable() {
    if (veil) veil->setOn(false);
}

Vec3 LordDoor::GetSpawnPos() const {
    const SceneObject* point = GetSpawnPoint();
    return point ? point->position() : object().position();
}

// The first child has to stand before the door, as the way from it to the door is the way in: a
// door at z 10 with its child at z 8 gives +z.
Vec3 LordDoor::GetDirection() const { return unit(flat(object().position() - GetSpawnPos())); }

void LordDoor::onTriggerStay(Collider& other) {
    auto* player = other.object().get<PlayerGlobal>();
    if (!isActive() || triggered || endingTransition || !player) return;
    if (!targetDoor) return logError(path(), ": it leads nowhere");
    logInfo("Hit door: ", object().name);
    triggered = true;
    playerMovement = player->object().get<PlayerMovementControl>();
    player->PauseInput(*this);
    ScreenFade* fader = ScreenFade::instance.get();
    // Without a fader onStep finds no fade running, so he is carried over in the next step and let
    // go in the one after.
    if (!fader) return;
    fader->SetOverrideFade(true);
    fader->SetColor(fadeColor, false);
    fader->FadeOut(fadeOutTime, true);
}

void LordDoor::onStep() {
    if (!triggered && !endingTransition) return;
    const bool isFading = ScreenFade::instance && ScreenFade::instance->IsFading();
    if (!isFading) return triggered ? carryOver() : letGo();
    // On the way out he walks against the other door's direction, and so away from it.
    const Vec3 way = triggered || !targetDoor ? GetDirection() : -targetDoor->GetDirection();
    if (playerMovement) playerMovement->TakeMovementInput(way, 1);
}

void LordDoor::carryOver() {
    triggered = false;
    endingTransition = true;
    if (PlayerGlobal* player = PlayerGlobal::instance.get(); player && targetDoor) {
        const Vec3 there = targetDoor->GetSpawnPos();
        player->SetPosition(there);
        player->SetSafePos(there);
        if (CameraMovementControl::instance)
            CameraMovementControl::instance->SetPosition(there, true);
    }
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(fadeInTime, true);
}

void LordDoor::letGo() {
    logInfo("RETURN CONTROL");
    endingTransition = false;
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput(*this);
    if (ScreenFade::instance) ScreenFade::instance->SetOverrideFade(false);
}
