/*
 * Darkens a place from stored values: one call takes down the steady ambient light and each lamp's
 * intensity, and later calls work out the darkness from those. Since nothing is read back from the
 * lights, steps don't add up, and darkness 0 restores what was stored.
 */
#include "game/effects/lights/dimmed_room.h"

#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/scene/world.h"
#include "game/effects/lights/light_control.h"
#include "game/rooms/game_room.h"

std::vector<Light*> lightsOnRoom() {
    const GameRoom* room = GameRoom::currentRoom.get();
    std::vector<Light*> lights;
    for (Light* one : world().all<Light>())
        if (one->kind == Light::Kind::sun || (room && one->object().isBelow(room->object())))
            lights.push_back(one);
    return lights;
}

void DimmedRoom::remember(const SceneObject& keeper, const std::vector<Ref<Light>>& only) {
    before = LightControl::steadyAmbient();
    lamps.clear();
    const auto add = [this](Light* one) { lamps.push_back({one, one->intensity}); };
    for (Light& one : living(only)) add(&one);
    // With a list given, neither the room nor `keeper` is looked at.
    if (!only.empty()) return;
    for (Light* one : lightsOnRoom())
        if (!one->object().isBelow(keeper)) add(one);
}

void DimmedRoom::dim(float darkness) const {
    if (!before) return;
    surroundings().ambient = blend(*before, ambience, darkness);
    // With `lampsKeep` 0.25 and darkness 0.5 a lamp has 1 - 0.5 * 0.75 = 0.625 of its light.
    for (const Lamp& one : lamps)
        if (one.light) one.light->intensity = one.intensity * (1 - darkness * (1 - lampsKeep));
}
