#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

class BaseKey;
class GameRoom;

/// Travels between a place above, where it begins, and one below. Its keys say when; a door keeps
/// whoever is inside from stepping out on the way.
class Elevator : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> startTransform, bottom;  // above, without one its own place; and below
    float timeToMove = 3;                     // seconds
    Curve movementCurve;                      // of the way, from above to below
    bool invertDownCurve = false;             // goes down as it goes up, not backwards

    // All may be missing.
    Ref<BaseKey> enterKey;  // each unlocking is one trip; hidden until `exitKey` is locked
    Ref<BaseKey> exitKey;   // unlocked while somebody is inside
    Ref<BaseKey> callDownKey, callUpKey;  // call it; on a trip they say where it goes
    Ref<BaseKey> toggleKey;  // it stays below while this is unlocked, and above otherwise

    Ref<SceneObject> door;          // moves between two places of its parent's space; may be none
    Vec3 doorUpPos{0, 2.5f, 0};     // open
    Vec3 doorDownPos{0, -0.5f, 0};  // closed
    Curve doorDropCurve, doorOpenCurve;
    float doorCloseTime = 0.25f;    // seconds; 0: it travels at once
    Ref<SceneObject> doorCollider;  // on during a trip; may be none
    bool screenShake = true;        // as the door closes and on arrival
    SoundName startElevatorSound, endElevatorSound;
    float elevatorFinishedSyncTime = 0.5f;  // seconds before its arrival: the second sound
    Ref<GameRoom> startRoom, endRoom;       // at its ends, for `checkRoom`

    bool active = false;      // on a trip
    bool goingUp = false;     // on this trip or the next one
    float elevatorTween = 0;  // 0 above, 1 below

    /// Puts it there at once.
    void ForceTop() { force(0); }
    void ForceBottom() { force(1); }
    /// Waits where the player is, and is seen only from rooms that it reaches.
    void checkRoom();

    void onStart() override;
    void onStep() override;

protected:
    void init();
    Vec3 startPos{0}, endPos{0};

private:
    bool isCalled() const;
    void enterElevator();
    void tellWhereTo(bool up) const;
    void elevatorFinished();
    void force(float end);
    void rearmEnterKey();
    void offerEntry(bool on) const;
    void closeDoor();
    void openDoor();
    void moveDoor(const Curve& curve);
    void travel();
    Vec3 place() const;
    void shake() const;

    Ref<BaseKey> masterKey;  // on its own object: unlocked since the first trip
    bool didInit = false;
    float doorTimer = 0;  // 1: closed
    bool playedElevatorFinished = false;
};

/// One with a counterweight, a wheel and a rope.
class ElevatorDumbell : public Elevator {
public:
    // Set by the scene.
    Ref<SceneObject> dumbell;           // the weight
    float dumbellModifier = 1;          // its way, as a part of the elevator's
    Ref<SceneObject> wheel;             // turns about its z axis
    float wheelMovementMultiplier = 3;  // turns of the wheel on a trip
    Ref<SceneObject> wheelRope;         // one unit long while the weight is above; may be none
    float ropeLength = 0;               // how much longer when it is below

    void onStart() override;
    void onStep() override;

private:
    Vec3 dumbellStartPos{0};
};

/// A volume at one end of an elevator: a player who appears inside finds it there.
class ElevatorSpawnCheck : public Component {
public:
    // Set by the scene.
    Ref<Elevator> elevator;
    bool forceTop = false;  // else it is below
    int checkFrames = 5;    // steps, from the player's first one

    void onStep() override;
    void onTriggerStay(Collider& other) override;
};
