#pragma once
#include "game/weapons/enchants/enchant.h"

class Enchant_Fury : public _Enchant {
public:
    float damageMultiplier = 1.25f;  // of charged blows and arrows

    float DamageModifier(float value) const override { return value * damageMultiplier; }
    float ArrowDamageModifier(float value) const override { return value * damageMultiplier; }
};

class Enchant_Demolition : public _Enchant {
public:
    float bombDamageMultiplier = 1.5f;

    float BombDamageModifier(float value) const override { return value * bombDamageMultiplier; }
};

class Enchant_Swiftness : public _Enchant {
public:
    float speedModifier = 1.1f;

    float MovementSpeedModifier(float value) const override { return value * speedModifier; }
};

class Enchant_Shadow : public _Enchant {
public:
    float enemyVisionDistMultiplier = 0.5f;

    float EnemyVisionDistanceModifier(float value) const override {
        return value * enemyVisionDistMultiplier;
    }
};

/// Protects from one kind of damage.
class Enchant_Immunity : public _Enchant {
public:
    DamageType immuneTo = DamageType::Standard;
    bool knockdown = true;  // it knocks him over all the same

    /// Who fears no fire doesn't go on burning, either.
    bool ImmuneTo(DamageType type) const override {
        return type == immuneTo || (immuneTo == DamageType::Fire && type == DamageType::FireDot);
    }
    bool CanGetKnockedOver(DamageType type) const override { return knockdown || !ImmuneTo(type); }
};

/// Nothing knocks him over.
class Enchant_Might : public _Enchant {
public:
    bool CanGetKnockedOver(DamageType) const override { return false; }
};

/// He doesn't slip, and no platform falls under him.
class Enchant_Lightfoot : public _Enchant {
public:
    bool Lightfoot() const override { return true; }
};

class Enchant_Greenthumb : public _Enchant {
public:
    bool ForcePlantGrow() const override { return true; }
};

/// Gives health back for enemies killed.
class Enchant_Blood : public _Enchant {
public:
    int requiredCount = 5;  // of them for one unit

    int internalCount = 0;

    void ActiveAbility(Damageable& target, float damageValue) override;
};

/// Each hit makes the next ones stronger, until there are none for a while.
class Enchant_Beast : public _Enchant {
public:
    float damagePerStack = 0.1f;
    int maxStacks = 5;
    float maxTime = 5;  // seconds without a hit

    int stacks = 0;
    float timer = 0;

    void ActiveAbility(Damageable& target, float damageValue) override;
    float DamageModifier(float value) const override { return value * power(); }
    float ArrowDamageModifier(float value) const override { return value * power(); }

    void onFrame() override;

private:
    float power() const { return 1 + damagePerStack * float(stacks); }
};

/// Sets whom he hits on fire.
class FireEnchant : public _Enchant {
public:
    Ref<SceneObject> burnPrefab;  // with a BurnDebuff

    void ActiveAbility(Damageable& target, float damageValue) override;
};
