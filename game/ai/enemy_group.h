#pragma once
#include "engine/engine.h"

class AI_Brain;

/// The enemies below its object.
class EnemyGroup : public Component {
public:
    std::vector<Ref<AI_Brain>> enemyList;

    /// At least one of them.
    bool IsAlive() const;

    void onStart() override;
};

/// Brings a first enemy into the level and keeps a list of its crowd.
class AICrowdControl : public Component {
public:
    Ref<SceneObject> minionTemplate;
    std::vector<Ref<AI_Brain>> brainList;

    void Add(AI_Brain& brain);
    void Remove(const AI_Brain& brain);

    void onStart() override;
};
