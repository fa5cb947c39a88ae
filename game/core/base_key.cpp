/*
 * Keeps a flag in step with the save record: Unlock and Lock write it, while onCreate and
 * IsUnlocked(bool) read it back; without an id it lives in active alone.
 */
#include "game/core/base_key.h"

#include "game/core/game_save.h"

COMPONENT(BaseKey, Component, FIELDS(uniqueId, active, saveGameOnChange) CALLS(Unlock, Lock))

void BaseKey::onCreate() { loadState(); }

void BaseKey::loadState() {
    if (!uniqueId.empty()) active = GameSave::GetSaveData()->IsKeyUnlocked(uniqueId);
}

void BaseKey::saveState() {
    if (!uniqueId.empty()) GameSave::GetSaveData()->SetKeyState(uniqueId, active, saveGameOnChange);
}

void BaseKey::Unlock() {
    active = true;
    saveState();
}

void BaseKey::Lock() {
    active = false;
    saveState();
}

bool BaseKey::IsUnlocked(bool /*forceLoad*/) {
    loadState();
    return active;
}
