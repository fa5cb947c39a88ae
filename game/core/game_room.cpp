/*
 * Finds the room that the player stands in and makes rooms current. Rooms add themselves to the
 * manager's list at creation, and CollisionCheckToFindActiveRoom asks them in turn. It only
 * returns its find; ActivateRoom is a separate call that sets currentRoom and switches the
 * contents on.
 */
#include "game/core/game_room.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"

COMPONENT(GameRoom, Component, FIELDS(outSideRoom, contents))

void GameRoom::onCreate() { GameRoomManager::Add(*this); }

void GameRoom::ActivateRoom() {
    logInfo("ENTER ROOM: ", object().name);
    logInfo("Active Room: ", object().name);
    currentRoom = this;
    if (contents) contents->setOn(true);
}

SceneObject* GameRoom::GetCurrentContents() {
    return currentRoom ? currentRoom->contents.get() : nullptr;
}

bool GameRoom::CollisionCheckPlayerInside() const {
    const auto colliders = object().getAll<Collider>();
    const bool hasPlayer = bool(PlayerGlobal::instance);
    if (colliders.empty() || !hasPlayer) {
        logInfo("ROOM Collision check - no colliders, or player null ");
        logInfo("ROOM Collision check: has colliders?:", !colliders.empty(),
                " player: ", hasPlayer);
        return false;
    }
    const Vec3 point = PlayerGlobal::instance->object().position() + axis::up;
    return std::any_of(colliders.begin(), colliders.end(), [&](const Collider* collider) {
        return collider->isTrigger && collider->bounds().contains(point);
    });
}

void GameRoomManager::Init() {
    logInfo("INIT ROOM SYSTEM");
    // Has to run before the new level's rooms are created, or they would drop out of the list.
    roomList.clear();
}

GameRoom* GameRoomManager::CollisionCheckToFindActiveRoom() {
    // Emptied references have to go before the loop below follows them.
    std::erase_if(roomList, [](const Ref<GameRoom>& room) { return !room; });
    logInfo("CollisionCheckToFindActiveRoom: ", roomList.size(), " pPos: ",
            PlayerGlobal::instance ? PlayerGlobal::instance->object().position() : Vec3(0));
    GameRoom* outside = nullptr;
    for (const Ref<GameRoom>& room : roomList) {
        // The first room that contains the player wins; otherwise it is the last outside room, or
        // null if there is none.
        if (room->CollisionCheckPlayerInside()) return room.get();
        if (room->outSideRoom) outside = room.get();
    }
    return outside;
}
