#include "engine/physics/simulation.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionDispatch/btSphereBoxCollisionAlgorithm.h>

#include "engine/scene/world.h"

/// Bullet would work out the boxes of all objects in each step; here each one is up to date since
/// it was moved. For the same reason still colliders are in the broadphase only.
class Simulation::Dynamics final : public btDiscreteDynamicsWorld {
public:
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
    void updateAabbs() override {}

private:
    /// Damping and a guess of the next place, also for bodies at rest: a Body has its own drag, and
    /// nobody asks for the guess.
    void predictUnconstraintMotion(btScalar) override {}
    void integrateTransforms(btScalar stepTime) override;
    void stopAtWalls(btScalar stepTime);
    btScalar freeWay(const btRigidBody& body, const btTransform& from, const btTransform& to,
                     bool isPushed) const;

    struct Move {
        btRigidBody* body;
        btTransform from;
    };
    std::vector<Move> longMoves;
};

namespace {

/// The nearest solid thing in the way of a body's shape.
struct FirstInTheWay final : btCollisionWorld::ClosestConvexResultCallback {
    FirstInTheWay(const btRigidBody& body, bool isPushed, const btVector3& from,
                  const btVector3& to)
        : ClosestConvexResultCallback(from, to), body(body), isPushed(isPushed) {
        m_collisionFilterGroup = body.getBroadphaseProxy()->m_collisionFilterGroup;
        m_collisionFilterMask = body.getBroadphaseProxy()->m_collisionFilterMask;
    }
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result,
                             bool isNormalInWorld) override {
        const btCollisionObject& other = *result.m_hitCollisionObject;
        const btVector3 normal =
            isNormalInWorld ? result.m_hitNormalLocal
                            : other.getWorldTransform().getBasis() * result.m_hitNormalLocal;
        constexpr btScalar along = -0.01f;  // a wall, and not into it: normals are a hair off
        const btVector3 way = m_convexToWorld - m_convexFromWorld;
        const bool isLeft = normal.dot(way) >= along * way.length();
        if (&other == &body || !other.hasContactResponse() || isLeft) return 1;
        if (isPushed && !other.isStaticOrKinematicObject()) return 1;
        return ClosestConvexResultCallback::addSingleResult(result, isNormalInWorld);
    }
    const btRigidBody& body;
    const bool isPushed;  // by others, who give way themselves
};

bool isCharacter(const btRigidBody* body) { return body && body->getAngularFactor().isZero(); }

/// So close to a wall that faces `out` he sinks in only as far as the sphere lets that is swept for
/// him below. True when he would have gone on.
bool stopAt(btScalar distance, const btVector3& out, btRigidBody& body, btScalar stepTime) {
    constexpr btScalar sinks = 0.25f;  // by this share of the sphere's radius
    const btScalar room = std::max(distance + sinks * body.getCcdSweptSphereRadius(), btScalar(0));
    btTransform& place = body.getWorldTransform();
    const btVector3& before = body.getInterpolationWorldTransform().getOrigin();
    const btScalar moved = out.dot(before - place.getOrigin());
    const btScalar moves = -out.dot(body.getLinearVelocity()) * stepTime;
    if (moved <= room && moved + moves <= room) return false;
    const btScalar back = std::max(moved - room, btScalar(0));
    const btScalar less = std::min(moved - back + moves - room, moves);
    if (back > 0) place.setOrigin(place.getOrigin() + out * back);
    if (less > 0) body.setLinearVelocity(body.getLinearVelocity() + out * (less / stepTime));
    return back > 0 || less > 0;
}

}  // namespace

/// The solver lets whoever is heavy, or moves as told, press a character into a wall and out behind
/// it. So what stands still has the last word.
void Simulation::Dynamics::stopAtWalls(btScalar stepTime) {
    constexpr int passes = 4;            // in a corner one wall leads him into the other
    constexpr btScalar ceiling = -0.5f;  // faces down, so far
    btPersistentManifold** const contacts = m_dispatcher1->getInternalManifoldPointer();
    const int count = m_dispatcher1->getNumManifolds();
    bool isPressed = true;
    for (int pass = 0; pass < passes && std::exchange(isPressed, false); ++pass)
        for (int i = 0; i < count; ++i) {
            const btPersistentManifold& contact = *contacts[i];
            const btCollisionObject *one = contact.getBody0(), *wall = contact.getBody1();
            const bool isSecond = one->isStaticOrKinematicObject();
            if (isSecond == wall->isStaticOrKinematicObject()) continue;
            if (isSecond) std::swap(one, wall);
            auto* body = btRigidBody::upcast(const_cast<btCollisionObject*>(one));
            if (!isCharacter(body)) continue;
            for (int j = 0; j < contact.getNumContacts(); ++j) {
                const btManifoldPoint& point = contact.getContactPoint(j);
                const btVector3 out = isSecond ? -point.m_normalWorldOnB : point.m_normalWorldOnB;
                // A ceiling would press him through the lift on which he stands.
                if (out.y() > ceiling &&
                    btFuzzyZero(out.dot(wall->getInterpolationLinearVelocity())))
                    isPressed |=
                        stopAt(point.getDistance(), out * body->getLinearFactor(), *body, stepTime);
            }
        }
}

