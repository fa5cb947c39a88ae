#pragma once
#include "game/bosses/redeemer/redeemer_missile.h"

/// The missiles below it, fired in turn: the oldest one is the next, even if it still flies.
class RedeemerMissilePool : public Component {
public:
    void SpawnMissile(Vec3 position, Vec3 target);
    void KillMissiles();

    void onStart() override;

private:
    std::vector<Ref<RedeemerMissile>> missileList;
    std::size_t index = 0;  // of the next one
};
