/*
 * Takes objects and components through their life: making, copying, joining the world, running
 * hooks, falling asleep and being deleted. Waking and sleeping first mark the whole tree and then
 * go through its components, because a hook may switch, move or end what comes next; the lists
 * therefore hold Refs, and the state is checked again before later hooks run. A component that
 * wakes for the first time waits in the world's state until startPending runs its start hook. From
 * then on it stands in the lists of world-wide hooks while it is active.
 */
#include "engine/scene/life.h"

#include <unordered_map>

#include "engine/scene/world_state.h"

namespace {

/// The lower bits of a type's hooks that concern the whole world.
constexpr std::uint32_t worldWideHooks = [] {
    std::uint32_t bits = 0;
    for (Hook hook : World::State::worldWide) bits |= 1u << int(hook);
    return bits;
}();

template <class Visit>
void forEachBelow(SceneObject& tree, Visit visit) {
    visit(tree);
    for (SceneObject& child : tree.children()) forEachBelow(child, visit);
}

}  // namespace

SceneObject& Life::make(std::string name, Scene* scene, SceneObject* parent) {
    auto* object = new SceneObject;
    object->name = std::move(name);
    object->ownParent = parent;
    object->ownScene = scene;
    // siblings() reads the parent and the scene, so both are set by now. With neither, the object
    // hangs in no list.
    if (parent || scene) object->siblings().add(*object);
    return *object;
}

Component* Life::add(SceneObject& object, const Type& type) {
    if (!type.create) return nullptr;
    Component* component = type.create();
    component->owner = &object;
    component->ownType = &type;
    // The key under which stopsTakingPart takes the component out of the hook lists again.
    component->serial = world().state->nextSerial++;
    object.parts.push_back(component);
    return component;
}

namespace {

class Copies final : public CopyMap {
public:
    void pair(const Tracked* original, Tracked* copy) { copies.emplace(original, copy); }
    Tracked* counterpart(Tracked* original) override {
        // What wasn't copied stands for itself: a reference that leads out of the copied tree goes
        // on naming the same object.
        const auto found = copies.find(original);
        return found == copies.end() ? original : found->second;
    }
    /// Hangs among the originals when something is copied to a place below itself.
    SceneObject* top = nullptr;

private:
    std::unordered_map<const Tracked*, Tracked*> copies;
};

SceneObject& copyTree(const SceneObject& original, Scene* scene, SceneObject* parent,
                      Copies& copies) {
    SceneObject& copy = Life::make(original.name, scene, parent);
    copy.tag = original.tag;
    copy.setLayer(original.layer());
    copy.setLocalPosition(original.localPosition());
    copy.setLocalRotation(original.localRotation());
    copy.setLocalScale(original.localScale());
    Life::setSwitch(copy, original.isOn());
    copies.pair(&original, &copy);
    if (!copies.top) copies.top = &copy;
    for (const Component* part : original.components()) {
        const Type& type = part->type();
        Component* twin = Life::add(copy, type);
        if (!part->isEnabled()) twin->setEnabled(false);
        // The walk up the base types is needed to copy the fields that each of them declares.
        for (const Type* level = &type; level; level = level->base)
            for (const Field& field : level->fields)
                field.kind->copy(field.in(static_cast<void*>(twin)),
                                 field.in(static_cast<const void*>(part)));
        copies.pair(part, twin);
    }
    // A copy of Gate placed below Gate is appended to the very children that are walked here.
    // Without this check it would be copied into itself without end.
    for (const SceneObject& child : original.children())
        if (&child != copies.top) copyTree(child, scene, &copy, copies);
    return copy;
}

}  // namespace

SceneObject& Life::copy(const SceneObject& original, Scene* scene, SceneObject* parent) {
    Copies copies;
    SceneObject& copy = copyTree(original, scene, parent, copies);
    // Fields can name objects that are copied later than their own, so references are turned over
    // to the copies only when all pairs are known.
    forEachBelow(copy, [&](SceneObject& object) {
        for (Component* part : object.parts) fields::remapAll(part, part->type(), copies);
    });
    return copy;
}

void Life::wake(std::span<SceneObject* const> trees, const std::function<void()>& whenJoined) {
    std::vector<Ref<Component>> woken;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        if (!object.on || object.onInScene || object.doomed) return;
        object.onInScene = true;
        for (Component* part : object.parts) woken.push_back(part);
        for (SceneObject& child : object.ownChildren) self(self, child);
    };
    // A tree without a scene stays asleep, and so does one below a sleeping parent; the latter
    // wakes along with that parent.
    for (SceneObject* tree : trees)
        if (tree->ownScene && (!tree->ownParent || tree->ownParent->onInScene)) mark(mark, *tree);

    for (const auto& part : woken)
        if (part->enabled && !part->joined) {
            part->joined = true;
            part->joinWorld();
        }
    if (whenJoined) whenJoined();
    for (const auto& part : woken) {
        // An earlier hook may have ended this component or put its object to sleep, and its own
        // creation hook may do the same, hence the second check.
        if (part && part->owner->onInScene) create(*part);
        if (part && part->enabled && part->owner->onInScene) wake(*part);
    }
}

