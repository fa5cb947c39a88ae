/*
 * Simulates the far end of each bone as a weight and turns the bone towards it. solve() collects
 * the bones at first use, turns frame time into fixed steps and lets each bone swing in the order
 * collected. That order matters: a parent's turn moves the joints of its children, which they read
 * afterwards. Leaving the world drops the bones, so the next solve() collects them afresh.
 */
#include "engine/animation/spring_bone.h"

#include "engine/animation/bends.h"
#include "engine/animation/members.h"

COMPONENT(SpringBone, Component, FIELDS(root, damping, elasticity, weight, gravity, end))

namespace {
constexpr float stepsPerSecond = 60;
constexpr float farthestMove = 2;  // units in a frame; beyond it the bone was put somewhere else
}  // namespace

void SpringBone::joinWorld() { members<SpringBone>.join(*this); }

void SpringBone::leaveWorld() {
    members<SpringBone>.leave(*this);
    bones.clear();
}

void SpringBone::collect(SceneObject& bone) {
    // The first child alone tells where the bone ends, though all children are collected.
    const SceneObject* next = bone.child(0);
    Bone added{&bone, next ? next->localPosition() : end};
    added.joint = bone.position();
    added.weight = added.before = bone.pointToWorld(added.end);
    bones.push_back(added);
    for (SceneObject& child : bone.children()) collect(child);
}

void SpringBone::solve(float frameTime) {
    if (bones.empty()) collect(root ? *root : object());
    pendingSteps += frameTime * stepsPerSecond;
    // Rounding carries the rest over, also below zero: 0.6 steps run 1 and leave -0.4, the next
    // 0.6 make 0.2 and run none.
    const int steps = int(std::lround(pendingSteps));
    pendingSteps -= float(steps);

    for (Bone& bone : bones)
        if (bone.object) swing(bone, steps);
}

void SpringBone::swing(Bone& bone, int steps) {
    SceneObject& object = *bone.object;
    const Vec3 joint = object.position(), wanted = object.pointToWorld(bone.end);
    const Vec3 moved = joint - std::exchange(bone.joint, joint);
    if (glm::length(moved) > farthestMove) {
        // Shifting both points alike keeps the speed, so a jump to another place doesn't whip the
        // bone.
        bone.weight += moved;
        bone.before += moved;
    }
    const float length = distance(joint, wanted);
    for (int i = 0; i < steps; ++i) {
        const Vec3 speed = (bone.weight - bone.before) * (1 - clamp01(damping));
        bone.before = bone.weight;
        // Speed is counted per step, so gravity is divided by 60 twice: 36 adds 0.01 a step.
        bone.weight += speed + gravity / (stepsPerSecond * stepsPerSecond);
        bone.weight = blend(bone.weight, wanted, elasticity);
        // Pull and gravity change the distance to the joint; this puts the weight back at the
        // bone's length.
        bone.weight = joint + unit(bone.weight - joint) * length;
    }
    const Quat swing = turnFrom(wanted - joint, bone.weight - joint);
    // Read before setRotation, which overwrites it with the swing.
    const Quat pose = object.localRotation();
    object.setRotation(blend(noTurn, swing, weight) * object.rotation());
    bends::add(object, pose);
}
