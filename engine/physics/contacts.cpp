#include "engine/physics/contacts.h"

#include "engine/physics/simulation.h"
#include "engine/scene/life.h"

namespace {

bool isGoing(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->parent())
        if (at->isDoomed()) return true;
    return false;
}

/// Points stay known a little longer than the surfaces touch.
bool isTouching(const btPersistentManifold& manifold) {
    constexpr float nearEnough = 0.01f;
    for (int i = 0; i < manifold.getNumContacts(); ++i) {
        const btManifoldPoint& point = manifold.getContactPoint(i);
        if (point.getDistance() <= nearEnough || point.getAppliedImpulse() > 0) return true;
    }
    return false;
}

bool isExit(Hook hook) { return hook == Hook::triggerExit || hook == Hook::collisionExit; }

void destroy(std::unordered_map<std::uint32_t, SceneObject*>& likenesses) {
    for (const auto& [order, object] : likenesses) Life::end(*object);
    likenesses.clear();
}

}  // namespace

Contacts::~Contacts() {
    destroy(leaving);
    destroy(gone);
}

Contacts::Listener& Contacts::listen(ColliderTwin& twin) const {
    Listener& listener = twin.listener;
    if (listener.step == step) return listener;
    const SceneObject& object = twin.collider.object();
    listener = {step, 0, isGoing(object)};
    for (const Component* part : object.components()) listener.hooks |= part->type().hooks;
    if (const BodyTwin* owner = twin.look.owner; owner && &owner->body.object() != &object)
        for (const Component* part : owner->body.object().components())
            listener.hooks |= part->type().hooks;
    return listener;
}

void Contacts::beginStep() {
    ++step;
    std::swap(before, now);
    now.clear();
}

void Contacts::add(ColliderTwin& a, ColliderTwin& b, const btPersistentManifold* manifold) {
    if (manifold && !isTouching(*manifold)) return;
    if (listen(a).isGoing || listen(b).isGoing) return;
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

void Contacts::settle() {
    std::sort(now.begin(), now.end(),
              [](const Touch& a, const Touch& b) { return a.key() < b.key(); });
    // Two bodies made of many parts can have several manifolds for one pair.
    now.erase(std::unique(now.begin(), now.end(),
                          [](const Touch& a, const Touch& b) { return a.key() == b.key(); }),
              now.end());

    news.clear();
    points.clear();
    for (auto old = before.begin(), touch = now.begin(); old != before.end(); ++old) {
        while (touch != now.end() && touch->key() < old->key()) ++touch;
        if (touch != now.end() && touch->key() == old->key()) {
            touch->firstKnows = old->firstKnows;
            touch->secondKnows = old->secondKnows;
        } else {
            // First of all, so that who goes from one place to the next hears it in that order.
            news.push_back({old->isTrigger ? Hook::triggerExit : Hook::collisionExit, &*old});
        }
    }
    for (Touch& touch : now) {
        if (touch.firstKnows || touch.secondKnows)
            addNews(touch, Hook::triggerStay, Hook::collisionStay);
        else
            addNews(touch, Hook::triggerEnter, Hook::collisionEnter);
    }
    std::swap(leaving, gone);
}

void Contacts::addNews(Touch& touch, Hook whenTrigger, Hook whenSolid) {
    const Hook hook = touch.isTrigger ? whenTrigger : whenSolid;
    ColliderTwin& first = *touch.first->twin;
    ColliderTwin& second = *touch.second->twin;
    if (!((listen(first).hooks | listen(second).hooks) >> int(hook) & 1)) {
        touch.firstKnows = touch.secondKnows = true;
        return;
    }
    News& one = news.emplace_back(News{hook, &touch});
    if (touch.isTrigger) return;

    one.firstPoint = points.size();
    one.pointCount = std::size_t(touch.manifold->getNumContacts());
    for (const bool isForFirst : {true, false})
        for (int i = 0; i < touch.manifold->getNumContacts(); ++i) {
            // Bullet's normal points from b to a.
            const btManifoldPoint& point = touch.manifold->getContactPoint(i);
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
    one.relativeVelocity = velocity(first.look.owner) - velocity(second.look.owner);
}

void Contacts::runHooks() {
    for (const News& one : news) tell(one);
    destroy(gone);
}

void Contacts::tell(const News& news) {
    Touch& touch = *news.touch;
    const auto isIn = [](const Ref<Collider>& collider) { return collider && collider->twin; };
    const bool isOver = isExit(news.hook);
    const auto tellOne = [&](const Ref<Collider>& own, const Ref<Collider>& other,
                             std::uint32_t otherOrder, bool& knows) {
        if (!isIn(own) || (isOver ? !knows : !isIn(other))) return;
        knows = true;
        if (Collider* seen = other ? other.get() : likenessOf(otherOrder)) tell(news, *own, *seen);
    };
    tellOne(touch.first, touch.second, touch.b, touch.firstKnows);
    tellOne(touch.second, touch.first, touch.a, touch.secondKnows);
}

void Contacts::tell(const News& news, Collider& own, Collider& other) {
    const bool isFirst = news.touch->first == &own;
    const std::span contacts(points.data() + news.firstPoint + (isFirst ? 0 : news.pointCount),
                             news.pointCount);
    const Collision collision{own, other, other.body(), contacts,
                              isFirst ? news.relativeVelocity : -news.relativeVelocity};

    const Ref<Collider> ownOne = &own, otherOne = &other;
    const auto run = [&](Component& component) {
        if (!ownOne || !otherOne) return;  // a hook before this one has removed it at once
        switch (news.hook) {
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
    const Ref<SceneObject> carrier = body ? &body->object() : nullptr;
    if (!isGoing(*object)) object->forEachWith(news.hook, run);
    if (carrier && carrier != object && !isGoing(*carrier)) carrier->forEachWith(news.hook, run);
}

// --- Who is gone

void Contacts::keepLikeness(const ColliderTwin& twin) {
    if (twin.listener.step != step) return;  // touched nobody
    const SceneObject& object = twin.collider.object();
    const Type& type = twin.collider.type();
    SceneObject& likeness = Life::make(object.name, nullptr, nullptr);
    likeness.tag = object.tag;
    likeness.setLayer(object.layer());
    likeness.setPose(object.position(), object.rotation());
    likeness.setLocalScale(object.worldScale());
    Component* collider = Life::add(likeness, type);
    for (const Type* level = &type; level; level = level->base)
        for (const Field& field : level->fields)
            field.kind->copy(field.in(static_cast<void*>(collider)),
                             field.in(static_cast<const void*>(&twin.collider)));
    leaving.emplace(twin.order, &likeness);
}

Collider* Contacts::likenessOf(std::uint32_t order) const {
    const auto found = gone.find(order);
    return found == gone.end() ? nullptr : found->second->get<Collider>();
}
