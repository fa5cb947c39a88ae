/*
 * Keeps the scene's colliders in the physics world. A solid collider below a body becomes part of
 * that body's shape, so changing it takes the body out of the world until it is built again. A
 * trigger, or a collider without a body, gets a collision object and a broadphase proxy of its
 * own. New colliders wait in changedColliders; update then compares fresh settings with the stored
 * ones and either lets the twin follow its object or takes it out and puts it in anew.
 */
#include "engine/physics/simulation.h"

namespace {

/// Where the shape's centre is, by the place of its object.
btTransform placeByObject(const ColliderTwin& twin) {
    return poseOf(twin.collider.object()) *
           btTransform(btQuaternion::getIdentity(), toBullet(twin.shapeCentre));
}

// A layer is one bit, layer 3 giving 8, so it has to fit into an int. Simulation::build joins the
// same bits over a body's solid parts.
int filterGroup(int layer) { return 1 << layer; }
int filterMask(int layer) { return int(layers::meeting(layer).bits); }

}  // namespace

// Without a static object there has to be an owner, which isn't checked here. The twin's place is
// relative to the owner's centre of mass, where its rigid body has its origin.
btTransform ColliderTwin::worldPlace() const {
    return staticObject ? staticObject->getWorldTransform()
                        : settings.owner->rigid.getWorldTransform() * place;
}

void ColliderTwin::makeShape() {
    ColliderShape made = settings.shape;
    const bool isMoved = settings.owner && !settings.owner->settings.isKinematic;
    // Changes only the copy: settings keep the kind that was asked for, or update would see a
    // difference each time.
    if (isMoved && made.kind == ColliderShape::Kind::surface) made.kind = ColliderShape::Kind::skin;
    mesh = made.mesh ? SolidMesh::of(made.mesh) : nullptr;
    shape = made.make();
    shape->setUserPointer(this);
    shapeCentre = made.shapeCentre();
}

void Simulation::add(Collider& collider) {
    colliders.push_back(std::make_unique<ColliderTwin>(collider, nextOrder++));
    collider.twin = colliders.back().get();
    collider.twin->index = colliders.size() - 1;
    collider.object().watchPose(true);
    changedColliders.push_back(&collider);
}

void Simulation::remove(Collider& collider) {
    ColliderTwin& twin = *std::exchange(collider.twin, nullptr);
    collider.object().watchPose(false);
    contacts.keepStandIn(twin);
    takeOut(twin);
    const std::size_t index = twin.index;
    // The last twin fills the gap and gets its index: of five, removing number 1 moves number 4
    // there. The pop then destroys the removed twin.
    std::swap(colliders[index], colliders.back());
    colliders[index]->index = index;
    colliders.pop_back();
}

ColliderTwin::Settings Simulation::settingsOf(const Collider& collider) const {
    const SceneObject& object = collider.object();
    ColliderTwin::Settings settings;
    // The nearest body at or above the object becomes the owner. One without a twin leaves the
    // owner null, so the search goes on above it.
    for (const SceneObject* at = &object; at && !settings.owner; at = at->parent())
        if (const Body* body = at->get<Body>()) settings.owner = body->twin;
    settings.layer = object.layer();
    settings.isTrigger = collider.isTrigger;
    settings.friction = collider.friction;
    settings.bounce = collider.bounce;
    settings.scale = object.worldScale();
    settings.shape = collider.shape(settings.scale);
    return settings;
}

void Simulation::update(ColliderTwin& twin) {
    ColliderTwin::Settings now = settingsOf(twin.collider);
    if (twin.isIn && now == twin.settings) return followObject(twin);
    // Needs the old settings, which name the owner to leave and tell whether this was a trigger.
    takeOut(twin);
    twin.settings = std::move(now);
    putIn(twin);
}

