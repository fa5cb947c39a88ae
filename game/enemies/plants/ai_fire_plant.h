#pragma once
#include "game/enemies/plants/rooted_plant.h"

/// Takes aim at the player and spits. After that it looks where it has shot until it takes aim again.
///
/// Its clips tell when it spits: assets/animators/fire_plant.json.
class AI_FirePlant : public RootedPlant {
public:
    // --- Set by the template
    Ref<SceneObject> shotPrefab;  // with a Bullet
    float timeBetweenShots = 2;   // seconds

    // --- Sent to its object
    void GetHit();
    void OnDeath() { wither(); }

    // --- Told by its clips
    void Anim_Charge();
    void Anim_Shoot();

    void onStart() override;
    void onStep() override;
};
