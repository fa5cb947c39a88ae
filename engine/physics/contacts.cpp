/*
 * Turns the pairs reported during one simulation step into enter, stay and exit hooks by comparing
 * them with the pairs of the step before. A step runs as beginStep, add for the pairs, findEvents,
 * then runHooks. Events point into both touch lists and share one array of contact points, so none
 * of these may change until the hooks have run. Colliders removed after touching something leave a
 * copy behind, which waits for the next findEvents and serves that step's exit hooks.
 */
#include "engine/physics/contacts.h"

#include "engine/physics/simulation.h"
#include "engine/scene/life.h"

namespace {

// A doomed parent counts too, so the walk goes up through all ancestors.
bool isGoing(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->parent())
        if (at->isDoomed()) return true;
    return false;
}

/// Points stay known a little longer than the surfaces touch.
bool isTouching(const btPersistentManifold& manifold) {
    // A gap of 0.005 counts as touching; a gap of 0.03 counts only if the solver pushed at that
    // point. Overlap gives a negative distance and passes.
    constexpr float nearEnough = 0.01f;
    for (int i = 0; i < manifold.getNumContacts(); ++i) {
        const btManifoldPoint& point = manifold.getContactPoint(i);
        if (point.getDistance() <= nearEnough || point.getAppliedImpulse() > 0) return true;
    }
    return false;
}

bool isExit(Hook hook) { return hook == Hook::triggerExit || hook == Hook::collisionExit; }

void destroy(std::unordered_map<std::uint32_t, SceneObject*>& standIns) {
    for (const auto& [order, object] : standIns) Life::end(*object);
    standIns.clear();
}

}  // namespace

Contacts::~Contacts() {
    destroy(leaving);
    destroy(gone);
}

// The result is kept in the twin and holds for the whole step. A component added after the first
// lookup is therefore missing from the mask until the next step.
Contacts::Listener& Contacts::listen(ColliderTwin& twin) const {
    Listener& listener = twin.listener;
    if (listener.step == step) return listener;
    const SceneObject& object = twin.collider.object();
    listener = {step, 0, isGoing(object)};
    for (const Component* part : object.components()) listener.hooks |= part->type().hooks;
    // A body higher up hears the contacts of its colliders too, as raise also calls its
    // components, so its hooks belong in the mask.
    if (const BodyTwin* owner = twin.settings.owner; owner && &owner->body.object() != &object)
        for (const Component* part : owner->body.object().components())
            listener.hooks |= part->type().hooks;
    return listener;
}

void Contacts::beginStep() {
    // A new number makes the listeners looked up earlier stale at once, with no need to visit
    // them. Counting starts at 1 and a new listener has 0, so that one is stale too.
    ++step;
    std::swap(before, now);
    now.clear();
}

void Contacts::add(ColliderTwin& a, ColliderTwin& b, const btPersistentManifold* manifold) {
    // A manifold can exist while its surfaces are apart. A trigger has none, and its pair counts
    // as touching as it is.
    if (manifold && !isTouching(*manifold)) return;
    if (listen(a).isGoing || listen(b).isGoing) return;
    constexpr auto bit = [](Hook hook) { return 1u << int(hook); };
    constexpr std::uint32_t contactHooks = bit(Hook::triggerEnter) | bit(Hook::triggerStay) |
                                           bit(Hook::triggerExit) | bit(Hook::collisionEnter) |
                                           bit(Hook::collisionStay) | bit(Hook::collisionExit);
    if (!((a.listener.hooks | b.listener.hooks) & contactHooks)) return;  // nobody wants to know
    // The smaller order comes first, so a pair has the same key whichever way round it is
    // reported. Orders 7 and 3 are stored as 3 and 7 with isTurned set, which addEvent needs to
    // read the manifold the right way round.
    const bool isTurned = a.order > b.order;
    ColliderTwin& first = isTurned ? b : a;
    ColliderTwin& second = isTurned ? a : b;
    now.push_back({.a = first.order,
                   .b = second.order,
                   .isTrigger = !manifold,
                   .isTurned = isTurned,
                   .first = &first.collider,
                   .second = &second.collider,
                   .manifold = manifold});
}

