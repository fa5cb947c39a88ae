#pragma once
#include "engine/engine.h"

class Bullet;

/// Throws a ball after the player as long as he is near. He can strike it back.
class BallThrower : public Component {
public:
    // Set by the scene.
    Ref<Bullet> ball;    // to copy
    float interval = 2;  // seconds
    float range = 6;
    float height = 1;  // at which it flies

    void onStep() override;

private:
    float timer = 0;
};
