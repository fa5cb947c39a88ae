#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class ButtonPromptArea;
class CollectableKey;

/// Holds a collectable key back until its lock opens. Once the key has been taken it stands open and
/// empty.
class KeyShrine : public BaseLock {
public:
    void doLoadCheck() override;
    void doUnlock() override;

    void onStart() override;

private:
    bool isEmpty() const;
    void standEmpty();
    void offerKey(bool on) const;
    Ref<Animator> anim;
    Ref<ButtonPromptArea> theKey;  // where the player takes it
    Ref<CollectableKey> keyObj;
};
