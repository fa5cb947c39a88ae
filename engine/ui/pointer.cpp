/*
 * Finds the interface element under the mouse or a finger and tells its PointerTarget what
 * happened there. pointer::handle() tests the place with hitAt(), then passes the result to
 * press(), setOver() or letGo(). These share one record per pointer id: the target it is over, the
 * one it has pressed and its last event. Handlers may destroy targets or change the records, so a
 * field is updated before the handler that hears of the change runs, and targets are held as Refs.
 */
#include "engine/ui/pointer.h"

#include "engine/ui/canvases.h"
#include "engine/ui/rectangle.h"

COMPONENT(PointerTarget, Component)

namespace {

struct Pointer {
    int id = 0;
    PointerEvent last;
    Ref<PointerTarget> over, pressed;
};

std::vector<Pointer>& pointers() {
    static std::vector<Pointer> all;
    return all;
}

// An id seen for the first time gets a new record. That can move the others in memory, so callers
// look the record up again instead of keeping the reference while handlers run.
Pointer& find(int id) {
    for (Pointer& one : pointers())
        if (one.id == id) return one;
    return pointers().emplace_back(Pointer{.id = id});
}

struct Hit {
    SceneObject* object = nullptr;  // none: nothing there stops the pointer
    PointerTarget* target = nullptr;
};

bool covers(const SceneObject& object, Vec2 position) {
    const CanvasArea area = Rectangle::areaOf(object);
    // The pointer has no depth of its own. It borrows the object's, so that the point lies in the
    // object's plane before it is turned into local coordinates.
    const Vec2 point(object.pointToLocal(Vec3(position, object.position().z)));
    return point.x >= area.min.x && point.x <= area.max.x && point.y >= area.min.y &&
           point.y <= area.max.y;
}

/// Whatever is drawn last at the place.
Hit hitAt(Vec2 position, bool isTouch = false) {
    Hit hit;
    const auto test = [&](SceneObject& object, float, bool takesPointer) {
        if (!takesPointer) return;
        bool stops = false;
        for (Component* part : object.components()) {
            if (!part->isActive()) continue;
            const Type& type = part->type();
            stops = stops ||
                    (type.isA(typeOf<PointerTarget>()) &&
                     (isTouch || static_cast<PointerTarget*>(part)->takesMouse())) ||
                    (type.isA(typeOf<CanvasElement>()) &&
                     static_cast<CanvasElement*>(part)->blocksPointer);
        }
        // A picture on a button belongs to the button.
        if (stops && covers(object, position))
            hit = {&object, object.getInParents<PointerTarget>()};
    };
    for (Canvas* canvas : canvases::onScreen()) canvases::walk(canvas->object(), test);
    // A target that is switched off gets no events, but hit.object stays set: it still covers what
    // lies behind it.
    if (hit.target && !hit.target->isActive()) hit.target = nullptr;
    return hit;
}

template <class Call>
void notify(const Ref<PointerTarget>& target, Call call) {
    if (target && target->isActive())
        guarded(*target, [&](Component& c) { call(static_cast<PointerTarget&>(c)); });
}

void setOver(int id, const Ref<PointerTarget>& now, const PointerEvent& event) {
    // Exchanged before the handlers run, so that they already find the new state. The old target
    // hears of leaving before the new one hears of entering.
    const Ref<PointerTarget> before = std::exchange(find(id).over, now);
    if (before == now) return;
    notify(before, [&](PointerTarget& target) { target.onPointerLeave(event); });
    notify(now, [&](PointerTarget& target) { target.onPointerEnter(event); });
}

void press(const PointerEvent& event, const Ref<PointerTarget>& under) {
    setOver(event.id, under, event);
    find(event.id).pressed = under;
    notify(under, [&](PointerTarget& target) { target.onPointerDown(event); });
}

void letGo(const PointerEvent& event, const Ref<PointerTarget>& under) {
    // Pressed is emptied first, so whatever the handlers do, the same press can't end twice.
    const Ref<PointerTarget> pressed = std::exchange(find(event.id).pressed, nullptr);
    const bool inside = event.kind == PointerEvent::Kind::released && pressed == under;
    // A lifted finger hovers over nothing. Before the click, which may destroy the target.
    setOver(event.id, event.isTouch ? nullptr : under, event);
    notify(pressed, [&](PointerTarget& target) { target.onPointerUp(event, inside); });
    if (event.isTouch)
        std::erase_if(pointers(), [&](const Pointer& p) { return p.id == event.id; });
}

}  // namespace

void PointerTarget::leaveWorld() {
    // Only `over` is emptied, without onPointerLeave(). A press stays recorded, so handle() goes
    // on reporting that pointer as taken until it is let go.
    for (Pointer& one : pointers())
        if (one.over == this) one.over = nullptr;
}

bool pointer::handle(const PointerEvent& event) {
    using Kind = PointerEvent::Kind;
    const Hit hit = hitAt(event.position, event.isTouch);
    const Ref<PointerTarget> under = hit.target;  // handlers may destroy it
    const Ref<PointerTarget> pressed = find(event.id).pressed;
    // Decided before any handler runs: a click that destroys its own target still counts as
    // handled.
    const bool taken = pressed || hit.object;
    find(event.id).last = event;
    switch (event.kind) {
        case Kind::pressed: press(event, under); break;
        case Kind::moved:
            if (event.isTouch && !(pressed && pressed->isActive()) && under &&
                under->takesFreeFinger()) {
                press(event, under);
                break;
            }
            // Others aren't highlighted while one is pressed.
            setOver(event.id, !pressed || pressed == under ? under : nullptr, event);
            // The pressed target gets the drag wherever the pointer is now, also far outside its
            // rectangle.
            notify(pressed, [&](PointerTarget& target) { target.onPointerDrag(event); });
            break;
        case Kind::released:
        case Kind::cancelled: letGo(event, under); break;
    }
    return taken;
}

// Asks as the mouse would: a target whose takesMouse() is false doesn't stop it, though a finger
// would hit it.
PointerTarget* pointer::targetAt(Vec2 position) { return hitAt(position).target; }
bool pointer::isCovered(Vec2 position) { return hitAt(position).object != nullptr; }

void pointer::cancelAll() {
    // A copy, since letGo() erases the records of fingers while this loop runs.
    const std::vector<Pointer> now = pointers();
    for (const Pointer& one : now) {
        PointerEvent event = one.last;
        event.kind = PointerEvent::Kind::cancelled;
        letGo(event, nullptr);
    }
}
