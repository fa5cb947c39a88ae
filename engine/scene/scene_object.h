#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"
#include "engine/scene/component.h"

class Scene;
class SceneObject;

/// Objects in the order of their creation. Joining and leaving cost the same however many.
class ObjectList {
public:
    class Iterator {
    public:
        explicit Iterator(SceneObject* at) : at(at) {}
        SceneObject& operator*() const { return *at; }
        Iterator& operator++();
        friend bool operator==(const Iterator&, const Iterator&) = default;

    private:
        SceneObject* at;
    };
    Iterator begin() const { return Iterator(first); }
    Iterator end() const { return Iterator(nullptr); }
    int size() const { return count; }
    SceneObject* operator[](int index) const;

private:
    friend class SceneObject;
    friend class Life;
    void add(SceneObject& object);
    void remove(SceneObject& object);
    SceneObject* first = nullptr;
    SceneObject* last = nullptr;
    int count = 0;
};

enum class Receiver { optional, required };  // required: nobody there is a line in the log

/// A named place in the world with its parent, its children and its components.
class SceneObject final : public Tracked {
public:
    std::string name;
    std::string tag;

    int layer() const { return ownLayer; }
    void setLayer(int layer);
    /// An unknown name is one line in the log and changes nothing.
    void setLayer(std::string_view name);

    /// "Room/Gate/Lever"
    std::string path() const override;
    /// None for templates.
    Scene* scene() const { return ownScene; }
    /// A template's object: never in the world, only copied.
    bool isTemplate() const { return !ownScene; }

    // --- On and off
    bool isOn() const { return on; }                // its own switch
    bool isOnInScene() const { return onInScene; }  // with all its parents
    void setOn(bool on);

    // --- Place, in the world unless it says local. Writing one moves the body, too; the next
    // physics query sees it. What is no number is refused with a line in the log.
    Vec3 position() const { return Vec3(toWorld()[3]); }
    Quat rotation() const { return update(), worldRotation; }
    Vec3 eulerAngles() const { return toEuler(rotation()); }
    Vec3 worldScale() const;
    void setPosition(Vec3 position);
    void setRotation(Quat rotation);
    void setPose(Vec3 position, Quat rotation);

    Vec3 localPosition() const { return ownPosition; }
    Quat localRotation() const { return ownRotation; }
    Vec3 localScale() const { return ownScale; }
    void setLocalPosition(Vec3 position);
    void setLocalRotation(Quat rotation);
    void setLocalScale(Vec3 scale);

    Vec3 forward() const { return rotation() * axis::forward; }
    Vec3 right() const { return rotation() * axis::right; }
    Vec3 up() const { return rotation() * axis::up; }

    const Mat4& toWorld() const { return update(), world; }
    Vec3 pointToWorld(Vec3 point) const { return Vec3(toWorld() * Vec4(point, 1)); }
    Vec3 pointToLocal(Vec3 point) const;
    Vec3 directionToWorld(Vec3 direction) const { return rotation() * direction; }
    Vec3 directionToLocal(Vec3 direction) const { return glm::inverse(rotation()) * direction; }

    // --- Family
    SceneObject* parent() const { return ownParent; }
    SceneObject& root();
    const ObjectList& children() const { return ownChildren; }
    /// None outside the list.
    SceneObject* child(int index) const { return ownChildren[index]; }
    /// A child by name, or a path of names: "Body/Head". Off children count.
    SceneObject* child(std::string_view path) const;
    bool isBelow(const SceneObject& ancestor) const;  // or is it itself
    /// Moves to the new parent's scene; none: to the top of the present scene.
    void setParent(SceneObject* parent, bool keepWorldPose = true);
    int siblingIndex() const;
    void setSiblingIndex(int index);  // beyond the end: the last
    /// The root of this object lives on when its scene closes.
    void keepAcrossLoads();

    // --- Components, also by a base class. Off objects are left out unless asked for. What isn't
    // there is nullptr: keep the answer in a Ref, or ask, so that a mistake in a scene ends nothing.
    template <class T>
    T* get() const {
        return static_cast<T*>(find(typeOf<T>()));
    }
    template <class T>
    std::vector<T*> getAll() const {
        std::vector<T*> found;
        collect(typeOf<T>(), [&](Component& c) { found.push_back(static_cast<T*>(&c)); });
        return found;
    }
    /// On the object itself or below it, as the next one.
    template <class T>
    T* getInChildren(bool alsoOff = false) const {
        return static_cast<T*>(findBelow(typeOf<T>(), alsoOff));
    }
    template <class T>
    std::vector<T*> getAllInChildren(bool alsoOff = false) const {
        std::vector<T*> found;
        collectBelow(typeOf<T>(), alsoOff, found);
        return found;
    }
    /// On the object itself or the nearest ancestor that has one.
    template <class T>
    T* getInParents() const {
        return static_cast<T*>(findAbove(typeOf<T>()));
    }
    const std::vector<Component*>& components() const { return parts; }

