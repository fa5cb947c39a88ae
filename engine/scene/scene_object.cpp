/*
 * Keeps the tree of objects: their sibling lists, places, components and copies. The local pose is
 * what is stored. A change marks the object and all below it as stale, and the world pose is
 * worked out later from the top down, so that an object whose pose is current has ancestors whose
 * poses are current too. Which list an object hangs in follows from its parent and scene, so it
 * must be taken out before either changes and put back afterwards. Waking, sleeping and ending are
 * left to Life.
 */
#include "engine/scene/scene_object.h"

#include "engine/scene/life.h"
#include "engine/scene/world_state.h"

// --- ObjectList

SceneObject* ObjectList::operator[](int index) const {
    // Walks the list from its start, so the cost grows with the index. Outside the range the
    // result is nullptr.
    if (index < 0) return nullptr;
    for (SceneObject& object : *this)
        if (index-- == 0) return &object;
    return nullptr;
}

// The object must not hang in another list, as its links are overwritten.
void ObjectList::add(SceneObject& object) {
    object.before = last;
    object.after = nullptr;
    (last ? last->after : first) = &object;
    last = &object;
    ++count;
}

// The object must hang in this very list: at either end it is first or last of this list that is
// rewritten.
void ObjectList::remove(SceneObject& object) {
    (object.before ? object.before->after : first) = object.after;
    (object.after ? object.after->before : last) = object.before;
    object.before = object.after = nullptr;
    --count;
}

// --- Identity

void SceneObject::setLayer(int layer) {
    // A number out of range is ignored without a message. Children keep their own layers.
    if (layer < 0 || layer >= layers::count || layer == ownLayer) return;
    ownLayer = std::uint8_t(layer);
    changed();
}

void SceneObject::setLayer(std::string_view wanted) {
    const int layer = layers::find(wanted);
    if (layer < 0)
        logError(path(), ": no layer is called \"", wanted, '"');
    else
        setLayer(layer);
}

std::string SceneObject::path() const {
    const std::string above = ownParent ? ownParent->path() + '/' : "";
    return above + (name.empty() ? "(no name)" : name);
}

// --- On and off

void SceneObject::setOn(bool wanted) {
    // Only a real change goes on. Under a sleeping parent just the switch turns: wake() refuses
    // the tree, and sleep() finds it asleep already.
    if (on == wanted) return;
    on = wanted;
    SceneObject* const tree[] = {this};
    if (on)
        Life::wake(tree);
    else
        Life::sleep(*this);
}

// --- Place

void SceneObject::updateNow() const {
    // The parent has to be current first, as its matrix goes into this one. With the parent at x =
    // 1 scaled by 2, a child at local x = 3 comes to stand at 1 + 2 * 3 = 7.
    if (ownParent) ownParent->update();
    const glm::mat3 turn = glm::mat3_cast(ownRotation);
    Mat4 local(Vec4(turn[0] * ownScale.x, 0), Vec4(turn[1] * ownScale.y, 0),
               Vec4(turn[2] * ownScale.z, 0), Vec4(ownPosition, 1));
    world = ownParent ? ownParent->world * local : local;
    // Kept beside the matrix, because a rotation can't simply be read back from a matrix that also
    // holds scales.
    worldRotation = ownParent ? ownParent->worldRotation * ownRotation : ownRotation;
    poseChanged = false;
}

void SceneObject::changed() {
    // Asked before the early return below, so that an object whose pose is already stale still
    // gets into the list. The flag keeps it from being listed twice.
    if (poseWatchers && !inMovedList && !poseIsForDrawing) {
        inMovedList = true;
        ::world().state->moved.push_back(this);
    }
    // If this one is stale, all below it are as well, so there is nothing more to mark. This saves
    // walking the tree on each of several moves in a row.
    if (poseChanged) return;
    poseChanged = true;
    for (SceneObject& child : ownChildren) child.changed();
}

