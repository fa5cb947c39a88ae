#pragma once
#include "game/actors/player/ladder.h"

class BaseLock;
class MeshRenderer;

/// Only its top is there until the lock on its object opens; then it builds itself downwards.
class LadderLock : public Ladder {
public:
    void onStart() override;
    void onFrame() override;

private:
    void unlockAtOnce();
    void buildUp();
    void fadeGlow();

    struct Section {
        Ref<MeshRenderer> renderer;
        float glow = 0;
    };
    std::vector<Section> parts;  // as `sections`
    Ref<BaseLock> lockComponent;
    int sectionCount = -1;  // the next one to appear; below 0: all are there
    float timer = 0;
    bool doUnlock = false;
};
