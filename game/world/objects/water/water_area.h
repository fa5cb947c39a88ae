#pragma once
#include "engine/engine.h"

/// Deep water: the player drowns in it and is back where he was safe; who can't swim dies.
class WaterArea : public Component {
public:
    /// The surface of the level's water, for splashes: the area that came last.
    static inline Ref<WaterArea> waterKillPlane;

    bool forceUseKillPlane = false;  // also for effects that leave it out

    void onCreate() override { waterKillPlane = this; }
    void onTriggerStay(Collider& other) override;

private:
    static void drownPlayer(Collider& player);
};
