#pragma once
#include "game/actors/damageable_character.h"

class Pot;
class PotChipper;

/// Whoever lives in a pot. Blows knock chunks off it. The one that would kill breaks the rest of the
/// pot instead, and leaves what is inside with its last bit of health.
class DamageablePotCharacter : public DamageableCharacter {
public:
    // --- Set by the template
    Ref<Pot> potObject;         // a whole pot on its back, smashed by the first blow; may be none
    float chipNumber = 1;       // chunks for each point of damage
    bool lastHitShield = true;  // false: the blow that breaks the pot does all of its harm
    bool hasFinalHp = true;     // still has its pot

    bool HasPotHP() const { return hasFinalHp; }
    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;

private:
    void breakPot(Hit hit);
    bool smashCarriedPot(Hit hit);
    void chip(Vec3 origin, float count) const;

    Ref<PotChipper> chipper;
};

/// A pot made of chunks, which fly off one after the other. Each is a kinematic body with a trigger
/// collider until then.
class PotChipper : public Component {
public:
    Ref<DamageablePotCharacter> dmg;  // no longer flashes with chunks that are gone

    /// `count` chunks away from `origin`, and what is left of one for the next time; 0: all.
    void Chip(Vec3 origin, float count);

    void onStart() override;

private:
    void pop(SceneObject& chunk, Vec3 origin);
    bool wasFlashing(const SceneObject& chunk) const;

    std::vector<Ref<Body>> bodies;  // in the order in which they go
    std::size_t index = 0;          // the next one
    float chipAccumulator = 0;
    bool deleteChunk = false;  // every second one: there are so many
};