void Life::create(Component& component) {
    if (component.created) return;
    // Set before the hook runs, so that a hook that leads back here doesn't run it again.
    component.created = true;
    guarded(component, [](Component& c) { c.onCreate(); });
}

void Life::wake(Component& component) {
    if (component.active || component.doomed || !component.owner->onInScene) return;
    // A component added to or enabled on an object that is already awake has not been through the
    // joining loop for trees.
    if (!component.joined) {
        component.joined = true;
        component.joinWorld();
    }
    create(component);
    // The creation hook may have disabled the component, put its object to sleep or already woken
    // it.
    if (!component.enabled || component.active || !component.owner->onInScene) return;
    component.active = true;
    // One that was started in an earlier waking gets its world-wide hooks back at once; a new one
    // gets them just before its start hook.
    if (component.started)
        startsTakingPart(component);
    else
        world().state->waitingToStart.push_back(&component);
    guarded(component, [](Component& c) { c.onEnable(); });
}

void Life::sleep(Component& component) {
    if (component.active) {
        component.active = false;
        if (component.started) stopsTakingPart(component);
        guarded(component, [](Component& c) { c.onDisable(); });
    }
    // The hook may have switched it on again.
    if (component.joined && !component.active) {
        component.joined = false;
        component.leaveWorld();
    }
}

void Life::sleep(SceneObject& tree) {
    std::vector<Ref<Component>> parts;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        if (!object.onInScene) return;
        // The whole tree counts as asleep before the first hook runs. A part that a hook switches
        // on again is then left alone by the loop below.
        object.onInScene = false;
        for (Component* part : object.parts) parts.push_back(part);
        for (SceneObject& child : object.ownChildren) self(self, child);
    };
    mark(mark, tree);
    for (const auto& part : parts)
        if (part && !part->owner->onInScene) sleep(*part);
}

void Life::startPending() {
    auto& waiting = world().state->waitingToStart;
    // What starts may create more that has to start in the same phase.
    for (std::size_t i = 0; i < waiting.size(); ++i) {
        // A copy of the Ref, since a start hook may append to the list and move its storage. A
        // component switched off and on again before its start is listed twice; the second entry
        // is skipped because it has started.
        const Ref<Component> component = waiting[i];
        if (!component || !component->active || component->started) continue;
        component->started = true;
        startsTakingPart(*component);
        guarded(*component, [](Component& c) { c.onStart(); });
    }
    waiting.clear();
}

void Life::startsTakingPart(Component& component) {
    World::State& state = *world().state;
    const std::uint32_t hooks = component.ownType->hooks & worldWideHooks;
    // Ends after the highest bit that is set: with 0b1001 it enters the lists 0 and 3 and stops.
    for (int hook = 0; hooks >> hook; ++hook)
        if (hooks >> hook & 1) state.hooks[std::size_t(hook)].add(component, component.serial);
}

void Life::stopsTakingPart(Component& component) {
    World::State& state = *world().state;
    const std::uint32_t hooks = component.ownType->hooks & worldWideHooks;
    for (int hook = 0; hooks >> hook; ++hook)
        if (hooks >> hook & 1) state.hooks[std::size_t(hook)].remove(component.serial);
}

void Life::end(SceneObject& tree) {
    // Marked before any hook runs, so that wake() turns the tree away if a hook tries to switch it
    // on again.
    tree.doomed = true;
    sleep(tree);
    std::vector<Ref<SceneObject>> objects;
    forEachBelow(tree, [&](SceneObject& object) {
        object.doomed = true;
        objects.push_back(&object);
    });
    for (const auto& object : objects)
        for (std::size_t i = 0; object && i < object->parts.size(); ++i) {
            const Ref<Component> part = object->parts[i];
            // Still awake when the tree is just being switched off and a hook there ends it at once.
            sleep(*part);
            // Clearing the flag along with the test keeps the hook from running twice when it ends
            // the tree itself or when its object is ended again below.
            if (part && std::exchange(part->created, false))
                guarded(*part, [](Component& c) { c.onDestroy(); });
        }

    // Last hooks may have hung something new on the dying tree, ended it or parts of it at once or
    // moved them elsewhere.
    std::vector<SceneObject*> left;
    // If a hook has already ended the tree, its Ref is empty and the tree must not be touched.
    // Otherwise what hangs on it now is gathered before the first delete, as the walk needs intact
    // links.
    if (objects.front()) {
        forEachBelow(tree, [&](SceneObject& object) { left.push_back(&object); });
        if (tree.ownParent || tree.ownScene) tree.siblings().remove(tree);
    }
    for (SceneObject* object : left) {
        for (Component* part : object->parts) delete part;
        delete object;
    }
    // Still there are the objects that a hook moved out of the tree. They end as well, wherever
    // they hang now.
    for (const auto& object : objects)
        if (object) end(*object);
}

void Life::end(Component& component) {
    sleep(component);
    if (component.created) guarded(component, [](Component& c) { c.onDestroy(); });
    // Taken from the list before it is deleted, so that its owner keeps no dangling pointer.
    std::erase(component.owner->parts, &component);
    delete &component;
}
