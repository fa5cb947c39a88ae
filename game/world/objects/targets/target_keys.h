#pragma once
#include "game/world/signals/hit_key.h"

/// One of two targets, of which only the one struck last is on.
class TargetFlip : public HitKey {
public:
    // Set by the scene.
    Ref<TargetFlip> otherKey;
    Ref<MeshRenderer> mesh;  // seen while it is on

    void Relock();

    void onStart() override;

protected:
    void visualUnlock() override;
};

/// A target on which rings light up, one after the other, until its time is over.
class TargetKey : public HitKeyTimed {
public:
    std::vector<Ref<MeshRenderer>> rings;

    void onFrame() override;
};
