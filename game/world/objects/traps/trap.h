#pragma once
#include "engine/engine.h"

class BaseKey;

/// Runs while its start key is unlocked, until its end key is. Without a start key it starts by
/// itself, without an end key nobody ends it.
class Trap : public Component {
public:
    // Set by the scene.
    Ref<BaseKey> startKey, endKey;

    bool isActive = false;

    virtual void StopTrap() { isActive = false; }
    virtual void StartTrap();
    bool IsActive() const { return isActive; }

    void onStep() override;

protected:
    bool hasStartSignal() const;
    bool hasEndSignal() const;
};

/// Fires several times in a row. With a start key that stays unlocked it does so once, without one
/// again and again.
class SalvoTrap : public Trap {
public:
    // Set by the scene.
    int shootNumber = 0;     // 0: until its end key is unlocked
    float maxDelayTime = 0;  // seconds from the start to the first time

    int shotCount = 0;

    void StartTrap() override;
    void onStep() override;

protected:
    virtual void doShot() = 0;
    virtual float timeToFirstShot() const = 0;

    float timer = 0;  // seconds until the next one; 0: there is none

private:
    float delayTimer = 0;
};
