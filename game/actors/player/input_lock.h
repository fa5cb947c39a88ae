#pragma once
#include "engine/engine.h"

class BufferableInput;

/// The player's short lock after an action. What is refused meanwhile happens when it ends: the
/// last of it.
class InputLock : public Component {
public:
    float startTime = 0;  // seconds, of the present lock
    float timer = 0;      // what is left of it

    /// Replaces the present lock, also by a shorter one.
    void Lock(float seconds) { startTime = timer = seconds; }
    void Unlock() { startTime = timer = 0; }
    bool IsLocked() const { return timer > 0; }
    /// The same, and remembers who asked.
    bool Locked(BufferableInput* inputScript = nullptr);
    float GetLockCompletionPercent() const { return startTime > 0 ? 1 - timer / startTime : 1; }
    void ClearBuffer() { lastScript = nullptr; }

    void onStep() override;

private:
    Ref<BufferableInput> lastScript;
};
