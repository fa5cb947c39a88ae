#include "engine/physics/simulation.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

#include "engine/scene/world.h"

/// Bullet would work out the boxes of all objects in each step; here each one is up to date since
/// it was moved. For the same reason still colliders are in the broadphase only.
class Simulation::Dynamics final : public btDiscreteDynamicsWorld {
public:
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
    void updateAabbs() override {}
};

/// Which objects are worth a closer look when their boxes overlap.
struct Simulation::PairFilter final : btOverlapFilterCallback {
    static const BodyTwin* bodyOf(const btCollisionObject& object) {
        return object.getUserIndex() == isBody
                   ? static_cast<BodyTwin*>(object.getUserPointer())
                   : static_cast<ColliderTwin*>(object.getUserPointer())->look.owner;
    }
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
        if (!(a->m_collisionFilterGroup & b->m_collisionFilterMask) ||
            !(b->m_collisionFilterGroup & a->m_collisionFilterMask))
            return false;
        const auto& first = *static_cast<btCollisionObject*>(a->m_clientObject);
        const auto& second = *static_cast<btCollisionObject*>(b->m_clientObject);
        const BodyTwin* firstBody = bodyOf(first);
        const BodyTwin* secondBody = bodyOf(second);
        if (firstBody == secondBody) return false;  // or both stand still
        if (!first.hasContactResponse() || !second.hasContactResponse()) return true;
        return !first.isStaticOrKinematicObject() || !second.isStaticOrKinematicObject();
    }
};

namespace {

btScalar frictionBetween(const btCollisionObject* a, const btCollisionObject* b) {
    return std::sqrt(a->getFriction() * b->getFriction());
}

btScalar bounceBetween(const btCollisionObject* a, const btCollisionObject* b) {
    return std::max(a->getRestitution(), b->getRestitution());
}

/// Bullet names a triangle where a mesh is one of several parts of a body.
void nameThePart(int& index, const btCollisionObjectWrapper* at) {
    for (; at->m_parent; at = at->m_parent)
        if (at->m_parent->getCollisionShape()->isCompound()) index = at->m_index;
}

bool lookAgain(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA,
               const btCollisionObjectWrapper* b, int partB, int indexB) {
    // The seams inside a mesh are no edges to stumble over.
    btAdjustInternalEdgeContacts(point, b, a, partB, indexB);
    btAdjustInternalEdgeContacts(point, a, b, partA, indexA);
    nameThePart(point.m_index0, a);
    nameThePart(point.m_index1, b);
    return true;
}

bool layersMeet(const btCollisionShape* a, const btCollisionShape* b) {
    const auto* first = static_cast<const ColliderTwin*>(a->getUserPointer());
    const auto* second = static_cast<const ColliderTwin*>(b->getUserPointer());
    return layers::meet(first->look.layer, second->look.layer);
}

/// The collider at one side of a contact.
ColliderTwin& colliderAt(const btCollisionObject& object, int part) {
    const btCollisionShape* shape = object.getCollisionShape();
    if (shape->isCompound())
        shape = static_cast<const btCompoundShape*>(shape)->getChildShape(std::max(part, 0));
    return *static_cast<ColliderTwin*>(shape->getUserPointer());
}

}  // namespace

Simulation::Simulation() : dispatcher(&configuration), filter(std::make_unique<PairFilter>()) {
    dynamics = std::make_unique<Dynamics>(&dispatcher, &broadphase, &solver, &configuration);
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(filter.get());
    dispatcher.setNearCallback(meet);
    gCalculateCombinedFrictionCallback = frictionBetween;
    gCalculateCombinedRestitutionCallback = bounceBetween;
    gContactAddedCallback = lookAgain;
    gCompoundChildShapePairCallback = layersMeet;
    gCompoundCompoundChildShapePairCallback = layersMeet;
    running = this;
}

Simulation::~Simulation() { running = nullptr; }

void Simulation::refresh() {
    for (SceneObject* object : ::world().takeMoved())
        for (Component* part : object->components()) {
            if (part->type().isA(typeOf<Body>())) {
                if (BodyTwin* twin = static_cast<Body*>(part)->twin) follow(*twin);
            } else if (part->type().isA(typeOf<Collider>())) {
                if (ColliderTwin* twin = static_cast<Collider*>(part)->twin) update(*twin);
            }
        }
    if (!unsettled.empty()) {
        for (const Ref<Collider>& collider : unsettled)
            if (collider && collider->twin) update(*collider->twin);
        unsettled.clear();
    }
    while (!unbuilt.empty()) {
        BodyTwin* twin = unbuilt.back();
        unbuilt.pop_back();
        build(*twin);
    }
}

void Simulation::step(float stepTime) {
    // Fields may have been written without anybody telling.
    for (const auto& twin : colliders) {
        const ColliderTwin::Look& look = twin->look;
        const Collider& now = twin->collider;
        if (now.isTrigger != look.isTrigger || now.friction != look.friction ||
            now.bounce != look.bounce || now.shape(look.scale) != look.shape)
            update(*twin);
    }
    for (const auto& twin : bodies) checkSettings(*twin);
    refresh();
    for (const auto& twin : joints) update(*twin);

    for (const auto& twin : bodies) prepare(*twin, stepTime);
    contacts.beginStep();
    dynamics->stepSimulation(stepTime, 0);
    findContacts();
    contacts.settle();
    for (const auto& twin : bodies) finish(*twin);
    followDragged();
    contacts.runHooks();
}

void Simulation::findContacts() {
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0) continue;
        const btManifoldPoint& point = manifold.getContactPoint(0);
        contacts.add(colliderAt(*manifold.getBody0(), point.m_index0),
                     colliderAt(*manifold.getBody1(), point.m_index1), &manifold);
    }
}

/// Two objects whose boxes overlap. Solid ones are left to Bullet.
void Simulation::meet(btBroadphasePair& pair, btCollisionDispatcher& dispatcher,
                      const btDispatcherInfo& info) {
    const auto& a = *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    const auto& b = *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    if (a.hasContactResponse() && b.hasContactResponse())
        return btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    forEachCollider(a, [&](ColliderTwin& first) {
        forEachCollider(b, [&](ColliderTwin& second) {
            if (layers::meet(first.look.layer, second.look.layer) &&
                overlap(*first.shape, first.worldPlace(), *second.shape, second.worldPlace()))
                running->contacts.add(first, second, nullptr);
        });
    });
}

void Simulation::setGravity(Vec3 gravity) {
    pull = gravity;
    for (const auto& twin : bodies) twin->rigid.activate();
}
