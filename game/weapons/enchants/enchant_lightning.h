#pragma once
#include "game/weapons/enchants/enchant.h"

class LightningBolt;

/// Lightning leaps from whom he strikes to all enemies around. On a weapon's attack it does so from
/// where a heavy blow strikes the ground.
class Enchant_Lightning : public _Enchant {
public:
    // Set by the template, which has the bolts below it.
    float radius = 8;
    float shockTime = 1;     // seconds for which the bolts show
    int excessBolts = 4;     // beside one for each target
    int randomChance = 100;  // percent of them that end in the middle

    void ActiveAbility(Damageable& target, float damageValue) override;
    void ActiveHeavyAbility(Vec3 sourcePoint, float damageValue, float range) override;

    void onStart() override;
    void onLateFrame() override;

private:
    void shock(float damageValue, int looseBolts);
    void placeBolts();
    void hideBolts();

    std::vector<Ref<LightningBolt>> boltList;
    std::vector<Ref<SceneObject>> targetList;  // of the running shock, or what is left of them
    Ref<SceneObject> source;                   // whom he has struck
    Vec3 originPos{0};
    Vec3 offset{0};  // of the bolts' starts from there
    float currentRadius = 0;
    float timer = 0;  // seconds until the shock is over
};
