#pragma once
#include "game/actors/damageable_character.h"

/// A boss takes hits only while this component is on, and his end is told by his own brain: no
/// corpse, no sounds of a common death.
class DamageableBoss : public DamageableCharacter {
public:
    /// True for every hit while it is on, also for one that does nothing.
    bool ReceiveDamage(const Hit& hit) override;
    bool IsInvul() const override { return invulTimer > 0; }  // also dead he can be struck
    void Die() override;
    void updateCorpse() override {}
    void receiveKillingBlow() { logInfo("FULLY DEAD MATE"); }
};
