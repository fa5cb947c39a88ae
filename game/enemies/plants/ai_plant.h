#pragma once
#include "game/enemies/plants/rooted_plant.h"

class AILookAtIK;

/// Watches the player with its head, and snaps at him when he is near.
///
/// Its clips tell when it bites: assets/animators/bite_plant.json.
class AI_Plant : public RootedPlant {
public:
    float attackDist = 8;  // set by the template

    bool rotate = false;    // follows the player; not before its first bite
    bool damaging = false;  // its jaws hurt
    bool alive = true;

    void OnDeath();  // sent to its object

    // --- Told by its clips
    void StartDamage();
    void BiteDamage();
    void EndBite();

    void onStart() override;
    void onStep() override;

private:
    void bite() const;

    Ref<AILookAtIK> ikLook;
};