/// Exactly the same whichever way the object is turned: else its colliders would seem to change.
Vec3 SceneObject::worldScale() const {
    const Vec3 above = ownParent ? ownParent->worldScale() : Vec3(1);
    // Under an evenly scaled parent no turn matters, and the plain product avoids the rounding
    // that the way through the matrix would bring.
    if (above.x == above.y && above.y == above.z) return above * ownScale;
    // One that is stretched scales what is turned below it along other axes.
    const Mat4& m = toWorld();
    // Turns the matrix columns back and reads the length along each own axis. Below an unturned
    // parent scaled (2, 1, 1), a child of scale 1 turned by 90 degrees about z gets (1, 2, 1).
    const Quat back = glm::inverse(worldRotation);
    return {(back * Vec3(m[0])).x, (back * Vec3(m[1])).y, (back * Vec3(m[2])).z};
}

void SceneObject::setPosition(Vec3 position) {
    setLocalPosition(ownParent ? ownParent->pointToLocal(position) : position);
}

void SceneObject::setRotation(Quat rotation) {
    setLocalRotation(ownParent ? glm::inverse(ownParent->rotation()) * rotation : rotation);
}

void SceneObject::setPose(Vec3 position, Quat rotation) {
    setPosition(position);
    setRotation(rotation);
}

namespace {

/// A place that is no number would spread to all below and, by physics, to whatever touches it.
template <class V>
bool isReal(const SceneObject& object, const char* what, const V& value) {
    // One infinite or NaN component spoils the sum. Very large numbers are refused too: 1e20
    // squared exceeds what a float can hold.
    if (std::isfinite(glm::dot(value, value))) return true;
    logError(object.path(), ": can't have the ", what, ' ', value);
    return false;
}

}  // namespace

void SceneObject::setLocalPosition(Vec3 position) {
    if (!isReal(*this, "position", position)) return;
    ownPosition = position;
    changed();
}

void SceneObject::setLocalRotation(Quat rotation) {
    if (!isReal(*this, "rotation", rotation)) return;
    // Kept at length 1, as the matrix made from it would otherwise scale as well as turn.
    ownRotation = glm::normalize(rotation);
    changed();
}

void SceneObject::setLocalScale(Vec3 scale) {
    if (!isReal(*this, "scale", scale)) return;
    ownScale = scale;
    changed();
}

void SceneObject::setSimulatedPose(Vec3 position, Quat rotation) {
    // In the list already: whoever empties it takes no notice of this object.
    const bool listed = std::exchange(inMovedList, true);
    // Children are not covered by the flag: those that are watched still get into the list.
    setPose(position, rotation);
    inMovedList = listed;
}

void SceneObject::setDrawnPose(const Pose& pose) {
    // While this is set, changed() doesn't list this object as moved but still marks the poses as
    // stale. The pose is taken as a local one.
    poseIsForDrawing = true;
    ownPosition = pose.position;
    ownRotation = pose.rotation;
    changed();
    poseIsForDrawing = false;
}

namespace {

constexpr float nothing = 1e-5f;  // a turned axis that is scaled to 0 keeps some dust

/// Along an axis that is scaled to nothing the whole stays as it is.
Vec3 share(Vec3 whole, Vec3 scale) {
    // (6, 6, 6) shared by (2, 0, 3) gives (3, 6, 2).
    for (int i = 0; i < 3; ++i)
        if (std::abs(scale[i]) > nothing) whole[i] /= scale[i];
    return whole;
}

bool isFlat(const glm::mat3& space) {
    // The determinant is measured against the edge lengths, so that small isn't taken for flat:
    // scaled evenly by 0.01 both are about 1e-6 and the space counts as sound. It is flat when an
    // edge vanishes or the three lie nearly in one plane.
    const float edges = glm::length(space[0]) * glm::length(space[1]) * glm::length(space[2]);
    return edges < nothing * nothing * nothing ||
           std::abs(glm::determinant(space)) < nothing * edges;
}

}  // namespace

