#pragma once
#include <cassert>
#include <stdexcept>
#include <string>

#include "engine/core/field.h"
#include "engine/core/routine.h"
#include "engine/core/type.h"

class Camera;
class Collider;
struct Collision;

enum class Hook {
    create,
    enable,
    start,
    step,
    frame,
    lateFrame,
    disable,
    destroy,
    triggerEnter,
    triggerStay,
    triggerExit,
    collisionEnter,
    collisionStay,
    collisionExit,
    particleCollision,
    rootMotion,
    cameraBegin,
    cameraEnd,
    applicationStart,
    focus,
    quit,
    count
};

/// A part of a scene object, and the base of every class of the game that lives in a scene.
///
/// Hooks are ordinary virtual operations; a component that doesn't override one costs nothing
/// for it. The order of two components within one hook is not to be relied on, but stays the
/// same from step to step.
class Component : public Tracked {
public:
    SceneObject& object() const { return *owner; }
    const Type& type() const { return *ownType; }

    /// The component's own switch; works while the object is off, too.
    bool isEnabled() const { return enabled; }
    void setEnabled(bool on);
    /// Enabled, on an object that is on in the scene.
    bool isActive() const { return active; }
    /// Removes only this component, at the end of the frame.
    void destroy();

    /// Runs to its first wait inside this call, then goes on once a frame, until it ends or this
    /// component is gone. Switching the component off doesn't stop it.
    RoutineHandle startRoutine(Routine routine);

    std::string path() const override;

    // Life. Creation and enabling happen inside the call that makes the component or switches its
    // object on; as long as the object is off they wait. A hook that throws ends with a line in the
    // log, and the game goes on.
    virtual void onCreate() {}     // once, also when the component is disabled
    virtual void onEnable() {}     // each time it becomes active
    virtual void onStart() {}      // once, before its first step or frame
    virtual void onStep() {}       // every physics step, 50 a second of game time
    virtual void onFrame() {}      // every drawn frame, also while time stands still
    virtual void onLateFrame() {}  // after animation: may read and overwrite posed bones
    virtual void onDisable() {}    // each time it ceases to be active, also before its end
    virtual void onDestroy() {}    // the last one; not for what was never created

    // Contacts, after the step hooks of the same step; those of particles come with the late hooks.
    // They reach disabled components, too.
    virtual void onTriggerEnter(Collider& /*other*/) {}
    virtual void onTriggerStay(Collider& /*other*/) {}
    virtual void onTriggerExit(Collider& /*other*/) {}
    virtual void onCollisionEnter(const Collision&) {}
    virtual void onCollisionStay(const Collision&) {}
    virtual void onCollisionExit(const Collision&) {}
    virtual void onParticleCollision(SceneObject& /*other*/) {}

    /// The animator on the same object hands over how far it has come in this frame, in the world,
    /// instead of moving the body.
    virtual void onRootMotion(Vec3 /*move*/, Quat /*turn*/) {}
    // Before and after each camera of the world draws, also in a run without pictures. Objects are
    // seen where the picture shows them; a body that is moved here goes back.
    virtual void onCameraBegin(Camera&) {}
    virtual void onCameraEnd(Camera&) {}

    virtual void onApplicationStart() {}      // after the program's first frame: for what is there
    virtual void onFocus(bool /*gained*/) {}  // of the window
    virtual void onQuit() {}                  // the program ends; all still answers

protected:
    /// For parts of the engine: the component counts in the world from here on. All of an
    /// object's tree has joined before the first creation hook of the game runs, so that rays
    /// and bounds answer there.
    virtual void joinWorld() {}
    virtual void leaveWorld() {}

    ~Component() override = default;

private:
    friend class Life;

    SceneObject* owner = nullptr;
    const Type* ownType = nullptr;
    bool enabled = true;
    bool active = false;  // between its enable and disable hooks
    bool joined = false;  // between joinWorld and leaveWorld
    bool created = false;
    bool started = false;
    bool doomed = false;
    std::uint32_t serial = 0;  // order of creation: the order within every hook
};

