#include "game/core/button_target.h"

#include "game/world/signals/base_key.h"

COMPONENT(ButtonTarget, Component, CALLS(Trigger, Reset))
COMPONENT(ButtonTargetKey, ButtonTarget)

void ButtonTargetKey::onStart() { key = object().get<BaseKey>(); }

void ButtonTargetKey::Trigger() {
    ButtonTarget::Trigger();
    if (key) key->Unlock();
}
