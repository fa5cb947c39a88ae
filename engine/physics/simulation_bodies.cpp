#include "engine/physics/simulation.h"

#include "engine/physics/physics.h"
#include "engine/scene/world.h"

namespace {

btEmptyShape noShape;

btVector3 freeAxes(Frozen frozen, Frozen x, Frozen y, Frozen z) {
    const auto free = [&](Frozen axis) { return (frozen & axis) == Frozen::none ? 1.0f : 0.0f; };
    return {free(x), free(y), free(z)};
}

/// Of the largest sphere around the shape's centre that is inside its box.
float innerRadius(const btCollisionShape& shape) {
    btVector3 min, max;
    shape.getAabb(btTransform::getIdentity(), min, max);
    const btVector3 half = (max - min) / 2;
    return half[half.minAxis()];
}

// Shares of the inner radius: a step that is longer than the one is checked for what is in the way
// of a sphere as large as the other.
constexpr float farStep = 0.35f, sweptShare = 0.8f;

float volume(const btCollisionShape& shape) {
    btVector3 min, max;
    shape.getAabb(btTransform::getIdentity(), min, max);
    const btVector3 size = max - min + btVector3(0.01f, 0.01f, 0.01f);  // a floor may be flat
    return size.x() * size.y() * size.z();
}

}  // namespace

BodyTwin::BodyTwin(Body& body)
    : body(body), rigid(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, &noShape)) {
    rigid.setUserPointer(this);
    // The world's gravity is given to each body by its settings.
    rigid.setFlags(rigid.getFlags() | BT_DISABLE_WORLD_GRAVITY);
    rigid.setSleepingThresholds(0.05f, 0.1f);
    beforeStep = afterStep = localPose(body.object());
}

void Simulation::add(Body& body) {
    bodies.push_back(std::make_unique<BodyTwin>(body));
    body.twin = bodies.back().get();
    body.twin->index = bodies.size() - 1;
    body.twin->rigid.setUserIndex(isBody);
    body.object().watchPose(true);
    unbuilt.push_back(body.twin);
    for (Collider* collider : body.object().getAllInChildren<Collider>(true))
        if (collider->twin) changedColliders.push_back(collider);
}

void Simulation::remove(Body& body) {
    BodyTwin& twin = *std::exchange(body.twin, nullptr);
    if (twin.simulated) body.object().setDrawnPose(*twin.simulated);
    body.object().watchPose(false);
    while (!twin.colliders.empty()) {
        ColliderTwin& collider = *twin.colliders.back();
        takeOut(collider);
        collider.settings.owner = nullptr;
        changedColliders.push_back(&collider.collider);
    }
    removeFromWorld(twin);
    std::erase(unbuilt, &twin);
    for (const auto& joint : joints)
        if (joint->own == &twin || joint->other == &twin) joint->own = joint->other = nullptr;
    const std::size_t index = twin.index;
    std::swap(bodies[index], bodies.back());
    bodies[index]->index = index;
    bodies.pop_back();
}

/// Takes it out of the simulation until the next refresh builds it anew.
void Simulation::removeFromWorld(BodyTwin& twin) {
    if (!std::exchange(twin.isBuilt, false)) return;
    for (const auto& joint : joints)
        if (joint->own == &twin || joint->other == &twin) disconnect(*joint);
    wakeAround(twin.rigid);
    dynamics->removeRigidBody(&twin.rigid);
    twin.rigid.setCollisionShape(&noShape);
    twin.compound.reset();
    unbuilt.push_back(&twin);
}

void Simulation::build(BodyTwin& twin) {
    const Body& body = twin.body;
    twin.settings = {body.mass, body.useGravity, body.isKinematic, body.frictionless, body.frozen};
    const btTransform object = poseOf(body.object());

    std::vector<ColliderTwin*> solid;
    for (ColliderTwin* collider : twin.colliders) {
        if (collider->isSolidPart()) {
            collider->makeShape();
            solid.push_back(collider);
        }
        collider->place = object.inverse() * poseOf(collider->collider.object());
        collider->place.setOrigin(collider->place * toBullet(collider->shapeCentre));
    }

    // Of several shapes the centre of mass is their average by volume.
    twin.centreOfMass.setIdentity();
    btCollisionShape* shape = &noShape;
    if (solid.size() == 1) {
        twin.centreOfMass = solid[0]->place;
        shape = solid[0]->shape.get();
    } else if (solid.size() > 1) {
        btVector3 sum(0, 0, 0);
        float whole = 0;
        for (const ColliderTwin* collider : solid) {
            sum += collider->place.getOrigin() * volume(*collider->shape);
            whole += volume(*collider->shape);
        }
        twin.centreOfMass.setOrigin(sum / whole);
    }
    for (ColliderTwin* collider : twin.colliders)
        collider->place = twin.centreOfMass.inverse() * collider->place;
    int group = 0, mask = 0;
    if (solid.size() > 1) {
        twin.compound = std::make_unique<btCompoundShape>(true, int(solid.size()));
        shape = twin.compound.get();
    }
    for (const ColliderTwin* collider : solid) {
        if (twin.compound) twin.compound->addChildShape(collider->place, collider->shape.get());
        group |= 1 << collider->settings.layer;
        mask |= int(layers::meeting(collider->settings.layer).bits);
    }

    btRigidBody& rigid = twin.rigid;
    rigid.setCollisionShape(shape);
    twin.friction = solid.empty() ? 0 : solid[0]->settings.friction;
    if (!solid.empty()) rigid.setRestitution(solid[0]->settings.bounce);
    // What moves far in a step must not sink into a wall or pass through it.
    float inside = solid.empty() ? 0 : physics::endless;
    for (const ColliderTwin* collider : solid)
        inside = std::min(inside, innerRadius(*collider->shape));
    rigid.setCcdMotionThreshold(inside * farStep);
    rigid.setCcdSweptSphereRadius(inside * sweptShare);

    applySettings(twin);
    rigid.setWorldTransform(object * twin.centreOfMass);
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    rigid.updateInertiaTensor();
    dynamics->addRigidBody(&rigid, group, mask);
    rigid.activate(true);
    twin.isBuilt = true;
}

