#pragma once
#include "game/world/signals/base_lock.h"

/// Shows a text for a few seconds, the first time that it opens. The key on its object remembers it.
class PlaceTextLock : public BaseLock {
public:
    Ref<SceneObject> textObject;
    float maxTime = 5;  // seconds

    float timer = 0;

    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    Ref<BaseKey> newKey;
};
