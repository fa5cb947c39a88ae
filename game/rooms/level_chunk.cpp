/*
 * Switches the contents of outdoor chunks by the camera's place. Each chunk tests its own box late
 * in the frame; the one that holds the camera becomes currentChunk and sets the others through the
 * shared chunkList. With the camera outside every box nothing changes, so the last chunk stays
 * current.
 */
#include "game/rooms/level_chunk.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(LevelChunk, Component, FIELDS(connectingChunks, contents) CALLS(TurnOn))

void LevelChunk::onStart() {
    need(*this, box, contents);
    std::erase_if(chunkList, [](const Ref<LevelChunk>& chunk) { return !chunk; });
    chunkList.push_back(this);
}

void LevelChunk::onLateFrame() {
    if (!std::exchange(initialized, true)) {
        if (currentChunk != this) TurnOffSingle();
        return;
    }
    if (holdsCamera()) TurnOn();
}

bool LevelChunk::holdsCamera() const {
    const auto* rig = CameraMovementControl::instance.get();
    return rig && PointInOABB(rig->object().position(), *box);
}

void LevelChunk::TurnOn() {
    if (currentChunk == this) return;
    currentChunk = this;
    const auto& connected = connectingChunks;
    // Connecting chunks are left out, so one that stays on isn't switched off in between.
    for (LevelChunk& chunk : living(chunkList))
        if (&chunk != this &&
            std::find(connected.begin(), connected.end(), &chunk) == connected.end())
            chunk.TurnOffSingle();
    for (LevelChunk& chunk : living(connected)) chunk.TurnOnSingle();
    TurnOnSingle();
}

void LevelChunk::switchContents(bool on) { contents->setOn(on); }

bool LevelChunk::PointInOABB(Vec3 point, const BoxCollider& box) {
    // In the box's own space a turned box works, too. A size of 4 reaches 2 from the centre: 1.9
    // is inside, 2 is not.
    const Vec3 local = glm::abs(box.object().pointToLocal(point) - box.centre);
    return glm::all(glm::lessThan(local, box.size / 2.0f));
}
