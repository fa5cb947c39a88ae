#pragma once
#include "engine/engine.h"

/// Counts the pieces of the sludge in the sewer: each split adds some, each death takes one. When the
/// last is gone, the music knows that the fight is over.
class SludgeTracker : public Component {
public:
    int count = 1;  // the sludge with which it begins

    void AddSludge();
    void RemoveSludge();
};