void Contacts::findEvents() {
    // The comparison below walks both lists once and relies on this order; the older list was
    // sorted in its own step.
    std::sort(now.begin(), now.end(),
              [](const Touch& a, const Touch& b) { return a.key() < b.key(); });
    // Two bodies made of many parts can have several manifolds for one pair.
    now.erase(std::unique(now.begin(), now.end(),
                          [](const Touch& a, const Touch& b) { return a.key() == b.key(); }),
              now.end());

    events.clear();
    points.clear();
    // With (1,2) and (1,5) before and (1,5) and (2,3) now, all solid, (1,2) gets an exit, (1,5)
    // takes over its told flags and becomes a stay, and (2,3) is an enter.
    for (auto old = before.begin(), touch = now.begin(); old != before.end(); ++old) {
        while (touch != now.end() && touch->key() < old->key()) ++touch;
        if (touch != now.end() && touch->key() == old->key()) {
            touch->firstWasTold = old->firstWasTold;
            touch->secondWasTold = old->secondWasTold;
        } else {
            // First of all, so that who goes from one place to the next hears it in that order.
            events.push_back({old->isTrigger ? Hook::triggerExit : Hook::collisionExit, &*old});
        }
    }
    for (Touch& touch : now) {
        if (touch.firstWasTold || touch.secondWasTold)
            addEvent(touch, Hook::triggerStay, Hook::collisionStay);
        else
            addEvent(touch, Hook::triggerEnter, Hook::collisionEnter);
    }
    // runHooks has left gone empty, so this hands over the removed colliders gathered so far and
    // leaves an empty map for the next ones.
    std::swap(leaving, gone);
}

void Contacts::addEvent(Touch& touch, Hook whenTrigger, Hook whenSolid) {
    const Hook hook = touch.isTrigger ? whenTrigger : whenSolid;
    ColliderTwin& first = *touch.first->twin;
    ColliderTwin& second = *touch.second->twin;
    if (!((listen(first).hooks | listen(second).hooks) >> int(hook) & 1)) {
        // Without a listener for this hook the touch still counts as told. Otherwise it would
        // begin anew in each step, and a side that only wants the exit would not get it.
        touch.firstWasTold = touch.secondWasTold = true;
        return;
    }
    ContactEvent& one = events.emplace_back(ContactEvent{hook, &touch});
    if (touch.isTrigger) return;

    // The points are stored twice, once for each side. With two contacts and firstPoint 10, the
    // first collider reads 10 and 11, the second 12 and 13.
    one.firstPoint = points.size();
    one.pointCount = std::size_t(touch.manifold->getNumContacts());
    for (const bool isForFirst : {true, false})
        for (int i = 0; i < touch.manifold->getNumContacts(); ++i) {
            // Bullet's normal points from b to a.
            const btManifoldPoint& point = touch.manifold->getContactPoint(i);
            // Each side needs the point on the other's surface and a normal towards itself. If not
            // turned, the first is Bullet's a, so it takes the point on b and the normal as it is;
            // the second takes the point on a and the normal reversed.
            const bool isOnB = isForFirst != touch.isTurned;
            const Vec3 normal = fromBullet(point.m_normalWorldOnB);
            points.push_back(
                {fromBullet(isOnB ? point.getPositionWorldOnB() : point.getPositionWorldOnA()),
                 isOnB ? normal : -normal});
        }
    const auto velocity = [](const BodyTwin* body) {
        if (!body) return Vec3(0);
        return body->settings.isKinematic ? fromBullet(body->rigid.getLinearVelocity())
                                          : body->body.velocity();
    };
    // With the first moving at 3 along x and the second at -1, this is 4; raise negates it for the
    // second. A collider without a body counts as still.
    one.relativeVelocity = velocity(first.settings.owner) - velocity(second.settings.owner);
}

