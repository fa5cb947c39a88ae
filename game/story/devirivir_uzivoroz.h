#pragma once
#include "engine/engine.h"

/// The companion that rides on the player's back at night, and has something to say to much.
class DevirivirUzivoroz {
public:
    static inline Ref<Component> instance;
    static inline bool backpackOn = false;

    static void CantGoThroughDoor() {
        if (instance) instance->object().send("showInteractText", "jeff_quest_deny");
    }
    static void Sewer() {}
};
