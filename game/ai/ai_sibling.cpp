/*
 * Passes an alarm along a list of siblings, one per delayPerSibling seconds, and each sibling then
 * works through his own list. The woke flag is never cleared, so the alarm dies out even where
 * lists point at each other.
 */
#include "game/ai/ai_sibling.h"

#include "game/ai/ai_brain.h"

COMPONENT(AI_Sibling, Component, FIELDS(siblingList, delayPerSibling))

void AI_Sibling::onStart() { need(*this, thisBrain); }

void AI_Sibling::WakeSibling() {
    if (std::exchange(woke, true)) return;
    thisBrain->WakeSibling();
}

void AI_Sibling::WakeSiblings() { woke = true; }

void AI_Sibling::onStep() {
    // With a delay of 1 the first sibling wakes a second after the alarm, not at once.
    if (!woke || index >= siblingList.size()) return;
    timer += Clock::stepTime;
    if (timer < delayPerSibling) return;
    timer = 0;
    if (AI_Sibling* sibling = next()) sibling->WakeSibling();
}

/// Empty places and he himself don't count.
AI_Sibling* AI_Sibling::next() {
    while (index < siblingList.size()) {
        AI_Sibling* sibling = siblingList[index++].get();
        if (sibling && sibling != this) return sibling;
    }
    return nullptr;
}
