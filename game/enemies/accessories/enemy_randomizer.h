#pragma once
#include "engine/engine.h"

class AI_Brain;
class KillKey;

/// Puts an enemy drawn from its list in the place of each one in the level, bosses included.
class EnemyRandomizer : public Component {
public:
    struct RandomEnemy {
        Ref<SceneObject> prefab;
        float weight = 1;  // how often, against the others
    };
    std::vector<RandomEnemy> enemyPrefabList;

    /// Once, as the level comes alive.
    void Randomize();

    void onCreate() override { Randomize(); }

private:
    Ref<SceneObject> draw() const;
    void replace(AI_Brain& old, const std::vector<KillKey*>& killKeys) const;
};