void Simulation::applySettings(BodyTwin& twin) {
    btRigidBody& rigid = twin.rigid;
    const BodyTwin::Settings& settings = twin.settings;
    const float mass = settings.isKinematic ? 0 : std::max(settings.mass, 1e-4f);
    btVector3 inertia(0.1f * mass, 0.1f * mass, 0.1f * mass);
    if (rigid.getCollisionShape() != &noShape && mass > 0)
        rigid.getCollisionShape()->calculateLocalInertia(mass, inertia);
    rigid.setMassProps(mass, inertia);
    rigid.setFriction(settings.frictionless ? 0 : twin.friction);
    rigid.setCollisionFlags(contactFlag(*rigid.getCollisionShape()) |
                            (settings.isKinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0));
    using enum Frozen;
    rigid.setLinearFactor(freeAxes(settings.frozen, positionX, positionY, positionZ));
    rigid.setAngularFactor(freeAxes(settings.frozen, rotationX, rotationY, rotationZ));
    constexpr int turnsByItself = BT_ENABLE_GYROSCOPIC_FORCE_IMPLICIT_BODY;
    rigid.setFlags(twin.canTurn() ? rigid.getFlags() | turnsByItself
                                  : rigid.getFlags() & ~turnsByItself);
    rigid.updateInertiaTensor();
}

/// Called when its object was put somewhere else.
void Simulation::followObject(BodyTwin& twin) {
    if (!twin.isBuilt) return;
    btRigidBody& rigid = twin.rigid;
    const btTransform now = poseOf(twin.body.object()) * twin.centreOfMass;
    // Whoever only turns still touches what he has touched, and that wakes up with him.
    constexpr float noise = 1e-5f;
    const float moved2 = (now.getOrigin() - rigid.getWorldTransform().getOrigin()).length2();
    if (moved2 > noise * noise) wakeAround(rigid);
    rigid.setWorldTransform(now);
    // A kinematic body takes its velocity from the difference.
    if (!twin.body.isTravelling) rigid.setInterpolationWorldTransform(now);
    rigid.updateInertiaTensor();
    rigid.activate(true);
    updateBox(rigid);
}

void Simulation::checkSettings(BodyTwin& twin) {
    const Body& body = twin.body;
    const BodyTwin::Settings now{body.mass, body.useGravity, body.isKinematic, body.frictionless,
                                 body.frozen};
    if (!twin.isBuilt || now == twin.settings) return;
    if (now.isKinematic != twin.settings.isKinematic) return removeFromWorld(twin);
    twin.settings = now;
    applySettings(twin);
    twin.rigid.activate();
}

/// What carries him has moved already: its step hooks have run. He is taken there before the contacts
/// are solved, so that he stands on it then as he does afterwards.
void Simulation::carry(BodyTwin& twin, float stepTime) {
    constexpr float farthest = 2;  // beyond, the carrier was put elsewhere, without its rider
    twin.rideSpeed = Vec3(0);
    const SceneObject* carrier = twin.body.carrier.get();
    if (!carrier || twin.settings.isKinematic) return;
    const Vec3 place = carrier->position();
    const Vec3 way = place - std::exchange(twin.body.carrierPlace, place);
    if (way == Vec3(0) || length(way) > farthest) return;
    moveRigid(twin, way);
    twin.rigid.activate();
    // Only a body that travels has a speed in the eyes of the solver. The rider has the same then.
    const Body* body = carrier->get<Body>();
    if (body && body->isTravelling) twin.rideSpeed = way / stepTime;
}

