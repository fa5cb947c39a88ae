#pragma once
#include "engine/engine.h"

/// What the dead leave: at most one item, then the soul. Stands on the character, and on the
/// corpse that releases the soul in his place.
class EnemyDrop : public Component {
public:
    struct ItemDrop {
        std::string itemId;
        float percentChance = 0;  // 0 to 1
    };
    std::vector<ItemDrop> drops;
    Ref<SceneObject> soulDropPrefab;

    float dropTimer = 0;  // seconds until the soul comes

    void OnDeath();
    void DropSoul();

    void onFrame() override;

private:
    /// None when chance is against it.
    const ItemDrop* roll() const;
};
