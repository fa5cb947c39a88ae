#pragma once
#include "engine/engine.h"

/// A room of a level: trigger colliders that cover it, and contents that matter only while the
/// player is inside.
class GameRoom : public Component {
public:
    static inline Ref<GameRoom> currentRoom;

    bool outSideRoom = false;  // the fallback when no room contains the player
    Ref<SceneObject> contents;

    /// Makes this room the current one at once.
    void ActivateRoom();
    bool IsCurrentRoom() const { return currentRoom == this; }
    bool CollisionCheckPlayerInside() const;
    /// Where spawned things belong, so that they vanish with the room. May be none.
    static SceneObject* GetCurrentContents();

    void onCreate() override;
};

/// The rooms of the open level, in the order of their creation.
class GameRoomManager {
public:
    static inline std::vector<Ref<GameRoom>> roomList;

    static void Init();
    static void Add(GameRoom& room) { roomList.push_back(&room); }
    static GameRoom* CollisionCheckToFindActiveRoom();
};
