#pragma once
#include "game/actors/damageable_character.h"

class ForestMother;

/// One of the forest mother's four vines. It strikes the player, and while she stands on it, it can
/// be broken: its hits count, not its health. The parts that touch and can be hit are
/// `DamageDiversion`s.
class DamageableVine : public DamageableCharacter {
public:
    Ref<ForestMother> master;  // says so herself

    // --- Set by the template
    float maxVineHP = 4;  // hits that break it
    bool right = false;   // on which side of her it stands
    Ref<SceneObject> particlePrefab;

    float vineHp = 0;
    bool broken = false;      // until she has fallen
    bool doDamage = false;    // hurts whoever touches it
    bool takeDamage = false;  // can be hit

    void SetDoDamage(bool on);
    void SetTakeDamage(bool on);
    /// Each of its particle systems emits once, with this chance.
    void BurstParticles(float chance);
    /// Puts a copy of `particlePrefab` below each of its links, in place of those that were there.
    void Generate();

    bool ReceiveDamage(const Hit& hit) override;
    void HandleCollision(Collider& touching, Damageable& from) override;
    void HandleTriggerExit(Collider& touching, Damageable& from) override;
    /// Its cracks are hers.
    void setCrackAmount(float c) override;
    void updateCracks() override { setCrackAmount(0); }

    void onStart() override;

private:
    void hurtPlayer();
    void snap();
    void setColour(Colour colour);

    std::vector<Ref<ParticleSystem>> particles;
    int touches = 0;           // between its parts and the player
    Ref<Damageable> fromVine;  // the part that touched him last
};
