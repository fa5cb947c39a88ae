#pragma once
#include "engine/engine.h"

/// The base of everything that the player works with the action button: doors, levers, pickups,
/// talking characters. A ButtonPromptArea beside it notices the player and calls Trigger.
class ButtonTarget : public Component {
public:
    bool triggered = false;  // from Trigger to Reset: prompts stay away meanwhile

    /// What the player's press does. Overrides call their base's first.
    virtual void Trigger() { triggered = true; }
    /// Called by the target itself when its interaction is over: it can be worked again.
    virtual void Reset() { triggered = false; }
    /// It has nothing more to say.
    virtual bool IsCompleted() const { return false; }
    bool IsTriggered() const { return triggered; }
};