void Simulation::putIn(ColliderTwin& twin) {
    if (twin.settings.shape.kind == ColliderShape::Kind::nothing) return;
    twin.isIn = true;
    if (BodyTwin* owner = twin.settings.owner) {
        // Triggers are listed too, because finish moves the static objects of a body's colliders
        // along with it.
        owner->colliders.push_back(&twin);
        // The body makes its shapes when it is built.
        if (!twin.settings.isTrigger) return removeFromWorld(*owner);
    }
    twin.makeShape();
    twin.staticObject = std::make_unique<btCollisionObject>();
    btCollisionObject& staticObject = *twin.staticObject;
    staticObject.setCollisionShape(twin.shape.get());
    staticObject.setWorldTransform(placeByObject(twin));
    staticObject.setUserIndex(isCollider);
    staticObject.setUserPointer(&twin);
    staticObject.setFriction(twin.settings.friction);
    staticObject.setRestitution(twin.settings.bounce);
    staticObject.setCollisionFlags(
        btCollisionObject::CF_STATIC_OBJECT | contactFlag(*twin.shape) |
        (twin.settings.isTrigger ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0));
    // Bullet skips pairs in which neither object is active, so this costs nothing beside sleeping
    // bodies.
    staticObject.forceActivationState(ISLAND_SLEEPING);

    btVector3 min, max;
    twin.shape->getAabb(staticObject.getWorldTransform(), min, max);
    // Made without the dynamics world, so takeOut has to destroy the proxy itself.
    staticObject.setBroadphaseHandle(broadphase.createProxy(
        min, max, twin.shape->getShapeType(), &staticObject, filterGroup(twin.settings.layer),
        filterMask(twin.settings.layer), &dispatcher));
    // For an owner that isn't built yet, build works out the place.
    if (twin.settings.owner && twin.settings.owner->isBuilt)
        twin.place = twin.settings.owner->rigid.getWorldTransform().inverse() * twin.worldPlace();
    if (!twin.settings.isTrigger) wakeAround(staticObject);
}

void Simulation::takeOut(ColliderTwin& twin) {
    if (!std::exchange(twin.isIn, false)) return;
    if (twin.staticObject) {
        btBroadphaseProxy* proxy = twin.staticObject->getBroadphaseHandle();
        // Has to come before the proxy is destroyed, whose box it searches.
        if (!twin.settings.isTrigger) wakeAround(*twin.staticObject);
        broadphase.destroyProxy(proxy, &dispatcher);
        twin.staticObject.reset();
    }
    if (BodyTwin* owner = twin.settings.owner) {
        // The body lets go of the collider's shape here, before the twin can replace or free it.
        if (!twin.settings.isTrigger) removeFromWorld(*owner);
        std::erase(owner->colliders, &twin);
    }
}

/// Called when its object or its body's has moved.
void Simulation::followObject(ColliderTwin& twin) {
    const btTransform now = placeByObject(twin);
    if (twin.staticObject && !(now == twin.staticObject->getWorldTransform())) {
        if (!twin.settings.isTrigger) wakeAround(*twin.staticObject);
        twin.staticObject->setWorldTransform(now);
        updateBox(*twin.staticObject);
        if (!twin.settings.isTrigger) wakeAround(*twin.staticObject);
    }
    BodyTwin* owner = twin.settings.owner;
    if (!owner || !owner->isBuilt) return;
    // Both poses come from the scene, so a collider that merely travels with its body keeps its
    // place and causes no rebuild.
    const btTransform place = (poseOf(owner->body.object()) * owner->centreOfMass).inverse() * now;
    constexpr float noise = 1e-3f;  // from working out places in the world and back
    // Lengths are compared squared: a shift of 0.002 gives 4e-6, above the limit of 1e-6, while
    // 0.0005 gives 2.5e-7 and passes as noise.
    const bool hasShifted =
        (place.getOrigin() - twin.place.getOrigin()).length2() > noise * noise ||
        place.getRotation().angleShortestPath(twin.place.getRotation()) > noise;
    // The old place stays as the reference, so small shifts add up until they count.
    if (!hasShifted) return;
    twin.place = place;
    if (!twin.settings.isTrigger) removeFromWorld(*owner);
}

void Simulation::updateBox(btCollisionObject& object) {
    btVector3 min, max;
    object.getCollisionShape()->getAabb(object.getWorldTransform(), min, max);
    // Bullet keeps contacts up to this distance apart, so the boxes have to overlap for as long.
    const btVector3 reach(gContactBreakingThreshold, gContactBreakingThreshold,
                          gContactBreakingThreshold);
    broadphase.setAabb(object.getBroadphaseHandle(), min - reach, max + reach, &dispatcher);
}

/// What lies still on something that moves or goes away has to find out.
void Simulation::wakeAround(const btCollisionObject& object) {
    struct Wake final : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            // Without force, activate leaves static and kinematic objects as they are.
            static_cast<btCollisionObject*>(proxy->m_clientObject)->activate();
            return true;
        }
    } wake;
    // This is the box last stored, not one worked out from the transform. Called before updateBox
    // it finds the old neighbours, called after it the new ones.
    const btBroadphaseProxy& proxy = *object.getBroadphaseHandle();
    broadphase.aabbTest(proxy.m_aabbMin, proxy.m_aabbMax, wake);
}
