#pragma once
#include "game/core/base_key.h"

class MeshRenderer;

/// One light in the row of a PotSmashCounterKey.
class PotCounterIcon : public Component {
public:
    Curve curve;  // of the glow, which comes and goes within a second

    bool unlocked = false;

    /// With `force` at once and without a sound.
    void Unlock(bool force);
    void Lock();

    void onStart() override;
    void onFrame() override;

private:
    void show();
    Ref<MeshRenderer> mesh;
    float glowAmount = 0;
};

/// Opens once as many pots of its group are smashed as it has icons below it. The group's name is
/// its `uniqueId`.
class PotSmashCounterKey : public BaseKey {
public:
    int requiredCount = 0;

    void onStart() override;
    void onStep() override;

private:
    void updateIcons(bool force);
    std::vector<Ref<PotCounterIcon>> iconList;
};
