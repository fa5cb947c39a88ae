/*
 * Keeps a floor as slots, whose points stay behind and mark the place when a block is gone.
 * onStart makes the slots, replaceAll drops a new block into those without one, and onStep moves
 * the falling ones and then sets the player's safe position. A block that is still in the air
 * already fills its slot, for replaceAll as for the safe position.
 */
#include "game/world/objects/platforms/mending_floor.h"

#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(MendingFloor, Component, FIELDS(floorTileTemplate) CALLS(replaceAll))

static Quat randomQuarterTurn() { return turnAbout(axis::up, 90 * float(chance().range(0, 4))); }

void MendingFloor::onStart() {
    for (Damageable* block : object().getAllInChildren<Damageable>()) {
        SceneObject& point = createObject("P_" + std::to_string(slots.size()), &object());
        point.setPosition(block->object().position());
        block->object().setRotation(randomQuarterTurn() * block->object().rotation());
        slots.push_back({&point, block});
    }
}

void MendingFloor::onStep() {
    for (Slot& slot : slots)
        if (slot.falls) fall(slot);
    keepPlayerSafe();
}

/// Above the most central block that is left; without any he looks after himself.
void MendingFloor::keepPlayerSafe() const {
    constexpr Vec3 above{2, 10, 0};
    const Slot* best = nullptr;
    const auto away = [this](const Slot& slot) {
        return distance(slot.point->position(), object().position());
    };
    for (const Slot& slot : slots)
        if (slot.block && slot.point && (!best || away(slot) < away(*best))) best = &slot;
    if (best && PlayerGlobal::instance)
        PlayerGlobal::instance->OverrideSafePos(best->point->position() + above);
}

void MendingFloor::replaceAll() {
    constexpr float height = 100, size = 4.4f, fastest = 2;
    logInfo("REPLACE ALL");
    for (Slot& slot : slots) {
        if (slot.block || !slot.point) continue;
        const Ref<SceneObject> made =
            spawn(floorTileTemplate, slot.point->position() + axis::up * height,
                  randomQuarterTurn(), &object());
        // A failed spawn ends the round; the gaps that are left can be filled by another call.
        if (!made) return;
        made->setLocalScale(Vec3(size));
        slot.block = made->get<Damageable>();
        slot.falls = true;
        // Different starting speeds let the blocks land one after another.
        slot.speed = chance().range(-fastest, 0.0f);
    }
}

void MendingFloor::fall(Slot& slot) const {
    constexpr float gravity = 4;  // units a step, each second
    // Gives up when the block is gone before it has landed.
    slot.falls = slot.block && slot.point;
    if (!slot.falls) return;
    // At steps of 0.02 seconds a block from rest falls 0.08 units, then 0.16, and covers the 100
    // units in its 50th step.
    slot.speed -= gravity * Clock::stepTime;
    SceneObject& block = slot.block->object();
    const Vec3 place = slot.point->position();
    block.setPosition(block.position() + axis::up * slot.speed);
    if (block.position().y > place.y) return;
    // The last step may take it too deep, so it is put exactly in place.
    block.setPosition(place);
    slot.falls = false;
    ScreenShake::ShakeXY(6, 24, 16, 0);
}
