#pragma once
#include "game/core/button_target.h"

class BaseKey;

/// Unlocks the key on its object, once.
class ButtonTargetKey : public ButtonTarget {
public:
    Ref<BaseKey> key;

    void Trigger() override;

    void onStart() override;
};
