#pragma once
#include "engine/audio/sound_name.h"
#include "game/places/arrival_place.h"

class Timeline;

/// A point that takes the player whenever the run or the save record names its id, whatever door he
/// came by. It can also catch who falls off the level.
class ForceSpawnPoint : public Component, public ArrivalPlace {
public:
    // Set by the scene.
    std::string spawnID;
    std::string overrideSpawnDoor;  // the spawn id from then on
    Ref<SceneObject> forceLock;     // brings its cutscene to the stage of the save first
    bool forcePlayerHasControl = false;
    bool justStarted = false;  // the level's sound begins here

    // The player falls in, lands hurt and gets up.
    bool spawnInjuredFalling = false;
    Ref<Timeline> timeline;
    SoundName fallSoundId, landSoundId;

    bool offMapRespawnPoint = false;
    float lowestY = -100;  // below this he has fallen off

    Claim claim(const Arrival& arrival) const override;
    void takeIn(const Arrival& arrival) override;

    void onStart() override;
    void onFrame() override;

private:
    void startInjuredFall() const;

    bool useThis = false;
    bool playedInjuredFallSound = false;
};
