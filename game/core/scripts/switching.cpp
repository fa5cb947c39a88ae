#include "game/core/scripts/switching.h"

#include "engine/render/drawable.h"
#include "game/actors/player_global.h"

COMPONENT(TimedDelete, Component, FIELDS(timer))
COMPONENT(ActivateOnPlay, Component, FIELDS(scripts))
COMPONENT(ScriptGroup, Component, FIELDS(radius, tickRate))

void TimedDelete::onFrame() {
    timer -= Clock::frameTime();
    if (timer <= 0) object().destroy();
}

void ActivateOnPlay::onCreate() {
    for (const Ref<Drawable>& one : scripts)
        if (one) one->setEnabled(true);
}

// --- ScriptGroup

void ScriptGroup::onStart() {
    findScripts();
    timer = chance().range(0.0f, tickRate);  // not all groups in the same step
}

void ScriptGroup::findScripts() {
    constexpr std::uint32_t runs =
        1u << int(Hook::step) | 1u << int(Hook::frame) | 1u << int(Hook::lateFrame);
    for (Component* one : object().getAllInChildren<Component>(true))
        if (one != this && one->type().hooks & runs) scripts.push_back(one);
}

void ScriptGroup::onStep() {
    timer -= Clock::stepTime;
    if (timer > 0 || !PlayerGlobal::instance) return;
    timer = tickRate;
    const Vec3 player = PlayerGlobal::instance->object().position();
    const bool isNear = distance(player, object().position()) < radius;
    for (const Ref<Component>& one : scripts)
        if (one) one->setEnabled(isNear);
}
