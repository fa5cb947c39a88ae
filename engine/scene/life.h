#pragma once
#include <span>
#include <string>

#include "engine/scene/scenes.h"

/// How objects and components come to life, change between on and off, and end. The one place
/// that touches their inner state.
class Life {
public:
    static SceneObject& make(std::string name, Scene* scene, SceneObject* parent);
    static Component* add(SceneObject& object, const Type& type);
    /// The copy is complete but sleeps until it is switched on.
    static SceneObject& copy(const SceneObject& original, Scene* scene, SceneObject* parent);

    /// The own switch of an object that still sleeps.
    static void setSwitch(SceneObject& object, bool on) { object.on = on; }
    /// Lets trees that have just been built, or whose switch was turned, enter the world: first
    /// all their parts join it, then the hooks run.
    static void wake(std::span<SceneObject* const> trees,
                     const std::function<void()>& whenJoined = {});
    static void sleep(SceneObject& tree);
    /// Its creation hook, once, whether it is enabled or not.
    static void create(Component& component);
    static void wake(Component& component);
    static void sleep(Component& component);

    static void end(SceneObject& tree);
    static void end(Component& component);

    static void startPending();

private:
    static void startsTakingPart(Component& component);
    static void stopsTakingPart(Component& component);
};
