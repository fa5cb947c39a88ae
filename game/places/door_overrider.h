#pragma once
#include "game/places/arrival_place.h"

/// A place that counts as a spawn point of the save record. Who starts there comes out of the
/// level's default door once that is unlocked, and else appears at `spawnPoint`. Who stands in its
/// trigger when the level begins will start here from now on.
class DoorOverrider : public Component, public ArrivalPlace {
public:
    std::string keyId;  // a spawn id
    Ref<SceneObject> spawnPoint;
    float timer = 1;  // seconds for which the trigger counts

    Claim claim(const Arrival& arrival) const override;
    void takeIn(const Arrival& arrival) override;

    void onStep() override { countDown(timer, Clock::stepTime); }
    void onTriggerEnter(Collider& other) override;
};
