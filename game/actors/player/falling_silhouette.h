#pragma once
#include "engine/engine.h"

class GroundSensor;
class PlayerGlobal;

/// Who falls into a pit isn't seen through the bank in front of it, as he would be behind a wall.
class FallingSilhouette : public Component {
public:
    void onStart() override;
    void onFrame() override;

private:
    Ref<PlayerGlobal> player;
    Ref<GroundSensor> ground;
    bool isFalling = false;
};
