#pragma once
#include "engine/engine.h"

class Bullet;

/// A surface from which shots bounce off, if they get there alive: most are spent at the first
/// touch.
class Bumper : public Component {
public:
    virtual void GetHit(Bullet& bullet, const Collision& collision);
    virtual void GetHit(Bullet& bullet, Vec3 p, Vec3 n);
};

/// Sends shots on along one of two ways, whatever the angle at which they come.
class BumperSpecific : public Bumper {
public:
    // Set by the scene; the points count from here, along the axes of the world.
    Vec3 direction{0}, spawnPoint{0};    // for those that already fly roughly along `direction`
    Vec3 direction2{0}, spawnPoint2{0};  // for all others

    using Bumper::GetHit;
    void GetHit(Bullet& bullet, const Collision& collision) override;
};
