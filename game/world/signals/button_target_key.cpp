#include "game/world/signals/button_target_key.h"

#include "game/world/signals/base_key.h"

COMPONENT(ButtonTargetKey, ButtonTarget)

void ButtonTargetKey::onStart() { key = object().get<BaseKey>(); }

void ButtonTargetKey::Trigger() {
    ButtonTarget::Trigger();
    if (key) key->Unlock();
}
