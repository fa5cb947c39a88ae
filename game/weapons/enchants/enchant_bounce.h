#pragma once
#include "game/weapons/enchants/enchant.h"

class ArrowBullet;

/// Where an arrow or a bomb strikes, a ghost of it flies on, as if it had bounced off.
class Enchant_Bounce : public _Enchant {
public:
    // Set by the template.
    Ref<SceneObject> ghostArrow, ghostBomb;
    int maxBounces = 1;

    void ActiveArrowAbility(Vec3 point, Vec3 oldVelocity) override;

private:
    Ref<ArrowBullet> currentArrow;  // the last ghost
};