/// The share of the way that a body can go.
btScalar Simulation::Dynamics::freeWay(const btRigidBody& body, const btTransform& from,
                                       const btTransform& to, bool isPushed) const {
    const btSphereShape sphere(body.getCcdSweptSphereRadius());
    btScalar free = 1;
    const auto check = [&](const btTransform& part) {
        const btTransform start = from * part, end = to * part;
        FirstInTheWay hit(body, isPushed, start.getOrigin(), end.getOrigin());
        convexSweepTest(&sphere, start, end, hit);
        free = std::min(free, hit.m_closestHitFraction);
    };
    if (const btCollisionShape& shape = *body.getCollisionShape(); shape.isCompound()) {
        const auto& parts = static_cast<const btCompoundShape&>(shape);
        for (int i = 0; i < parts.getNumChildShapes(); ++i) check(parts.getChildTransform(i));
    } else {
        check(btTransform::getIdentity());
    }
    return free;
}

/// Bodies that move far in a step stop at what is in their way. Bullet's own guard knows only bodies
/// of a single shape, and tells of contacts before they happen.
void Simulation::Dynamics::integrateTransforms(btScalar stepTime) {
    stopAtWalls(stepTime);
    longMoves.clear();
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
        btRigidBody& body = *m_nonStaticRigidBodies[i];
        if (!body.isActive() || body.isStaticOrKinematicObject() ||
            body.getCcdSweptSphereRadius() <= 0)
            continue;
        const btScalar far2 = body.getCcdSquareMotionThreshold();
        // The solver has moved it already if it overlaps with others.
        btTransform& place = body.getWorldTransform();
        const btTransform& before = body.getInterpolationWorldTransform();
        if (place.getOrigin().distance2(before.getOrigin()) > far2)
            place.setOrigin(
                before.getOrigin().lerp(place.getOrigin(), freeWay(body, before, place, true)));
        if ((body.getLinearVelocity() * stepTime).length2() > far2)
            longMoves.push_back({&body, place});
    }
    btDiscreteDynamicsWorld::integrateTransforms(stepTime);

    for (const auto& [body, from] : longMoves) {
        const btTransform& to = body->getWorldTransform();
        const btScalar free = freeWay(*body, from, to, false);
        if (free >= 1) continue;
        btTransform place = to;
        place.setOrigin(from.getOrigin().lerp(to.getOrigin(), free));
        body->proceedToTransform(place);
    }
}

/// Which objects are worth a closer look when their boxes overlap.
struct Simulation::PairFilter final : btOverlapFilterCallback {
    static const BodyTwin* bodyOf(const btCollisionObject& object) {
        return object.getUserIndex() == isBody
                   ? static_cast<BodyTwin*>(object.getUserPointer())
                   : static_cast<ColliderTwin*>(object.getUserPointer())->settings.owner;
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

btSphereBoxCollisionAlgorithm::CreateFunc sphereOnBox, boxOnSphere;

/// Where a mesh is one of several parts of a body, Bullet gives the number of a triangle instead of
/// the part's.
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
    return layers::meet(first->settings.layer, second->settings.layer);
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
    constexpr float stepsAhead = 0.5f;  // by which boxes grow, so that they needn't change so often
    broadphase.setVelocityPrediction(stepsAhead);
    dispatcher.setNearCallback(meet);
    // Bullet has an algorithm for spheres on boxes that is cheaper than its default.
    sphereOnBox.m_swapped = false;
    boxOnSphere.m_swapped = true;
    dispatcher.registerCollisionCreateFunc(SPHERE_SHAPE_PROXYTYPE, BOX_SHAPE_PROXYTYPE,
                                           &sphereOnBox);
    dispatcher.registerCollisionCreateFunc(BOX_SHAPE_PROXYTYPE, SPHERE_SHAPE_PROXYTYPE,
                                           &boxOnSphere);
    gCalculateCombinedFrictionCallback = frictionBetween;
    gCalculateCombinedRestitutionCallback = bounceBetween;
    gContactAddedCallback = lookAgain;
    gCompoundChildShapePairCallback = layersMeet;
    gCompoundCompoundChildShapePairCallback = layersMeet;
    dynamics->getDispatchInfo().m_useContinuous = false;
    running = this;
}

Simulation::~Simulation() { running = nullptr; }

void Simulation::refresh() {
    for (SceneObject* object : ::world().takeMoved())
        for (Component* part : object->components()) {
            if (part->type().isA(typeOf<Body>())) {
                if (BodyTwin* twin = static_cast<Body*>(part)->twin) followObject(*twin);
            } else if (part->type().isA(typeOf<Collider>())) {
                if (ColliderTwin* twin = static_cast<Collider*>(part)->twin) update(*twin);
            }
        }
    if (!changedColliders.empty()) {
        for (const Ref<Collider>& collider : changedColliders)
            if (collider && collider->twin) update(*collider->twin);
        changedColliders.clear();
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
        const ColliderTwin::Settings& settings = twin->settings;
        const Collider& now = twin->collider;
        if (now.isTrigger != settings.isTrigger || now.friction != settings.friction ||
            now.bounce != settings.bounce || now.shape(settings.scale) != settings.shape)
            update(*twin);
    }
    for (const auto& twin : bodies) checkSettings(*twin);
    refresh();
    for (const auto& twin : joints) update(*twin);

    for (const auto& twin : bodies) {
        noticeJump(*twin);
        carry(*twin, stepTime);
        prepare(*twin, stepTime);
    }
    contacts.beginStep();
    dynamics->stepSimulation(stepTime, 0);
    findContacts();
    contacts.findEvents();
    for (const auto& twin : bodies) finish(*twin, stepTime);
    updateChildrenOfBodies();
    for (const auto& twin : bodies) twin->afterStep = localPose(twin->body.object());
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
            if (layers::meet(first.settings.layer, second.settings.layer) &&
                overlap(*first.shape, first.worldPlace(), *second.shape, second.worldPlace()))
                running->contacts.add(first, second, nullptr);
        });
    });
}

void Simulation::setGravity(Vec3 gravity) {
    pull = gravity;
    for (const auto& twin : bodies) twin->rigid.activate();
}