Vec3 SceneObject::pointToLocal(Vec3 point) const {
    // A flat space has no usable inverse, so the offset is turned and then divided axis by axis.
    if (isFlat(glm::mat3(toWorld())))
        return share(directionToLocal(point - position()), worldScale());
    return Vec3(glm::inverse(toWorld()) * Vec4(point, 1));
}

// --- Family

SceneObject& SceneObject::root() { return ownParent ? ownParent->root() : *this; }

SceneObject* SceneObject::child(std::string_view path) const {
    const auto slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    // Names needn't be unique: if the first Gate has no Lever, "Gate/Lever" is looked for in the
    // next Gate.
    for (SceneObject& child : ownChildren) {
        if (child.name != first) continue;
        if (slash == path.npos) return &child;
        if (SceneObject* found = child.child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

bool SceneObject::isBelow(const SceneObject& ancestor) const {
    // An object counts as below itself, which also keeps setParent from hanging one on itself.
    return this == &ancestor || (ownParent && ownParent->isBelow(ancestor));
}

ObjectList& SceneObject::siblings() {
    // Needs a parent or a scene; callers have to rule out an object that has neither, such as the
    // top of a template.
    return ownParent ? ownParent->ownChildren : ownScene->rootObjects;
}

void SceneObject::setScene(Scene* scene) {
    ownScene = scene;
    for (SceneObject& child : ownChildren) child.setScene(scene);
}

void SceneObject::setParent(SceneObject* parent, bool keepWorldPose) {
    if (parent == ownParent) return;
    if (isTemplate() || (parent && parent->isTemplate())) {
        logError(path(), ": only the copies of a template can be moved");
        return;
    }
    if (parent && parent->isBelow(*this)) {
        logError(path(), ": can't become a child of its own child ", parent->path());
        return;
    }
    // Taken before the parent changes, since all three depend on it.
    const Vec3 place = position(), scale = worldScale();
    const Quat turn = rotation();

    // The order matters: siblings() means the old list before the parent is set and the new one
    // after it. Without a parent the object becomes a root of the scene it is in.
    siblings().remove(*this);
    ownParent = parent;
    if (parent && parent->ownScene != ownScene) setScene(parent->ownScene);
    siblings().add(*this);

    if (keepWorldPose) {
        // A world scale of 6 below a parent scaled by 2 becomes a local 3.
        ownScale = parent ? share(scale, parent->worldScale()) : scale;
        setPose(place, turn);
    }
    changed();

    // The new parent may be asleep where the old one was awake, or the other way round, though the
    // object's own switch hasn't turned.
    const bool shouldBeOn = on && (!parent || parent->onInScene);
    SceneObject* const tree[] = {this};
    if (shouldBeOn && !onInScene)
        Life::wake(tree);
    else if (!shouldBeOn && onInScene)
        Life::sleep(*this);
}

int SceneObject::siblingIndex() const {
    int index = 0;
    for (const SceneObject* at = before; at; at = at->before) ++index;
    return index;
}

void SceneObject::setSiblingIndex(int index) {
    ObjectList& list = siblings();
    // Taken out first, so the index counts the others: moving A in A B C D to 2 finds D among B C
    // D and gives B C A D. Negative numbers mean the front, too large ones the end.
    list.remove(*this);
    SceneObject* next = list[std::max(index, 0)];
    if (!next) return list.add(*this);
    after = next;
    before = next->before;
    (before ? before->after : list.first) = this;
    next->before = this;
    ++list.count;
}

void SceneObject::keepAcrossLoads() {
    // The whole tree moves, because an object below a parent shares its parent's scene. For a root
    // siblings() depends on the scene, so it is taken out before the scene changes.
    SceneObject& top = root();
    Scene* kept = ::world().state->kept;
    if (top.ownScene == kept || top.isTemplate()) return;
    top.siblings().remove(top);
    top.setScene(kept);
    top.siblings().add(top);
}

// --- Components

Component& SceneObject::add(const Type& type, void (*prepare)(Component&, void*), void* context) {
    Component* added = Life::add(*this, type);
    if (!added)
        throw std::logic_error(text::join(
            "can't make a ", type.name ? type.name : "component without a COMPONENT line"));
    // Runs before any hook of the new component, so that its creation hook already sees what was
    // prepared.
    if (prepare) prepare(*added, context);
    if (onInScene) {
        Life::create(*added);
        if (added->isEnabled()) Life::wake(*added);
    }
    return *added;
}

Component* SceneObject::find(const Type& type) const {
    assert(type.name && "looked for a class without a COMPONENT line");
    for (Component* part : parts)
        if (part->type().isA(type)) return part;
    return nullptr;
}

Component* SceneObject::findBelow(const Type& type, bool alsoOff) const {
    // The switch is asked at each level, so a branch below an object that is off is passed over
    // whole. The search includes the starting object and goes deep before it goes on to the next
    // child.
    if (!alsoOff && !on) return nullptr;
    if (Component* found = find(type)) return found;
    for (const SceneObject& child : ownChildren)
        if (Component* found = child.findBelow(type, alsoOff)) return found;
    return nullptr;
}

Component* SceneObject::findAbove(const Type& type) const {
    Component* found = find(type);
    return found || !ownParent ? found : ownParent->findAbove(type);
}

int SceneObject::send(std::string_view operation, const CallArgument& argument, Receiver receiver) {
    int received = 0;
    const Ref<SceneObject> still = this;  // it may end itself at once
    // By index and with all conditions asked again, because a call may add or remove components,
    // switch the object off or end it.
    for (std::size_t i = 0; still && i < parts.size() && onInScene; ++i) {
        const Call* call = parts[i]->type().call(operation);
        if (!call) continue;
        // Counted before the call, so one that throws has still been received.
        ++received;
        guarded(*parts[i], *call, argument);
    }
    if (receiver == Receiver::required && received == 0 && still && onInScene)
        logError(path(), ": nothing here answers to \"", operation, '"');
    return received;
}

void guarded(Component& component, const Call& call, const CallArgument& argument) {
    // The call may end its own component and then throw; the Ref tells whether there is still one
    // to name in the log.
    const Ref<Component> still = &component;
    try {
        call.run(component, argument);
    } catch (const std::exception& failure) {
        logFailure(still.get(), text::join(call.name, ": ", failure.what()).c_str());
    }
}

// --- End

void SceneObject::destroy() {
    if (doomed || isTemplate()) return;
    // Keeps a second call from listing the object twice, and keeps Life from waking it until it is
    // ended.
    doomed = true;
    ::world().state->doomedObjects.push_back(this);
}

void SceneObject::destroyNow() {
    if (!isTemplate()) Life::end(*this);
}

// --- Copies

Ref<SceneObject> spawn(const Ref<SceneObject>& original, SceneObject* parent) {
    if (!original) return nullptr;
    // The original's local place is meant relative to the new parent, but the other spawn() takes
    // a world pose, so it is converted here.
    return spawn(
        original,
        parent ? parent->pointToWorld(original->localPosition()) : original->localPosition(),
        parent ? parent->rotation() * original->localRotation() : original->localRotation(),
        parent);
}

Ref<SceneObject> spawn(const Ref<SceneObject>& original, Vec3 position, Quat rotation,
                       SceneObject* parent) {
    if (!original) return nullptr;
    Scene* scene = parent ? parent->scene() : &scenes::active();
    const Ref<SceneObject> copy = &Life::copy(*original, scene, parent);
    // Placed before it wakes, so that its first hooks find it where it belongs. Those hooks may
    // also end it, and then the Ref returned is empty.
    copy->setPose(position, rotation);
    SceneObject* const tree[] = {copy.get()};
    Life::wake(tree);
    return copy;
}

SceneObject& createObject(std::string name, SceneObject* parent) {
    SceneObject& object =
        Life::make(std::move(name), parent ? parent->scene() : &scenes::active(), parent);
    SceneObject* const tree[] = {&object};
    // The object is awake before the caller gets it, so components added afterwards run their
    // creation hooks at once, if its parent is awake.
    Life::wake(tree);
    return object;
}
