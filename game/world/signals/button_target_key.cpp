/*
 * A trigger first runs the base class's part and then unlocks the key.
 */
#include "game/world/signals/button_target_key.h"

#include "game/core/base_key.h"

COMPONENT(ButtonTargetKey, ButtonTarget)

void ButtonTargetKey::onStart() { need(*this, key); }

void ButtonTargetKey::Trigger() {
    ButtonTarget::Trigger();
    key->Unlock();
}
