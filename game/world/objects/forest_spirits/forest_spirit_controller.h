#pragma once
#include "engine/engine.h"

class ForestSpirit;

/// Knows all spirits of a level and the way that the player has come: those who dance after him
/// follow it. Spirits far from the camera are off.
class ForestSpiritController : public Component {
public:
    static inline Ref<ForestSpiritController> instance;

    // --- Set by the scene
    float nodeRange = 0.5f;   // between two points of the player's way
    float congaNodeDist = 3;  // between two dancers

    std::vector<Ref<ForestSpirit>> mainList;
    std::vector<Ref<ForestSpirit>> congaList;  // in the order in which they came

    void AddSpirit(ForestSpirit& spirit);
    void RemoveSpirit(const ForestSpirit& spirit);
    void AddConga(ForestSpirit& spirit);
    void RemoveConga(const ForestSpirit& spirit);
    /// The player was hurt.
    void FearAll();

    void onCreate() override { instance = this; }
    void onStart() override;
    void onStep() override;

private:
    void trackPlayer();
    void leadConga();
    void scare();
    void cull();
    /// So far back on the player's way.
    Vec3 placeOnTrail(float back) const;

    std::vector<Vec3> trackedPointList;  // oldest first
    Vec3 lastQueued{0};
    float slashTimer = 0;  // seconds for which the line waits after a swing
};
