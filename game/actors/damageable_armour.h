#pragma once
#include "game/actors/damageable_character.h"

/// A shield that somebody holds before him. He is told when it breaks.
class DamageableShield : public DamageableCharacter {
public:
    Ref<SceneObject> master;                   // is sent "ShieldBroken"
    std::vector<Ref<SceneObject>> destroyObj;  // go with it

    bool ReceiveDamage(const Hit& hit) override;
};

/// Pieces of armour fly off as health is lost, one with each hit at most.
class DamageableArmor : public DamageableCharacter {
public:
    // One each for a piece, in the order in which they go.
    std::vector<Ref<SceneObject>> armorDisable;   // the piece on the body
    std::vector<Ref<SceneObject>> armorTemplate;  // the same, loose
    std::vector<Ref<SceneObject>> armorBone;      // where it sits
    std::vector<float> hpReq;                     // it goes below so much health

    bool ReceiveDamage(const Hit& hit) override;

private:
    void loseArmour(Vec3 origin);
    std::size_t armorIndex = 0;
};

/// Steps aside from some blows: his brain is sent "DoDodge", or "DoSideDodge" from what seeks him.
class DamageableCharacterDodge : public DamageableCharacter {
public:
    float maxCooldownTime = 1;  // seconds between two
    bool canDoDodge = true;
    float dodgeChance = 0.5f;

    float cooldownTimer = 0;

    void OnCooldown() { cooldownTimer = maxCooldownTime; }
    bool ReceiveDamage(const Hit& hit) override;
    void IsBeingHomedOn(Bullet* bullet) override;

    void onStep() override;

private:
    bool dodges(const char* how);
};
