#pragma once
#include "engine/engine.h"

class PlayerGlobal;

/// The soul of a dead enemy: waits until the player is near, flies to him and counts as his.
class DropSoul : public Component {
public:
    // Set by the template.
    int soulValue = 1;
    Curve movementTween;   // share of the way over the flight
    float timeToMove = 1;  // seconds
    float minRange = 3;    // it comes from farther away where nobody can go to it

    bool isMoving = false;

    void onStart() override;
    void onFrame() override;

private:
    bool isNear(const PlayerGlobal& player) const;
    void collect();
    bool isOutOfReach = false;  // in water or a pit
    Vec3 startPos{0};
    float tween = 0;         // 0 to 1, of the flight
    float destroyTimer = 0;  // 1 to 0 while it shrinks away
};
