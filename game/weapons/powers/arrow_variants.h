#pragma once
#include "game/weapons/powers/arrow_bullet.h"

class ArrowLinkedShot;

/// Flies on through whom it hurts.
class PiercingArrow : public ArrowBullet {
public:
    void Shoot(Vec3 dir, float power) override;

protected:
    void destroySelf(const Collision& collision) override;
    virtual void endAtWall();
    Vec3 velocity{0};

private:
    void pushOn();
};

/// One of many: slows down and is soon gone.
class ShotgunArrow : public ArrowBullet {
public:
    void Shoot(Vec3 dir, float power) override;
    void onStep() override;
};

/// Tells its power when it lands.
class LinkedArrow : public ArrowBullet {
public:
    void SetMaster(ArrowLinkedShot* m);

protected:
    void destroySelf(const Collision& collision) override;

private:
    Ref<ArrowLinkedShot> master;
};

/// An arrow that sticks in something keeps its size, however that is scaled.
class PermanentArrow : public Component {
public:
    Vec3 baseScale{0.5f, 0.5f, 1};

    void onFrame() override;
};
