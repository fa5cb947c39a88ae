/*
 * Keeps track of a level's rooms and finds the one the player is in. Lookups go through rooms(),
 * which first drops dead references from the shared roomList, so the loops may use each entry
 * unchecked. When no room holds the player, a search falls back to an outside room, and its result
 * is null if there is none of those either. The rooms switch themselves; this code tells them
 * when, and frees the camera once before it switches many off.
 */
#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/rooms/game_room.h"

namespace {

using Rooms = std::vector<Ref<GameRoom>>;

/// Without those that are gone.
const Rooms& rooms() {
    Rooms& all = GameRoomManager::roomList;
    std::erase_if(all, [](const Ref<GameRoom>& room) { return !room; });
    return all;
}

/// The first one that holds the player; if none does, the last outside one.
template <class Holds>
GameRoom* findRoom(Holds holdsPlayer) {
    GameRoom* outside = nullptr;
    for (const Ref<GameRoom>& room : rooms()) {
        if (holdsPlayer(*room)) return room.get();
        if (room->outSideRoom) outside = room.get();
    }
    return outside;
}

GameRoom* firstOutsideRoom() {
    for (const Ref<GameRoom>& room : rooms())
        if (room->outSideRoom) return room.get();
    return nullptr;
}

/// What pulled at the camera in the old rooms no longer does. Once for all of them: each update
/// takes the camera a part of its way.
void releaseCamera() {
    if (CameraMovementControl::instance) CameraMovementControl::instance->ClearAllFocusPoints(true);
}

}  // namespace

void GameRoomManager::Init() {
    logInfo("INIT ROOM SYSTEM");
    roomList.clear();
    GameRoom::startedFade = false;  // the next level arrives behind a fade of its own
}

GameRoom* GameRoomManager::enteredRoom() {
    const Ref<GameRoom>& target = GameRoom::currentTargetRoom;
    return target ? target.get() : GameRoom::currentRoom.get();
}

void GameRoomManager::ExitRoom(const GameRoom& room) {
    // While a target room is set, that one counts as entered, so stepping out of the room left
    // behind starts nothing.
    if (enteredRoom() != &room) return;
    if (GameRoom* next = findActiveRoom()) next->EnterRoom();
}

bool GameRoomManager::CheckIfShouldTransitionBetweenRooms() {
    // Both calls give the same vector, and the second finds nothing more to erase, so the
    // iterators fit together. In a doorway shared by two rooms the count is 2 and the answer
    // false; 1 or 0 gives true.
    return std::count_if(rooms().begin(), rooms().end(),
                         [](const Ref<GameRoom>& room) { return room->PlayerIsInRoom(); }) <= 1;
}

void GameRoomManager::ClearOnFadeActivationFlag(const GameRoom& source) {
    for (const Ref<GameRoom>& room : rooms())
        if (room != &source) room->ClearOnFadeActivationFlag();
}

void GameRoomManager::DeactivateAllRooms(const GameRoom& source) {
    logInfo("Deactivate rooms from: ", source.object().name, " roomcount: ", rooms().size());
    releaseCamera();
    const Rooms& connected = source.connectingRooms;
    // Walks a copy, which stays valid even if roomList changes meanwhile. The flag tells a room
    // whether source lists it as connecting.
    for (GameRoom& room : living(Rooms(rooms()))) {
        if (&room == &source) continue;
        room.DeactivateRoom(std::find(connected.begin(), connected.end(), &room) !=
                            connected.end());
    }
}

GameRoom* GameRoomManager::findActiveRoom() {
    return findRoom([](const GameRoom& room) { return room.PlayerIsInRoom(); });
}

GameRoom* GameRoomManager::CollisionCheckToFindActiveRoom() {
    logInfo("CollisionCheckToFindActiveRoom: ", rooms().size(), " pPos: ",
            PlayerGlobal::instance ? PlayerGlobal::instance->object().position() : Vec3(0));
    return findRoom([](const GameRoom& room) { return room.CollisionCheckPlayerInside(); });
}

void GameRoomManager::CreateOutsideRoom() {
    logInfo("CREATE OUTSIDE ROOM");
    if (GameRoom* outside = firstOutsideRoom()) outside->ActivateRoom();
}

void GameRoomManager::InitialiseFromOutsideRoom() {
    releaseCamera();
    const GameRoom* outside = firstOutsideRoom();
    // Without an outside room the pointer is null and all rooms are switched off.
    for (GameRoom& room : living(Rooms(rooms())))
        if (&room != outside) room.DeactivateRoom(false);
}