void Simulation::moveRigid(BodyTwin& twin, Vec3 way) {
    btTransform place = twin.rigid.getWorldTransform();
    place.setOrigin(place.getOrigin() + toBullet(way));
    twin.rigid.setWorldTransform(place);
    twin.rigid.setInterpolationWorldTransform(place);
    updateBox(twin.rigid);
}

void Simulation::prepare(BodyTwin& twin, float stepTime) {
    Body& body = twin.body;
    btRigidBody& rigid = twin.rigid;
    const Vec3 force = std::exchange(body.force, Vec3(0));
    const Vec3 torque = std::exchange(body.torque, Vec3(0));
    if (twin.settings.isKinematic) return;

    const bool isPushed = body.speed != twin.speed || body.turnSpeed != twin.turnSpeed ||
                          force != Vec3(0) || torque != Vec3(0);
    if (isPushed) rigid.activate();
    if (!rigid.isActive()) return;
    const auto left = [&](float drag) { return std::max(0.0f, 1 - drag * stepTime); };
    rigid.setLinearVelocity(toBullet(body.speed * left(body.drag) + twin.rideSpeed) *
                            rigid.getLinearFactor());
    rigid.setAngularVelocity(toBullet(body.turnSpeed * left(body.turnDrag)) *
                             rigid.getAngularFactor());
    rigid.setGravity(toBullet(twin.settings.useGravity ? pull * body.gravityScale : Vec3(0)));
    rigid.applyCentralForce(toBullet(force));
    rigid.applyTorque(toBullet(torque));
}

namespace {

bool hasAnswer(const btRigidBody& rigid) {
    return std::isfinite(rigid.getWorldTransform().getOrigin().length2() +
                         rigid.getLinearVelocity().length2() +
                         rigid.getAngularVelocity().length2());
}

}  // namespace

/// The solver returned NaN, as with joints that can't be fulfilled. The body would pass it on to all
/// that it touches.
void Simulation::resetBody(BodyTwin& twin) {
    if (!std::exchange(twin.wasLost, true))
        logError(twin.body.path(), ": physics finds no place for it; it starts again where it was");
    btRigidBody& rigid = twin.rigid;
    const btVector3 rest(0, 0, 0);
    rigid.setLinearVelocity(rest);
    rigid.setAngularVelocity(rest);
    twin.body.speed = twin.body.turnSpeed = twin.speed = twin.turnSpeed = Vec3(0);
    removeFromWorld(twin);
}

void Simulation::finish(BodyTwin& twin, float stepTime) {
    Body& body = twin.body;
    btRigidBody& rigid = twin.rigid;
    body.isTravelling = false;
    const bool wasAsleep = !rigid.isActive() && twin.speed == Vec3(0) && twin.turnSpeed == Vec3(0);
    if (wasAsleep) return;
    if (!hasAnswer(rigid)) return resetBody(twin);

    btVector3 turnSpeed = rigid.getAngularVelocity();
    const float tooFast = turnSpeed.length() / std::max(body.maxTurnSpeed, 1e-4f);
    if (tooFast > 1 && !twin.settings.isKinematic) turnSpeed /= tooFast;
    body.speed = twin.speed = fromBullet(rigid.getLinearVelocity()) - twin.rideSpeed;
    body.turnSpeed = twin.turnSpeed = fromBullet(turnSpeed);
    if (twin.settings.isKinematic) return;

    if (twin.rideSpeed != Vec3(0)) moveRigid(twin, -twin.rideSpeed * stepTime);
    writeBack(twin);
    updateBox(rigid);
    for (ColliderTwin* collider : twin.colliders)
        if (collider->staticObject) {
            collider->staticObject->setWorldTransform(rigid.getWorldTransform() * collider->place);
            updateBox(*collider->staticObject);
        }
}

void Simulation::writeBack(BodyTwin& twin) {
    const btTransform object = twin.rigid.getWorldTransform() * twin.centreOfMass.inverse();
    SceneObject& own = twin.body.object();
    own.setSimulatedPose(fromBullet(object.getOrigin()),
                         twin.canTurn() ? fromBullet(object.getRotation()) : own.rotation());
}

/// Objects below a body have moved with it. Bodies among them that physics moves stay where they
/// are, which may drag others in turn; all the rest comes along.
void Simulation::updateChildrenOfBodies() {
    for (;;) {
        const auto& dragged = ::world().takeMoved();
        if (dragged.empty()) return;
        for (SceneObject* object : dragged)
            for (Component* part : object->components()) {
                if (part->type().isA(typeOf<Body>())) {
                    BodyTwin* twin = static_cast<Body*>(part)->twin;
                    if (twin && twin->isBuilt)
                        twin->settings.isKinematic ? followObject(*twin) : writeBack(*twin);
                } else if (part->type().isA(typeOf<Collider>())) {
                    ColliderTwin* twin = static_cast<Collider*>(part)->twin;
                    if (twin && twin->isIn) followObject(*twin);
                }
            }
    }
}