namespace types {

template <class T>
constexpr std::uint32_t hooksOf() {
    std::uint32_t hooks = 0;
    // A member that a class doesn't override keeps the type of the base's member.
    auto mark = [&]<class Own, class Inherited>(Hook hook, Own, Inherited) {
        if (!std::is_same_v<Own, Inherited>) hooks |= 1u << int(hook);
    };
    mark(Hook::create, &T::onCreate, &Component::onCreate);
    mark(Hook::enable, &T::onEnable, &Component::onEnable);
    mark(Hook::start, &T::onStart, &Component::onStart);
    mark(Hook::step, &T::onStep, &Component::onStep);
    mark(Hook::frame, &T::onFrame, &Component::onFrame);
    mark(Hook::lateFrame, &T::onLateFrame, &Component::onLateFrame);
    mark(Hook::disable, &T::onDisable, &Component::onDisable);
    mark(Hook::destroy, &T::onDestroy, &Component::onDestroy);
    mark(Hook::triggerEnter, &T::onTriggerEnter, &Component::onTriggerEnter);
    mark(Hook::triggerStay, &T::onTriggerStay, &Component::onTriggerStay);
    mark(Hook::triggerExit, &T::onTriggerExit, &Component::onTriggerExit);
    mark(Hook::collisionEnter, &T::onCollisionEnter, &Component::onCollisionEnter);
    mark(Hook::collisionStay, &T::onCollisionStay, &Component::onCollisionStay);
    mark(Hook::collisionExit, &T::onCollisionExit, &Component::onCollisionExit);
    mark(Hook::particleCollision, &T::onParticleCollision, &Component::onParticleCollision);
    mark(Hook::rootMotion, &T::onRootMotion, &Component::onRootMotion);
    mark(Hook::cameraBegin, &T::onCameraBegin, &Component::onCameraBegin);
    mark(Hook::cameraEnd, &T::onCameraEnd, &Component::onCameraEnd);
    mark(Hook::applicationStart, &T::onApplicationStart, &Component::onApplicationStart);
    mark(Hook::focus, &T::onFocus, &Component::onFocus);
    mark(Hook::quit, &T::onQuit, &Component::onQuit);
    return hooks;
}

template <class T>
Component* create() {
    T* made = new T;
    assert(static_cast<void*>(made) == static_cast<Component*>(made) && "Component comes first");
    return made;
}

template <class T, class Base>
bool registerClass(const char* name, void (*describe)(Type&)) {
    static_assert(std::is_base_of_v<Base, T> && std::is_base_of_v<Component, T>);
    Type& type = typeEntry<T>;
    type.name = name;
    type.base = &typeEntry<Base>;
    if constexpr (!std::is_abstract_v<T>) type.create = &create<T>;
    type.hooks = hooksOf<T>();
    describe(type);
    add(type);
    return true;
}

template <class V>
V argumentAs(const CallArgument& argument) {
    using Plain = std::remove_cvref_t<V>;
    if constexpr (std::is_enum_v<Plain>) {
        return Plain(argumentAs<int>(argument));
    } else if constexpr (std::is_arithmetic_v<Plain>) {
        // A number reaches an operation that takes another kind of number.
        if (const auto* is = std::get_if<bool>(&argument)) return Plain(*is);
        if (const auto* is = std::get_if<int>(&argument)) return Plain(*is);
        if (const auto* is = std::get_if<float>(&argument)) return Plain(*is);
    } else if constexpr (std::is_same_v<Plain, std::string_view>) {
        if (const auto* is = std::get_if<std::string>(&argument)) return *is;
    } else if constexpr (std::is_same_v<Plain, Ref<SceneObject>>) {
        if (const auto* is = std::get_if<SceneObject*>(&argument)) return *is;
    } else {
        static_assert(std::is_constructible_v<CallArgument, std::in_place_type_t<Plain>>,
                      "a call by name can't carry a value of this type: see CallArgument");
        if (const auto* is = std::get_if<Plain>(&argument)) return *is;
    }
    throw std::invalid_argument("called with an argument of another kind");
}

template <auto Operation>
struct Caller {
    static_assert(!sizeof(Operation), "CALLS are for operations with no argument or one");
};
template <class T, class Result, Result (T::*Operation)()>
struct Caller<Operation> {
    static void run(Component& on, const CallArgument&) { (static_cast<T&>(on).*Operation)(); }
};
template <class T, class Result, Result (T::*Operation)() const>
struct Caller<Operation> {
    static void run(Component& on, const CallArgument&) { (static_cast<T&>(on).*Operation)(); }
};
template <class T, class Result, class Value, Result (T::*Operation)(Value)>
struct Caller<Operation> {
    static void run(Component& on, const CallArgument& argument) {
        (static_cast<T&>(on).*Operation)(argumentAs<std::remove_cvref_t<Value>>(argument));
    }
};
template <class Result, Result (*Operation)()>
struct Caller<Operation> {
    static void run(Component&, const CallArgument&) { Operation(); }
};
template <class Result, class Value, Result (*Operation)(Value)>
struct Caller<Operation> {
    static void run(Component&, const CallArgument& argument) {
        Operation(argumentAs<std::remove_cvref_t<Value>>(argument));
    }
};

}  // namespace types

#define CALL_ENTRY(operation) \
    Call { #operation, &types::Caller < &Self::operation> ::run }

/// The operations that can be called by name, with no argument or one.
#define CALLS(...)                                                      \
    {                                                                   \
        static constexpr Call list[] = {EACH(CALL_ENTRY, __VA_ARGS__)}; \
        type.calls = list;                                              \
    }

/// All that a component class says about itself, once, in its .cpp file:
///     COMPONENT(LevelChunk, Component, FIELDS(connectingChunks, contents) CALLS(TurnOn))
#define COMPONENT(Name, Base, ...)                                                \
    [[maybe_unused]] static const bool Name##Registered =                         \
        types::registerClass<Name, Base>(#Name, []([[maybe_unused]] Type& type) { \
            using Self [[maybe_unused]] = Name;                                   \
            __VA_ARGS__                                                           \
        });
