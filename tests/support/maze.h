#pragma once
#include "engine/physics/collider.h"

/// Adds a still box to the level.
inline SceneObject& addBlock(Vec3 centre, Vec3 size) {
    SceneObject& block = createObject("Block");
    block.setPosition(centre);
    block.add<BoxCollider>([&](BoxCollider& box) { box.size = size; });
    return block;
}

/// A level of 100 by 100 units: ten by ten rooms with pillars, and doors between all neighbours.
/// From one corner to the other the way leads through at least eighteen doors.
inline void buildMaze() {
    addBlock({50, -0.5f, 50}, {100, 1, 100});
    constexpr float room = 10, door = 2, wall = (room - door) / 2;
    for (int x = 0; x < 10; ++x)
        for (int z = 0; z < 10; ++z) {
            const Vec3 corner(float(x) * room, 1.5f, float(z) * room);
            for (float along : {wall / 2, room - wall / 2}) {
                addBlock(corner + Vec3(along, 0, 0), {wall, 3, 0.5f});
                addBlock(corner + Vec3(0, 0, along), {0.5f, 3, wall});
            }
            addBlock(corner + Vec3(3, 0, 6), {1, 3, 1});
            addBlock(corner + Vec3(7, 0, 4), {1.5f, 3, 1});
        }
}
