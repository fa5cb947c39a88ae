#pragma once
#include "game/actors/damageable_character.h"

class AI_HeadRoller;
class RangedActivationCheck;

/// A head that breaks by itself. The body lives on without it.
class DamageableHead : public DamageableCharacter {
public:
    Ref<SceneObject> smashedHead;        // where the pieces begin; none: where the head is
    Ref<SceneObject> smashedHeadPrefab;  // the pieces
    Ref<AI_HeadRoller> livingAi;         // whose head it is
    Ref<RangedActivationCheck> rangeChecker;

    void Die() override;
    void onDeathActions() override {}  // instead of DamageableCharacter's: the body lives on

private:
    void hide();
    void shatter() const;
};