    /// Runs creation and enable hooks before it returns, unless the object is off. `prepare` sets
    /// fields before them.
    template <class T>
    T& add() {
        return static_cast<T&>(add(typeOf<T>(), nullptr, nullptr));
    }
    template <class T, class Prepare>
    T& add(Prepare prepare) {
        return static_cast<T&>(add(
            typeOf<T>(),
            [](Component& c, void* p) { (*static_cast<Prepare*>(p))(static_cast<T&>(c)); },
            &prepare));
    }
    Component& add(const Type& type) { return add(type, nullptr, nullptr); }

    /// Calls the operation of this name on every component that has it, disabled ones too, and
    /// answers how many did. Nothing reaches an object that is off.
    int send(std::string_view operation, const CallArgument& argument = {},
             Receiver receiver = Receiver::optional);

    // --- End. Waits for the end of the frame, or of the step when another one follows in it: until
    // then the object still answers, but gets no more contacts. Destroying twice is harmless.
    void destroy();
    /// At once, for rebuilding lists of children. Never from the object's own hooks.
    void destroyNow();
    bool isDoomed() const { return doomed; }

    // --- For parts of the engine
    /// The world's list of moved objects names this one after each change of its pose.
    void watchPose(bool watch) { poseWatchers += watch ? 1 : -1; }
    /// What the simulation found: changes the pose without counting as a move.
    void setSimulatedPose(Vec3 position, Quat rotation);
    /// What the picture shows, as seen from its parent: counts as a move neither here nor below.
    void setDrawnPose(const Pose& pose);
    /// Runs `run` on every component that overrides the hook; a failure in one is logged.
    template <class Run>
    void forEachWith(Hook hook, Run run);

private:
    friend class ObjectList;
    friend class Life;
    friend class World;

    SceneObject() = default;
    ~SceneObject() override = default;

    Component& add(const Type& type, void (*prepare)(Component&, void*), void* context);
    Component* find(const Type& type) const;
    Component* findBelow(const Type& type, bool alsoOff) const;
    Component* findAbove(const Type& type) const;
    template <class Run>
    void collect(const Type& type, Run run) const {
        for (Component* part : parts)
            if (part->type().isA(type)) run(*part);
    }
    template <class T>
    void collectBelow(const Type& type, bool alsoOff, std::vector<T*>& found) const {
        if (!alsoOff && !on) return;
        collect(type, [&](Component& c) { found.push_back(static_cast<T*>(&c)); });
        for (const SceneObject& child : ownChildren) child.collectBelow(type, alsoOff, found);
    }

    void update() const {
        if (poseChanged) updateNow();
    }
    void updateNow() const;
    void changed();
    void setScene(Scene* scene);
    ObjectList& siblings();

    Vec3 ownPosition{0};
    Quat ownRotation = noTurn;
    Vec3 ownScale{1};
    mutable Mat4 world{1};
    mutable Quat worldRotation = noTurn;
    mutable bool poseChanged = true;  // then it has for all below, too
    static inline bool poseIsForDrawing = false;
    bool inMovedList = false;
    bool on = true;
    bool onInScene = false;
    bool doomed = false;
    std::uint8_t ownLayer = 0;
    std::uint16_t poseWatchers = 0;

    Scene* ownScene = nullptr;
    SceneObject* ownParent = nullptr;
    SceneObject* before = nullptr;  // among its siblings
    SceneObject* after = nullptr;
    ObjectList ownChildren;
    std::vector<Component*> parts;
};

inline ObjectList::Iterator& ObjectList::Iterator::operator++() {
    at = at->after;
    return *this;
}

/// Runs one hook of one component; the frame goes on after a failure.
template <class Run>
void guarded(Component& component, Run run) {
    const Ref<Component> still = &component;
    try {
        run(component);
    } catch (const std::exception& failure) {
        logFailure(still.get(), failure.what());
    }
}

/// The same for an operation that was called by name.
void guarded(Component& component, const Call& call, const CallArgument& argument);

template <class Run>
void SceneObject::forEachWith(Hook hook, Run run) {
    // A hook may add components, or end all this at once.
    const Ref<SceneObject> still = this;
    for (std::size_t i = 0; still && i < parts.size() && onInScene && !doomed; ++i)
        if (parts[i]->type().hooks >> int(hook) & 1) guarded(*parts[i], run);
}

/// A copy of a template or of a living object, with all below it. Creation and enable hooks have
/// run when it returns; the start hooks come before its first step or frame. A copy of what is
/// switched off is off, too, and its hooks wait. None copies to none, and who follows that ends one
/// hook, not the game. Without a place it stands in its parent as the original does in its own;
/// places are in the world. Without a parent it joins the active scene.
Ref<SceneObject> spawn(const Ref<SceneObject>& original, SceneObject* parent = nullptr);
Ref<SceneObject> spawn(const Ref<SceneObject>& original, Vec3 position, Quat rotation = noTurn,
                       SceneObject* parent = nullptr);
/// The same by one of its components, which it answers in the copy.
template <class T>
requires(!std::is_same_v<T, SceneObject>) Ref<T> spawn(const Ref<T>& original, Vec3 position,
                                                       Quat rotation = noTurn,
                                                       SceneObject* parent = nullptr) {
    if (!original) return nullptr;
    return spawn(Ref(&original->object()), position, rotation, parent)->template get<T>();
}
/// A new object without components, in the parent's or the active scene.
SceneObject& createObject(std::string name, SceneObject* parent = nullptr);