void Contacts::runHooks() {
    for (const ContactEvent& event : events) raise(event);
    // A collider removed by one of these hooks goes into leaving, so clearing gone does not lose
    // its copy.
    destroy(gone);
}

void Contacts::raise(const ContactEvent& event) {
    Touch& touch = *event.touch;
    const auto isIn = [](const Ref<Collider>& collider) { return collider && collider->twin; };
    const bool isOver = isExit(event.hook);
    const auto raiseFor = [&](const Ref<Collider>& own, const Ref<Collider>& other,
                              std::uint32_t otherOrder, bool& wasTold) {
        // An exit goes only to a side that heard of the touch before. Enter and stay need both
        // colliders to be in the world still, which an earlier hook may have changed.
        if (!isIn(own) || (isOver ? !wasTold : !isIn(other))) return;
        wasTold = true;
        // A collider that still exists is passed itself; the copy steps in when the reference has
        // become empty. With neither, there is no hook.
        if (Collider* seen = other ? other.get() : standInOf(otherOrder)) raise(event, *own, *seen);
    };
    raiseFor(touch.first, touch.second, touch.b, touch.firstWasTold);
    raiseFor(touch.second, touch.first, touch.a, touch.secondWasTold);
}

void Contacts::raise(const ContactEvent& event, Collider& own, Collider& other) {
    const bool isFirst = event.touch->first == &own;
    const std::span contacts(points.data() + event.firstPoint + (isFirst ? 0 : event.pointCount),
                             event.pointCount);
    const Collision collision{own, other, other.body(), contacts,
                              isFirst ? event.relativeVelocity : -event.relativeVelocity};

    // Hooks may destroy either collider, and these references show it before the next component is
    // called.
    const Ref<Collider> ownOne = &own, otherOne = &other;
    const auto run = [&](Component& component) {
        if (!ownOne || !otherOne) return;  // a hook before this one has removed it at once
        switch (event.hook) {
            case Hook::triggerEnter: return component.onTriggerEnter(other);
            case Hook::triggerStay: return component.onTriggerStay(other);
            case Hook::triggerExit: return component.onTriggerExit(other);
            case Hook::collisionEnter: return component.onCollisionEnter(collision);
            case Hook::collisionStay: return component.onCollisionStay(collision);
            default: return component.onCollisionExit(collision);
        }
    };
    const Ref<SceneObject> object = &own.object();
    const Body* body = own.body();
    // The carrier is found before any hook runs, since own may be gone afterwards. It is skipped
    // when it is the object itself, whose components would otherwise hear everything twice.
    const Ref<SceneObject> carrier = body ? &body->object() : nullptr;
    if (!isGoing(*object)) object->forEachWith(event.hook, run);
    if (carrier && carrier != object && !isGoing(*carrier)) carrier->forEachWith(event.hook, run);
}

// --- Copies of colliders that were removed

void Contacts::keepStandIn(const ColliderTwin& twin) {
    if (twin.listener.step != step) return;  // touched nobody
    const SceneObject& object = twin.collider.object();
    const Type& type = twin.collider.type();
    SceneObject& standIn = Life::make(object.name, nullptr, nullptr);
    standIn.tag = object.tag;
    standIn.setLayer(object.layer());
    standIn.setPose(object.position(), object.rotation());
    // The world scale goes in as local scale, so what the parents contributed stays in the copy.
    standIn.setLocalScale(object.worldScale());
    Component* collider = Life::add(standIn, type);
    // Each type lists just its own fields, so the walk through the bases brings the inherited ones
    // along.
    for (const Type* level = &type; level; level = level->base)
        for (const Field& field : level->fields)
            field.kind->copy(field.in(static_cast<void*>(collider)),
                             field.in(static_cast<const void*>(&twin.collider)));
    // The order is the key because it stays in the touch after the reference to the collider is
    // empty.
    leaving.emplace(twin.order, &standIn);
}

Collider* Contacts::standInOf(std::uint32_t order) const {
    const auto found = gone.find(order);
    return found == gone.end() ? nullptr : found->second->get<Collider>();
}
