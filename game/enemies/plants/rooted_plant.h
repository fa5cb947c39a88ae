#pragma once
#include "game/ai/ai_brain.h"
#include "game/enemies/plants/crumbling.h"

/// What the plants that fight have in common: they stand where they grow and turn towards the
/// player. A dead one crumbles where it stood.
class RootedPlant : public AI_Brain {
public:
    // --- Set by the template
    float rotationTime = 1;  // seconds; smaller turns faster
    Ref<SceneObject> weaponHitbox;

    // --- How it is
    bool attacking = false;
    bool endAim = false;  // this attack has struck
    float angle = 0;      // its heading

    void onStart() override;

protected:
    void beginAttack(std::string_view clip);
    void turnToPlayer();
    void wither();
    void crumble();

private:
    float accel = 0;  // of its turn: 0 at the start of an attack, then up to 1
    Crumbling crumbling;
};
