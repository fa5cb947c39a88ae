#pragma once
#include "engine/render/material.h"
#include "game/core/base_key.h"

class MeshRenderer;

/// Keys whose flag follows from something else: other keys, the save record, time, or the player's
/// place.

/// Unlocks once others are unlocked, and stays so.
class CombinedKey : public BaseKey {
public:
    std::vector<SaveKey> keys;  // flags of the save record
    std::vector<Ref<BaseKey>> realKeys;
    bool orMode = false;  // one of them is enough

    bool checkUnlocked() const;

    void onStep() override;
};

/// Counts: unlocked while enough has come together. Its id names a counter of the save record.
class CounterKey : public BaseKey {
public:
    std::vector<SaveKey> otherKeys;  // flags that count one each
    int requiredCount = 0;
    bool updateEachFrame = false;  // else it counts only when somebody asks the record

    int currentCount = 0;

    void saveState() override {}
    void loadState() override;
    void IncreaseAndWriteKey();

    void onStep() override;
};

/// Shows the flag of its id, whoever sets it.
class StringKey : public BaseKey {
public:
    void onStep() override { loadState(); }
};

/// A light that slowly fills while another key is unlocked, and drains while it isn't. One that
/// follows itself stays full for a while after it was switched on.
class KeyTimer : public BaseKey {
public:
    float delay = 1;  // seconds to fill or to drain
    Ref<BaseKey> targetKey;
    Material glowMaterial;  // while it is unlocked

    float timer = 0;  // 0 to 1

    void Unlock() override;
    void Lock() override;

    void onStart() override;
    void onStep() override;

private:
    Ref<MeshRenderer> theRenderer;
    Material oldMat;
    float overrideTimer = 0;  // seconds for which it has been full
};

/// Lets each KeyTimer of its object and below follow the one before it.
class KeyLightChain : public Component {
public:
    void onStart() override;
};

/// Is unlocked and locked in turn.
class TimedToggleKey : public BaseKey {
public:
    Ref<BaseKey> startKey;  // stands still while this is locked
    float maxTime = 1;      // seconds from change to change

    float timer = 0;

    void onStep() override;
};

/// Unlocked by day.
class DayKey : public BaseKey {
public:
    bool NeverHasId() const override { return true; }
    void onStep() override;
};

/// Follows the player through its trigger.
class PlayerAreaTriggerKey : public BaseKey {
public:
    bool lockOnLeave = false;
    bool lockOnDamage = false;  // when he is hurt inside
    bool lockOnEnter = false;   // instead of unlocking

    bool NeverHasId() const override { return true; }

    void onStep() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    int hp = 0;  // of the player when he came in
};

/// Shows one of several objects: that whose place in the list is the value of a counter.
class KeyCountActivator : public Component {
public:
    SaveKey countKeyId;
    std::vector<Ref<SceneObject>> objects;

    void onEnable() override;
};
