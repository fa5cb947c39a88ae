#pragma once
#include <array>

#include "engine/scene/hook_list.h"
#include "engine/scene/world.h"

/// What the world keeps for itself.
struct World::State {
    // Hooks that run over the whole world, not on one object.
    static constexpr std::array worldWide{Hook::step,      Hook::frame,
                                          Hook::lateFrame, Hook::cameraBegin,
                                          Hook::cameraEnd, Hook::applicationStart,
                                          Hook::focus,     Hook::quit};
    std::array<HookList, std::size_t(Hook::count)> hooks;

    std::uint32_t nextSerial = 1;
    std::vector<Ref<Component>> waitingToStart;
    std::vector<Ref<SceneObject>> doomedObjects;
    std::vector<Ref<Component>> doomedComponents;
    std::vector<Ref<SceneObject>> moved;
    std::vector<SceneObject*> takenMoved;

    std::vector<std::unique_ptr<Scene>> scenes;
    std::vector<Scene*> open;  // the same, without the kept objects' place
    Scene* kept = nullptr;
    Scene* active = nullptr;
    long steps = 0;
};
