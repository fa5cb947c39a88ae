#pragma once
#include "game/core/button_target.h"
#include "game/core/save_key.h"

class BaseKey;
class NPCCharacter;

/// A shard from a shrine. Every fourth makes a container whole, which grants more health or one more
/// charge for the powers. The shrine's scene calls its steps.
class Item_HeartContainer : public ButtonTarget {
public:
    // --- Set by the scene.
    SaveKey unlockId;  // set when a container is whole; may be none
    SaveKey shard_id;  // counts the shards that the player holds
    Ref<NPCCharacter> speech;
    Ref<SceneObject> uiItem3D;               // held up during the scene
    Ref<SceneObject> worldItem;              // lies in the world before it
    std::vector<Ref<SceneObject>> uiShards;  // the container's quarters
    Colour flashColor = Colour::white;
    float flashTime = 0.5f;                  // seconds
    bool giveHp = false, giveArrow = false;  // what a whole container grants

    // --- State
    int shardCount = 0;  // with this one
    bool finished = false;

    void Trigger() override;

    // Called by its scene.
    void StartPreCutscene() {}
    void StartMainCutscene();
    void Flash();
    void Finished();

    void onStart() override;

protected:
    virtual void giveExtraStats();

private:
    void countShard();
    void countAll() const;
    void SpeechComplete();
    Ref<BaseKey> theKey;
    bool completed = false;
};
