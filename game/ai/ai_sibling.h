#pragma once
#include "engine/engine.h"

class AI_Brain;

/// An enemy who is alarmed wakes his siblings, one after the other, and they wake theirs.
class AI_Sibling : public Component {
public:
    std::vector<Ref<AI_Sibling>> siblingList;
    float delayPerSibling = 1;  // seconds

    /// Wakes this one; he goes on to the others.
    void WakeSibling();
    /// Wakes the others: this one is awake.
    void WakeSiblings();

    void onStart() override;
    void onStep() override;

private:
    AI_Sibling* next();

    Ref<AI_Brain> thisBrain;
    bool woke = false;
    std::size_t index = 0;  // in the list
    float timer = 0;        // seconds since he woke the last one
};
