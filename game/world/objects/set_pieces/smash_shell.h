#pragma once
#include "game/actors/damageable.h"

class CharacterMovementControl;
class IceController;
class SmashCube;

/// Slides over ice where the player pushes it with a blow, comes back from walls, hurts whom it runs
/// into and breaks cracked blocks. Moves like a character.
class SmashShell : public Damageable {
public:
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

    Ref<CharacterMovementControl> movement;
    Ref<IceController> iceControl;
    float invulTime = 0;  // seconds in which blows don't count
};
