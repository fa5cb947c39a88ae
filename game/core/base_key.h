#pragma once
#include "engine/engine.h"
#include "game/core/save_key.h"

/// A named flag in a level: a switch that is pulled, a battle that is won. Locks watch it. With an
/// id it is a flag of the save record, so what was once reached stays so.
class BaseKey : public Component {
public:
    SaveKey uniqueId;               // empty: not stored
    bool active = false;            // unlocked
    bool saveGameOnChange = false;  // each change goes to the save slot at once

    virtual void saveState();
    virtual void loadState();
    virtual void Unlock();
    virtual void Lock();
    /// Keys of this class are meant to have no id.
    virtual bool NeverHasId() const { return false; }

    bool IsLocked() const { return !active; }
    bool IsUnlocked() const { return active; }
    /// As the record has it now, whatever the argument: for those who ask while a scene comes
    /// alive, when this key may not have read its flag yet.
    bool IsUnlocked(bool forceLoad);

    void onCreate() override;
};
