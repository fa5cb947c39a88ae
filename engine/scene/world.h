#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/clock.h"
#include "engine/scene/scenes.h"

/// A part of the engine that takes its turn in every frame. Parts run in the order in which they
/// were added.
class WorldPart {
public:
    virtual ~WorldPart() = default;

    virtual void takeEvents() {}                  // devices, services
    virtual void beginStep() {}                   // before the step hooks
    virtual void simulate(float /*stepTime*/) {}  // after the step hooks: bodies, contacts, paths
    virtual void animate(float /*frameTime*/) {}  // animators and timelines, then bones
    virtual void pose(float /*frameTime*/) {}     // inverse kinematics, spring bones
    virtual void present() {}      // after the late hooks: camera, drawing, sound places
    virtual void finishFrame() {}  // when all have presented
    /// A scene's objects have joined the world; no hook of the game has run yet.
    virtual void sceneJoined(Scene&) {}
};

/// Everything that lives, and the order in which it does. There is one at a time.
class World {
public:
    World();
    ~World();
    World(const World&) = delete;

    template <class Part, class... Arguments>
    Part& add(Arguments&&... arguments) {
        auto part = std::make_unique<Part>(std::forward<Arguments>(arguments)...);
        Part& added = *part;
        parts.push_back(std::move(part));
        return added;
    }

    /// One frame after `realSeconds` of real time (at most a third of a second counts).
    void frame(double realSeconds);
    /// Runs application-wide hooks: start, focus, quit.
    void runHook(Hook hook, bool value = false);
    void runHook(Hook hook, Camera& camera);

    /// Background loads are waited for, so that a run without a window repeats exactly.
    bool waitForLoads = false;

    /// The first in the open scenes and among the kept objects.
    SceneObject* find(std::string_view name, bool alsoOff = true);
    std::vector<SceneObject*> findAll(std::string_view name, bool alsoOff = true);
    // What is off isn't found by its tag.
    SceneObject* findWithTag(std::string_view tag);
    std::vector<SceneObject*> findAllWithTag(std::string_view tag);
    template <class T>
    T* first(bool alsoOff = false) {
        return static_cast<T*>(first(typeOf<T>(), alsoOff));
    }
    template <class T>
    std::vector<T*> all(bool alsoOff = false) {
        std::vector<T*> found;
        forEachRoot([&](SceneObject& root) {
            const std::vector<T*> below = root.getAllInChildren<T>(alsoOff);
            found.insert(found.end(), below.begin(), below.end());
        });
        return found;
    }

    /// Objects whose watched pose or layer changed since the last call. Good until the next call.
    const std::vector<SceneObject*>& takeMoved();

    static World& current();

    /// What engine/scene keeps for itself, beside world_state.h.
    struct State;
    std::unique_ptr<State> state;

private:
    static constexpr double stepSeconds = 0.02;
    void step();
    void destroyPending();
    Component* first(const Type& type, bool alsoOff) const;
    void forEachRoot(const std::function<void(SceneObject&)>& visit);

    friend class SceneLoader;
    std::vector<std::unique_ptr<WorldPart>> parts;
};

inline World& world() { return World::current(); }
