#include "engine/physics/simulation.h"

namespace {

/// Where the shape's middle is, by the place of its object.
btTransform placeByObject(const ColliderTwin& twin) {
    return poseOf(twin.collider.object()) *
           btTransform(btQuaternion::getIdentity(), toBullet(twin.middle));
}

int filterGroup(int layer) { return 1 << layer; }
int filterMask(int layer) { return int(layers::meeting(layer).bits); }

}  // namespace

btTransform ColliderTwin::worldPlace() const {
    return standing ? standing->getWorldTransform() : look.owner->rigid.getWorldTransform() * place;
}

void ColliderTwin::makeShape() {
    ColliderShape made = look.shape;
    const bool isMoved = look.owner && !look.owner->settings.isKinematic;
    if (isMoved && made.kind == ColliderShape::Kind::surface) made.kind = ColliderShape::Kind::skin;
    mesh = made.mesh ? SolidMesh::of(made.mesh) : nullptr;
    shape = made.make();
    shape->setUserPointer(this);
    middle = made.middle();
}

void Simulation::add(Collider& collider) {
    colliders.push_back(std::make_unique<ColliderTwin>(collider, nextOrder++));
    collider.twin = colliders.back().get();
    collider.twin->index = colliders.size() - 1;
    collider.object().watchPose(true);
    unsettled.push_back(&collider);
}

void Simulation::remove(Collider& collider) {
    ColliderTwin& twin = *std::exchange(collider.twin, nullptr);
    collider.object().watchPose(false);
    contacts.keepLikeness(twin);
    takeOut(twin);
    const std::size_t index = twin.index;
    std::swap(colliders[index], colliders.back());
    colliders[index]->index = index;
    colliders.pop_back();
}

ColliderTwin::Look Simulation::lookAt(const Collider& collider) const {
    const SceneObject& object = collider.object();
    ColliderTwin::Look look;
    for (const SceneObject* at = &object; at && !look.owner; at = at->parent())
        if (const Body* body = at->get<Body>()) look.owner = body->twin;
    look.layer = object.layer();
    look.isTrigger = collider.isTrigger;
    look.friction = collider.friction;
    look.bounce = collider.bounce;
    look.scale = object.worldScale();
    look.shape = collider.shape(look.scale);
    return look;
}

void Simulation::update(ColliderTwin& twin) {
    ColliderTwin::Look now = lookAt(twin.collider);
    if (twin.isIn && now == twin.look) return follow(twin);
    takeOut(twin);
    twin.look = std::move(now);
    putIn(twin);
}

void Simulation::putIn(ColliderTwin& twin) {
    if (twin.look.shape.kind == ColliderShape::Kind::nothing) return;
    twin.isIn = true;
    if (BodyTwin* owner = twin.look.owner) {
        owner->colliders.push_back(&twin);
        // The body makes its shapes when it is built.
        if (!twin.look.isTrigger) return takeApart(*owner);
    }
    twin.makeShape();
    twin.standing = std::make_unique<btCollisionObject>();
    btCollisionObject& standing = *twin.standing;
    standing.setCollisionShape(twin.shape.get());
    standing.setWorldTransform(placeByObject(twin));
    standing.setUserIndex(isCollider);
    standing.setUserPointer(&twin);
    standing.setFriction(twin.look.friction);
    standing.setRestitution(twin.look.bounce);
    standing.setCollisionFlags(
        btCollisionObject::CF_STATIC_OBJECT | contactFlag(*twin.shape) |
        (twin.look.isTrigger ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0));
    standing.forceActivationState(ISLAND_SLEEPING);

    btVector3 min, max;
    twin.shape->getAabb(standing.getWorldTransform(), min, max);
    standing.setBroadphaseHandle(broadphase.createProxy(min, max, twin.shape->getShapeType(),
                                                        &standing, filterGroup(twin.look.layer),
                                                        filterMask(twin.look.layer), &dispatcher));
    if (twin.look.owner && twin.look.owner->isBuilt)
        twin.place = twin.look.owner->rigid.getWorldTransform().inverse() * twin.worldPlace();
    if (!twin.look.isTrigger) wakeAround(standing);
}

void Simulation::takeOut(ColliderTwin& twin) {
    if (!std::exchange(twin.isIn, false)) return;
    if (twin.standing) {
        btBroadphaseProxy* proxy = twin.standing->getBroadphaseHandle();
        if (!twin.look.isTrigger) wakeAround(*twin.standing);
        broadphase.destroyProxy(proxy, &dispatcher);
        twin.standing.reset();
    }
    if (BodyTwin* owner = twin.look.owner) {
        if (!twin.look.isTrigger) takeApart(*owner);
        std::erase(owner->colliders, &twin);
    }
}

/// Its object has moved, or its body's.
void Simulation::follow(ColliderTwin& twin) {
    const btTransform now = placeByObject(twin);
    if (twin.standing && !(now == twin.standing->getWorldTransform())) {
        if (!twin.look.isTrigger) wakeAround(*twin.standing);
        twin.standing->setWorldTransform(now);
        updateBox(*twin.standing);
        if (!twin.look.isTrigger) wakeAround(*twin.standing);
    }
    BodyTwin* owner = twin.look.owner;
    if (!owner || !owner->isBuilt) return;
    const btTransform place = (poseOf(owner->body.object()) * owner->middle).inverse() * now;
    constexpr float noise = 1e-3f;  // from working out places in the world and back
    const bool hasShifted =
        (place.getOrigin() - twin.place.getOrigin()).length2() > noise * noise ||
        place.getRotation().angleShortestPath(twin.place.getRotation()) > noise;
    if (!hasShifted) return;
    twin.place = place;
    if (!twin.look.isTrigger) takeApart(*owner);
}

void Simulation::updateBox(btCollisionObject& object) {
    btVector3 min, max;
    object.getCollisionShape()->getAabb(object.getWorldTransform(), min, max);
    const btVector3 reach(gContactBreakingThreshold, gContactBreakingThreshold,
                          gContactBreakingThreshold);
    broadphase.setAabb(object.getBroadphaseHandle(), min - reach, max + reach, &dispatcher);
}

/// What lies still on something that moves or goes away has to find out.
void Simulation::wakeAround(const btCollisionObject& object) {
    struct Wake final : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            static_cast<btCollisionObject*>(proxy->m_clientObject)->activate();
            return true;
        }
    } wake;
    const btBroadphaseProxy& proxy = *object.getBroadphaseHandle();
    broadphase.aabbTest(proxy.m_aabbMin, proxy.m_aabbMax, wake);
}
