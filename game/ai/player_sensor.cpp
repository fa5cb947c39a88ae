/*
 * Sensors note whether the player is inside their trigger, and a tracker on the enemy asks them in
 * list order for a place to aim at. Before use they are moved from wherever they hang to the
 * current room, so they don't follow the enemy about.
 */
#include "game/ai/player_sensor.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/rooms/game_room.h"

COMPONENT(PlayerSensor, Component, FIELDS(target, active))
COMPONENT(AI_PlayerNodeTracker, Component, FIELDS(nodes))

void PlayerSensor::onTriggerEnter(Collider& other) {
    if (other.object().tag == "Player") active = true;
}

void PlayerSensor::onTriggerExit(Collider& other) {
    if (other.object().tag == "Player") active = false;
}

// --- AI_PlayerNodeTracker

void AI_PlayerNodeTracker::onStart() {
    // This search has to come before leaveInRoom, which takes the sensors out from below the
    // object.
    if (nodes.empty())
        for (PlayerSensor* sensor : object().getAllInChildren<PlayerSensor>())
            nodes.push_back(sensor);
    leaveInRoom();
}

void AI_PlayerNodeTracker::SetNodesExternal(const std::vector<Ref<PlayerSensor>>& sensors) {
    // Only the list is replaced; sensors moved earlier stay in the room.
    nodes = sensors;
    leaveInRoom();
}

void AI_PlayerNodeTracker::leaveInRoom() {
    for (PlayerSensor& sensor : living(nodes)) {
        // A separate target is hung below its sensor first, so that both go to the room together.
        // A sensor that is its own target can't become its own parent.
        if (sensor.target && sensor.target != &sensor.object())
            sensor.target->setParent(&sensor.object());
        sensor.object().setParent(GameRoom::GetCurrentContents());
    }
}

const PlayerSensor* AI_PlayerNodeTracker::activeSensor() const {
    for (PlayerSensor& sensor : living(nodes))
        if (sensor.active) return &sensor;
    return nullptr;
}

Vec3 AI_PlayerNodeTracker::GetTarget() const {
    const PlayerSensor* sensor = activeSensor();
    return sensor ? sensor->GetTarget() : object().position();
}
