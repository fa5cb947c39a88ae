#pragma once
#include "game/weapons/powers/arrow_power.h"

class LineRenderer;
class LinkedArrow;

/// Fires many arrows at once, roughly ahead.
class ArrowShotgun : public _ArrowPower {
public:
    // Set by the template.
    int maxArrows = 5;
    float spreadAngle = 10;  // degrees to each side

protected:
    void spawnArrow() override {}
    void shootArrow() override;
};

/// Fans out more arrows the longer it is drawn.
class ArrowSpreadShot : public _ArrowPower {
public:
    // Set by the template.
    int maxArrows = 5;      // odd: beside the one in the middle they come in pairs
    float spreadAngle = 8;  // degrees from one to the next
    Vec3 arrowOffset{0, 1, 0};

    void Held() override;
    void Cancel() override;

protected:
    void spawnArrow() override;
    void shootArrow() override;

private:
    struct SideArrow {
        Ref<ArrowBullet> arrow;
        float angle = 0;
    };
    void updateHeldSpread();
    void spawnSpreadArrow();
    std::vector<SideArrow> arrows;
};

/// An arrow that is drawn just after the last one has hit is fully charged at once.
class ArrowLinkedShot : public _ArrowPower {
public:
    void Impact();

    void onFrame() override;

protected:
    void spawnArrow() override;
    void shootArrow() override;

private:
    void chainShot();
    float impactTimer = 0, spawnTimer = 0;  // seconds for which the two count as recent
};

/// Shows the aim with a line that bumpers reflect.
class LaserSight : public _ArrowPower {
public:
    void onStart() override;
    void onStep() override;

private:
    Ref<LineRenderer> lines;
};
