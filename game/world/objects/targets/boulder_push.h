#pragma once
#include "game/core/button_target.h"

class Body;
class WaterPusher;

/// A boulder that rolls off once the player has pushed it. Where it lies firmly he needs the wind in
/// his back: without it the boulder rocks, and leans back.
class BoulderPush : public ButtonTarget {
public:
    Ref<WaterPusher> wind;  // none: he manages alone
    bool hasBeenPushed = false;

    void Trigger() override;

    void onStart() override;
    void onFrame() override;

private:
    bool isMovable() const;
    void rollOff();
    void rock(float share);

    Ref<Body> body;
    Quat rest = noTurn;
    Vec3 axisOfPush{0};
    float rocking = 0;  // seconds until it lies still
};
