#pragma once
#include "game/actors/damageable_character.h"

/// A sign that a blade splits in two: the upper half flies off, the lower one can still be read.
class BreakableSign : public DamageableCharacter {
public:
    // Set by the scene.
    Ref<Drawable> initialMesh;
    Ref<SceneObject> bottomHalf, topHalf;  // off until it breaks; the upper one has a body
    Ref<SceneObject> mainNpc, bottomNpc;   // what the whole sign says, and the lower half

    bool broken = false;

    bool ReceiveDamage(const Hit& hit) override;
};
