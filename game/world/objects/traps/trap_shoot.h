#pragma once
#include "game/world/objects/traps/trap.h"

/// A gun in a wall, which fires along its forward axis.
class TrapShoot : public SalvoTrap {
public:
    // Set by the scene.
    Ref<SceneObject> bulletTemplate;
    float timeBetweenShots = 0;  // seconds; 0: one shot for each start

    void onStep() override;

protected:
    void doShot() override;
    float timeToFirstShot() const override { return Clock::stepTime / 2; }

private:
    static inline int bulletTrapFireSoundFlag = 0;  // steps in which further guns stay silent
};
