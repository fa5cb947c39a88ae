#pragma once
#include "game/actors/damageable.h"

class CharacterMovementControl;
class IceController;
class SmashCube;

/// Slides over ice where the player pushes it with a blow, comes back from walls, hurts whom it runs
/// into and breaks cracked blocks. Moves like a character. Where it comes to rest beside the ice no blow
/// would free it: from there it goes back to its place. On the ice it may be wedged in or out of reach:
/// from there, too, but later, as the player may only be looking for the next blow.
class SmashShell : public Damageable {
public:
    Ref<SceneObject> returnEffect;  // template; seen where it goes and where it comes
    float returnTime = 5;           // seconds beside the ice
    float returnTimeOnIce = 20;     // seconds

    bool ReceiveDamage(const Hit& hit) override;
    bool IsInvul() const override { return invulTime > 0; }

    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override;

private:
    float speed() const;
    void move(Vec3 velocity);
    void bounce(Vec3 normal);
    void smash(SmashCube& block);
    void comeBack();

    Ref<CharacterMovementControl> movement;
    Ref<IceController> iceControl;
    float invulTime = 0;  // seconds in which blows don't count
    float rested = 0;     // seconds for which it has lain away from its place
    Vec3 place{0};        // where it belongs
};
