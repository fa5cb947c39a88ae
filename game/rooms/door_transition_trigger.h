#pragma once
#include "engine/engine.h"

class GameRoom;

/// A doorway between two rooms of one level through which the player walks by himself, one way
/// along its forward axis ("up", into the target room) and back against it. Its child 0 is where he
/// appears on the way up, child 1 on the way down.
class DoorTransitionTrigger : public Component {
public:
    // Set by the scene.
    Ref<GameRoom> targetRoom;
    float walkSpeed = 0.25f;
    float fadeTime = 1.5f;  // seconds of the change of rooms, each way

    bool IsInside() const { return insideCount > 0; }
    void exitArea();

    void onStep() override;
    void onTriggerStay(Collider& other) override;
    void onDisable() override;

private:
    enum class Walk { none, up, down };

    void start(Walk way);
    void teleportInTheDark();
    void goOn() const;
    void finish();

    Walk walk = Walk::none;
    float walkTimer = 0;  // seconds left
    int insideCount = 0;  // steps for which the player still counts as inside
    bool doTeleport = false;
};
