// `travel lvl_Crypt` takes the player to a level, `put 12 0 -30` to a place there, as one that `flood` has
// found.
#include "game/playthroughs/still_level.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"
#include "game/actors/player/player_movement_control.h"
#include "game/core/screen_fade.h"
#include "game/places/game_scene_manager.h"
#include "game/playthroughs/scripted_player.h"
#include "game/rooms/game_room.h"

namespace scripted {
namespace {

/// What would fight, talk, hurt or lead away.
constexpr const char* busy[] = {"DoorTrigger",
                                "DoorTransitionTrigger",
                                "CrackUseDoor",
                                "ForestBuggy",
                                "Cutscene",
                                "NPCTrigger",
                                "MessageTrigger",
                                "PlayerAreaTriggerKey",
                                "EnemyWaveController",
                                "SpikeTrap",
                                "RotatorLaser",
                                "EyeLaser",
                                "AI_Brain"};

/// What would rise or fall below him.
constexpr const char* moving[] = {"Elevator", "RaisingPlatform", "FallingPlatform", "DropPlatform",
                                  "SlamBlock"};

// An unknown name throws, so that a renamed class is noticed instead of being passed over.
std::vector<const Type*> typesOf(std::span<const char* const> names) {
    std::vector<const Type*> found;
    for (const char* name : names) {
        found.push_back(types::find(name));
        if (!found.back()) throw std::runtime_error(text::join("still_level.cpp knows no ", name));
    }
    return found;
}

}  // namespace

// Runs the frames right here and returns when they are done, unlike a routine. A started frame
// counts in full: with frames of 0.5 s, 1.2 s takes three. Zero or less runs none.
void letPass(float seconds) {
    for (double left = seconds; left > 0; left -= frameLength) world().frame(frameLength);
}

std::vector<Component*> findAll(std::span<const char* const> names) {
    const std::vector<const Type*> kinds = typesOf(names);
    std::vector<Component*> found = world().all<Component>(true);
    // isA also keeps types derived from the named ones, so those needn't be listed.
    std::erase_if(found, [&](const Component* one) {
        return std::ranges::none_of(kinds,
                                    [&](const Type* kind) { return one->type().isA(*kind); });
    });
    return found;
}

void calmDown() {
    // These lose their whole object, but the moving ones below lose only the component: their
    // objects stay on, as he may have to stand on them.
    for (Component* one : findAll(busy)) one->object().setOn(false);
    for (Component* one : findAll(moving)) one->setEnabled(false);
    if (ScreenFade::instance) ScreenFade::instance->overrideFade = true;
    // Nothing here takes this back, so he stays in god mode afterwards.
    player().SetGodMode(true);
    letPass(1.4f);
}

// Sets him down at rest. Both the body and the movement control hold a speed, and clearing only
// one could carry an earlier run or fall on to the new place. A Body may be missing, a
// PlayerMovementControl may not. The command `put` below doesn't come through here.
void put(Vec3 place) {
    if (player().InputPaused()) player().UnPauseInput_Cutscene();
    player().HealToFull();  // water hurts whatever he is
    player().object().setPosition(place);
    if (Body* body = player().object().get<Body>()) body->setVelocity(Vec3(0));
    auto& movement = *player().object().get<PlayerMovementControl>();
    movement.SetVelocity(Vec3(0));
    movement.SetVerticalSpeed(0);
}

// The first room that holds the point one unit above the place wins, and the search ends there.
// Rooms without a collider are passed over before they are asked, though one of them can still
// serve as the outside. If no room holds the point, the outside room is taken; if there is none,
// the current room stays.
void enterRoomAt(Vec3 place) {
    GameRoom* outside = nullptr;
    for (GameRoom& room : living(GameRoomManager::roomList)) {
        if (room.outSideRoom) outside = &room;
        if (!room.object().get<Collider>() || !room.PointInsideRoom(place + axis::up)) continue;
        if (!room.IsCurrentRoom()) room.ActivateRoom();
        return;
    }
    if (outside && !outside->IsCurrentRoom()) outside->ActivateRoom();
}

namespace {

[[maybe_unused]] const bool told = [] {
    Playthrough::addCommand("put", [](const Words& words) -> std::string {
        // Words left out count as 0, so `put 12` means 12, 0, 0.
        const Vec3 place{number(words, 0), number(words, 1), number(words, 2)};
        // The room is chosen from the goal, not from where he stands, so it can be entered before
        // he is moved.
        enterRoomAt(place);
        player().SetPosition(place);
        return "";
    });
    Playthrough::addCommand("travel", [](const Words& words) -> std::string {
        // Asked before the fade begins, so a wrong name leaves picture and level as they are.
        if (words.empty() || !scenes::exists(words[0])) return "there is no such level";
        if (ScreenFade::instance) ScreenFade::instance->FadeOutBlack(0.3f);
        GameSceneManager::LoadSceneFadeOut({.scene = words[0], .door = Arrival::anyDoor});
        return "";
    });
    return true;
}();

}  // namespace
}  // namespace scripted
