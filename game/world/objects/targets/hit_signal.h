#pragma once
#include "game/actors/damageable_character.h"

/// Tells an object of every hit that it gets, of whatever kind. Never dies.
class HitSignal : public DamageableCharacter {
public:
    // Set by the scene.
    Ref<SceneObject> target;
    std::string message;  // the operation that is called on all of its components

    bool ReceiveDamage(const Hit& hit) override;
    bool FeelsElements() const override { return false; }
};
